// Moments of element animations, of page transitions and of the morph.

import type { PageEffect } from '../../slides/animation-types.ts'
import { animatePageTransition, elementEffects, elementTransform, pageEffects } from '../../slides/slide-animation.ts'
import { newSlide } from '../../slides/slide-geometry.ts'
import { drawAuthoredSlide, prepareSlideMorph } from '../../slides/slide-objects.ts'
import type { Slide, SlideObject } from '../../slides/types.ts'
import { pageTile, picture, type Sheet, type Tile } from './sheet.ts'

/**
 * Freezes motion at chosen moments so that a still picture can show it. Element effects are
 * computed as a transform for a moment and handed to the drawing; page transitions run as browser
 * animations that are paused and set to a time; the morph is painted by a function prepared from
 * two pages. The first two share these fractions of the full length, and the morph has its own,
 * with both ends.
 */
const moments = [0.15, 0.4, 0.7]

export const effectSheet: Sheet = () => {
  const slide: Slide = {
    ...newSlide('', 'light'),
    overlays: [
      {
        id: 'a',
        kind: 'shape',
        shape: 'roundRect',
        x: 550,
        y: 300,
        width: 500,
        height: 300,
        fill: '#3b6fb6',
        text: '清晨的光',
        verticalAlign: 'middle',
        style: { size: 80, align: 'center', color: '#ffffff' },
      },
    ],
  }
  // Goes through phases, then effects, then moments, so the three moments of an effect stand side
  // by side in order of time.
  return Promise.all(
    Object.entries(elementEffects).flatMap(([phase, effects]) =>
      Object.keys(effects).flatMap(effect =>
        moments.map(moment => {
          // The keys come out as plain strings, hence the cast. Every effect gets the same
          // direction.
          const entry = { phase, effect, direction: 'r' } as Parameters<typeof elementTransform>[0]
          // The key must be the id of the overlay above, as that is what ties the transform to the
          // shape.
          const animations = new Map([['a', elementTransform(entry, moment)]])
          return pageTile(`${phase} ${effect} ${moment}`, slide, { scale: 0.15, animations })
        }),
      ),
    ),
  )
}

export const transitionSheet: Sheet = async () => {
  const pages = [
    { ...newSlide('第一页', 'night', 'cover', '清晨的光'), backgroundImage: await picture('backgrounds/alpine.jpg') },
    newSlide('第二页', 'warm', 'center', '照亮山岗'),
  ]
  // Left out because the loop below needs a type that has a motion to show.
  const types = (Object.keys(pageEffects) as (PageEffect | 'none')[]).filter(type => type !== 'none')
  const tiles: Tile[] = []
  for (const type of types) {
    for (const moment of moments) {
      const element = document.createElement('div')
      element.className = 'transition'
      // Every tile needs its own pair, since the paused animations stay on the canvases and hold
      // them at their moment.
      const [outgoing, incoming] = [document.createElement('canvas'), document.createElement('canvas')]
      await drawAuthoredSlide(outgoing, pages[0]!, 0.15)
      await drawAuthoredSlide(incoming, pages[1]!, 0.15)
      // Lifts the page that leaves above the one that comes, so it hides it until the transition
      // moves or fades it.
      outgoing.style.zIndex = '4'
      element.append(incoming, outgoing)
      // Elements outside the document have no layout, so the pair is attached before it is
      // animated. It is moved to its place when the sheet is shown.
      document.body.append(element)
      for (const animation of animatePageTransition(outgoing, incoming, { type, milliseconds: 1000 })) {
        // Without the pause the animation would run on before the screenshot. A moment of 0.4 sets
        // it to 400 of 1000 milliseconds.
        animation.pause()
        animation.currentTime = moment * 1000
      }
      tiles.push({ label: `${type} ${moment}`, element })
    }
  }
  return tiles
}

export const morphSheet: Sheet = async () => {
  // The box has the same name on both pages, while its place, size and style come from object,
  // which is spread last over the zeros. The title differs, so the pages also hold text that
  // changes.
  const page = (object: Partial<SlideObject>, title: string): Slide => ({
    ...newSlide('', 'light'),
    sourceMode: 'elements',
    elements: [
      { kind: 'text', x: 60, y: 40, width: 600, height: 100, text: title, style: { size: 60 } },
      {
        name: '!!box',
        kind: 'shape',
        shape: 'roundRect',
        fill: '#3b6fb6',
        text: '光',
        x: 0,
        y: 0,
        width: 0,
        height: 0,
        verticalAlign: 'middle',
        ...object,
      },
    ],
  })
  const before = page(
    { x: 100, y: 200, width: 300, height: 200, style: { size: 60, color: '#ffffff', align: 'center' } },
    '之前',
  )
  // Against the page before, the box moves from 100, 200 to 900, 400, doubles from 300 by 200 to
  // 600 by 400 and turns by 45 degrees.
  const after = page(
    { x: 900, y: 400, width: 600, height: 400, rotation: 45, style: { size: 200, color: '#ffffff', align: 'center' } },
    '之后',
  )
  const canvas = document.createElement('canvas')
  // Has to be finished before the morph is prepared, which takes this canvas. Both use the scale
  // 0.3.
  await drawAuthoredSlide(canvas, before, 0.3)
  const paint = (await prepareSlideMorph(before, after, canvas, 0.3))!
  return Promise.all(
    [0, 0.25, 0.5, 0.75, 1].map(async moment => {
      const element = document.createElement('canvas')
      await paint(element, moment * 1000, 1000)
      return { label: `morph ${moment}`, element }
    }),
  )
}

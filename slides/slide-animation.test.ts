/*
 * Checks animations in two ways. Targets, validity, timelines and object states are tested with
 * plain calls: entries and a slide make a timeline, and the timeline with a step, a time and the
 * clicked triggers gives the states of the objects. Drawing on a canvas, playing by the clock and
 * moving between pages need a real browser, so those tests share one page that is opened before
 * the tests run. They use its canvas and boxes one after the other, so what a test leaves there
 * can reach the next.
 */
import { beforeAll, expect, test } from 'vitest'
import { openPart, type PartPage } from '../testing/browser.ts'
import type { ElementAnimation } from './animation-types.ts'
import type * as animation from './slide-animation.ts'
import {
  animationDuration,
  animationTargets,
  animationTimeline,
  elementAnimationFrame,
  validElementAnimation,
  validPageTransition,
} from './slide-animation.ts'
import { newSlide } from './slide-geometry.ts'
import type { Slide } from './types.ts'

/**
 * Only a type: the callbacks given to `evaluate` run in the browser page, where this name has to
 * stand for the module.
 */
declare const part: typeof animation

let count = 0
const entry = (fields: Partial<ElementAnimation>): ElementAnimation => ({
  id: `${count++}`,
  target: 'a',
  phase: 'enter',
  effect: 'fade',
  trigger: 'click',
  direction: 'l',
  duration: 500,
  delay: 0,
  ...fields,
})
const object = (id: string, fields = {}) => ({ id, x: 0, y: 0, width: 100, height: 100, ...fields })
/**
 * The overlay `gone` is hidden, so entries that aim at it or wait for a click on it must drop out
 * of a timeline.
 */
const slide = (animations: ElementAnimation[], fields: Partial<Slide> = {}): Slide => ({
  ...newSlide(),
  overlays: [object('a'), object('b'), object('gone', { hidden: true })],
  animations,
  ...fields,
})

test('names what can be animated', () => {
  // The blank body is no target, and neither is the hidden overlay. The elements count only when
  // the slide's source mode is `elements`, and then they take the place of title and image.
  const own = slide([], { title: '标题', body: ' ', image: new Blob([]), elements: [object('c')] })
  expect(animationTargets(own).map(({ id }) => id)).toEqual(['base:title', 'base:image', 'a', 'b'])
  expect(animationTargets({ ...own, sourceMode: 'elements' }).map(({ id }) => id)).toEqual(['c', 'a', 'b'])
  expect(animationTargets(undefined)).toEqual([])
})

test('checks entries and transitions', () => {
  const trigger = { effect: 'appear', triggerObject: 'b' } as const
  // Duration and delay may each reach 5000. `constructor` is a name that plain objects inherit, so
  // a bare lookup in a table would accept it as an effect or phase. An entry with a trigger object
  // must be a click on `appear` without delay.
  const entries: [Partial<Record<keyof ElementAnimation, unknown>>, boolean][] = [
    [{}, true],
    [{ duration: 5000, delay: 5000 }, true],
    [{ duration: 5001 }, false],
    [{ delay: Number.NaN }, false],
    [{ effect: 'pulse' }, false],
    [{ effect: 'constructor' }, false],
    [{ phase: 'constructor' }, false],
    [{ direction: undefined }, false],
    [trigger, true],
    [{ ...trigger, delay: 10 }, false],
    [{ ...trigger, trigger: 'with' }, false],
    [{ ...trigger, effect: 'fade' }, false],
    [{ ...trigger, triggerObject: 'b'.repeat(201) }, false],
  ]
  for (const [fields, valid] of entries) {
    expect([fields, validElementAnimation({ ...entry({}), ...fields })]).toEqual([fields, valid])
  }
  // As with entries, the inherited name `toString` must not pass for a type.
  const transitions: [unknown, boolean][] = [
    [{ type: 'morph', milliseconds: 100 }, true],
    [{ type: 'push', milliseconds: 5000, direction: 'u' }, true],
    [{ type: 'push', milliseconds: 500, direction: 'x' }, false],
    [{ type: 'fade', milliseconds: 50 }, false],
    [{ type: 'none', milliseconds: 500 }, false],
    [{ type: 'toString', milliseconds: 500 }, false],
    [null, false],
  ]
  for (const [value, valid] of transitions) expect([value, validPageTransition(value)]).toEqual([value, valid])
})

test('places animations after the reveal lines, in steps and times', () => {
  const timeline = animationTimeline(
    slide([
      entry({ trigger: 'after' }),
      entry({ target: 'gone' }),
      entry({ delay: 100 }),
      entry({ trigger: 'with', delay: 200 }),
      entry({ trigger: 'after', effect: 'appear', duration: 3000, delay: 50 }),
      entry({ effect: 'appear', triggerObject: 'b' }),
      entry({ effect: 'appear', triggerObject: 'gone' }),
    ]),
    3,
  )
  // Three reveal lines take steps 1 to 3, so the first click that counts opens step 4. Its entry
  // runs from 100 to 600. `with` counts from that start, 100 + 200 = 300, and `after` from the
  // latest end, 800 + 50 = 850. `appear` takes no time, whatever its stored duration says.
  expect(timeline.entries.map(({ step, start, end }) => [step, start, end])).toEqual([
    [1, 0, 500],
    [4, 100, 600],
    [4, 300, 800],
    [4, 850, 850],
  ])
  // Entries with a trigger object are kept apart and add no step.
  expect(timeline).toMatchObject({ steps: 4, triggered: [{ triggerObject: 'b' }] })
  // Step 2 only reveals a line, so there is nothing to wait for.
  expect([1, 2, 4].map(step => animationDuration(timeline, step))).toEqual([500, 0, 850])
  expect(animationTimeline(slide([]), 3)).toEqual({ entries: [], steps: 3 })
  const many = Array.from({ length: 101 }, () => entry({}))
  // Step 1 comes before the first click, so 101 clicks would need 102 steps; one of them gets
  // none.
  expect(animationTimeline(slide(many)).steps).toBe(101)
})

test('what has not entered is hidden, what has left stays so', () => {
  // `a` is emphasised too early, enters at step 2 with an emphasis after it, and leaves at step 3;
  // `b` leaves at step 4.
  const timeline = animationTimeline(
    slide([
      entry({ phase: 'emphasis', effect: 'zoom', trigger: 'with' }),
      entry({}),
      entry({ trigger: 'after', phase: 'emphasis', effect: 'zoom' }),
      entry({ phase: 'exit' }),
      entry({ phase: 'exit', target: 'b' }),
    ]),
  )
  const at = (step: number, elapsed?: number) => Object.fromEntries(elementAnimationFrame(timeline, step, elapsed))
  // The emphasis of a hidden object does not show it.
  expect(at(1, 250)).toEqual({ a: { opacity: 0 } })
  expect(at(2, 0)).toEqual({ a: { opacity: 0 } })
  // Halfway through its 500 milliseconds the entrance has eased to 1 − 0.5³ = 0.875.
  expect(at(2, 250)).toEqual({ a: { opacity: 0.875 } })
  // The entrance ended at 500, so 750 is the middle of the emphasis, where the zoom is at its
  // widest.
  expect(at(2, 750)).toEqual({ a: { opacity: 1, scale: 1.25 } })
  // Without a time, the step is shown as it ends, with the emphasis gone again.
  expect(at(2)).toEqual({ a: { opacity: 1 } })
  // The exit mirrors the entrance: 1 − 0.875 = 0.125.
  expect(at(3, 250)).toEqual({ a: { opacity: 0.125 } })
  expect(at(4)).toEqual({ a: { opacity: 0 }, b: { opacity: 0 } })
})

test('running emphases on one object combine', () => {
  const emphasis = { phase: 'emphasis', trigger: 'with' } as const
  const timeline = animationTimeline(
    slide([
      entry({ ...emphasis, effect: 'zoom' }),
      entry({ ...emphasis, effect: 'zoom' }),
      entry({ ...emphasis, effect: 'spin' }),
      entry({ ...emphasis, effect: 'fade' }),
    ]),
  )
  const state = elementAnimationFrame(timeline, 1, 250).get('a')!
  // Scales multiply, 1.25 × 1.25, so a second zoom doesn't replace the first. Half a spin is π.
  expect(state.scale).toBeCloseTo(1.5625)
  expect(state.rotate).toBeCloseTo(Math.PI)
  expect(state.opacity).toBeCloseTo(0.42)
})

test('a clicked trigger object shows and hides', () => {
  const trigger = { effect: 'appear', triggerObject: 'b' } as const
  const timeline = animationTimeline(slide([entry(trigger), entry({ ...trigger, target: 'b', phase: 'exit' })]))
  expect(timeline.steps).toBe(1)
  // `a` waits hidden for its entrance even though no step will bring it; `b` needs no state before
  // it is clicked.
  expect(Object.fromEntries(elementAnimationFrame(timeline, 1))).toEqual({ a: { opacity: 0 } })
  // One click on `b` plays both entries that name it, so `a` appears while `b` goes.
  expect(Object.fromEntries(elementAnimationFrame(timeline, 1, 0, ['b']))).toEqual({
    a: { opacity: 1 },
    b: { opacity: 0 },
  })
})

let opened: PartPage
const open = () =>
  openPart('slides/slide-animation.ts', {
    html: '<div id="out"></div><div id="in"></div><canvas width="100" height="80"></canvas>',
    css: '#out, #in { position: absolute; width: 200px; height: 100px }',
  })
beforeAll(async () => {
  opened = await open()
})

test('applies a state about the middle of its box', async () => {
  // The corners of the inked part of a box of 40 by 20 at (10, 10).
  const inked = (states: (animation.AnimationState | undefined)[]) =>
    opened.page.evaluate(given => {
      const context = document.querySelector('canvas')!.getContext('2d', { willReadFrequently: true })!
      return given.map(state => {
        context.clearRect(0, 0, 100, 80)
        // The state changes the transform and the clip of the context, which would otherwise carry
        // over to the next state and to the clearing.
        context.save()
        part.transformAnimatedElement(context, state, 10, 10, 40, 20)
        context.fillRect(10, 10, 40, 20)
        context.restore()
        const { data } = context.getImageData(0, 0, 100, 80)
        // Every fourth byte is a pixel's opacity, and 100 by 80 pixels make 8000 of them.
        const points = Array.from({ length: 8000 }, (_, index) => index).filter(index => data[index * 4 + 3])
        const columns = points.map(index => index % 100)
        const rows = points.map(index => Math.floor(index / 100))
        // One is added on the right and at the bottom, so the numbers are edges of the box and not
        // its last pixels.
        return [Math.min(...columns), Math.min(...rows), Math.max(...columns) + 1, Math.max(...rows) + 1].join(' ')
      })
    }, states)
  // The middle of the box is (30, 20). Half the size gives 20 by 10 around it, and the shift by 20
  // and 5 then puts it at 40 to 60 and 20 to 30. A clip of 0.25 towards `r` shows the left 10 of
  // 40 pixels, one towards `l` the right 10.
  expect(
    await inked([
      undefined,
      { x: 20, y: 5, scale: 0.5 },
      { rotate: Math.PI / 2 },
      { clip: 0.25, direction: 'r' },
      { clip: 0.25, direction: 'l' },
      { clip: 0.5, direction: 'u' },
      { clip: 0.5, direction: 'd' },
    ]),
  ).toEqual(['10 10 50 30', '40 20 60 30', '20 0 40 40', '10 10 20 30', '40 10 50 30', '10 20 50 30', '10 10 50 20'])
})

test('paints an animation by the clock and decodes each picture once', async () => {
  const result = await opened.page.evaluate(async () => {
    const canvas = document.querySelector('canvas')!
    const frames: number[] = []
    const bitmaps = new Set<ImageBitmap>()
    const pixel = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve))
    const { completion } = part.playCanvasAnimation(canvas, {
      duration: 120,
      async paint(buffer, elapsed, bitmap) {
        frames.push(elapsed)
        // Each frame asks for the same blob; the set stays at one entry only if the same bitmap
        // comes back.
        bitmaps.add(await bitmap(pixel!))
        buffer.width = 100
        buffer.height = 80
        // The bar grows with the time and reaches the last column only at 120, so the pixel read
        // at the end proves that the final frame was shown.
        buffer.getContext('2d')!.fillRect(0, 0, (100 * elapsed) / 120, 80)
      },
    })
    await completion
    const last = canvas.getContext('2d')!.getImageData(99, 40, 1, 1).data[3]
    // A closed ImageBitmap has a width of 0, which is how the release is seen.
    return { frames, last, widths: [...bitmaps].map(({ width }) => width) }
  })
  expect(result.frames.length).toBeGreaterThan(1)
  expect(result.frames.at(-1)).toBe(120)
  // One decoded picture, released at the end.
  expect(result).toMatchObject({ last: 255, widths: [0] })
})

test('a cancelled animation shows no further frame, a failing one tells', async () => {
  const result = await opened.page.evaluate(async () => {
    const canvas = document.querySelector('canvas')!
    // The animation before this one left the canvas filled, which would look like a frame shown
    // after the cancel.
    canvas.getContext('2d')!.clearRect(0, 0, 100, 80)
    let finishPainting = () => {}
    const animation = part.playCanvasAnimation(canvas, {
      duration: 60_000,
      paint(buffer) {
        buffer.getContext('2d')!.fillRect(0, 0, 100, 80)
        // The promise leaves it to the test when the painting ends, here after the cancel.
        return new Promise<void>(resolve => {
          finishPainting = resolve
        })
      },
    })
    animation.cancel()
    finishPainting()
    // A cancelled animation still fulfils its completion, so whoever waits for it goes on without
    // an error.
    await animation.completion
    const shown = canvas.getContext('2d')!.getImageData(50, 40, 1, 1).data[3]

    const waiting = part.playCanvasAnimation(canvas, { duration: 60_000, paint() {} })
    // The animation would last a minute; the completion has to come with the cancel.
    setTimeout(() => waiting.cancel(), 20)
    await waiting.completion
    const failing = part.playCanvasAnimation(canvas, {
      duration: 100,
      paint() {
        throw new Error('No picture')
      },
    })
    // An error thrown while painting rejects the completion.
    const failure = await failing.completion.catch((error: Error) => error.message)
    return { shown, failure }
  })
  expect(result).toEqual({ shown: 0, failure: 'No picture' })
})

test('page transitions move both pages', async () => {
  const halfway = (type: string, direction?: string) =>
    opened.page.evaluate(
      ({ type, direction }) => {
        const [outgoing, incoming] = ['out', 'in'].map(id => document.getElementById(id)!)
        const transition = { type, direction, milliseconds: 1000 } as Parameters<typeof part.animatePageTransition>[2]
        const running = part.animatePageTransition(outgoing!, incoming!, transition)
        // Paused and set to 500 of 1000 milliseconds, the animations show their exact middle,
        // however slow the browser is.
        for (const each of running) {
          each.pause()
          each.currentTime = 500
        }
        const look = [outgoing!, incoming!].map(element => {
          const { transform, opacity, clipPath, filter } = getComputedStyle(element)
          return [transform, opacity, clipPath, filter].filter(value => value !== 'none').join(' ')
        })
        for (const each of running) each.cancel()
        const layer = incoming!.style.zIndex
        // The layer is an inline style, which cancelling an animation doesn't undo by itself. Left
        // there, it could be read as the result of the next transition.
        incoming!.style.zIndex = ''
        return [...look, layer]
      },
      { type, direction },
    )
  // The computed transform ends with the shift in pixels, and the 1 after it is the opacity. The
  // boxes are 200 by 100, so half a move is 100 across or 50 down.
  const shift = (x: number, y: number) => `matrix(1, 0, 0, 1, ${x}, ${y}) 1`
  // Without a direction the pages move to the left.
  expect(await halfway('push')).toEqual([shift(-100, 0), shift(100, 0), '5'])
  expect(await halfway('cover', 'd')).toEqual(['1', shift(0, -50), '5'])
  expect(await halfway('reveal', 'u')).toEqual([shift(0, -50), '1', ''])
  // The outgoing page is cut away from its left edge and uncovers the incoming one beneath it.
  expect(await halfway('wipe', 'r')).toEqual(['1 inset(0px 0px 0px 50%)', '1', ''])
  expect(await halfway('black')).toEqual(['1 brightness(0)', '1 brightness(0)', ''])
  expect(await halfway('zoom')).toEqual(['matrix(1.04, 0, 0, 1.04, 0, 0) 1', 'matrix(0.93, 0, 0, 0.93, 0, 0) 0.5', '5'])
  expect(await halfway('morph')).toEqual(['0.5', '1', ''])
})

test('nothing moves for whoever prefers it so', async () => {
  const { page } = opened
  await page.emulateMedia({ reducedMotion: 'reduce' })
  const count = await page.evaluate(
    () => part.animatePageTransition(document.body, document.body, { type: 'fade', milliseconds: 500 }).length,
  )
  // Put back because the page is shared with the other browser tests.
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  expect(count).toBe(0)
})

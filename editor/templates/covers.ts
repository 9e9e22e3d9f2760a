// The pictures of the templates. Each is drawn once, when its card comes near the visible part of the list.

import { atFirstSight } from '../../common/ui-actions.ts'
import { newSlide } from '../../slides/slide-geometry.ts'
import { drawAuthoredSlide } from '../../slides/slide-objects.ts'
import type { SlideTemplate } from '../../slides/slide-template-catalog.ts'
import { displayScale } from '../display-scale.ts'
import { loadArtwork, templateSlides } from '../template-pages.ts'

async function drawCover(canvas: HTMLCanvasElement, template: SlideTemplate): Promise<void> {
  const [cover] = templateSlides(template, await loadArtwork(template.image))
  await drawAuthoredSlide(canvas, cover!, displayScale(canvas))
}

/** Answers with the cover of a template, which is still empty. */
export function createTemplateCovers(list: HTMLElement): (template: SlideTemplate) => HTMLCanvasElement {
  const covers = new WeakMap<Element, SlideTemplate>()
  const sight = atFirstSight(
    target => {
      const canvas = target as HTMLCanvasElement
      const template = covers.get(canvas)!
      drawCover(canvas, template)
        .catch(() => drawAuthoredSlide(canvas, newSlide(template.title), displayScale(canvas)))
        // The title stands below the cover too.
        .catch(() => {})
    },
    { root: list, rootMargin: '150px' },
  )
  return template => {
    const canvas = document.createElement('canvas')
    canvas.className = 'slide-template-cover'
    canvas.ariaHidden = 'true'
    covers.set(canvas, template)
    sight.observe(canvas)
    return canvas
  }
}

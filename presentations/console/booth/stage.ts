// The large preview of the booth: the chosen page at its step, with what can be clicked on it.

import type { PresentationState } from '../../../common/frames/presentation.ts'
import { $, element } from '../../../common/ui-actions.ts'
import { mediaAt, renderSlideLinks } from '../../presentations.ts'
import { paintBooth } from '../paint-booth.ts'

interface StageOptions {
  /** Still the chosen page and step. */
  isCurrent(state: PresentationState): boolean
  canAdvance(state: PresentationState): boolean
  advance(): void
  follow(flowPageId: string): void
  trigger(id: string): void
  playMedia(): void
  failed(): void
}

/** The notice banner lies in the same preview, and stays. */
export function createBoothStage(options: StageOptions): (state: PresentationState, label: string) => Promise<void> {
  const preview = $('#booth-preview')
  let shown: HTMLElement | undefined

  return async (state, label) => {
    const frame = element('div', 'booth-page')
    const canvas = element('canvas')
    canvas.role = 'img'
    canvas.ariaLabel = label
    frame.append(canvas)
    try {
      const slide = await paintBooth(canvas, state, 1)
      if (!options.isCurrent(state)) return
      preview.style.setProperty('--projection-ratio', String(canvas.width / canvas.height))
      if (options.canAdvance(state)) {
        canvas.classList.add('can-advance')
        canvas.addEventListener('click', options.advance)
      }
      const media = slide && mediaAt(slide, 0)
      renderSlideLinks(
        frame,
        canvas,
        slide,
        options.follow,
        media?.clickToPlay && media.type === 'video' ? { media, play: options.playMedia } : undefined,
        options.trigger,
        true,
      )
      // Until then the page before stands, so that stepping never shows a gap.
      shown?.remove()
      shown = frame
      preview.prepend(frame)
    } catch {
      if (!options.isCurrent(state)) return
      // The page before would stand under the label of this one.
      shown?.remove()
      shown = undefined
      options.failed()
    }
  }
}

// The large preview of the booth: the chosen page at its step, with what can be clicked on it.

import { samePage } from '../../../common/deck-records.ts'
import type { PresentationFrame } from '../../../common/frames/presentation.ts'
import { drawn } from '../../../common/signals.ts'
import { $, element } from '../../../common/ui-actions.ts'
import { presentationStep } from '../../../slides/sermon-outline.ts'
import { createPictureCache } from '../../../slides/slide-animation.ts'
import type { SlideCanvas } from '../../../slides/slide-objects.ts'
import { mediaAt, readStoredPage, renderSlideLinks } from '../../pages.ts'
import { type PageSource, paintBooth, showPicture } from '../paint-booth.ts'
import { targetText } from './labels.ts'
import type { Shown } from './shown.ts'

interface PreviewOptions {
  advance(): void
  follow(flowPageId: string): void
  trigger(id: string): void
  playMedia(): void
  failed(): void
}

interface BoothPreview {
  /** The picture stays; what further steps would need goes. */
  release(): void
}

/** The notice banner lies in the same preview, and stays. */
export function setupBoothPreview({ chosen, outlineOf }: Shown, options: PreviewOptions): BoothPreview {
  const preview = $('#booth-preview')
  let shown: { frame: HTMLElement; canvas: HTMLCanvasElement; picture: SlideCanvas } | undefined
  /** The picture before the one that stands: a new canvas of its size takes longer than drawing a page. */
  let spare: SlideCanvas | undefined
  /** Of the page that was drawn last. */
  let source: (PageSource & { state: PresentationFrame; release(): void }) | undefined

  function release(): void {
    source?.release()
    source = undefined
  }

  function sourceOf(state: PresentationFrame): PageSource {
    if (source && samePage(source.state, state)) return source
    release()
    const pictures = createPictureCache()
    source = { state, page: readStoredPage(state), bitmap: pictures.bitmap, release: () => void pictures.release() }
    return source
  }

  new ResizeObserver(() => {
    if (shown) showPicture(shown.picture, shown.canvas)
  }).observe(preview)

  async function draw(state: PresentationFrame, label: string): Promise<void> {
    const isCurrent = () => chosen() === state
    const frame = element('div', 'booth-page')
    const picture = spare ?? element('canvas')
    spare = undefined
    const canvas = element('canvas')
    canvas.role = 'img'
    canvas.ariaLabel = label
    frame.append(canvas)
    try {
      const slide = await paintBooth(picture, state, 1, sourceOf(state))
      if (!isCurrent()) {
        spare ??= picture
        return
      }
      preview.style.setProperty('--projection-ratio', String(picture.width / picture.height))
      const { step, count } = presentationStep(state)
      const canAdvance = step < count
      canvas.classList.toggle('can-advance', canAdvance)
      canvas.onclick = canAdvance ? options.advance : null
      const media = slide && mediaAt(slide, 0)
      renderSlideLinks(
        frame,
        picture,
        slide,
        options.follow,
        media?.clickToPlay && media.type === 'video' ? { media, play: options.playMedia } : undefined,
        options.trigger,
        true,
      )
      // Until then the page before stands, so that stepping never shows a gap.
      shown?.frame.remove()
      spare ??= shown?.picture
      shown = { frame, canvas, picture }
      preview.prepend(frame)
      showPicture(picture, canvas)
    } catch {
      if (!isCurrent()) return
      release()
      // The page before would stand under the label of this one.
      shown?.frame.remove()
      shown = undefined
      options.failed()
    }
  }

  drawn(() => {
    const state = chosen()
    if (state) void draw(state, targetText(state, outlineOf(state.page)?.title))
  })
  return { release }
}

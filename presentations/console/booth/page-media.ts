// The film or sound of the chosen page: on the screens while they show the page, else played here beforehand.

import type { LiveSlide } from '../../../common/frames/live-state.ts'
import type { PresentationFrame, SlideMediaState } from '../../../common/frames/presentation.ts'
import { t } from '../../../common/i18n.ts'
import { drawn } from '../../../common/signals.ts'
import type { PresentationOutlineSlide } from '../../../common/storage-types.ts'
import { $, element, writeHidden, writeText } from '../../../common/ui-actions.ts'
import { pageMediaPosition, releasePresentation, renderPresentation } from '../../pages.ts'

/**
 * Plays, pauses and picks the media of the chosen page along one of two paths. While `output()`
 * gives a live frame, the button and the list only pass a new media state to `control`. Otherwise
 * `toggle` builds a stage inside the preview and plays the video or audio element found there.
 * Both paths take the media index from the value of the list. `refresh` brings the list and the
 * button in line with the path in force, and drops the local stage as soon as a live frame is
 * there.
 */
interface PageMediaOptions {
  selected(): PresentationFrame | undefined
  page(): PresentationOutlineSlide | undefined
  /** The live frame, while it shows the chosen page. */
  output(): LiveSlide | undefined
  control(live: LiveSlide, media: SlideMediaState): void
  report(message: string): void
}

export interface BoothMedia {
  toggle(): Promise<void>
  /** Of the page's media, as the frame carries it. */
  index(): number | undefined
  release(): void
}

export function createBoothMedia({ selected, page, output, control, report }: PageMediaOptions): BoothMedia {
  const preview = $('#booth-preview')
  const choice = $<HTMLSelectElement>('#booth-media-choice')
  const play = $('#booth-media-play')
  /** The stage on which the media plays here alone. */
  let stage: HTMLElement | undefined
  let isOpening = false
  /** The page whose media the list offers. */
  let offered: PresentationFrame | undefined

  const items = () => page()?.mediaItems ?? []
  const player = () => stage?.querySelector<HTMLMediaElement>('video, audio') ?? undefined

  // The flag of the chosen item wins, even when it is false; the page's own flag counts only where
  // the item has none. An empty list reads as item 0.
  const waitsForClick = (): boolean => items()[Number(choice.value)]?.clickToPlay ?? page()?.clickToPlay ?? false

  // Also calls off an opening under way: `openStage` finds after its wait that `stage` is no
  // longer its own. Clearing `isOpening` lets the next press open a new stage at once.
  function release(): void {
    if (!stage) return
    releasePresentation(stage)
    stage.remove()
    stage = undefined
    isOpening = false
  }

  function isPlaying(live: LiveSlide | undefined): boolean {
    // Media that waits for a click counts as paused until it is triggered, so the first press
    // sends `mediaPlaying: true`.
    if (live) return live.mediaPlaying === true && (!waitsForClick() || live.mediaTriggered === true)
    const local = player()
    return local !== undefined && !local.paused && !local.ended
  }

  function refresh(): void {
    const live = output()
    writeHidden($('#booth-media-controls'), !page()?.hasMedia)
    if (!page()?.hasMedia) return
    if (live) {
      release()
      const index = String(live.mediaIndex ?? 0)
      // The list follows the screens. Setting the value by script fires no change event, so
      // nothing is sent back.
      if (choice.value !== index) choice.value = index
    }
    const hotspot = preview.querySelector<HTMLElement>('[data-slide-action="media"]')
    if (hotspot) writeHidden(hotspot, stage !== undefined)
    const labels = live ? ['暂停上屏媒体', '播放上屏媒体'] : ['暂停预播', '预播媒体']
    writeText(play, t(labels[isPlaying(live) ? 0 : 1]!))
  }

  /** The frame's clock runs from the moment of its page. */
  const liveTime = (live: LiveSlide): number => (waitsForClick() && !live.mediaTriggered ? 0 : pageMediaPosition(live))

  /** Answers whether it is still wanted by then. */
  async function openStage(state: PresentationFrame): Promise<boolean> {
    const own = element('div', 'stage booth-media-stage')
    stage = own
    isOpening = true
    preview.append(own)
    const chosen = { ...state, mediaIndex: Number(choice.value) }
    const isReady = await renderPresentation(own, chosen, { preview: true, localPlayback: true }).catch(() => false)
    // The stage was released or replaced during the wait. `isOpening` may now belong to a newer
    // opening and is left alone.
    if (stage !== own) return false
    isOpening = false
    // A failed drawing still ends in `true`: without a stage `player()` finds nothing, and
    // `toggle` reports the failure.
    if (!isReady) release()
    for (const event of ['play', 'pause', 'ended']) player()?.addEventListener(event, refresh)
    return true
  }

  async function toggle(): Promise<void> {
    const state = selected()
    const live = output()
    if (live) {
      control(live, {
        mediaPlaying: !isPlaying(live),
        mediaTime: liveTime(live),
        mediaStartedAt: Date.now(),
        mediaTriggered: true,
      })
      return refresh()
    }
    if (!state || isOpening) return
    // The output is asked again after the wait, because the page may have gone live meanwhile and
    // must not start playing here too.
    if (!stage && (!(await openStage(state)) || output())) return
    const local = player()
    if (!local) return report(t('无法播放此媒体。'))
    if (!local.paused && !local.ended) local.pause()
    else {
      if (local.ended) local.currentTime = 0
      await local.play().catch(() => report(t('无法播放此媒体。')))
    }
    refresh()
  }

  play.addEventListener('click', () => void toggle())
  choice.addEventListener('change', () => {
    // The local stage still holds the item chosen before. On the screens the new item begins
    // paused, at 0 and untriggered, so choosing never starts it.
    release()
    const live = output()
    if (live) {
      control(live, {
        mediaIndex: Number(choice.value),
        mediaPlaying: false,
        mediaTime: 0,
        mediaTriggered: false,
        mediaStartedAt: Date.now(),
      })
    }
    refresh()
  })

  /** Another page has been chosen. */
  function offerItems(): void {
    offered = selected()
    if (!offered) return
    release()
    choice.replaceChildren(
      ...items().map(
        ({ name, type }, index) => new Option(name || t(type === 'video' ? '视频' : '音频'), String(index)),
      ),
    )
    writeHidden(choice, items().length < 2)
  }

  for (const draw of [offerItems, refresh]) drawn(draw)
  return {
    toggle,
    // Index 0 comes out as undefined, as does a list that still belongs to another page; the
    // second item gives 1.
    index: () => (offered === selected() && Number(choice.value)) || undefined,
    release,
  }
}

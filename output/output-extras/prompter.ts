// The speaker's notes on the speaker display, scrolled by the console's orders or by hand. An order names
// the page and the frame it was meant for, so that one that comes late moves nothing.

import type { FrameMarks, LiveState } from '../../common/frames/live-state.ts'
import { t } from '../../common/i18n.ts'
import { element } from '../../common/ui-actions.ts'
import { extrasChannel, type PrompterControl, prompterControlKey, prompterRates } from './settings.ts'

const pixelsPerSecond = 42
/** A stalled frame must not make the text jump. */
const longestFrameMs = 50
const pageShare = 0.65

/** The live state, or the slide that an inserted passage interrupts. */
export type PrompterSource = LiveState | (NonNullable<FrameMarks['stagePrompter']> & PrompterMarks)
type PrompterMarks = Pick<LiveState, 'frameId' | 'assistantInterruption'>

export function prompterSource(live: LiveState | null | undefined): PrompterSource | undefined {
  if (!live) return undefined
  const { stagePrompter, assistantInterruption, frameId } = live
  return stagePrompter && assistantInterruption ? { ...stagePrompter, frameId, assistantInterruption } : live
}

/** Names the page that a prompter shows; empty for anything without speaker notes of its own. */
export function prompterPage(source: PrompterSource | undefined): string {
  if (source?.kind !== 'presentation' || !source.revision) return ''
  return JSON.stringify([source.deckId, source.revision, source.page])
}

export interface Prompter {
  region: HTMLElement
  /** Takes the source before its texts are read. */
  prepare(source: PrompterSource | undefined): void
  render(source: PrompterSource | undefined, script: string): void
}

export function createPrompter(): Prompter {
  const region = element('section', 'role-prompter')
  region.ariaLabel = t('讲员稿')
  region.tabIndex = 0
  region.hidden = true
  let page = ''
  let frameId: string | undefined
  let interrupted = false
  let rate = 1
  let animation = 0

  const pause = () => {
    cancelAnimationFrame(animation)
    animation = 0
  }
  const play = () => {
    if (animation) return
    let position = region.scrollTop
    let last: number | undefined
    const advance = (now: number) => {
      if (last !== undefined) position += (Math.min(now - last, longestFrameMs) / 1000) * pixelsPerSecond * rate
      last = now
      const end = region.scrollHeight - region.clientHeight
      region.scrollTop = Math.min(position, end)
      animation = position < end ? requestAnimationFrame(advance) : 0
    }
    animation = requestAnimationFrame(advance)
  }

  for (const byHand of ['wheel', 'pointerdown', 'keydown']) {
    region.addEventListener(byHand, pause, { passive: true })
  }
  extrasChannel?.addEventListener('message', ({ data }: MessageEvent<Partial<PrompterControl> | null>) => {
    if (data?.key !== prompterControlKey || region.hidden || data.page !== page || data.frameId !== frameId) return
    rate = prompterRates.find(known => known === data.rate) ?? rate
    if (data.action === 'play') play()
    else if (data.action !== 'speed') pause()
    if (data.action === 'up' || data.action === 'down') {
      region.scrollTop += (data.action === 'up' ? -pageShare : pageShare) * region.clientHeight
    }
  })

  return {
    region,
    prepare(source) {
      const interrupts = Boolean(source?.assistantInterruption)
      if (prompterPage(source) !== page || interrupts !== interrupted) pause()
      interrupted = interrupts
      frameId = source?.frameId
    },
    render(source, script) {
      const nextPage = script ? prompterPage(source) : ''
      region.hidden = !nextPage
      if (nextPage === page && region.textContent === script) return
      pause()
      page = nextPage
      region.textContent = script
      region.scrollTop = 0
    },
  }
}

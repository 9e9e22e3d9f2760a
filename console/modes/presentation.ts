// The slide preview: the page that the presentation controls have selected, or the one on air.

import type { LiveState } from '../../common/frames/live-state.ts'
import type { PresentationState, SlideMediaState } from '../../common/frames/presentation.ts'
import { t } from '../../common/i18n.ts'
import { publish } from '../../output/delivery.ts'
import { type PresentationRenderOptions, renderPresentation } from '../../presentations/presentations.ts'
import { operations } from '../operations.ts'
import { isProjectorOpen, shell } from '../shell-state.ts'
import { activateLiveSlideTrigger } from '../slide-requests.ts'
import { showsSlide } from './matching.ts'

type LiveSlide = LiveState & PresentationState

export const slideIsLive = (): boolean => showsSlide(shell.live, shell.presentation?.current())

/** The live frame, while the preview shows it and the output is open. */
const slideOnAir = (): LiveSlide | undefined =>
  slideIsLive() && isProjectorOpen() ? (shell.live as LiveSlide) : undefined

/** A media command of the page acts on the frame on air only while that frame still shows the same medium. */
function runMediaCommand(state: PresentationState, payload: unknown): void {
  const { live } = shell
  const isSameMedium =
    live?.kind === 'presentation' &&
    live.deckId === state.deckId &&
    live.page === state.page &&
    live.revision === state.revision &&
    (live.step ?? 1) === (state.step ?? 1) &&
    (live.mediaIndex ?? 0) === (state.mediaIndex ?? 0)
  if (isSameMedium) publish({ ...live, ...(payload as SlideMediaState) })
}

const callbacks: PresentationRenderOptions = {
  navigate: (state, target) => shell.presentation?.followSlideLink(state, target, slideOnAir() !== undefined),
  activateTrigger: (state, id) => {
    const onAir = slideOnAir()
    if (onAir) void activateLiveSlideTrigger(onAir, id)
    else shell.presentation?.activateTrigger(state, id)
  },
  command: runMediaCommand,
}

/** The latest full render; an older one that settles later says nothing about the preview. */
let latest: Promise<boolean> | undefined
let shownState = ''

export interface SlideCaption {
  caption: string
  page: string
  count: string
}

/** Draws the preview and answers what is written about it; the outcome comes with `settled`. */
export function renderSlidePreview(stage: HTMLElement, settled: (page: string, failed: boolean) => void): SlideCaption {
  const current = shell.presentation?.current()
  const onAir = slideOnAir()
  const state = onAir ?? current
  const key = state ? JSON.stringify([state.deckId, state.revision, state.page, state.step]) : ''
  if (key !== shownState) shell.preview.presentationReady = false
  shownState = key
  const page = state ? t('{0} / {1} 页', [state.page, state.pages]) : t('暂无文件')
  const render = renderPresentation(stage, state, { preview: true, onAir: onAir !== undefined, ...callbacks })
  latest = render
  const settle = (isReady: boolean) => {
    if (latest !== render || shell.mode !== 'presentation') return
    shell.preview.presentationReady = isReady
    const count = state?.revealCounts?.[state.page - 1] ?? 1
    const steps = count > 1 ? ` · ${t('{0} / {1} 项', [state?.step ?? 1, count])}` : ''
    if (state) settled(isReady ? page + steps : t('无法读取幻灯片'), !isReady)
    operations.updatePushAvailability()
    operations.renderLiveStatus()
  }
  render.then(settle, () => settle(false))
  return {
    caption: state?.title || t('请选择演示文件'),
    page,
    count: state ? `${state.page} / ${state.pages}` : '—',
  }
}

/** The heartbeat's redraw keeps the callbacks that the last full render gave an unchanged slide. */
export function redrawSlide(stage: HTMLElement): void {
  const onAir = slideOnAir()
  void renderPresentation(stage, onAir ?? shell.presentation?.current(), {
    preview: true,
    onAir: onAir !== undefined,
  }).catch(() => {})
}

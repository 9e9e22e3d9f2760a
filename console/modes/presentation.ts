// The slide preview: the page that the presentation controls have selected, or the one on air.

import type { Frame, LiveSlide } from '../../common/frames/live-state.ts'
import type { PresentationState, SlideMediaState } from '../../common/frames/presentation.ts'
import { t } from '../../common/i18n.ts'
import { $, writeText } from '../../common/ui-actions.ts'
import { publish } from '../../output/delivery.ts'
import { screens } from '../../output/screens.ts'
import {
  type PresentationRenderOptions,
  releasePresentation,
  renderPresentation,
} from '../../presentations/presentations.ts'
import { redrawStatus } from '../redraw.ts'
import { shell } from '../shell-state.ts'
import { activateLiveSlideTrigger } from '../slide-triggers.ts'
import { titleLibrary, writeCaption, writePage } from './headings.ts'
import { showsSlide } from './matching.ts'
import type { Mode } from './mode.ts'

const slideIsLive = (): boolean => showsSlide(screens.shown(), shell.presentation?.current())

/** What is on the screens, when the preview shows it. */
const slideOnAir = (): LiveSlide | undefined => (slideIsLive() ? (screens.shown() as LiveSlide) : undefined)

/** A media command of the page acts on the frame on air only while that frame still shows the same medium. */
export function runMediaCommand(state: PresentationState, media: SlideMediaState): void {
  const sent = screens.sent()
  if (sent?.kind !== 'presentation' || !showsSlide(sent, state)) return
  if ((sent.mediaIndex ?? 0) === (state.mediaIndex ?? 0)) publish({ ...sent, ...media })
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

function drawSlide(stage: HTMLElement): void {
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
    if (state) writePage(isReady ? page + steps : t('无法读取幻灯片'), !isReady)
    redrawStatus()
  }
  render.then(settle, () => settle(false))
  writeCaption(state?.title || t('请选择演示文件'))
  writePage(page)
  writeText($('#selection-count'), state ? `${state.page} / ${state.pages}` : '—')
}

/** The heartbeat's redraw. */
function redrawSlide(stage: HTMLElement): void {
  const onAir = slideOnAir()
  renderPresentation(stage, onAir ?? shell.presentation?.current(), {
    preview: true,
    onAir: onAir !== undefined,
    ...callbacks,
  })
    .then(isReady => {
      // A page that failed before stands now.
      if (isReady && !shell.preview.presentationReady && shell.mode === 'presentation') drawSlide(stage)
    })
    .catch(() => {})
}

const isSelected = (frame: Frame): boolean =>
  shell.mode === 'presentation' && JSON.stringify(shell.presentation?.current()) === JSON.stringify(frame)

export const presentation: Mode = {
  icon: 'slides',
  panes: ['presentation-library'],
  title: '播放控制',
  pushLabel: '上屏',
  open() {
    titleLibrary(t('文档库'), 'PPT')
    shell.presentation?.enter()
    return false
  },
  restore(live, { enter }) {
    if (live.kind !== 'presentation' || live.quickUse) return false
    enter()
    shell.presentation?.select(live)
    return true
  },
  draw: drawSlide,
  // The sound of a slide on air plays on.
  release: stage => releasePresentation(stage, { preserveAudio: true }),
  tick: redrawSlide,
  isLive: slideIsLive,
  isReady: () => shell.preview.presentationReady,
  frame: () => shell.presentation?.current(),
  async prepare(frame) {
    await shell.liveAssistant?.prepareDocument(frame as PresentationState)
    return frame
  },
  delivered(frame) {
    if (isSelected(frame)) shell.presentation?.enterBroadcast()
  },
}

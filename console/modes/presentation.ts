// The slide preview: the page that the presentation controls have selected, or the live one.

import type { Frame, LiveSlide } from '../../common/frames/live-state.ts'
import type { PresentationFrame, SlideMediaState } from '../../common/frames/presentation.ts'
import { t } from '../../common/i18n.ts'
import { $, writeText } from '../../common/ui-actions.ts'
import { publish } from '../../output/delivery.ts'
import { screens } from '../../output/screens.ts'
import { type PresentationRenderOptions, releasePresentation, renderPresentation } from '../../presentations/pages.ts'
import { activateLiveSlideTrigger } from '../slide-triggers.ts'
import { consoleState } from '../state.ts'
import { titleLibrary, writePage } from './headings.ts'
import { showsSlide } from './matching.ts'
import type { Mode, Push } from './mode.ts'
import { createOutcomes } from './outcome.ts'

/** What people see, when the preview shows it. */
function liveSlide(): LiveSlide | undefined {
  const shown = screens.shown()
  return showsSlide(shown, consoleState.presentation.current()) ? (shown as LiveSlide) : undefined
}

/** A media command of the page acts on the live frame only while that frame still shows the same medium. */
export function runMediaCommand(state: PresentationFrame, media: SlideMediaState): void {
  const sent = screens.sent()
  if (sent?.kind !== 'presentation' || !showsSlide(sent, state)) return
  if ((sent.mediaIndex ?? 0) === (state.mediaIndex ?? 0)) publish({ ...sent, ...media })
}

const callbacks: PresentationRenderOptions = {
  navigate: (state, target) => consoleState.presentation.followSlideLink(state, target, liveSlide() !== undefined),
  activateTrigger: (state, id) => {
    const live = liveSlide()
    if (live) void activateLiveSlideTrigger(live, id)
    else consoleState.presentation.activateTrigger(state, id)
  },
  command: runMediaCommand,
}

const pictures = createOutcomes()

/** What the preview shows: the page on the screens while it is the chosen one. */
const previewedSlide = () => liveSlide() ?? consoleState.presentation.current()

const slideKey = ({ deckId, revision, page, step }: PresentationFrame): string =>
  JSON.stringify([deckId, revision, page, step])

const outcomeOf = (state: PresentationFrame | undefined) => (state ? pictures.of(slideKey(state)) : 'loading')

function drawSlide(stage: HTMLElement): void {
  const state = previewedSlide()
  const render = renderPresentation(stage, state, { preview: true, onAir: liveSlide() !== undefined, ...callbacks })
  if (state) pictures.follow(slideKey(state), render)
}

function writeLines(): void {
  const state = previewedSlide()
  writeText($('#selection-count'), state ? `${state.page} / ${state.pages}` : '—')
  const outcome = outcomeOf(state)
  if (!state) writePage(t('暂无文件'))
  else if (outcome === 'failed') writePage(t('无法读取幻灯片'), true)
  else {
    const count = state.revealCounts?.[state.page - 1] ?? 1
    const steps = count > 1 ? ` · ${t('{0} / {1} 项', [state.step ?? 1, count])}` : ''
    writePage(t('{0} / {1} 页', [state.page, state.pages]) + steps)
  }
}

const isSelected = (frame: Frame): boolean =>
  consoleState.mode === 'presentation' && JSON.stringify(consoleState.presentation.current()) === JSON.stringify(frame)

/** The page, once the running list has taken its document. */
export async function preparedPage(page: PresentationFrame): Promise<PresentationFrame> {
  await consoleState.liveAssistant.prepareDocument(page)
  return page
}

function pushPage(): Push | undefined {
  const frame = consoleState.presentation.current()
  if (!frame) return undefined
  return {
    frame,
    prepare: () => preparedPage(frame),
    delivered() {
      if (isSelected(frame)) consoleState.presentation.enterBroadcast()
    },
  }
}

export const presentation: Mode = {
  icon: 'slides',
  panes: ['presentation-library'],
  title: '播放控制',
  pushLabel: '上屏',
  open() {
    titleLibrary(t('文档库'), 'PPT')
    consoleState.presentation.enter()
  },
  find(live) {
    if (live.kind !== 'presentation' || live.quickUse) return undefined
    return () => {
      consoleState.presentation.select(live)
      return true
    }
  },
  caption: () => previewedSlide()?.title || t('请选择演示文件'),
  draw: drawSlide,
  writeLines,
  // The sound of a live slide plays on.
  release: stage => releasePresentation(stage, { preserveAudio: true }),
  // Retries a page that could not be read.
  tick: drawSlide,
  isLive: () => showsSlide(screens.live(), consoleState.presentation.current()),
  isReady: () => outcomeOf(previewedSlide()) === 'ready',
  push: pushPage,
}

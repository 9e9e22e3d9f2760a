// The hymn preview: the current song as the live controls would send it.

import type { HymnFrame } from '../../common/frames/hymn.ts'
import { t } from '../../common/i18n.ts'
import { clampScoreWidth, clampTextZoom, renderHymnStage, renderStage } from '../../output/stage.ts'
import { operations } from '../operations.ts'
import { shell } from '../shell-state.ts'
import { showsHymn } from './matching.ts'
import { previewReadingScroll } from './scripture.ts'

export const previewedHymn = (): HymnFrame | undefined => shell.hymnLive?.decorate(shell.hymnWorkspace?.current())

export const hymnIsLive = (): boolean => showsHymn(shell.live, previewedHymn())

const liveHymn = (): HymnFrame | undefined => (hymnIsLive() ? (shell.live as HymnFrame) : undefined)

export const hymnSections = (hymn: HymnFrame | undefined) => hymn?.sections ?? hymn?.slides ?? []

/** A song without lyric lines shows the pages of its score. */
export const isScore = (hymn: HymnFrame | undefined): boolean => {
  const first = hymnSections(hymn)[0]
  return first !== undefined && !('lines' in first)
}

/** Size of lyrics and width of scores: the screens' while the song is live, else the console's. */
export function hymnSizes(live = liveHymn()): { textZoom: number; scoreWidth: number } {
  const { textZoom, scoreWidth } = live ?? shell.preview
  return { textZoom: clampTextZoom(textZoom), scoreWidth: clampScoreWidth(scoreWidth) }
}

export function hymnPushState(): HymnFrame | undefined {
  const hymn = previewedHymn()
  return hymn && { ...hymn, scroll: previewReadingScroll(hymnIsLive()), ...hymnSizes() }
}

/** The score that is loading or has loaded; only its own outcome changes the state of the preview. */
let shownScore: { key: string } | undefined

export function forgetHymnPreview(): void {
  shownScore = undefined
  shell.preview.hymnStatus = undefined
}

/** Draws the preview and answers its caption. */
export function renderHymnPreview(stage: HTMLElement, retry: boolean): string {
  const hymn = previewedHymn()
  if (!hymn) {
    forgetHymnPreview()
    renderStage(stage, undefined)
    return t('请先选择诗歌')
  }
  const live = liveHymn()
  const rendered = renderHymnStage(stage, { ...hymn, ...hymnSizes(live), scroll: live?.scroll }, { retry })
  if (isScore(hymn)) followScore(hymn, rendered, retry)
  else {
    shownScore = undefined
    shell.preview.hymnStatus = 'ready'
  }
  return hymn.title
}

function followScore({ songId, songRevision, format, ...hymn }: HymnFrame, rendered: Promise<boolean>, retry: boolean) {
  const key = JSON.stringify([songId, songRevision, format, hymn.sections ?? hymn.slides])
  if (shownScore?.key === key && !retry) return
  const score = { key }
  shownScore = score
  shell.preview.hymnStatus = 'loading'
  const settle = (isReady: boolean) => {
    if (shownScore !== score) return
    shell.preview.hymnStatus = isReady ? 'ready' : 'failed'
    operations.renderPreview()
  }
  rendered.then(settle, () => settle(false))
}

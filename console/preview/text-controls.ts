// Size and scroll position of the previewed text. While the preview shows the live frame they move the screens.

import type { LiveState } from '../../common/frames/live-state.ts'
import { t } from '../../common/i18n.ts'
import { readLocal } from '../../common/storage.ts'
import { $, setFeedback, writeHidden, writeText } from '../../common/ui-actions.ts'
import { publish } from '../../output/delivery.ts'
import { changeLive } from '../../output/live-store.ts'
import { screens } from '../../output/screens.ts'
import { surroundings } from '../../output/surroundings.ts'
import { panelState } from '../../scripture/panel-state.ts'
import { passageIsLive, passageReady } from '../../scripture/preview.ts'
import {
  clampScoreWidth,
  clampTextZoom,
  hiddenText,
  readStageScroll,
  saveStageScroll,
  scoreWidths,
  stageViewport,
  textZooms,
} from '../../stage/stage.ts'
import { hymnIsLive, hymnSections, hymnSizes, hymnStatus, isScore, previewedHymn } from '../modes/hymns.ts'
import { modes } from '../modes/index.ts'
import { passageZoom } from '../modes/scripture.ts'
import { consoleState } from '../state.ts'

/** Of the height of the preview: the last lines are seen again at its top. */
const scrollShare = 0.72
/**
 * Under these keys `keepZoom` writes a JSON number and `readSavedZooms` reads it back. Renaming
 * one loses the size that operators have saved.
 */
const hymnZoomKey = 'hanxing-hymn-text-zoom-v1'
const scriptureZoomKey = 'hanxing-scripture-zoom-v1'

/** The words for what is sized. Whole phrases, since languages join them in different ways. */
const zoomWords = {
  scripture: { group: '经文缩放', smaller: '缩小经文', larger: '放大经文' },
  lyrics: { group: '歌词缩放', smaller: '缩小歌词', larger: '放大歌词' },
  score: { group: '歌谱缩放', smaller: '缩小歌谱', larger: '放大歌谱' },
}
/**
 * The keys are the two modes whose preview is text; `renderScrollNavigation` looks up the words by
 * mode.
 */
const scrollWords = {
  bible: { up: '向上滚动经文', down: '向下滚动经文' },
  hymns: { up: '向上滚动诗歌', down: '向下滚动诗歌' },
}

/**
 * All numbers are percentages. `field` is the property of the live frame that a new value is
 * written to.
 */
interface ZoomControl {
  words: { group: string; smaller: string; larger: string }
  field: 'textZoom' | 'scoreWidth'
  value: number
  min: number
  max: number
}

/** What the zoom buttons act on; nothing while the preview has no text. */
function zoomControl(): ZoomControl | undefined {
  const text = { field: 'textZoom', min: textZooms.min, max: textZooms.max } as const
  if (consoleState.mode === 'bible') {
    return passageReady() ? { words: zoomWords.scripture, ...text, value: passageZoom() } : undefined
  }
  // Undefined in the other modes and until the hymn is ready. It then has no sections, so the next
  // line ends without a control.
  const hymn = consoleState.mode === 'hymns' && hymnStatus() === 'ready' ? previewedHymn() : undefined
  if (!hymnSections(hymn).length) return undefined
  const { textZoom, scoreWidth } = hymnSizes()
  if (!isScore(hymn)) return { words: zoomWords.lyrics, ...text, value: textZoom }
  return { words: zoomWords.score, field: 'scoreWidth', min: scoreWidths.min, max: scoreWidths.max, value: scoreWidth }
}

export function renderZoom(): void {
  const control = zoomControl()
  const group = $('#preview-zoom')
  writeHidden(group, !control)
  if (!control) return
  const { words, field, value, min, max } = control
  group.setAttribute('aria-label', t(words.group))
  const output = $('#score-zoom-value')
  writeText(output, `${value}%`)
  output.title = field === 'scoreWidth' ? t('谱面宽度') : t('投影字号')
  labelButton('#score-zoom-out', t(words.smaller), value <= min)
  labelButton('#score-zoom-in', t(words.larger), value >= max)
}

function labelButton(selector: string, label: string, isAtEnd: boolean): void {
  const button = $<HTMLButtonElement>(selector)
  button.title = label
  button.setAttribute('aria-label', label)
  button.disabled = isAtEnd
}

/**
 * Publishes before it keeps the new size, so a preview that shows the live frame never takes a
 * size that the screens were refused.
 */
export function changeProjectionZoom(direction: 1 | -1): void {
  const control = zoomControl()
  if (!control) return
  const isWidth = control.field === 'scoreWidth'
  // Text goes in steps of 10, a score's width in steps of 5: text at 100 becomes 110. At a limit
  // the clamped value equals the old one, and nothing is sent or saved.
  const value = isWidth ? clampScoreWidth(control.value + direction * 5) : clampTextZoom(control.value + direction * 10)
  if (value === control.value) return
  // `zoomControl` returned something, so the mode is either `bible` or `hymns`.
  const isLive = consoleState.mode === 'bible' ? passageIsLive() : hymnIsLive()
  // The cast is needed because TypeScript can't match a computed key to one kind of frame.
  if (isLive && !publish({ ...screens.live(), [control.field]: value } as LiveState)) return
  keepZoom(isWidth, value)
}

/** The width of a score is for this day's picture; the size of text is the operator's habit. */
function keepZoom(isWidth: boolean, value: number): void {
  const { preview } = consoleState
  if (isWidth) {
    preview.scoreWidth = value
    // Returns before the storage is written, so after a reload the width can come only from a live
    // hymn.
    return
  }
  const isScripture = consoleState.mode === 'bible'
  // The first is the size of the present preview, the second the one that later selections start
  // with.
  if (isScripture) panelState.preview.scriptureZoom = panelState.preview.preferredScriptureZoom = value
  else preview.textZoom = preview.preferredHymnTextZoom = value
  try {
    surroundings.storage.setItem(isScripture ? scriptureZoomKey : hymnZoomKey, JSON.stringify(value))
  } catch {
    // The new size is already in use by now; it just won't be there after a reload.
    setFeedback(t('设置保存失败。'))
  }
}

/**
 * Restores the sizes at the start. For hymns a saved text size goes before that of the live hymn;
 * the score width is taken from the live hymn alone.
 */
export function readSavedZooms(): void {
  const saved = (key: string) => {
    const value = readLocal<unknown>(key, undefined)
    // Anything but a finite number counts as not saved, and a number outside the limits is brought
    // within them. Undefined lets the `??` below tell "no preference" from a chosen size.
    return typeof value === 'number' && Number.isFinite(value) ? clampTextZoom(value) : undefined
  }
  const { preview } = consoleState
  const live = screens.sent()
  const liveHymn = live?.kind === 'hymn' ? live : undefined
  const passage = panelState.preview
  passage.preferredScriptureZoom = saved(scriptureZoomKey)
  preview.preferredHymnTextZoom = saved(hymnZoomKey)
  passage.scriptureZoom = passage.preferredScriptureZoom ?? 100
  preview.textZoom = preview.preferredHymnTextZoom ?? clampTextZoom(liveHymn?.textZoom)
  preview.scoreWidth = clampScoreWidth(liveHymn?.scoreWidth)
}

/** What the page line says about the text under the picture, and whether it scrolls. */
function pageLine(scrolls: boolean, screen: string | undefined): string {
  const scrollable = scrolls ? t('可上下滚动') : ''
  if (consoleState.mode !== 'hymns') return scrollable
  // Loading and failure come first, since what is on the stage says nothing about the hymn then.
  // After them a screen's label goes before the general words.
  const status = hymnStatus()
  if (status === 'loading') return t('正在载入歌谱…')
  if (status === 'failed') return t('歌谱读取失败')
  // Without scrolling the second part is empty and is dropped, so no separator is left at the end.
  if (screen) return [screen, scrollable].filter(Boolean).join(' · ')
  return scrollable || (previewedHymn() ? t('整首预览') : t('暂无诗歌'))
}

/** The controls that scroll the previewed text, and the line that says where it stands. */
export function renderScrollNavigation(): void {
  const { mode } = consoleState
  const isText = mode === 'bible' || mode === 'hymns'
  const stage = $('#preview')
  const { above, below } = isText ? hiddenText(stage) : { above: 0, below: 0 }
  // A hidden rest of up to 1 counts as nothing, since fractions in the layout can leave one at
  // either end. The buttons below use the same limit.
  const scrolls = above + below > 1
  const screen = isText ? stageViewport(stage)?.dataset.lyricPageLabel : undefined
  const hymn = mode === 'hymns' ? previewedHymn() : undefined
  const hasLyrics = hymnSections(hymn).some(section => 'lines' in section && section.lines.length > 0)
  // Offered when the lyrics overflow and the viewport has no page label yet. Sections without
  // lines of words, as in a score, don't count.
  writeHidden($('#hymn-split-preview'), !(scrolls && !screen && hasLyrics))
  writeHidden($('#preview-scroll'), !scrolls)
  // Outside the text modes the controls are hidden already, and `scrollWords` has no entry for
  // those modes.
  if (!isText) return
  const page = $('#preview-page')
  writeText(page, pageLine(scrolls, screen))
  page.toggleAttribute('data-failed', mode === 'hymns' && hymnStatus() === 'failed')
  const { up, down } = scrollWords[mode]
  for (const selector of ['#prev', '#preview-scroll-up']) labelButton(selector, t(up), above <= 1)
  for (const selector of ['#next', '#preview-scroll-down']) labelButton(selector, t(down), below <= 1)
}

export function scrollPreview(direction: 1 | -1): void {
  const text = stageViewport($('#preview'))
  // In a viewport 500 pixels high a step is 360, so 140 pixels of the old text remain in sight.
  // The browser stops the scrolling at either end.
  text?.scrollBy({ top: direction * scrollShare * text.clientHeight })
}

/** The operator scrolled the preview; while it shows the live frame the screens follow. */
export function followPreviewScroll(event: Event): void {
  const scroll = readStageScroll($('#preview'), event.target as HTMLElement)
  // Comes before the check for a live frame, because the buttons and the page line must follow the
  // scrolling of any preview.
  renderScrollNavigation()
  const live = screens.live()
  if (scroll === undefined || !live || !modes[consoleState.mode].isLive()) return
  // Changes the stored frame under its present id, unlike zooming, which publishes a new one. If
  // nothing was saved, the live state is left as it is.
  const saved = saveStageScroll(live.frameId, scroll)
  if (saved) changeLive(saved)
}

// The rows of the assistant's lists. They are made anew with every change, and keep nothing themselves.

import { type Cue, hymnFormats, kinds } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { button, element } from '../../common/ui-actions.ts'
import { given } from '../given.ts'
import { documentPage, isBackground, isPageOf, lengthText } from '../list/cues.ts'
import { start } from '../play/runner.ts'
import { state } from '../state.ts'
import { mountFlowDrag, mountFlowDrop } from './dragging.ts'
import { pickItem } from './preview.ts'
import { mountRowMenu } from './row-menu.ts'
import { describeBy, joined, restsWhileBusy, rowAction, soundTag, stateTag, titleLine } from './row-parts.ts'

/** Sounds in the console while the screens keep their frame. */
const isBackgroundAudio = (cue: Cue): boolean => cue.kind === 'audio' && isBackground(cue)

/**
 * While background audio is current its length gives way to an empty string, since statusTag then
 * puts a soundTag on the same row.
 */
function detailsOf(cue: Cue, isCurrent: boolean): string {
  const duration = lengthText(cue)
  if (isBackgroundAudio(cue)) return joined(t('背景音频'), isCurrent ? '' : duration)
  if (cue.kind !== 'hymn') return joined(t(kinds[cue.kind]), duration)
  const { format, book } = cue.state
  return joined(t(kinds.hymn), t(hymnFormats[format] ?? ''), book, duration)
}

/**
 * A presentation gets no line unless its page anchor is missing, and then the warning alone. Other
 * kinds get their details, with the warning and a dot in front when the anchor is missing. row()
 * has to cope with undefined.
 */
function detailsLine(cue: Cue, isCurrent: boolean): HTMLElement | undefined {
  const isMisplaced = cue.missingPageAnchor !== undefined
  if (cue.kind === 'presentation' && !isMisplaced) return undefined
  const line = element('small')
  if (isMisplaced) line.append(element('span', 'cue-warning', t('需重新选择位置')))
  if (cue.kind === 'presentation') return line
  if (isMisplaced) line.append(' · ')
  line.append(detailsOf(cue, isCurrent))
  if (isBackgroundAudio(cue)) line.title = t('后台播放 · 大屏保持原画面')
  return line
}

/**
 * Being current outranks being next, so a cue that is both shows its running state. A countdown
 * that has run out stays current but reads 已结束.
 */
function statusTag(cue: Cue, isCurrent: boolean, isNext: boolean): HTMLElement | undefined {
  if (!isCurrent) return isNext ? stateTag(t('下一项'), 'next') : undefined
  if (isBackgroundAudio(cue)) return soundTag(given.audio.state() ?? {})
  const hasEnded = cue.kind === 'countdown' && state.hasRunOut
  return stateTag(hasEnded ? t('已结束') : t('正在上屏'), 'live')
}

function startButton(cue: Cue, isSelected: boolean): HTMLButtonElement {
  const label = isSelected ? t('上屏此项') : t('上屏')
  const [text, icon] = isBackground(cue) ? [t('播放'), 'send'] : [label, 'screen']
  return restsWhileBusy(rowAction(text, icon, joined(text, cue.title), () => start(cue)))
}

export interface RowOptions {
  /** On the screens, or sounding in the console. */
  isCurrent: boolean
  isNext: boolean
  inSection: boolean
}

export function row(cue: Cue, index: number, { isCurrent, isNext, inSection }: RowOptions): HTMLElement {
  const { id, title } = cue
  const isSelected = state.selected === id
  // Background audio can be current without being on the screens. Its row then has a sound tag and
  // no start button, but neither the live state nor aria-current, and it can still be marked as
  // chosen.
  const isOnScreens = isCurrent && !isBackgroundAudio(cue)
  const item = element('li', 'cue-row row')
  item.dataset.itemId = id
  if (isOnScreens) item.dataset.state = 'live'
  else if (isSelected) item.dataset.state = 'chosen'

  const isPage = inSection && documentPage(cue)
  // With index 11, page 3 of a document reads 3 inside its section, but 12 where the row stands
  // outside one.
  const place = isPage ? cue.state.page : index + 1
  const announcement = isPage ? t('第 {0} 页', [place]) : t('第 {0} 项', [place])
  const select = button('', () => pickItem(cue), 'cue-select')
  select.ariaLabel = joined(announcement, t('预览 {0}', [title]))
  select.ariaPressed = String(isSelected)
  if (isOnScreens) select.ariaCurrent = 'true'
  const number = element('span', isPage ? 'row-number page-number' : 'row-number', String(place))
  number.title = announcement
  const words = element('span', 'row-text')
  const details = detailsLine(cue, isCurrent)
  const status = statusTag(cue, isCurrent, isNext)
  words.append(titleLine(title), ...(details ? [details] : []))
  select.append(number, words)
  describeBy(select, [status, details])

  const actions = element('span', 'row-actions')
  if (!isCurrent) actions.append(startButton(cue, isSelected))
  mountRowMenu(item, actions, cue, index)
  // The count is taken after mountRowMenu has been handed the actions, so an empty span is left
  // out of the row.
  item.append(select, ...(status ? [status] : []), ...(actions.childElementCount ? [actions] : []))
  // Pages of the owner's own deck can't be dragged by their row, yet they still take drops.
  if (!isPageOf(cue, state.owner.deckId)) mountFlowDrag(item, { id, deck: false })
  mountFlowDrop(item, (sections, isSection) => {
    // The position is looked up by id during the drag, because the index from drawing may be out
    // of date by then. A single item lands on its own position, or nowhere if it has left the
    // list. A section lands on the section whose inclusive range holds the position: 4 among 0–2
    // and 3–6 gives 3–6.
    const position = state.items.findIndex(each => each.id === id)
    if (!isSection) return position < 0 ? undefined : { start: position, end: position }
    return sections.find(({ start, end }) => start <= position && position <= end)
  })
  return item
}

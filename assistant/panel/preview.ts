// The preview of the chosen entry, small in the panel or large in a dialog of its own.

import type { Cue } from '../../common/flow-records.ts'
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { drawNow, whenChanged } from '../../common/signals.ts'
import {
  $,
  actionIcon,
  element,
  fillStage,
  oncePerDoubleClick,
  writeHidden,
  writeText,
  writeTitle,
} from '../../common/ui-actions.ts'
import { controlsBusy, feedback, guarded, ownerId } from '../busy.ts'
import { given } from '../given.ts'
import { add } from '../list/adding.ts'
import { addsPassage, choose, replaceResult, selectedCue, switchTab } from '../list/choice.ts'
import { isBackground } from '../list/cues.ts'
import { matches } from '../list/position.ts'
import type { ScriptureCue } from '../options.ts'
import { start } from '../play/runner.ts'
import { findRow, focusRow } from '../row-focus.ts'
import { type Direction, state } from '../state.ts'
import { drawnInPlace } from './kept-focus.ts'
import { revealFlowItem } from './panel.ts'

/**
 * Shows the chosen entry in a small stage and, on request, in a dialog, and offers to play it or
 * to put a passage into the list. pickItem leads to show, which chooses the entry, describes it,
 * sets up a fresh stage and waits for given.preview to fill it. Each call takes a new token, so an
 * answer that comes late changes nothing in a newer preview. Closing follows from the state: once
 * nothing is selected, a watcher empties the frame and hides the box. Busy and live states are
 * drawn apart from that, in renderPreview.
 */
type Passage = ScriptureCue & { id: string }

const box = $('#assistant-cue-preview')
const lookupPreview = $('#assistant-scripture-preview')
const title = $('#assistant-preview-title')
const frame = $('#assistant-preview-frame')
const execute = $<HTMLButtonElement>('#assistant-execute')
const playNext = $<HTMLButtonElement>('#assistant-scripture-next')
const range = $('#assistant-range')
const rangeButtons: [HTMLButtonElement, Direction][] = [
  [$('#assistant-range-less'), -1],
  [$('#assistant-range-more'), 1],
]
const expand = $<HTMLButtonElement>('#assistant-preview-expand')
const dialog = $<HTMLDialogElement>('#assistant-expanded-preview')
const largeFrame = $('#assistant-expanded-frame')
/** Grows with every preview: what an older one still draws is not shown any more. */
let token = 0

/**
 * The stage is handed back through releasePreview while it still stands in the host; emptying the
 * host comes after. A host without a stage is simply emptied.
 */
function removeStage(host: HTMLElement): void {
  const stage = host.querySelector<HTMLElement>('.stage')
  if (stage) given.releasePreview(stage)
  host.replaceChildren()
}

function showNote(stage: HTMLElement, text: string): void {
  fillStage(stage, element('p', 'preview-note', text))
}

function putStage(host: HTMLElement): HTMLElement {
  removeStage(host)
  const screen = element('div', 'small-screen')
  const stage = element('div', 'stage')
  showNote(stage, t('正在读取…'))
  screen.append(stage)
  host.append(screen)
  return stage
}

/**
 * Raising the token disowns a preview that is still loading, so that it neither enables the large
 * view nor writes its error.
 */
function closeCuePreview(): void {
  token += 1
  if (dialog.open) dialog.close()
  removeStage(frame)
  writeHidden(box, true)
  writeHidden(lookupPreview, true)
}

/**
 * An unlisted song gets 临时上屏, a listed one 上屏此项. For audio and video the run mode decides, and one
 * that runs in the background gets 后台播放此项 even when it isn't listed.
 */
function executeLabel(entry: Cue): string {
  const isListed = state.items.some(({ id }) => id === entry.id)
  if (!isListed && !isBackground(entry)) return t('临时上屏')
  if (entry.kind !== 'audio' && entry.kind !== 'video') return t('上屏此项')
  return isBackground(entry) ? t('后台播放此项') : t('投屏播放此项')
}

function describe(entry: Cue): void {
  const isLookup = state.tab === 'scripture'
  writeText(title, entry.title)
  writeTitle(title, entry.title)
  writeHidden(expand, !isLookup && entry.kind !== 'presentation' && entry.kind !== 'quick-page')
  // Stays disabled until show has seen the small preview succeed.
  expand.disabled = true
  writeHidden(playNext, !isLookup)
  writeText(execute, executeLabel(entry))
  writeTitle(execute, isLookup ? t('临时上屏后可返回原画面') : '')
  actionIcon(execute, isLookup || isBackground(entry) ? 'send' : 'screen')
}

/** In the lookup the preview stands below the results, and may lie below the fold. */
function scrollToPreview(): void {
  if (state.tab !== 'scripture' || $('#assistant-list').contains(document.activeElement)) return
  const region = $('#assistant-scripture-results')
  const view = region.getBoundingClientRect()
  const { top, bottom } = lookupPreview.getBoundingClientRect()
  if (bottom <= view.bottom) return
  // Goes no further than the top of the preview. With a region from 100 to 500, a preview from 450
  // to 700 scrolls by min(350, 200) = 200 and ends flush with the bottom; one from 450 to 1000
  // scrolls by min(350, 500) = 350 and begins at the top.
  region.scrollTop += Math.min(top - view.top, bottom - view.bottom)
}

async function show(entry: Cue): Promise<void> {
  if (dialog.open) dialog.close()
  choose(entry.id)
  token += 1
  const own = token
  // Has to be read before the box is shown two lines further on, or it would be false every time.
  const isOpening = box.hidden
  writeHidden(box, false)
  writeHidden(lookupPreview, state.tab !== 'scripture')
  describe(entry)
  const stage = putStage(frame)
  stage.id = 'assistant-preview-stage'
  drawNow()
  // It takes its room from the list, whose chosen row stays in sight.
  if (isOpening) findRow(entry.id, $('#assistant-list'))?.scrollIntoView({ block: 'nearest' })
  try {
    await given.preview(entry, stage)
    // Another entry was picked, or the preview closed, during the wait: the button and the scroll
    // position now belong to that.
    if (own !== token) return
    expand.disabled = false
    scrollToPreview()
  } catch (error) {
    if (own === token) showNote(stage, interfaceErrorMessage(error))
  }
}

async function openExpandedPreview(): Promise<void> {
  const entry = selectedCue()
  // Also ends here while the small preview is loading or after it has failed, because the button
  // is still disabled then.
  if (!entry || expand.hidden || expand.disabled || dialog.open) return
  writeText($('#assistant-expanded-title'), entry.title)
  const stage = putStage(largeFrame)
  dialog.showModal()
  try {
    await given.preview(entry, stage)
  } catch (error) {
    // Closing the dialog empties its frame, which detaches the stage; an error that arrives later
    // has nowhere to go. The token isn't needed for this.
    if (stage.isConnected) showNote(stage, interfaceErrorMessage(error))
  }
}

/** Only of a passage with one range it is clear which end is meant. */
function selectedPassage(): Passage | undefined {
  const entry = state.tab === 'scripture' ? selectedCue() : undefined
  return entry?.kind === 'scripture' && entry.state.ranges?.length === 1 ? entry : undefined
}

/** A passage looks the same in the preview as on the screens; of pages and songs these show one part at a time. */
function isOnScreens(): boolean {
  const entry = selectedCue()
  const shown = given.screens.shown()
  if (entry?.kind !== 'scripture' || !shown) return false
  // The mark of an interruption is blanked, so that it plays no part in the comparison.
  return matches(entry, { ...shown, assistantInterruption: undefined })
}

/**
 * Without a result from adjustScripture nothing moves; renderPreview asks the same function at
 * every draw to disable the button of that direction. The changed passage keeps the id of the old
 * one, takes its place among the results and is then previewed anew.
 */
function moveEnd(direction: Direction): void {
  const passage = selectedPassage()
  const changed = passage && given.adjustScripture(passage, direction)
  if (!changed) return
  const result: Cue = { ...changed, id: passage.id }
  replaceResult(result)
  pickItem(result)
}

/** As the next item, or to the place that the library has named. */
async function putPassageIn(): Promise<void> {
  const passage = state.tab === 'scripture' ? selectedCue() : undefined
  if (!passage || controlsBusy()) return
  // The owner and the kind of adding are noted before the wait, since both may be different after
  // it.
  const owner = ownerId()
  const adds = addsPassage()
  const cue = await add(passage, owner, { position: adds ? 'selected-or-end' : 'next' })
  // The view stays as it is when nothing was added, the list has another owner by now, or the
  // operator has left the lookup.
  if (!cue || owner !== ownerId() || state.tab !== 'scripture') return
  // Must come before revealFlowItem, which answers nothing outside the queue tab. With expand it
  // also opens a closed section, so that the focus reaches the cue's own row.
  switchTab('queue')
  feedback(adds ? t('已加入本场流程。') : t('已将「{0}」设为下一项。', [cue.title]))
  focusRow(revealFlowItem(cue.id, { expand: true }))
}

/** Chooses the entry and shows it in the preview. */
export const pickItem = (entry: Cue): void => void show(entry)

function renderPreview(): void {
  const isBusy = controlsBusy()
  execute.disabled = playNext.disabled = isBusy
  const isLive = isOnScreens()
  frame.dataset.state = isLive ? 'live' : 'ready'
  const adds = addsPassage()
  // At most one of the two buttons stands out: the adding one when the library has named a place,
  // otherwise this one, unless the passage is already on the screens.
  execute.classList.toggle('primary', state.tab === 'scripture' && !isLive && !adds)
  playNext.classList.toggle('primary', adds)
  const passage = selectedPassage()
  writeHidden(range, !passage)
  for (const [button, direction] of rangeButtons) {
    button.disabled = isBusy || !passage || !given.adjustScripture(passage, direction)
  }
}

function playSelected(): void {
  const entry = selectedCue()
  if (entry) void start(entry)
}

export function setupPreview(): void {
  execute.addEventListener('click', oncePerDoubleClick(playSelected))
  playNext.addEventListener('click', () => void guarded(putPassageIn))
  for (const [button, direction] of rangeButtons) button.addEventListener('click', () => moveEnd(direction))
  expand.addEventListener('click', () => void openExpandedPreview())
  // Covers every way of closing the dialog, whether by a button, by Escape or by the next preview.
  dialog.addEventListener('close', () => removeStage(largeFrame))
  whenChanged(
    () => state.selected === undefined,
    isNothing => {
      if (isNothing) closeCuePreview()
    },
  )
  // What is shown of something that has left its list goes with it.
  whenChanged(
    () => state.selected !== undefined && state.tab !== 'scripture' && !selectedCue(),
    isLost => {
      // Dropping the choice is enough: the watcher above then closes the preview.
      if (isLost) choose(undefined)
    },
  )
  drawnInPlace(renderPreview)
}

// The theme passage: one passage that the operator pins and brings back to the screens with one key.

import type { FrameContent, LiveState } from '../common/frames/live-state.ts'
import type { ScriptureFrame, ScripturePassage, VerseRange } from '../common/frames/scripture.ts'
import { interfaceErrorMessage, t } from '../common/i18n.ts'
import { drawn, followed, whenChanged } from '../common/signals.ts'
import { localState, readLocal } from '../common/storage.ts'
import {
  $,
  answerKey,
  rememberFocus,
  setFeedback,
  setFeedbackState,
  writeHidden,
  writeText,
} from '../common/ui-actions.ts'
import { scriptureDisplay } from './appearance.ts'
import { scripturePreferenceKey } from './bible-versions.ts'
import { panelState } from './panel-state.ts'
import { livePassage } from './preview.ts'
import { groupsFor, rangesOf, sameRanges } from './ranges.ts'
import { reference } from './scripture.ts'
import { surroundings } from './surroundings.ts'
import { scriptureComparisonFor } from './translations.ts'

/**
 * Only the base of the storage key: saveTopic and readTopic pass it through scripturePreferenceKey
 * with the current edition.
 */
const topicKey = 'hanxing-sermon-topic-v1'

/**
 * The ranges are verse positions in the edition's verse list, both ends included. The id travels
 * into each projected frame, which is how isSermonTopic knows the passage again.
 */
interface SermonTopic extends ScripturePassage {
  ranges: VerseRange[]
  sermonTopicId: string
}

/**
 * Shared by the button, the key and the drawing. isSwitching also serves as the lock that keeps a
 * second switch from starting while one runs.
 */
const pinned = followed<{ topic?: SermonTopic; isSwitching: boolean }>({ topic: undefined, isSwitching: false })

/**
 * Compares ids, not verses: pinning the same verses again makes a new id, so a frame from the
 * earlier pin no longer counts. The check for a topic comes first because two missing ids would
 * otherwise be equal.
 */
function isSermonTopic(state: FrameContent | undefined): boolean {
  return (
    pinned.topic !== undefined && (state as ScriptureFrame | undefined)?.sermonTopicId === pinned.topic.sermonTopicId
  )
}

/** The selection is the theme passage already. */
export function isSermonSelection(): boolean {
  const { selection } = panelState
  if (!selection || !pinned.topic) return false
  return sameRanges(pinned.topic.ranges, [{ from: selection.start.index, to: selection.end.index }])
}

/** Fails when the preference cannot be saved. */
function saveTopic(topic: SermonTopic): void {
  // A storage error passes through to the caller; pinSermonTopic and keepScroll each handle it
  // differently.
  localState.setItem(scripturePreferenceKey(topicKey, panelState.bibleEdition), JSON.stringify(topic))
}

/** The passage of the last run, unless the edition's text was replaced since. */
function readTopic(): SermonTopic | undefined {
  const saved = readLocal<Partial<SermonTopic> | null>(scripturePreferenceKey(topicKey, panelState.bibleEdition), null)
  // Ranges are bare positions, so under another revision the same numbers could point to other
  // verses.
  if (!saved?.sermonTopicId || saved.scriptureRevision !== panelState.bibleEdition?.revision) return undefined
  return Array.isArray(saved.ranges) && rangesOf(saved).length ? (saved as SermonTopic) : undefined
}

export function pinSermonTopic(): void {
  const { selection, bibleEdition, verses, preview } = panelState
  if (!surroundings.isShown() || !selection) return
  const ranges = [{ from: selection.start.index, to: selection.end.index }]
  // The look is taken from the live passage where there is one, and from the preview otherwise.
  const shown = livePassage()
  const topic: SermonTopic = {
    ranges,
    groups: groupsFor(ranges, verses),
    title: reference(selection.start, selection.end),
    scriptureRevision: bibleEdition?.revision,
    bibleVersion: bibleEdition?.id,
    pattern: shown?.pattern ?? preview.pattern,
    textZoom: shown?.textZoom ?? preview.scriptureZoom,
    scroll: 0,
    sermonTopicId: crypto.randomUUID(),
  }
  // Saving comes before the assignment to pinned.topic, so a failed save leaves the earlier pin in
  // force.
  try {
    saveTopic(topic)
  } catch {
    setFeedback(t('主题经文保存失败，请重试。'))
    return
  }
  pinned.topic = topic
  setFeedbackState($('#sermon-shortcuts-status'), '')
}

/** The passage returns later at the place where the screens left it. */
function keepScroll(live: LiveState | undefined, next: FrameContent | undefined): void {
  const { topic } = pinned
  // Acts only on the step from the theme passage to something else. Leaving at scroll 120 stores
  // 120; an update from the theme passage to itself stores nothing.
  if (!topic || !live || !isSermonTopic(live) || isSermonTopic(next)) return
  pinned.topic = { ...topic, scroll: live.scroll ?? 0 }
  try {
    saveTopic(pinned.topic)
  } catch {
    // Not saved: the position lasts until the page is closed.
  }
}

function renderSermonShortcuts(): void {
  writeHidden($('#sermon-shortcuts'), !pinned.topic)
  if (!pinned.topic) return
  const title = $('#sermon-topic-title')
  const name = pinned.topic.title ?? ''
  writeText(title, name)
  title.title = t('主题经文：{0}', [name])
  const show = $<HTMLButtonElement>('#sermon-topic-show')
  const isShown = isSermonTopic(surroundings.screens.shown())
  // Switching outranks being shown, so the label reads as in progress even if the passage is
  // already up.
  const action = pinned.isSwitching ? t('正在切换…') : isShown ? t('正在上屏') : t('上屏')
  show.disabled = pinned.isSwitching
  show.ariaPressed = String(isShown)
  show.ariaLabel = `${action} ${name}`
  writeText($('#sermon-topic-action'), action)
}

function sermonFrame(topic: SermonTopic): ScriptureFrame {
  const groups = groupsFor(topic.ranges, panelState.verses)
  if (!groups.length) throw new Error(t('找不到主题经文，请重新设置。'))
  // Later spreads win: the fresh groups replace the saved ones, and the current display settings
  // replace the topic's own. The topic's zoom counts only when the preview has no preferred zoom.
  return {
    kind: 'scripture',
    ...topic,
    groups,
    ...scriptureDisplay(),
    ...scriptureComparisonFor(groups),
    textZoom: panelState.preview.preferredScriptureZoom ?? topic.textZoom,
  }
}

/** The bar may lie in a closed drawer, where nobody would read why the key did nothing. */
function showFailure(message: string): void {
  const status = $('#sermon-shortcuts-status')
  setFeedbackState(status, message, 'error')
  if (!status.checkVisibility({ visibilityProperty: true })) setFeedback(message)
}

/** Puts the theme passage on the screens; one that is there already is only brought to the front. */
async function switchSermonFrame(): Promise<void> {
  if (pinned.isSwitching || !pinned.topic) return
  // Returns before the lock is taken, since nothing has to be projected again.
  if (isSermonTopic(surroundings.screens.live())) return surroundings.screens.show()
  const status = $('#sermon-shortcuts-status')
  const giveFocusBack = rememberFocus()
  pinned.isSwitching = true
  setFeedbackState(status, t('正在切换…'), 'working')
  try {
    // Building the frame inside the try lets its error for missing verses reach showFailure.
    // Delivery to 1 of 2 expected screens also counts as a failure.
    const { confirmed, expected, message } = await surroundings.project(sermonFrame(pinned.topic))
    if (confirmed < expected) showFailure(message)
    else setFeedbackState(status, '')
  } catch (error) {
    showFailure(interfaceErrorMessage(error, '无法切换，请重试。'))
  } finally {
    // Unlocks before the focus goes back, because the button is drawn disabled while isSwitching
    // is set.
    pinned.isSwitching = false
    giveFocusBack()
  }
}

/** Reads the saved passage and wires its button and its key. */
export function setupSermonTopic(): void {
  // Needs panelState.bibleEdition to be set already: both the storage key and the revision check
  // depend on it.
  pinned.topic = readTopic()
  $('#sermon-topic-show').addEventListener('click', () => void switchSermonFrame())
  answerKey('theme', () => {
    if (!pinned.topic) return 'next row'
    void switchSermonFrame()
  })
  const { sent } = surroundings.screens
  // The callback receives only the new state, so the previous one is held here. keepScroll must
  // run before it is overwritten, or the scroll position would be lost.
  let live = sent()
  whenChanged(sent, next => {
    keepScroll(live, next)
    live = next
  })
  drawn(renderSermonShortcuts)
}

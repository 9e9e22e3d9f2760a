// The projection session: it opens with the first real frame on the screens and ends only when the
// operator ends it. Its stored record brings it back after the console page was reloaded.

import { type Frame, uncovered } from '../common/frames/live-state.ts'
import type { ScripturePassage } from '../common/frames/scripture.ts'
import { joinList } from '../common/i18n.ts'
import { serviceDate, serviceDay } from '../common/service-day.ts'
import { change } from '../common/signals.ts'
import { deliveredMs, readLocal, saveLater } from '../common/storage.ts'
import { $ } from '../common/ui-actions.ts'
import { referenceList } from '../scripture/scripture.ts'
import { noticeKey, readNotice, save, speakerMessageKey } from './output-extras.ts'
import { type ConfirmedPassage, isProjectorOpen, outputState, type SceneRecord } from './state.ts'
import { surroundings } from './surroundings.ts'

const sessionKey = 'hanxing-scene-session-v1'
const rememberedPassages = 5

export function readSceneRecord(): SceneRecord {
  return readLocal<SceneRecord>(sessionKey, { active: false, ppt: null })
}

/** The session goes on in memory when its record cannot be saved. */
function writeSceneRecord(): void {
  try {
    surroundings.storage.setItem(sessionKey, JSON.stringify(outputState.sceneRecord))
  } catch {}
}

/**
 * A save waits for the library: an unchanged record is left out, and one that only tells another page of the slides
 * may come when the screens have answered.
 */
function saveSceneRecord(record: SceneRecord): void {
  const { sceneRecord } = outputState
  outputState.sceneRecord = record
  if (JSON.stringify(record) === JSON.stringify(sceneRecord)) return
  if (record.active && sceneRecord.active) saveLater(writeSceneRecord, deliveredMs)
  else writeSceneRecord()
}

/** Black and the test picture are no part of a service. */
const opensSession = (frame: Frame): boolean => frame.kind !== 'black' && !frame.screenTest

function showSession(active: boolean, isRecovered = false): void {
  change(outputState, { sceneActive: active, sceneRecovered: isRecovered })
  document.body.classList.toggle('scene-active', active)
  $('#end-scene').hidden = !active
}

const today = (): string => serviceDate().toDateString()

/** The last service was on another day, whether or not it was ended. One that lasts until after midnight goes on. */
export function isFormerSession(): boolean {
  const { sceneRecord, sceneActive, desktopState } = outputState
  const { day = today() } = sceneRecord
  return day !== today() && !sceneActive && desktopState.status === 'closed'
}

const recordWith = (frame: Frame): SceneRecord => ({
  ...outputState.sceneRecord,
  active: true,
  ended: undefined,
  day: today(),
  ppt: frame.kind === 'presentation' && !frame.quickUse ? frame : outputState.sceneRecord.ppt,
})

/** A frame is on the screens: it opens the session, or goes on with it. */
export function recordOutputScene(frame: Frame, isSent = false): void {
  if (!opensSession(frame)) return
  if (!outputState.sceneActive) showSession(true)
  const record = recordWith(frame)
  // An edit shows people no other picture, unless it turns a page, and nobody sees one behind windows that are away.
  const isPicture = isSent || frame.kind === 'presentation'
  if (isPicture && outputState.desktopState.visible.length) record.pictureDay = record.day
  saveSceneRecord(record)
  followWords()
}

/** After a reload the screens still show what the session had sent, or hide it; their answers bring it back. */
export function recoverOutputSession(): void {
  const { sent, shown } = outputState
  const frame = uncovered(sent)
  if (
    outputState.pendingDelivery ||
    outputState.sceneActive ||
    outputState.sceneRecord.ended ||
    !frame ||
    !opensSession(frame)
  )
    return
  if (!isProjectorOpen() || shown !== sent) return
  saveSceneRecord(recordWith(frame))
  showSession(true, true)
}

/** It was not ended, and goes on without its screens. */
export function resumeSession(): void {
  if (!outputState.sceneActive) showSession(true, true)
}

/** The operator opens the windows again after the end: what they show goes on, and can be ended. */
export function reopenSession(): void {
  const { ended: _, ...record } = outputState.sceneRecord
  saveSceneRecord(record)
}

const storedWords = () => [noticeKey, speakerMessageKey].map(key => surroundings.storage.getItem(key))

/** Of a day in words, too, as older versions have noted it. */
const dayNumber = (day: string | number): number =>
  typeof day === 'number' ? day : Date.parse(`${day} UTC`) / 86_400_000

/** Saturday's rehearsal counts on Sunday, Friday's service doesn't. */
const readLastDays = 1
/** What the operator's own display alone has shown: Sunday is prepared there, and last Sunday may have had no other. */
const lookedAtLastDays = 6

/**
 * Notes the day on which people first read the notice and the message to the speaker, and takes them off when it is over.
 * What nobody has read yet is meant for the next service.
 */
function followWords(): void {
  const { sceneRecord, desktopState } = outputState
  const { day, pictureDay, left } = sceneRecord
  const { visible, displays } = desktopState
  // Older versions have noted words only at the end.
  if (day && !pictureDay && !left) {
    saveSceneRecord({ ...sceneRecord, left: { day: dayNumber(day), words: storedWords() } })
    return
  }
  // Windows that stand open between two services show an empty hall what is written meanwhile.
  if (visible.length && pictureDay !== today()) return
  const words = storedWords()
  const lastDays = left?.lookedAt ? lookedAtLastDays : readLastDays
  if (left?.words.length && serviceDay() - dayNumber(left.day) > lastDays) {
    saveSceneRecord({ ...sceneRecord, left: { ...left, words: [] } })
    // The text stays for later.
    if (words[0] === left.words[0]) save(noticeKey, { ...readNotice(), visible: false })
    if (words[1] === left.words[1]) save(speakerMessageKey, '')
  } else if (visible.length) {
    const lookedAt = !displays.some(({ id, console }) => !console && visible.some(window => window.id === id))
    const isNoted = words.every((text, index) => text === left?.words[index]) && (lookedAt || !left?.lookedAt)
    if (!isNoted) saveSceneRecord({ ...sceneRecord, left: { day: serviceDay(), words, lookedAt } })
  }
}

export function closeSession(): void {
  saveSceneRecord({ ...outputState.sceneRecord, active: false, ppt: null, day: today(), ended: true })
  outputState.sceneScripture = new Map()
  showSession(false)
}

/**
 * Follows what people read, and ends a session of another day. Asked each second: the console may be left open until then,
 * with its session and without its screens, and a lid that opens tells nobody.
 */
export function followDay(): void {
  followWords()
  if (isFormerSession()) closeSession()
}

/** The passages that this service has seen, newest last. */
export function rememberPassage(frame: ScripturePassage): void {
  const { groups, ranges, queue, bibleVersion, scriptureRevision, textZoom } = frame
  if (!groups?.[0]?.length || !ranges?.length) return
  const key = JSON.stringify([bibleVersion, ranges])
  const passage: ConfirmedPassage = {
    kind: 'scripture',
    title: joinList(referenceList(groups)),
    state: {
      ranges,
      groups,
      queue,
      bibleVersion,
      scriptureRevision,
      scriptureTranslations: frame.scriptureTranslations,
      scriptureComparisonLayout: frame.scriptureComparisonLayout,
      scroll: 0,
      textZoom,
    },
  }
  const others = [...outputState.sceneScripture].filter(([other]) => other !== key)
  outputState.sceneScripture = new Map([...others, [key, passage] as const].slice(-rememberedPassages))
}

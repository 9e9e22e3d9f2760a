// What a frame shows of the list, and what the next step would play. Pure functions of the list and the frame.

import { type PageKeys, samePageByKey } from '../../common/deck-records.ts'
import type { Cue, CueKind } from '../../common/flow-records.ts'
import type { Frame, FrameMarks } from '../../common/frames/live-state.ts'
import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { sameSong } from '../../hymns/same-song.ts'
import type { BackgroundAudio } from '../../media/records.ts'
import { presentationStep } from '../../slides/sermon-outline.ts'
import { type PageCue, runMode } from './cues.ts'

type LivePage = PresentationFrame & FrameMarks & { frameId?: string }

export interface Position {
  items: readonly Cue[]
  /** The cue at the position of the list. */
  lastPlayed?: string
}

export interface Reference {
  /** The frame that the list goes on from: the live one, or the one that something else interrupts. */
  shown?: Frame
  /** The page of a document that the screens showed last. */
  lastPage?: PresentationFrame
  pageKeys?: PageKeys
}

/** A sound in the background is matched by what plays in the console, everything else by the frame. */
export function matchesFrame(cue: Cue, frame: Frame | undefined, pageKeys: PageKeys, audio?: BackgroundAudio): boolean {
  if (cue.kind === 'audio' && runMode(cue) === 'background') return audio?.id === cue.mediaId && !audio.ended
  if (!frame || frame.assistantInterruption !== undefined) return false
  switch (cue.kind) {
    case 'quick-page':
      return frame.kind === 'quick-page' && frame.cueId === cue.id
    case 'presentation':
      return frame.kind === 'presentation' && samePageByKey(cue, frame, pageKeys)
    case 'video':
    case 'audio':
      return frame.kind === 'video' && frame.mediaId === cue.mediaId
    case 'countdown':
      return frame.kind === 'countdown' && frame.id === cue.task.id
    case 'hymn':
      return (
        frame.kind === 'hymn' &&
        frame.format === cue.state.format &&
        [cue.state.title, cue.title].some(title => sameSong(frame, { ...cue.state, title }))
      )
    case 'scripture':
      return (
        frame.kind === 'scripture' &&
        (frame.ranges?.length ?? 0) > 0 &&
        frame.bibleVersion === cue.state.bibleVersion &&
        JSON.stringify(frame.ranges) === JSON.stringify(cue.state.ranges)
      )
  }
}

/** One cue of each kind: of several that match the one that was played last, else the first. */
export function pickLive(matching: readonly Cue[], played: Partial<Record<CueKind, string>>): Cue[] {
  const groups = Map.groupBy(matching, ({ kind }) => kind)
  return [...groups].map(([kind, cues]) => cues.find(({ id }) => id === played[kind]) ?? cues[0]!)
}

/** A countdown that has come to its end. */
export const hasRunOut = (frame: Frame | undefined): boolean =>
  frame?.kind === 'countdown' && frame.pausedMs === undefined && (frame.endAt ?? 0) <= Date.now()

/** The page of the cue on another of its steps, as it is shown now; nothing beyond its first and last. */
function stepWithin(cue: PageCue, shown: PresentationFrame, direction: 1 | 0 | -1): Cue | undefined {
  const { step, count } = presentationStep(shown)
  const next = step + direction
  if (next < 1 || next > count) return undefined
  const { frameId: _id, assistantInterruption: _mark, stagePrompter: _notes, ...state } = shown as LivePage
  return { ...cue, state: { ...state, step: next } }
}

/**
 * What is left of the current page. When another frame has taken its place, it goes on with its next line, and back leads
 * to it as it was.
 */
function targetWithin(
  current: Cue,
  direction: 1 | -1,
  { shown, lastPage, pageKeys = new Map() }: Reference,
): Cue | undefined {
  if (!shown || current.kind !== 'presentation') return undefined
  if (shown.kind === 'presentation' && samePageByKey(current, shown, pageKeys)) {
    return stepWithin(current, shown, direction)
  }
  const isLast = lastPage !== undefined && samePageByKey(current, lastPage, pageKeys)
  return isLast ? stepWithin(current, lastPage, direction > 0 ? 1 : 0) : undefined
}

/** Whoever goes back comes to the last line of a page. */
function enter(cue: Cue, direction: 1 | -1): Cue {
  if (cue.kind !== 'presentation') return cue
  return { ...cue, state: { ...cue.state, step: direction > 0 ? 1 : presentationStep(cue.state).count } }
}

export function targetFrom(
  { items, lastPlayed }: Position,
  direction: 1 | -1,
  reference: Reference = {},
): Cue | undefined {
  const position = items.findIndex(({ id }) => id === lastPlayed)
  const current = items[position]
  const within = current && targetWithin(current, direction, reference)
  if (within) return within
  const ahead = direction > 0 ? items.slice(position + 1) : items.slice(0, Math.max(position, 0)).reverse()
  const next = ahead.find(cue => cue.missingPageAnchor === undefined)
  return next && enter(next, direction)
}

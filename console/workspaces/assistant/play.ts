// Plays one cue: in the console, or as a frame on the screens once its material has proved that it can be shown.

import {
  type AssistantOptions,
  checkTimeoutMs,
  isBackground,
  type Playable,
  type PlayOptions,
} from '../../../assistant/live-assistant.ts'
import { samePage } from '../../../common/deck-records.ts'
import type { CueContent, CueOf } from '../../../common/flow-records.ts'
import type { HymnFrame } from '../../../common/frames/hymn.ts'
import type { Frame } from '../../../common/frames/live-state.ts'
import type { CountdownFrame, CountdownTask } from '../../../common/frames/media.ts'
import { t } from '../../../common/i18n.ts'
import { storage } from '../../../common/storage.ts'
import { countdownState, keepOnAir } from '../../../media/countdown.ts'
import { screens } from '../../../output/screens.ts'
import { resolveScriptureSnapshot } from '../../../scripture/bible-versions.ts'
import { scriptureComparisonFor, scriptureDisplay, translationsRead } from '../../../scripture/console.ts'
import { checkScorePages } from '../../../stage/stage.ts'
import { forBackground, project } from '../../project.ts'
import { consoleState } from '../../state.ts'
import { type Clip, checkClip, listClip, playAssistantVideo, readClip, stopAssistantVideo } from './clips.ts'
import { currentCue } from './current-cue.ts'
import { provePage } from './page-proofs.ts'
import { openSong } from './return-frame.ts'

type Content<Kind extends CueContent['kind']> = Omit<CueOf<Kind>, 'id'>

async function playInBackground(cue: Clip): Promise<undefined> {
  const { kind, mediaId, title, duration } = cue
  const file = await forBackground(readClip(cue))
  if (!file) throw new Error(kind === 'audio' ? t('找不到音频文件，请重新导入。') : t('找不到视频文件，请重新导入。'))
  consoleState.countdownSound.stop()
  if (kind === 'video') return playAssistantVideo(title, file).then(() => undefined)
  stopAssistantVideo()
  await consoleState.mediaWorkspace.playBackground({ mediaId, title, duration, file })
  return undefined
}

async function pageFrame(cue: Content<'presentation'>, signal: AbortSignal): Promise<Frame> {
  try {
    await provePage(cue.state, signal)
  } catch (error) {
    // It may have been corrected while it was checked.
    const newest = await currentCue(cue)
    if (samePage(newest.state, cue.state)) throw error
    return pageFrame(newest, signal)
  }
  return { ...cue.state }
}

async function quickPageFrame({ state, id }: Content<'quick-page'> & { id?: string }): Promise<Frame> {
  const { imageId } = state
  const picture = imageId && (await storage.get('mediaFiles', imageId, { files: false }))
  if (imageId && picture === undefined) throw new Error(t('临时页的图片无法读取。'))
  return { kind: 'quick-page', ...state, cueId: id }
}

async function clipFrame(cue: Clip, signal: AbortSignal): Promise<Frame> {
  const { kind: mediaType, mediaId, title } = cue
  await listClip(cue)
  await checkClip(mediaType, mediaId, signal)
  await consoleState.mediaWorkspace.refreshLibrary()
  const start = { loop: false, playing: true, time: 0, startedAt: Date.now() }
  return { kind: 'video', mediaType, mediaId, title, ...start }
}

/** So long after its time of day the countdown is late, not a day early. */
const lateMs = 3_600_000

/** The countdown as it begins, or says that it is over. */
export function countdownOnScreens(task: CountdownTask<unknown>): CountdownFrame {
  const late = countdownState(task, { preview: true, now: Date.now() - lateMs })
  return late.endAt !== undefined && late.endAt <= Date.now() ? late : countdownState(task, { preview: true })
}

async function countdownFrame({ task }: Content<'countdown'>): Promise<Frame> {
  // The screens read its files there: it must be stored before the frame is sent.
  await keepOnAir(task, { listLost: true })
  await consoleState.countdownWorkspace.refreshLibrary()
  // A length is counted from the moment of its delivery, also when that is tried again.
  return { ...countdownOnScreens(task), runId: crypto.randomUUID() }
}

/** The song in the look that it has on the screens. */
export function songOnScreens({ state, title }: Content<'hymn'>): HymnFrame {
  const song = state.lyricStyle ? state : (consoleState.hymnLive.complete(state) ?? state)
  const { scoreWidth, textZoom } = consoleState.preview
  return { ...song, title, scroll: 0, scoreWidth, textZoom }
}

async function songFrame(cue: Content<'hymn'>, signal: AbortSignal): Promise<Frame> {
  await checkScorePages({ ...cue.state, title: cue.title }, signal)
  return songOnScreens(cue)
}

async function passageFrame({ state }: Content<'scripture'>, signal: AbortSignal): Promise<Frame> {
  const passage = await resolveScriptureSnapshot(state, { signal })
  // The congregation waits no longer for a second language than for any step.
  const timeUp = new Promise(resolve => signal.addEventListener('abort', resolve))
  await Promise.race([translationsRead(passage), timeUp])
  return { ...passage, ...scriptureDisplay(), ...scriptureComparisonFor(passage.groups, passage) }
}

function frameOf(cue: CueContent & { id?: string }, signal: AbortSignal): Promise<Frame> {
  switch (cue.kind) {
    case 'presentation':
      return pageFrame(cue, signal)
    case 'quick-page':
      return quickPageFrame(cue)
    case 'video':
    case 'audio':
      return clipFrame(cue, signal)
    case 'countdown':
      return countdownFrame(cue)
    case 'hymn':
      return songFrame(cue, signal)
    case 'scripture':
      return passageFrame(cue, signal)
  }
}

async function markedFrame(cue: Playable, { interruption, original }: PlayOptions): Promise<Frame> {
  const frame = await frameOf(cue, AbortSignal.timeout(checkTimeoutMs))
  if (interruption === undefined) return frame
  frame.assistantInterruption = interruption
  if (cue.kind === 'scripture' && original?.kind === 'presentation') {
    // The speaker keeps the notes of the slide that the passage covers.
    const { deckId, revision = '', page, step = 1, title } = original
    frame.stagePrompter = { kind: 'presentation', deckId, revision, page, step, title }
  }
  return frame
}

export const playCue: AssistantOptions['play'] = async (cue, options = {}) => {
  if ((cue.kind === 'video' || cue.kind === 'audio') && isBackground(cue)) return playInBackground(cue)
  let current = cue
  async function frame(): Promise<Frame> {
    current = await currentCue(cue)
    return markedFrame(current, options)
  }
  return project(frame(), {
    onAir() {
      if (current.kind === 'countdown') consoleState.countdownSound.arm(screens.sent() as CountdownFrame, current.task)
    },
    delivered: openSong,
  })
}

// Takes down what is on the screens, and puts it back as if nothing had been between.

import { type AssistantOptions, type CapturedFrame, checkTimeoutMs } from '../../../assistant/options.ts'
import type { Frame } from '../../../common/frames/live-state.ts'
import type { CountdownFrame } from '../../../common/frames/media.ts'
import type { PresentationFrame } from '../../../common/frames/presentation.ts'
import { t } from '../../../common/i18n.ts'
import { storage } from '../../../common/storage.ts'
import { keepOnAir, readVersion } from '../../../media/countdown.ts'
import { lostScreens } from '../../../output/lost-screens.ts'
import { screens } from '../../../output/screens.ts'
import { checkPresentation, findNewestPage } from '../../../presentations/pages.ts'
import type { Slide } from '../../../slides/types.ts'
import { withPositions } from '../../positions.ts'
import { project } from '../../project.ts'
import { clearSearch } from '../../search-box.ts'
import { consoleState } from '../../state.ts'
import { checkClip } from './clips.ts'

/** The booth knows it of its own document; any other page is looked up. */
async function playsMedia(frame: PresentationFrame): Promise<boolean> {
  const { deckId, revision, page, mediaPlaying = false } = frame
  if (!mediaPlaying || consoleState.presentation.pageHasMedia(frame)) return mediaPlaying
  if (!revision) return false
  try {
    const slide = (await storage.presentationPage(deckId, revision, page, { files: false })) as Slide | undefined
    return Boolean(slide?.media)
  } catch {
    // What interrupts it must not wait for a library in trouble.
    return true
  }
}

export async function captureLive(): Promise<CapturedFrame> {
  // While all screens are unplugged the live frame counts, since it comes back with them.
  const live = screens.shown() ?? (lostScreens() ? screens.live() : undefined)
  if (!live) return { kind: 'black' }
  const frame = withPositions(live)
  if (frame.kind === 'presentation') return { ...frame, mediaPlaying: await playsMedia(frame) }
  // The copy of the task that is live may belong to another one: the countdown workspace writes none.
  return frame.kind === 'countdown' ? { ...frame, task: await readVersion(frame) } : frame
}

/**
 * The song on the screens can be turned and scrolled from the hymn workspace, unless somebody writes there. It stays on
 * them when the workspace fails.
 */
export async function openSong(): Promise<void> {
  const song = screens.sent()
  if (song?.kind !== 'hymn' || document.body.classList.contains('slide-workspace-open')) return
  try {
    // The song's hymnal takes the place of what was searched.
    if (consoleState.mode === 'hymns') clearSearch()
    consoleState.hymnLive.reset()
    await consoleState.hymnWorkspace.restore(song, '', { liveSnapshot: true })
  } catch (error) {
    console.error(error)
  }
}

/** The workspace shows what the screens do, with its step and its custom show: the next key goes on from there. */
async function selectPage(page: PresentationFrame, signal: AbortSignal): Promise<void> {
  const { presentation } = consoleState
  const isFound = await presentation.previewDeck(page.deckId, page.page, { signal, step: page.step ?? 1 })
  signal.throwIfAborted()
  if (!isFound || presentation.current()?.revision !== page.revision) {
    throw new Error(t('原文档已更新或移除，无法返回原画面。'))
  }
  presentation.select(page)
}

/** What the frame needs must still be there. */
async function checkedFrame(frame: Frame, task: CapturedFrame['task']): Promise<Frame> {
  const signal = AbortSignal.timeout(checkTimeoutMs)
  if (frame.kind === 'video') await checkClip(frame.mediaType ?? 'video', frame.mediaId, signal)
  if (frame.kind === 'presentation' && frame.quickUse) await checkPresentation(frame.deckId, frame.page, signal)
  else if (frame.kind === 'presentation') {
    // It may have been corrected meanwhile.
    const page = (await findNewestPage(frame))?.state ?? frame
    await selectPage(page, signal)
    return page
  }
  if (task) await keepOnAir(task)
  return frame
}

export const restoreFrame: AssistantOptions['restore'] = async (captured, { resumeMedia = true } = {}) => {
  const { task, frameId: _id, assistantInterruption: _mark, stagePrompter: _notes, ...rest } = captured
  const frame = rest as Frame
  if (frame.kind === 'presentation') {
    if (!resumeMedia) frame.mediaPlaying = false
    if (frame.mediaStartedAt !== undefined) frame.mediaStartedAt = Date.now()
  }
  if (frame.kind === 'video' && !resumeMedia) frame.playing = false
  return project(checkedFrame(frame, task), {
    onAir() {
      if (task) consoleState.countdownSound.arm(screens.sent() as CountdownFrame, task)
    },
    delivered: openSong,
  })
}

// One object for each kind of content. Whoever shows, names or checks content asks here, whatever kind it is.

import type { CueContent, CueKind as CueName } from '../../common/flow-records.ts'
import type { Frame, FrameContent } from '../../common/frames/live-state.ts'
import { t } from '../../common/i18n.ts'
import type { DisplayRole } from '../../common/projection-status.ts'
import type { StorageSpace } from '../../common/storage.ts'
import { black } from './black.ts'
import { countdown } from './countdown.ts'
import { hymn } from './hymn.ts'
import type { CheckOptions, CueKind, DrawOptions, FrameKind, RoleText } from './kind.ts'
import { presentation } from './presentation.ts'
import { quickPage } from './quick-page.ts'
import { scripture } from './scripture.ts'
import { video } from './video.ts'

const frameKinds: Readonly<{ [Name in FrameContent['kind']]: FrameKind<Extract<FrameContent, { kind: Name }>> }> = {
  black,
  scripture,
  hymn,
  presentation,
  'quick-page': quickPage,
  video,
  countdown,
}

const cueKinds: Readonly<{ [Name in CueName]: CueKind<Extract<CueContent, { kind: Name }>> }> = {
  scripture,
  hymn,
  presentation,
  'quick-page': quickPage,
  video,
  audio: video,
  countdown,
}

/** No frame at all is black, and so is one that a newer version has left. */
const kindOf = (frame: Frame | null | undefined): FrameKind<FrameContent> =>
  frame && Object.hasOwn(frameKinds, frame.kind) ? frameKinds[frame.kind] : black

/** Gives back what the views on the stage hold. */
export function releaseStage(stage: HTMLElement, kept?: FrameKind<FrameContent>): void {
  for (const kind of Object.values(frameKinds)) if (kind !== kept) kind.release?.(stage)
}

/**
 * Draws the frame as the screens show it, in place of whatever is on the stage. The answer, now or later, says whether
 * it stands there.
 */
export function drawFrame(
  stage: HTMLElement,
  frame: Frame | undefined,
  options: DrawOptions = {},
): boolean | Promise<boolean> {
  const kind = kindOf(frame)
  const takeStage = () => releaseStage(stage, kind)
  if (!kind.drawsOver) takeStage()
  return kind.draw(stage, frame ?? { kind: 'black' }, { ...options, takeStage })
}

/** Its text can be longer than the screens, which are then scrolled. */
export const isScrolled = (frame: Frame): boolean => kindOf(frame).scrolls === true

/** Any frame in one line, be it a passage, a song or black. */
export const frameLabel = (frame: Frame | undefined): string => (frame ? kindOf(frame).label(frame) : '')

/** The words of the frame, for displays of this role. Fails when they can't be read. */
export async function outputCopy(frame: Frame | null | undefined, role: DisplayRole = 'stage'): Promise<RoleText> {
  return kindOf(frame).words(frame ?? { kind: 'black' }, role)
}

/** Calls once, when the frame's words change by themselves. Answers how to end the waiting. */
export function whenWordsChange(frame: Frame | null | undefined, changed: () => void): () => void {
  return (frame && kindOf(frame).whenWordsChange?.(frame, changed)) ?? (() => {})
}

/** Fails with the reason why the cue can't be shown on this machine. */
export async function checkReadinessItem(
  cue: CueContent,
  signal: AbortSignal,
  options: CheckOptions = {},
): Promise<void> {
  if (!Object.hasOwn(cueKinds, cue.kind)) throw new Error(t('没有匹配内容。'))
  const kind: CueKind<CueContent> = cueKinds[cue.kind]
  await kind.check(cue, signal, options)
}

/** The record of the library is part of what the cue shows. */
export function standsOn(cue: CueContent, space: StorageSpace, key: string): boolean {
  const kind: CueKind<CueContent> = cueKinds[cue.kind]
  return kind.standsOn?.(cue, space, key) ?? false
}

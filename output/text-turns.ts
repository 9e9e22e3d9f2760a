// A text that is longer than the screens, and the way through it: the screens know it, whatever the console previews.

import type { LiveState } from '../common/frames/live-state.ts'
import { turnedSong } from '../hymns/lyrics.ts'
import type { HeldPlace } from '../stage/stage.ts'
import { storedLive, writeLive } from './live-store.ts'
import { screenWithMost } from './receipts.ts'
import { outputState } from './state.ts'
import { surroundings } from './surroundings.ts'

type Direction = 1 | -1

/** Whoever goes back through a service comes to what was read last. */
const rememberedTexts = 20

const leadingScreen = (direction: Direction) => screenWithMost(outputState.shown?.frameId, direction)

export const hasMoreText = (direction: Direction): boolean => leadingScreen(direction) !== undefined

/** The other screens follow the one that scrolls. */
export function turnScreens(direction: Direction): void {
  const windowId = leadingScreen(direction)
  if (windowId !== undefined) surroundings.post({ type: 'turn', windowId, direction })
}

interface KeptPlace extends HeldPlace {
  hasNotice: boolean
  /** The text stands as it did before the notice that has gone. */
  isBack?: boolean
}

/** Since a notice came or went last. */
let kept: KeptPlace | undefined

/**
 * A notice has come or gone, and each screen tells where its verse stays in sight. Of these places all take the first
 * one in the text: any other would lead some of them past lines that are being read there.
 */
export function keepPlace(frameId: string, { from, scroll }: HeldPlace, hasNotice: boolean): void {
  const stored = storedLive()
  if (stored?.frameId !== frameId) return
  const last = kept?.scroll === stored.scroll ? kept : undefined
  // The text has been led on since.
  if (!last && from !== stored.scroll) return
  if (!last) kept = { hasNotice, from, scroll }
  else if (last.hasNotice !== hasNotice) kept = { hasNotice, from: last.scroll, scroll: last.from, isBack: true }
  else if (!last.isBack) kept = { ...last, scroll: Math.min(last.scroll, scroll) }
  // Also when that is where it stands: the screen that has told of another place goes back.
  writeLive({ ...stored, scroll: kept!.scroll }, true)
}

function hasMore(live: LiveState, direction: Direction): boolean {
  if (screenWithMost(live.frameId, direction) !== undefined) return true
  return live.kind === 'hymn' && turnedSong(live, direction) !== undefined
}

/** A copy of the text on the screens that tells where they have come to, so that it can come back after something else. */
export function withPlace(live: LiveState): LiveState {
  // The output pages scroll the stored frame, not the console's copy.
  const stored = storedLive()
  const scroll = (stored?.frameId === live.frameId ? stored.scroll : undefined) ?? live.scroll
  const above = hasMore(live, -1) ? 'above' : undefined
  return { ...live, scroll, goesOn: hasMore(live, 1) ? 'below' : above }
}

/** Something else takes its place, to which the way back may not lead. */
export function rememberPlace(live: LiveState | undefined): void {
  if (!live || live.assistantInterruption !== undefined) return
  const left = withPlace(live)
  if (!left.goesOn) return
  const others = outputState.leftTexts.filter(({ frameId }) => frameId !== left.frameId)
  outputState.leftTexts = [left, ...others.slice(0, rememberedTexts - 1)]
}

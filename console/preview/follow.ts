// Brings the live content back into the workspace that it came from.

import type { LiveState } from '../../common/frames/live-state.ts'
import type { ScriptureFrame } from '../../common/frames/scripture.ts'
import { clampTextZoom } from '../../output/stage.ts'
import { hasScriptureSnapshot, sameScriptureEdition } from '../../scripture/bible-versions.ts'
import { rangesOf } from '../../scripture/ranges.ts'
import { operations } from '../operations.ts'
import { shell } from '../shell-state.ts'

/** Answers whether the workspace shows the live content now. */
export async function showLiveSelection({ restoreQueue = false } = {}): Promise<boolean> {
  const { live } = shell
  if (!live) return false
  switch (live.kind) {
    case 'black':
    case 'quick-page':
      return false
    case 'countdown':
      operations.setMode('countdown')
      if (!shell.countdownWorkspace?.selectLive(live)) return false
      break
    case 'video':
      operations.setMode('media')
      if (!shell.mediaWorkspace?.selectVideo(live)) return false
      break
    case 'presentation':
      if (live.quickUse) return false
      operations.setMode('presentation')
      shell.presentation?.select(live)
      return true
    case 'hymn':
      operations.setMode('hymns')
      operations.clearSearch()
      shell.hymnLive?.reset()
      if (!shell.hymnWorkspace?.restore(live)) return false
      break
    default: {
      const isActiveEdition = shell.bibleEdition !== undefined && sameScriptureEdition(live, shell.bibleEdition)
      return isActiveEdition ? showPassage(live, restoreQueue) : showForeignPassage(live)
    }
  }
  operations.renderPreview()
  return true
}

function enterScripture(): void {
  operations.setMode('bible')
  operations.clearSearch()
}

function previewSnapshot(snapshot: ScriptureFrame): void {
  const { preview } = shell
  preview.snapshot = snapshot
  preview.scriptureZoom = preview.preferredScriptureZoom ?? clampTextZoom(snapshot.textZoom)
  operations.renderPreview()
}

/** A passage of an edition that the console has not opened is previewed with its own verses. */
async function showForeignPassage(live: LiveState & ScriptureFrame): Promise<boolean> {
  const snapshot = await operations.resolveScriptureSnapshot(live)
  if (shell.live?.frameId !== live.frameId) return false
  enterScripture()
  previewSnapshot(snapshot)
  return true
}

function showPassage(live: LiveState & ScriptureFrame, restoreQueue: boolean): boolean {
  const ranges = rangesOf(live)
  const [first] = ranges
  if (!first || ranges.some(({ from, to }) => !shell.verses[from] || !shell.verses[to])) return false
  enterScripture()
  const queue = live.queue || ranges.length > 1 ? ranges : []
  if (restoreQueue && queue.length) operations.saveDraftQueue(queue)
  operations.choose(shell.verses[first.from]!, shell.verses[first.to]!, {
    navigate: true,
    scroll: true,
    previewQueue: queue,
    remember: false,
  })
  const isOwnText = live.manualEditId !== undefined || Boolean(live.scriptureTranslations?.length)
  if (isOwnText && hasScriptureSnapshot(live)) previewSnapshot(live)
  return true
}

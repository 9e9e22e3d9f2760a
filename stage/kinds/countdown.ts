// Countdowns.

import type { CountdownContent } from '../../common/flow-records.ts'
import type { CountdownFrame, CountdownTask } from '../../common/frames/media.ts'
import { t } from '../../common/i18n.ts'
import { type AssetReference, storage } from '../../common/storage.ts'
import { atNextSecond } from '../../common/ui-actions.ts'
import { checkPicture } from '../../media/clips.ts'
import { clockFace, hasHours, readCountdown, releaseCountdown, renderCountdown } from '../../media/countdown.ts'
import { checkClip } from './clip-check.ts'
import type { CueKind, FrameKind, RoleText } from './kind.ts'

/**
 * The title is left out when it equals the raw text or the text that readCountdown gives back.
 * Until the countdown is over, the clock face goes on a line of its own under the text; afterwards
 * the text stands alone.
 */
function words(frame: CountdownFrame): RoleText {
  const { title } = frame
  const { text, seconds, isOver } = readCountdown(frame)
  return {
    // Many are named after what they say, which nobody has to read twice.
    title: title === text || title === frame.text ? '' : title,
    text: isOver ? text : `${text}\n${clockFace(seconds, hasHours(frame, Date.now()))}`,
    next: '',
  }
}

const readFile = async (file: AssetReference | undefined) => (await storage.files<unknown>(file)) as Blob | undefined

/**
 * The wallpaper comes first, then the music, and the first one that fails ends the check. Files
 * count only where the task says 'file'; with other settings nothing is read.
 */
async function checkTask(task: CountdownTask<AssetReference>, signal: AbortSignal): Promise<void> {
  if (task.background === 'file') {
    const { wallpaper } = task
    const read = () => readFile(wallpaper)
    // A film goes through checkClip under its content hash, so one that has already played is not
    // read again. A picture is read and decoded at each check.
    if (wallpaper?.type.startsWith('video/')) await checkClip('video', wallpaper.$asset, read, signal)
    else {
      const picture = await read()
      if (!picture) throw new Error(t('找不到本机素材。'))
      await checkPicture(picture)
    }
  }
  const { soundtrack } = task
  if (task.music === 'file') await checkClip('audio', soundtrack?.$asset, () => readFile(soundtrack), signal)
}

export const countdown: FrameKind<CountdownFrame> & CueKind<CountdownContent> = {
  draw: (stage, frame, { picture }) => renderCountdown(stage, frame, picture && { wallpaper: picture }),
  release: releaseCountdown,
  label: ({ title }) => title || t('倒计时'),
  words,
  // The clock in the words goes stale with the next second. The call comes once, so whoever shows
  // the words must ask again after each change.
  whenWordsChange: (frame, changed) => atNextSecond(readCountdown(frame).runningMs, changed),
  check: ({ task }, signal) => checkTask(task, signal),
}

// Pictures, films and sounds of the operator become a page each: all of them, or none when one can't be used.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import { checkMediaFile } from '../../media/clips.ts'
import { session } from '../given.ts'
import { checkRoom } from '../pages/add-pages.ts'
import { pictureFailure, prepareSlideImage } from '../pictures/picture-file.ts'
import type { IncomingPage } from '../types.ts'
import { insertContent } from './insert-content.ts'

const sizeLimit = 100 * 1024 * 1024
const loadTimeoutMs = 8000

async function picturePage(file: File): Promise<IncomingPage> {
  try {
    return { title: '', body: '', image: await prepareSlideImage(file), theme: 'light' }
  } catch (error) {
    // The reason is turned into a readable message here, as insertContent shows the message of
    // what is thrown.
    throw new Error(pictureFailure(error, t('无法处理这张图片。')))
  }
}

async function mediaPage(file: File): Promise<IncomingPage> {
  // Goes by the start of the MIME type, so video/mp4 gives video; a file without a type is refused
  // below.
  const type = (['video', 'audio'] as const).find(kind => file.type.startsWith(`${kind}/`))
  // Empty files are refused, and exactly 100 MB still passes.
  if (!type || !file.size || file.size > sizeLimit) throw new Error(t('请选取不超过 100 MB 的音频或视频。'))
  const timeout = AbortSignal.timeout(loadTimeoutMs)
  try {
    await checkMediaFile(type, file, timeout)
  } catch (error) {
    // When time runs out the signal aborts with its own reason, so finding that same object tells
    // lateness from a file that can't be played.
    const isLate = error === timeout.reason
    throw new Error(isLate ? t('读取超时，请换一个媒体文件。') : t('无法播放 {0}', [file.name]))
  }
  return { title: file.name, body: '', layout: 'center', media: { type, name: file.name, blob: file } }
}

export function setupMediaPages(): void {
  const choosers = [
    ['#slide-insert-picture', picturePage],
    ['#slide-insert-media', mediaPage],
    ['#slide-insert-audio', mediaPage],
  ] as const
  for (const [selector, makePage] of choosers) {
    const input = $<HTMLInputElement>(selector)
    input.addEventListener('change', () => {
      // Copied first, because clearing the input also empties its file list.
      const files = [...(input.files ?? [])]
      // The same files can then be chosen again.
      input.value = ''
      if (!files.length || !session.isReady()) return
      void insertContent(async progress => {
        // Checked before any file is read, so too many are refused at once. Inside the callback
        // its error reaches the status through insertContent.
        checkRoom(session.model!, files.length)
        const pages: IncomingPage[] = []
        for (const file of files) {
          // Counts the file being worked on, so the first of three shows 1 / 3.
          progress(pages.length + 1, files.length)
          pages.push(await makePage(file))
        }
        return pages
      })
    })
  }
}

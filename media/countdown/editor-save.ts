// What a countdown task must have before it is stored: its fields, and files that this computer can show and play.
import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import { checkMediaFile, checkPicture } from '../clips.ts'
import type { TaskFields } from './editor-fields.ts'

const wallpaperTypes = ['image/png', 'image/jpeg', 'image/webp', 'video/mp4', 'video/webm']
const mebibyte = 1024 * 1024
const wallpaperLimit = 100 * mebibyte
const soundtrackLimit = 50 * mebibyte
const checkTimeoutMs = 8000

/** The first fault that the browser does not find by itself, and the field that has it. */
export function findFault(task: TaskFields): { message: string; field: HTMLElement } | undefined {
  const { title, text, timing, seconds, background, wallpaper, music, soundtrack } = task
  const fault = (message: string, field: string) => ({ message: t(message), field: $(`#countdown-${field}`) })
  if (!title || !text) return fault('请输入任务名称和倒计时文字。', title ? 'text' : 'title')
  if (timing === 'duration' && seconds < 1) return fault('时长至少为 1 秒。', 'minutes')
  if (background === 'file' && !wallpaper) return fault('请选择背景文件。', 'background-file')
  if (music === 'file' && !soundtrack) return fault('请选择音乐文件。', 'music-file')
  return undefined
}

async function checkDecoding(file: File, type: 'image' | 'video' | 'audio', message: string): Promise<void> {
  try {
    if (type === 'image') await checkPicture(file)
    else await checkMediaFile(type, file, AbortSignal.timeout(checkTimeoutMs))
  } catch (cause) {
    throw new Error(t(message), { cause })
  }
}

/** Fails with the reason to show. The files that the task began with are known to be fine. */
export async function checkFiles({ wallpaper, soundtrack }: TaskFields, before: Partial<TaskFields>): Promise<void> {
  if (wallpaper instanceof File && wallpaper !== before.wallpaper) {
    if (!wallpaperTypes.includes(wallpaper.type) || wallpaper.size > wallpaperLimit) {
      throw new Error(t('背景需为不超过 100 MB 的 PNG、JPEG、WebP、MP4 或 WebM 文件。'))
    }
    const type = wallpaper.type.startsWith('image/') ? 'image' : 'video'
    await checkDecoding(wallpaper, type, '无法读取背景，请换一个文件。')
  }
  if (soundtrack instanceof File && soundtrack !== before.soundtrack) {
    if (soundtrack.size > soundtrackLimit) throw new Error(t('音乐文件不能超过 50 MB。'))
    await checkDecoding(soundtrack, 'audio', '无法播放这份音乐，请换一个文件。')
  }
}

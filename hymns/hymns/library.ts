// What the hymn library stores.
import { t } from '../../common/i18n.ts'

export const scoreTypes: readonly string[] = ['image/png', 'image/jpeg', 'image/webp']

/** Where `hymnScores` keeps the next number of a hymnal. */
export const sequenceKey = (book: string): string => `${book}-next-number`

export interface InspectedScore {
  /** SHA-256 of the file. */
  key: string
  width: number
  height: number
}

/** Checks a picture of a score page and gives the key under which it is stored. */
export async function inspectScore(file: File): Promise<InspectedScore> {
  if (!scoreTypes.includes(file.type)) throw new Error(t('请选择 PNG、JPEG 或 WebP 图片。'))
  const picture = await createImageBitmap(file).catch(() => {
    throw new Error(t('无法读取歌谱图片：{0}', [file.name]))
  })
  const { width, height } = picture
  picture.close()
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', await file.arrayBuffer()))
  return { key: Array.from(digest, byte => byte.toString(16).padStart(2, '0')).join(''), width, height }
}

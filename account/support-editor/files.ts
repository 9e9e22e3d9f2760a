// The files of a support ticket: which may go along, and how they travel.

export interface SupportFile {
  id: string
  file: File
  /** A picture in the text; else an attached file. */
  inline: boolean
}

const mebibyte = 1024 * 1024
const fileCount = 3
const fileBytes = 3 * mebibyte
const messageBytes = 6 * mebibyte

export const pictureNames = ['.png', '.jpg', '.jpeg']
export const attachmentNames = [...pictureNames, '.pdf', '.txt', '.log']

const hasName = ({ name }: File, endings: readonly string[]): boolean =>
  endings.some(ending => name.toLowerCase().endsWith(ending))

/** The name alone decides: the service looks at the content. */
export const pictureType = (file: File): string => (hasName(file, ['.png']) ? 'image/png' : 'image/jpeg')

/** Whether these files may travel together. */
export function fitsMessage(files: readonly File[]): boolean {
  const bytes = files.reduce((sum, { size }) => sum + size, 0)
  const isEachFit = files.every(({ size }) => size > 0 && size <= fileBytes)
  return files.length <= fileCount && isEachFit && bytes <= messageBytes
}

/** Why the given files can't join those that are there; nothing when all of them can. */
export function findProblem(present: readonly File[], given: readonly File[], inline: boolean): string {
  const endings = inline ? pictureNames : attachmentNames
  if (!given.every(file => hasName(file, endings))) {
    return inline ? '图片仅支持 PNG 和 JPEG。' : '仅支持 PNG、JPEG、PDF、TXT 和 LOG 附件。'
  }
  return fitsMessage([...present, ...given]) ? '' : '上传最多 3 个附件，每个不超过 3 MB，合计不超过 6 MB。'
}

const screenshotEndings: Record<string, string> = { 'image/png': '.png', 'image/jpeg': '.jpg' }

/** The pictures among pasted files. They all come without a telling name, so they get one. */
export function nameScreenshots(files: Iterable<File>, now: Date): File[] {
  const stamp = now.toISOString().slice(0, 19).replaceAll(/[T:]/g, '-')
  return [...files]
    .filter(({ type }) => Object.hasOwn(screenshotEndings, type))
    .map((file, index) => {
      const name = `screenshot-${stamp}-${index + 1}${screenshotEndings[file.type]}`
      return new File([file], name, { type: file.type })
    })
}

export async function readBase64(file: File): Promise<string> {
  const reader = new FileReader()
  const { promise, resolve, reject } = Promise.withResolvers<void>()
  reader.onload = () => resolve()
  reader.onerror = () => reject(reader.error)
  reader.readAsDataURL(file)
  await promise
  return String(reader.result).replace(/^[^,]*,/, '')
}

// The files of the cloud library: their kinds, which of them fit a file input, and which stand on a page.
import type { CloudFile, CloudFileList } from '../../common/account-records.ts'
import { getLanguage } from '../../common/i18n.ts'
import { fieldsOf } from '../../common/unchecked.ts'

/** Each has the icon of its name. */
export type FileType = 'image' | 'video' | 'audio' | 'slides'
export type FileOrder = 'latest' | 'name' | 'size'

const filesPerPage = 20

function isCloudFile(value: unknown): value is CloudFile {
  const { id, name, mime, size, uploaded } = fieldsOf(value)
  const isTold = [id, name, mime].every(text => typeof text === 'string')
  return isTold && Number.isFinite(size) && !Number.isNaN(new Date(uploaded as number).getTime())
}

/** The service's answer; an entry that cannot be shown is left out. Nothing for something else than a list. */
export function readCloudFiles(value: unknown): CloudFileList | undefined {
  const { files, quotaMiB, usedBytes, pendingBytes, documentBytes } = fieldsOf(value)
  if (!Array.isArray(files)) return undefined
  return {
    files: files.filter(isCloudFile),
    quotaMiB: Number(quotaMiB) || 0,
    usedBytes: Number(usedBytes) || 0,
    pendingBytes: Number(pendingBytes) || 0,
    documentBytes: typeof documentBytes === 'number' ? documentBytes : null,
  }
}

export const fileType = ({ mime }: Pick<CloudFile, 'mime'>): FileType =>
  (['image', 'video', 'audio'] as const).find(type => mime.startsWith(`${type}/`)) ?? 'slides'

/** Judges a file by the `accept` attribute of an input, as the browser's own chooser does. */
export function fitsInput(accept: string, { name, mime }: Pick<CloudFile, 'name' | 'mime'>): boolean {
  if (!accept.trim()) return true
  return accept.split(',').some(part => {
    const rule = part.trim().toLowerCase()
    if (rule.startsWith('.')) return name.toLowerCase().endsWith(rule)
    return rule.endsWith('/*') ? mime.startsWith(rule.slice(0, -1)) : mime === rule
  })
}

export function sortFiles(files: readonly CloudFile[], order: FileOrder): readonly CloudFile[] {
  // As the service lists them.
  if (order === 'latest') return files
  if (order === 'size') return files.toSorted((a, b) => b.size - a.size)
  const { compare } = new Intl.Collator(getLanguage(), { numeric: true, sensitivity: 'base' })
  return files.toSorted((a, b) => compare(a.name, b.name))
}

export interface FileQuery {
  /** Empty for all. */
  type: FileType | ''
  search: string
  page: number
}

export interface FilePage {
  files: readonly CloudFile[]
  /** Of all that were found. */
  count: number
  page: number
  pages: number
}

export function findFiles(files: readonly CloudFile[], { type, search, page }: FileQuery): FilePage {
  // Names from a Mac may come in split letters, typed or stored.
  const fold = (name: string) =>
    name
      .replace(/\p{Cf}/gu, '')
      .normalize()
      .toLowerCase()
  const text = fold(search).trim()
  const found = files.filter(file => (!type || fileType(file) === type) && fold(file.name).includes(text))
  const pages = Math.max(1, Math.ceil(found.length / filesPerPage))
  const current = Math.min(page, pages)
  const start = (current - 1) * filesPerPage
  return { files: found.slice(start, start + filesPerPage), count: found.length, page: current, pages }
}

export function formatSize(bytes: number): string {
  const units = ['B', 'KB', 'MB', 'GB']
  const step = units.findLastIndex((_, step) => step === 0 || bytes >= 1024 ** step)
  const number = new Intl.NumberFormat(getLanguage(), { maximumFractionDigits: 1 }).format(bytes / 1024 ** step)
  return `${number} ${units[step]}`
}

export const formatDate = (time: number): string =>
  new Intl.DateTimeFormat(getLanguage(), { dateStyle: 'medium' }).format(time)

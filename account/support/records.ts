// What the service answers about tickets, read without trust: an entry that cannot be shown is left out.
import type {
  SupportBlock,
  SupportList,
  SupportMessage,
  SupportRow,
  SupportRun,
  SupportTicket,
} from '../../common/account-records.ts'
import { getLanguage } from '../../common/i18n.ts'
import { fieldsOf } from '../../common/unchecked.ts'

/** Each has its label. */
export const statusLabels: Readonly<Record<string, string>> = {
  open: '待处理',
  waiting: '等你补充',
  resolved: '已解决',
}

/**
 * Anything but an array counts as an empty list, so a missing field costs its own entries and not
 * the whole ticket.
 */
const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])
/**
 * Vouches for `id` and `title` alone. The other fields of a row pass as they came, so whoever
 * shows them has to cope with an unknown status or a bad date.
 */
const isTicket = (value: unknown): value is SupportRow => {
  const { id, title } = fieldsOf(value)
  return Number.isSafeInteger(id) && typeof title === 'string'
}

/**
 * Answers one run or none, so that `flatMap` converts and leaves out in one go. Only a real `true`
 * makes text bold: 1 or 'true' doesn't.
 */
function readRun(value: unknown): SupportRun[] {
  const { text, bold, italic } = fieldsOf(value)
  return typeof text === 'string' ? [{ text, bold: bold === true, italic: italic === true }] : []
}

function readBlock(value: unknown): SupportBlock[] {
  const { type, runs, attachment } = fieldsOf(value)
  if (type === 'paragraph') return [{ type, runs: listOf(runs).flatMap(readRun) }]
  return type === 'image' && typeof attachment === 'string' ? [{ type, attachment }] : []
}

/**
 * `image` isn't looked at here, but stays on the entry for `renderTicket`.
 */
function isAttachment(value: unknown): value is SupportMessage['attachments'][number] {
  const { id, name } = fieldsOf(value)
  return typeof id === 'string' && typeof name === 'string'
}

/**
 * Unlike a row, a message is never left out: a missing body becomes '', and a missing `createdAt`
 * becomes NaN, for which `formatTime` answers ''.
 */
function readMessage(value: unknown): SupportMessage {
  const { id, sender, createdAt, body, blocks, attachments } = fieldsOf(value)
  return {
    id: Number(id),
    sender: String(sender),
    createdAt: Number(createdAt),
    body: typeof body === 'string' ? body : '',
    blocks: listOf(blocks).flatMap(readBlock),
    attachments: listOf(attachments).filter(isAttachment),
  }
}

const unreadable = () => new Error('账号服务暂时不可用，请稍后重试。')

export function readList(value: unknown): SupportList {
  const { rows, next, unread, attachmentsEnabled } = fieldsOf(value)
  // Without this, an answer that is no list would look like an account without tickets.
  if (!Array.isArray(rows)) throw unreadable()
  return {
    rows: rows.filter(isTicket),
    next: typeof next === 'string' || typeof next === 'number' ? next : null,
    unread: Number(unread),
    attachmentsEnabled: attachmentsEnabled === true,
  }
}

export function readTicket(value: unknown): SupportTicket {
  if (!isTicket(value)) throw unreadable()
  return { ...value, messages: listOf(fieldsOf(value).messages).map(readMessage) }
}

export function formatTime(time: number): string {
  // A date that is none would fail.
  if (Number.isNaN(new Date(time).getTime())) return ''
  // `h23` counts the hours from 0 to 23 in every language, so midnight is never 24.
  return new Intl.DateTimeFormat(getLanguage(), { dateStyle: 'medium', timeStyle: 'short', hourCycle: 'h23' }).format(
    time,
  )
}

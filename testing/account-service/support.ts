// Tickets of the help-and-feedback page, and the team that answers them.
import { randomUUID } from 'node:crypto'
import type {
  SupportBlock,
  SupportList,
  SupportMessage,
  SupportRow,
  SupportSending,
  SupportTicket,
} from '../../common/account-records.ts'
import type { Account } from './accounts.ts'
import { type Exchange, Refusal, type Routes } from './exchange.ts'

const rowsPerPage = 20

/**
 * `unread` is left out because it is counted from `readThrough` for each response instead of being
 * stored.
 */
interface Ticket extends Omit<SupportTicket, 'unread'> {
  account: Account
  /** The newest reply that its owner has read. */
  readThrough: number
}

/**
 * `account` is the owner of the ticket, also for files that the team sends, and decides who can
 * download it.
 */
interface Attachment {
  account: Account
  name: string
  bytes: Uint8Array
  mime: string
}

/**
 * A block names its attachment by the index in `files`; `addMessage` turns that into the id of the
 * stored file.
 */
export interface Reply {
  text?: string
  blocks?: SupportBlock<number>[]
  files?: { name: string; bytes: Uint8Array }[]
  createdAt?: number
}

/** By the first byte. */
const pictureTypes: Record<number, string> = { 137: 'image/png', 255: 'image/jpeg' }

export function createSupport() {
  const tickets: Ticket[] = []
  const attachments = new Map<string, Attachment>()
  /** Every text that was sent, so that its second try changes nothing. */
  const operations = new Map<string, Ticket>()
  // One count for the messages of all tickets, so a higher id means a later message anywhere.
  // Unread counts, the order of the list and its paging rely on this.
  let lastMessage = 0

  // With `readThrough` 4 and the staff messages 3, 4 and 6, the result is 1. The owner's own
  // messages don't count.
  const unreadOf = ({ messages, readThrough }: Ticket) =>
    messages.filter(({ id, sender }) => sender === 'staff' && id > readThrough).length
  const own = (account: Account) => tickets.filter(ticket => ticket.account === account)
  // Counts tickets, not messages: a ticket with three unread replies adds 1.
  const unreadTickets = (account: Account) => own(account).filter(unreadOf).length
  // A ticket gets its first message before it enters `tickets`, so those in the list have a newest
  // one.
  const newestOf = ({ messages }: Ticket) => messages.at(-1)!

  function addMessage(ticket: Ticket, sender: string, { text, blocks = [], files = [], createdAt }: Reply): void {
    const ids = files.map(({ name, bytes }) => {
      const id = randomUUID()
      // An empty file has no first byte and counts as 0, which isn't in the table, so it becomes a
      // plain binary file.
      const mime = pictureTypes[bytes[0] ?? 0] ?? 'application/octet-stream'
      attachments.set(id, { account: ticket.account, name, bytes, mime })
      return { id, name, image: mime.startsWith('image/') }
    })
    const message: SupportMessage = {
      id: ++lastMessage,
      sender,
      createdAt: createdAt ?? Date.now(),
      ...(text ? { body: text } : {}),
      blocks: blocks.map((block): SupportBlock => {
        if (block.type === 'paragraph') return block
        // Index 0 becomes the id of the first file. An index without a file is refused before the
        // message is pushed, so the ticket doesn't get it.
        const file = ids[block.attachment]
        if (!file) throw new Refusal(400, '附件编号无效。')
        return { ...block, attachment: file.id }
      }),
      attachments: ids,
    }
    ticket.messages.push(message)
    // A new message from the owner thus opens a resolved ticket again.
    ticket.status = sender === 'staff' ? 'waiting' : 'open'
  }

  function find({ account }: Exchange, id: unknown): Ticket {
    // The id is text from a query but may be a number in a body, so it is converted. A ticket of
    // another account gets the same 404 as one that doesn't exist.
    const ticket = own(account()).find(ticket => ticket.id === Number(id))
    if (!ticket) throw new Refusal(404, '找不到此反馈。')
    return ticket
  }

  // Takes out the two internal fields, so that neither the account nor the read mark gets into the
  // response.
  function show({ account: _, readThrough: __, ...ticket }: Ticket, unread: number): Response {
    const answer: SupportTicket = { ...ticket, unread }
    return Response.json(answer)
  }

  function create(account: Account, title: string): Ticket {
    // The ids are 1001, 1002 and so on. They stay unique because tickets are not removed, and
    // because the caller pushes the new ticket before another one is created.
    return { id: 1001 + tickets.length, account, title, status: 'open', messages: [], readThrough: 0 }
  }

  function send(exchange: Exchange): Response {
    const { id, title, operation, blocks, attachments } = exchange.body as unknown as SupportSending
    const account = exchange.account()
    // The account is part of the key, so equal operation names of two accounts don't meet.
    const key = `${account.id} ${operation}`
    // A repeated operation finds its ticket here and skips everything below but the response.
    // Otherwise a missing id starts a new ticket, and a given one must belong to the account.
    const ticket = operations.get(key) ?? (id === undefined ? create(account, title) : find(exchange, id))
    if (!operations.has(key)) {
      const files = attachments.map(({ name, content }) => ({ name, bytes: Buffer.from(content, 'base64') }))
      addMessage(ticket, 'user', { blocks, files })
      // Follows `addMessage`, so a refused first message leaves no empty ticket. The operation is
      // recorded last for a similar reason: after a refusal, the same one can be sent again.
      if (!tickets.includes(ticket)) tickets.push(ticket)
      operations.set(key, ticket)
      const { replyAfterMs } = group
      // The timer is detached with `unref`, so a pending answer doesn't keep the process running.
      if (replyAfterMs)
        setTimeout(() => group.reply(ticket.id, { text: '已收到，我们正在查看。' }), replyAfterMs).unref()
    }
    return show(ticket, unreadOf(ticket))
  }

  function list({ account, query }: Exchange): Response {
    const owner = account()
    // Paging goes by the newest message of each ticket. Message ids start at 1 and a missing
    // `before` counts as 0, which gives no rows, so the first page needs a value above the newest
    // id.
    const all = own(owner)
      .filter(ticket => newestOf(ticket).id < Number(query.get('before')))
      .sort((a, b) => newestOf(b).id - newestOf(a).id)
    // 45 tickets come as 20, 20 and 5 rows. `next` is the newest message id of the last row, to be
    // sent as `before`, and null once nothing is left, also when exactly 20 remained.
    const shown = all.slice(0, rowsPerPage)
    const answer: SupportList = {
      rows: shown.map((ticket): SupportRow => {
        const { id, title, status } = ticket
        return { id, title, status, updatedAt: newestOf(ticket).createdAt, unread: unreadOf(ticket) }
      }),
      next: all.length > shown.length ? newestOf(shown.at(-1)!).id : null,
      unread: unreadTickets(owner),
      attachmentsEnabled: group.takesFiles,
    }
    return Response.json(answer)
  }

  function download({ account, query }: Exchange): Response {
    const owner = account()
    const attachment = attachments.get(query.get('id') ?? '')
    // Covers an unknown id as well: then the left side is undefined and differs from the owner.
    if (attachment?.account !== owner) throw new Refusal(404, '附件编号无效。')
    const { name, bytes, mime } = attachment
    // The file name is percent-encoded because a header can't carry Chinese characters as they
    // are.
    return new Response(Buffer.from(bytes), {
      headers: {
        'Content-Type': mime,
        'Content-Length': `${bytes.length}`,
        'Content-Disposition': `attachment; filename*=UTF-8''${encodeURIComponent(name)}`,
      },
    })
  }

  const routes: Routes = {
    'GET support': list,
    'GET support/badge': ({ account }) => Response.json({ unread: unreadTickets(account()) }),
    'GET support/ticket'(exchange) {
      const ticket = find(exchange, exchange.query.get('id'))
      return show(ticket, unreadOf(ticket))
    },
    'POST support/read'(exchange) {
      const ticket = find(exchange, exchange.body.id)
      // The mark only moves forward: a late request with 5 after one with 8 leaves it at 8, so
      // replies that were read don't turn unread.
      ticket.readThrough = Math.max(ticket.readThrough, Number(exchange.body.through))
      return Response.json({ unread: unreadTickets(ticket.account), ticketUnread: unreadOf(ticket) })
    },
    'POST support': send,
    'POST support/ticket': send,
    'GET support/image': download,
    'GET support/attachment': download,
  }

  // The handlers read these fields at each request, so a change after the start, such as a new
  // `replyAfterMs`, takes effect at once.
  const group = {
    /** Whether messages may have attachments. */
    takesFiles: true,
    /** How soon the team answers by itself; never, when it is 0. */
    replyAfterMs: 0,
    /** Puts a ticket there without a request. */
    add(account: Account, title: string, message: Reply): number {
      const ticket = create(account, title)
      addMessage(ticket, 'user', message)
      tickets.push(ticket)
      return ticket.id
    },
    /** The team's answer. */
    reply(id: number, reply: Reply, status: SupportTicket['status'] = 'waiting'): void {
      const ticket = tickets.find(ticket => ticket.id === id)
      if (!ticket) throw new Error(`There is no ticket ${id}`)
      addMessage(ticket, 'staff', reply)
      // Has to follow `addMessage`, which sets `waiting` for every staff message and would
      // overwrite `resolved`.
      ticket.status = status
    },
    /** Its owner has seen all of it. */
    markRead(id: number): void {
      // The newest id of all tickets is at least as high as any in this one, so nothing in it
      // stays unread.
      for (const ticket of tickets) if (ticket.id === id) ticket.readThrough = lastMessage
    },
    routes,
  }
  return group
}

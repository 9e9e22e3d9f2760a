// A ticket as its reader sees it: subject and conversation. All of it comes from outside, so text stays text.
import type { SupportBlock, SupportMessage, SupportTicket } from '../../common/account-records.ts'
import { t } from '../../common/i18n.ts'
import { actionIcon, button, element } from '../../common/ui-actions.ts'
import { supportParagraph } from '../support-editor.ts'
import type { PictureLoader } from './pictures.ts'
import { formatTime, statusLabels } from './records.ts'

export interface TicketView {
  content: HTMLElement[]
  subject: HTMLElement
  /** The newest reply that has not been read. */
  newest: HTMLElement | undefined
}

export interface TicketOptions {
  pictures: PictureLoader
  download(attachmentId: string, control: HTMLButtonElement): void
}

/**
 * Whoever isn't 'staff' counts as the person who wrote the ticket, and is labelled so in
 * `renderMessage`.
 */
const isReply = ({ sender }: SupportMessage): boolean => sender === 'staff'

export const lastReply = ({ messages }: SupportTicket): SupportMessage | undefined => messages.findLast(isReply)

/**
 * Only builds the elements; the caller puts `content` into the page. Pictures are handed to the
 * loader before that, and it sets an address only on an image that is in the page by then.
 */
export function renderTicket(ticket: SupportTicket, { pictures, download }: TicketOptions): TicketView {
  function renderBlock(block: SupportBlock, attachments: SupportMessage['attachments']): HTMLElement[] {
    if (block.type === 'paragraph') return [supportParagraph(block.runs)]
    // The block holds just an id. It is left out unless this same message has an attachment with
    // that id which is marked as an image.
    const attachment = attachments.find(({ id, image }) => id === block.attachment && image)
    if (!attachment) return []
    const image = element('img')
    image.alt = attachment.name
    // No `src` is set here: the loader asks for the address when the image comes near the visible
    // part. Until then `alt` stands for it.
    pictures.watch(image, attachment.id)
    return [image]
  }

  function renderAttachment({ id, name }: SupportMessage['attachments'][number]): HTMLElement {
    // The button goes along with the id, so that `download` can change it while the file is on its
    // way.
    const control = button('', () => download(id, control), 'text')
    control.append(element('span', '', name))
    control.ariaLabel = control.title = t('下载附件 {0}', [name])
    return actionIcon(control, 'download')
  }

  function renderMessage(message: SupportMessage): HTMLElement {
    const { body, blocks = [], attachments, createdAt } = message
    const article = element('article', 'support-message')
    const head = element('header')
    head.append(
      element('strong', '', t(isReply(message) ? '支持团队' : '你')),
      element('small', '', formatTime(createdAt)),
    )
    const text = element('div', 'support-text')
    if (body) text.append(element('p', '', body))
    text.append(...blocks.flatMap(block => renderBlock(block, attachments)))
    const files = element('div', 'support-attachments')
    files.append(...attachments.map(renderAttachment))
    article.append(head, text, files)
    return article
  }

  const subject = element('h3', 'support-subject', ticket.title)
  // An empty label is filtered out, so that no separator is left hanging. Ticket 12 with status
  // 'open' gives '#12 · 待处理'.
  const state = element('small', '', [`#${ticket.id}`, t(statusLabels[ticket.status])].filter(Boolean).join(' · '))
  const conversation = element('section')
  conversation.ariaLabel = t('回复记录')
  const messages = ticket.messages.map(renderMessage)
  conversation.append(...messages)
  // `messages` has the order of `ticket.messages`, so an index fits both. With user, staff, user
  // it is 1; without a reply it is -1, which finds nothing.
  const newest = ticket.unread ? messages[ticket.messages.findLastIndex(isReply)] : undefined
  // Lets a script focus them without making them stops of the Tab key.
  for (const target of [subject, newest]) if (target) target.tabIndex = -1
  return { content: [subject, state, conversation], subject, newest }
}

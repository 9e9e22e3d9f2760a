// Shows the state of the help-and-feedback page: its head, the list of tickets, and the detail pane in place of a
// ticket or a form.
import type { SupportRow } from '../../common/account-records.ts'
import { t } from '../../common/i18n.ts'
import {
  $,
  actionIcon,
  button,
  element,
  emptyState,
  type FeedbackState,
  replaceRows,
  showFeedback,
} from '../../common/ui-actions.ts'
import { formatTime, statusLabels } from './records.ts'
import type { SupportState } from './state.ts'

/** A detail pane without a ticket: what to know, and perhaps what to do. */
interface Vacancy {
  title: string
  detail: string
  action?: HTMLButtonElement
}

export interface SupportView {
  draw(): void
  /** Whether the page shows either the list or the details. */
  isNarrow(): boolean
  showStatus(text?: string, feedback?: FeedbackState): void
  showVacancy(vacancy: Vacancy): void
  /** The row of a ticket, else the button for a new one. */
  focusRow(ticketId: number | undefined): void
}

/**
 * Shared by `renderRow` and `focusRow`, so that a ticket's row is found again after the list was
 * drawn anew.
 */
const rowId = (ticketId: number) => `support-row-${ticketId}`

function renderRow({ id, title, status, updatedAt, unread }: SupportRow, open: () => void): HTMLButtonElement {
  const row = button('', open, 'row')
  row.id = rowId(id)
  const text = element('span', 'row-text')
  const name = element('span', '', title)
  name.title = title
  // Parts that come out empty, such as an unreadable date, are dropped together with their
  // separator.
  const details = [t(statusLabels[status]), formatTime(updatedAt)].filter(Boolean).join(' · ')
  text.append(name, element('small', '', details))
  row.append(text)
  if (unread) row.append(element('span', 'tag', t('新回复')))
  return row
}

export function createSupportView(state: SupportState, openTicket: (id: number) => void): SupportView {
  const panel = $('#support')
  const detail = $('#support-detail')
  const back = $<HTMLButtonElement>('#support-back')
  const refresh = $<HTMLButtonElement>('#support-refresh')
  const create = $<HTMLButtonElement>('#support-new')
  const more = $<HTMLButtonElement>('#support-more')
  const narrow = matchMedia('(width <= 680px)')

  function drawHead(): void {
    const { mode, isBusy, isGuest } = state
    // In a narrow window the details hide the list, so the way back from a ticket or form is the
    // list. In a wide one both are visible, and the button names the console instead.
    const leadsToList = narrow.matches && (mode === 'ticket' || mode === 'compose')
    back.textContent = back.ariaLabel = back.title = t(leadsToList ? '我的反馈' : '返回操作台')
    refresh.hidden = mode !== 'ticket'
    create.hidden = isGuest || mode === 'loading' || mode === 'compose'
    for (const control of [back, refresh, create]) control.disabled = isBusy
  }

  function drawList(): void {
    const { rows, shownId, mode, isBusy, next } = state
    // Rows are made anew from `state` at each draw, so the mark of the shown ticket and the lock
    // while sending are never corrected in place.
    replaceRows(
      $('#support-rows'),
      rows.map(row => {
        const made = renderRow(row, () => openTicket(row.id))
        if (row.id === shownId) made.ariaCurrent = 'true'
        made.disabled = isBusy
        return made
      }),
    )
    // While loading, nobody knows yet whether there are tickets, so the note for an empty list
    // stays hidden.
    $('#support-rows-empty').hidden = rows.length > 0 || mode === 'loading'
    // Compared one by one because `next` may be a number: a plain test for a falsy value would
    // also take 0 for the end of the list.
    more.hidden = next === null || next === ''
    more.disabled = isBusy
  }

  // The head alone depends on the width: its back button changes its words when the window crosses
  // the limit.
  narrow.addEventListener('change', drawHead)

  // Nothing here follows `state` by itself. Whoever changes it has to call `draw`.
  return {
    draw() {
      panel.dataset.mode = state.mode
      panel.toggleAttribute('data-guest', state.isGuest)
      drawHead()
      drawList()
    },
    isNarrow: () => narrow.matches,
    showStatus: (text, feedback) => showFeedback($('#support-status'), text, feedback),
    showVacancy({ title, detail: explanation, action }) {
      // Asked before the content is replaced, since the browser drops the focus with the element
      // that had it.
      const hadFocus = detail.contains(document.activeElement)
      const words = [element('h3', '', title), element('p', '', explanation)]
      detail.replaceChildren(emptyState('help', ...words, ...(action ? [action] : [])))
      // Focus moves only if it was in this pane, to the action or else the page's title. Someone
      // typing or reading elsewhere isn't disturbed.
      if (hadFocus) (action ?? $('#support-title')).focus()
    },
    focusRow(ticketId) {
      // A ticket whose row isn't in the list also leads to the button for a new one.
      const row = ticketId === undefined ? null : document.getElementById(rowId(ticketId))
      ;(row ?? create).focus()
    },
  }
}

export const newTicketButton = (compose: () => void): HTMLButtonElement =>
  actionIcon(button(t('新建反馈'), compose, 'primary'), 'plus')

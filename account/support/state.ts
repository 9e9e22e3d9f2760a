// What the help-and-feedback page knows, and how it asks the host for more.
import type { SupportActions, SupportList, SupportRow } from '../../common/account-records.ts'
import { hostValue } from '../../common/ui-actions.ts'
import { type SupportDraft, supportHasContent } from '../support-editor.ts'

export interface SupportState {
  isOpen: boolean
  mode: 'loading' | 'list' | 'ticket' | 'compose'
  rows: SupportRow[]
  /** Leads to the next page of rows. */
  next: SupportList['next']
  shownId: number | undefined
  canAttach: boolean
  /** A ticket or reply is being sent. */
  isBusy: boolean
  /** The service says that nobody has signed in. */
  isGuest: boolean
  /** By the ticket that is answered. */
  drafts: Map<number | 'new', SupportDraft>
  /** Each counts the changes of its kind: an answer to what was asked before one is dropped. */
  account: number
  view: number
  list: number
}

/** What is known of nobody. */
export const freshAccount = () =>
  ({
    mode: 'loading',
    rows: [],
    next: null,
    shownId: undefined,
    isBusy: false,
    drafts: new Map(),
  }) satisfies Partial<SupportState>

export const createSupportState = (): SupportState => ({
  isOpen: false,
  canAttach: false,
  isGuest: false,
  account: 0,
  view: 0,
  list: 0,
  ...freshAccount(),
})

export function draftOf({ drafts }: SupportState, ticketId: number | undefined): SupportDraft {
  const key = ticketId ?? 'new'
  const draft = drafts.get(key) ?? {
    title: '',
    category: 'projection',
    operation: crypto.randomUUID(),
    blocks: [],
    files: [],
  }
  drafts.set(key, draft)
  return draft
}

/** Without a sign-in nobody can get at what was written. */
export const hasUnsent = ({ drafts, isGuest }: SupportState): boolean =>
  !isGuest &&
  [...drafts.values()].some(({ title, blocks, files }) => title.trim() || files.length || supportHasContent(blocks))

export async function ask<Action extends keyof SupportActions>(action: Action, data?: object) {
  return hostValue(await window.supportControl.call(action, data))
}

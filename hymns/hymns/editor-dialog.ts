// The dialog in which the words or the score of one song are edited on this computer.
import { t } from '../../common/i18n.ts'
import { storage } from '../../common/storage.ts'
import {
  $,
  button,
  dialogFrame,
  element,
  type FeedbackState,
  holdBusyDialog,
  setFeedbackState,
} from '../../common/ui-actions.ts'
import type { HymnOverride, Song } from '../records.ts'
import type { Given } from './area.ts'
import { songLabel } from './songs.ts'

export interface EditorDialog {
  dialog: HTMLDialogElement
  form: HTMLFormElement
  body: HTMLElement
  cancel: HTMLButtonElement
  save: HTMLButtonElement
  report(message?: string, state?: FeedbackState): void
}

/**
 * Builds the frame that is common to the editors and leaves fields and saving to the caller, who
 * gets `form`, `body` and `save` for that. `isBusy` is passed on as a function because its answer
 * changes while the dialog is open.
 */
export function createEditorDialog(
  { collectionLabel }: Given<'collectionLabel'>,
  song: Song,
  { id, title, isBusy }: { id: string; title: string; isBusy(): boolean },
): EditorDialog {
  const dialog = element('dialog')
  dialog.id = id
  const form = element('form')
  const hint = element('p', 'hymn-hint', `${songLabel(song)} · ${collectionLabel(song.book)}`)
  const status = element('p')
  status.role = 'status'
  setFeedbackState(status, '')
  const cancel = button(t('取消'), () => dialog.close())
  const save = element('button', 'primary', t('保存到本机'))
  const [header, body, footer] = dialogFrame(dialog, title, [hint], [status, cancel, save])
  form.append(header, body, footer)
  dialog.append(form)

  // Aborted on closing, so that what `holdBusyDialog` set up ends with the dialog.
  const closed = new AbortController()
  holdBusyDialog(dialog, { isBusy, signal: closed.signal })
  // A dialog serves for one opening: it leaves the document, and its id is free for the next one.
  dialog.addEventListener('close', () => {
    closed.abort()
    dialog.remove()
    $('#hymn-more-toggle').focus({ preventScroll: true })
  })
  // Without a message the state is cleared too, so `report()` takes back an earlier error.
  const report = (message = '', state: FeedbackState = 'error') =>
    setFeedbackState(status, message, message ? state : '')
  return { dialog, form, body, cancel, save, report }
}

/**
 * Brings the copy in memory in line with what is stored; `undefined` means that the song has no
 * local edit.
 */
export function keepOverride({ state }: Given<'state'>, id: string, override: HymnOverride | undefined): void {
  if (override) state.overrides.set(id, override)
  else state.overrides.delete(id)
}

/** After another window has saved: shows its edit, so that the next opening starts from it. */
export async function readOverride(area: Given<'state' | 'replaceSelected'>, id: string): Promise<void> {
  keepOverride(area, id, (await storage.get('hymnOverrides', id, { files: false })) as HymnOverride | undefined)
  // Read after the wait, so this is the song selected by then, which need not be the one that `id`
  // belongs to.
  if (area.state.selected) area.replaceSelected(area.state.selected)
}

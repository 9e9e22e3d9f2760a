// The dialog in which the words or the score of one song are edited on this computer.
import { t } from '../../common/i18n.ts'
import { storage } from '../../common/storage.ts'
import { $, createFormDialog, element, type FormDialog } from '../../common/ui-actions.ts'
import type { HymnOverride, Song } from '../records.ts'
import type { Given } from './area.ts'
import { songLabel } from './songs.ts'

export interface EditorDialog extends FormDialog {
  save: HTMLButtonElement
}

interface EditorDialogOptions {
  id: string
  title: string
  isBusy(): boolean
  isChanged?(): boolean
  submit(): void
}

export function createEditorDialog(
  { collectionLabel }: Given<'collectionLabel'>,
  song: Song,
  options: EditorDialogOptions,
): EditorDialog {
  const save = element('button', 'primary', t('保存到本机'))
  const made = createFormDialog({
    ...options,
    content: [element('p', 'hymn-hint', `${songLabel(song)} · ${collectionLabel(song.book)}`)],
    confirm: save,
    reports: true,
    focusElsewhere: () => $('#hymn-more-toggle').focus({ preventScroll: true }),
  })
  return { ...made, save }
}

export function keepOverride({ state }: Given<'state'>, id: string, override: HymnOverride | undefined): void {
  if (override) state.overrides.set(id, override)
  else state.overrides.delete(id)
}

/** After another window has saved: shows its edit, so that the next opening starts from it. */
export async function readOverride(area: Given<'state' | 'replaceSelected'>, id: string): Promise<void> {
  keepOverride(area, id, (await storage.get('hymnOverrides', id, { files: false })) as HymnOverride | undefined)
  if (area.state.selected) area.replaceSelected(area.state.selected)
}

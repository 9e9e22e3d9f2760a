// The workspace in which the song's sections get names and notes for the musicians.
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import {
  $,
  closeWorkspace,
  isConsoleCovered,
  isDialogOpen,
  openWorkspace,
  setFeedbackState,
} from '../../common/ui-actions.ts'
import { lyricSections, selectedLyricPage } from '../lyrics.ts'
import { type SectionNotes, saveSectionNotes } from '../section-notes.ts'
import type { Draft } from './draft.ts'

/**
 * Names and notes for the sections are typed into fields that are mounted on opening and taken
 * down on closing. That unmount is set means that the editor is open, and the opener, submitting
 * and closing all go by it. Submitting stores the entries together with the signature of the
 * words, then sets them on the draft; it does nothing once the draft has another identity than on
 * opening.
 */
export function setupSectionEditor(draft: Draft, report: (message?: string) => void): { close(): void } {
  const form = $<HTMLFormElement>('#hymn-cue-editor')
  const opener = $('#hymn-cue-edit')
  const feedback = $('#hymn-cue-feedback')
  let unmount: (() => void) | undefined
  let identity = ''
  /** What the fields held when the editor was opened. */
  let former = ''
  const typed = () => JSON.stringify([...new FormData(form).values()])

  // Does nothing when the editor is closed already. Without the argument the focus stays where it
  // is.
  function close(returnsFocus = false): void {
    if (!unmount) return
    unmount()
    unmount = undefined
    closeWorkspace(form)
    opener.ariaExpanded = 'false'
    if (returnsFocus) $('#hymn-more-toggle').focus({ preventScroll: true })
  }

  async function open(): Promise<void> {
    const { mountHymnCueFields } = await import('../../common/widgets/kit.ts')
    const { song } = draft
    // Checked after the import: during the wait the song may have gone, a dialog may have opened,
    // or a second click may have mounted the fields.
    if (!song || unmount || isConsoleCovered() || isDialogOpen()) return
    identity = draft.identity
    const initialSection = selectedLyricPage(song)?.sectionIndex ?? 0
    report()
    setFeedbackState(feedback, '')
    unmount = mountHymnCueFields($('#hymn-cue-fields'), {
      sections: lyricSections(song),
      initialSection,
      songTitle: song.title,
      onCancel: () => close(true),
    })
    // Read once the fields are mounted with their first values, as the measure for Escape.
    former = typed()
    openWorkspace(form)
    opener.ariaExpanded = 'true'
    form.querySelector<HTMLElement>(`[name="label-${initialSection}"]`)?.focus({ preventScroll: true })
  }

  /** The fields of all sections, also of those that are not in sight. */
  function readEntries(count: number): SectionNotes[] {
    const values = new FormData(form)
    const read = (name: string) => String(values.get(name) ?? '').trim()
    return Array.from({ length: count }, (_, index) => ({
      cueLabel: read(`label-${index}`),
      stageNote: read(`note-${index}`),
    }))
  }

  opener.addEventListener('click', () => (unmount ? close(true) : void open()))
  form.addEventListener('submit', event => {
    event.preventDefault()
    const { song } = draft
    if (!unmount || !song || identity !== draft.identity) return
    const entries = readEntries(song.sections.length)
    try {
      // Stored before the draft is edited, so that a failure leaves the draft as it was and the
      // editor open with the typed text.
      saveSectionNotes(song.songId, draft.source, entries)
    } catch (error) {
      setFeedbackState(feedback, interfaceErrorMessage(error), 'error')
      return
    }
    draft.edit({ sections: song.sections.map((section, index) => ({ ...section, ...entries[index] })) })
    close(true)
    report(t('段名与舞台提示已保存到预览。'))
  })
  form.addEventListener('keydown', event => {
    // While an input method is composing, Escape belongs to it and must not close the editor.
    if (event.key !== 'Escape' || event.isComposing) return
    event.preventDefault()
    event.stopPropagation()
    // Only the button drops what was typed.
    if (typed() === former) close(true)
  })
  return { close }
}

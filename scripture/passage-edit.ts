// The edited copy of the previewed passage: other words for this one time, the edition stays as it is.

import type { ScripturePassage, Verse } from '../common/frames/scripture.ts'
import { $, element, holdBusyDialog } from '../common/ui-actions.ts'
import { panelState } from './panel-state.ts'
import { livePassage } from './preview.ts'
import { reference, references } from './scripture.ts'
import { verseText } from './verse-elements.ts'

/**
 * Lets the operator reword the previewed passage in a dialog with one text field for each verse.
 * Opening the dialog puts a deep copy of the preview into `edited` and builds the fields from it.
 * Submitting writes the field values into that copy and makes it the preview's snapshot, which
 * previewedPassage prefers to the edition's text. Fields and verses are matched by position alone,
 * so the dialog must hold no other textarea.
 */
type Passage = ScripturePassage & { groups: Verse[][] }

/** A copy of what the preview shows, with verses of its own. */
function previewedCopy(): Passage {
  const { snapshot, groups, ranges, queue } = panelState.preview
  if (snapshot) return structuredClone({ ...snapshot, groups: snapshot.groups ?? [] })
  const { bibleEdition } = panelState
  return structuredClone({
    title: references(groups),
    groups,
    ranges,
    queue,
    scriptureRevision: bibleEdition?.revision,
    bibleVersion: bibleEdition?.id,
    pattern: livePassage()?.pattern ?? panelState.preview.pattern,
  })
}

function verseField(verse: Verse): HTMLElement {
  const field = element('label', 'field')
  const text = element('textarea')
  text.required = true
  text.rows = 3
  // Sets the starting text and also the baseline that isChanged compares with, so an untouched
  // field doesn't count as a change.
  text.defaultValue = verse.text
  field.append(element('span', '', verse.label ?? `${verse.chapter}:${verse.number}`), text)
  return field
}

const dialog = () => $<HTMLDialogElement>('#scripture-edit-dialog')
const verseFields = () => [...dialog().querySelectorAll('textarea')]

let edited: Passage | undefined

function openDialog(): void {
  edited = previewedCopy()
  // With no verses the dialog stays shut.
  if (!edited.groups.length) return
  const { groups } = edited
  $('#scripture-edit-verses').replaceChildren(
    ...groups.flatMap(group => [
      // Verses of several passages may have the same numbers.
      ...(groups.length > 1 ? [element('h3', '', reference(group[0]!, group.at(-1)))] : []),
      ...group.map(verseField),
    ]),
  )
  dialog().showModal()
  dialog().querySelector('textarea')?.focus()
}

function applyEdit(): void {
  if (!edited) return
  const texts = verseFields()
  const blank = texts.find(({ value }) => !value.trim())
  // Runs over all the fields so that a mark from an earlier attempt goes away; just the first
  // blank field is marked and focused.
  for (const text of texts) text.ariaInvalid = text === blank ? 'true' : null
  if (blank) {
    blank.focus()
    return
  }
  for (const [position, verse] of edited.groups.flat().entries()) verse.text = verseText(texts[position]!.value)
  // A fresh id for each applied edit marks the wording as edited by hand.
  panelState.preview.snapshot = { ...edited, manualEditId: crypto.randomUUID() }
  dialog().close()
}

export function setupPassageEdit(): void {
  $('#scripture-edit').addEventListener('click', openDialog)
  $('#scripture-edit-form').addEventListener('submit', event => {
    event.preventDefault()
    applyEdit()
  })
  holdBusyDialog(dialog(), { isChanged: () => verseFields().some(text => text.value !== text.defaultValue) })
  dialog().addEventListener('close', () => $('#scripture-edit').focus({ preventScroll: true }))
}

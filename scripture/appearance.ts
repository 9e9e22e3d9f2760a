// The look of projected scripture: its colours and font, and whether each verse has its own line. The dialog
// in which the operator sets it, for every passage from the next one on.

import type { ScripturePassage, Verse } from '../common/frames/scripture.ts'
import { interfaceErrorMessage, t } from '../common/i18n.ts'
import {
  defaultScriptureTextStyle,
  mountProjectionTextFields,
  type ProjectionTextFields,
  scriptureTextStyle,
} from '../common/projection-text-style.ts'
import { followed } from '../common/signals.ts'
import { localState, readLocal } from '../common/storage.ts'
import { $, setFeedbackState } from '../common/ui-actions.ts'
import { panelState } from './panel-state.ts'
import { reference } from './scripture.ts'
import { surroundings } from './surroundings.ts'
import { normalizeScriptureVerseLayout, renderScriptureVerses } from './verse-elements.ts'

const appearanceKey = 'hanxing-scripture-appearance-v1'
/** Holds the style alone; older versions had no other setting. */
const styleKey = 'hanxing-scripture-style-v1'

type ScriptureDisplay = Required<Pick<ScripturePassage, 'scriptureStyle' | 'scriptureVerseLayout'>>

/** So many tell what the layout does; each ends after a few lines. */
const sampleVerses = 2

const defaultDisplay: ScriptureDisplay = { scriptureStyle: null, scriptureVerseLayout: 'per-verse' }

const display = followed({ chosen: defaultDisplay })

/** What every scripture frame of the console carries. */
export const scriptureDisplay = (): ScriptureDisplay => display.chosen

export function readScriptureDisplay(): void {
  // `null` as the fallback tells that nothing was saved under the newer key, and only then is the
  // older key read. That one yields a style and no layout, which is left to the normalizing below.
  const saved =
    readLocal<Partial<ScriptureDisplay> | null>(appearanceKey, null) ??
    ({ scriptureStyle: readLocal(styleKey, null) } as Partial<ScriptureDisplay>)
  // Stored values pass through the same two functions as those from the form, so a partial or
  // outdated record does not reach the frames as it is.
  display.chosen = {
    scriptureStyle: saved.scriptureStyle ? scriptureTextStyle(saved.scriptureStyle) : null,
    scriptureVerseLayout: normalizeScriptureVerseLayout(saved.scriptureVerseLayout),
  }
}

const dialog = () => $<HTMLDialogElement>('#scripture-appearance-dialog')
const form = () => $<HTMLFormElement>('#scripture-appearance-form')

/**
 * Reads the form as it stands now, so the preview can follow a choice that is not saved yet.
 */
const chosenLayout = () => normalizeScriptureVerseLayout(new FormData(form()).get('verseLayout'))

/** A passage of several verses shows best what the layout does. */
function samplePassage(): readonly Verse[] | undefined {
  // The groups of a snapshot go before the preview's own. With no groups at all the result is
  // undefined, and the dialog stays shut.
  const groups = panelState.preview.snapshot?.groups ?? panelState.preview.groups
  return groups.find(group => group.length > 1) ?? groups[0]
}

/**
 * Storage comes first: if it fails, the dialog stays open with the message, and the frames keep
 * the display they had.
 */
function save(next: ScriptureDisplay): void {
  try {
    localState.setItem(appearanceKey, JSON.stringify(next))
  } catch (error) {
    setFeedbackState($('#scripture-appearance-status'), interfaceErrorMessage(error), 'error')
    return
  }
  display.chosen = next
  dialog().close()
}

/**
 * Set at each opening and read when the form is submitted; it is undefined until the dialog was
 * opened once.
 */
let fields: ProjectionTextFields | undefined

/** Nothing happens without a passage. */
export function openScriptureAppearance(): void {
  const passage = samplePassage()
  if (!passage?.length) return
  const { scriptureStyle, scriptureVerseLayout } = display.chosen
  // `renderBody` reads the layout from these inputs, so they are set before the fields are
  // mounted.
  for (const choice of form().querySelectorAll<HTMLInputElement>('[name="verseLayout"]')) {
    choice.checked = choice.value === scriptureVerseLayout
  }
  $('#scripture-appearance-layout-note').textContent =
    passage.length > 1 ? t('连续排版保留节号，长句随屏宽自动折行。') : t('选择多节经文可预览排版区别。')
  // Offered only where something differs from the default: a style of its own or another layout.
  $('#scripture-appearance-restore').hidden = !scriptureStyle && scriptureVerseLayout === 'per-verse'
  // Clears the message that a failed save may have left at the last opening.
  setFeedbackState($('#scripture-appearance-status'), '')

  const verses = passage.slice(0, sampleVerses)
  // The label covers the whole passage, though at most two of its verses are drawn.
  const label = reference(passage[0]!, passage.at(-1))
  // Book names may hold spaces themselves, so the last one divides: '约翰福音 3:16–18' gives the title
  // '约翰福音' and the section '3:16–18'.
  const place = label.lastIndexOf(' ')
  let drawnLayout = ''
  fields = mountProjectionTextFields($('#scripture-appearance-fields'), scriptureStyle ?? defaultScriptureTextStyle, {
    title: label.slice(0, place),
    section: label.slice(place + 1),
    body: '',
    enhanceTextColor: surroundings.enhanceTextColor,
    // Builds the verses anew only when the layout differs from the one drawn last; other calls
    // leave the elements alone.
    renderBody(body) {
      const layout = chosenLayout()
      if (layout === drawnLayout) return
      drawnLayout = layout
      body.lang = verses[0]!.language
      body.replaceChildren(...renderScriptureVerses(verses, layout))
    },
  })
  dialog().showModal()
}

function saveChosen(): void {
  if (!fields) return
  const style = scriptureTextStyle(fields.readStyle())
  // Compares JSON texts, so both styles must list their keys in the same order to count as equal.
  // A default style is saved as null, the value that also hides the restore button.
  const isDefault = JSON.stringify(style) === JSON.stringify(defaultScriptureTextStyle)
  save({ scriptureStyle: isDefault ? null : style, scriptureVerseLayout: chosenLayout() })
}

export function setupScriptureAppearance(): void {
  // The `close` event also comes when Escape ends the dialog, so the focus goes back however it
  // was closed.
  dialog().addEventListener('close', () => $('#text-appearance').focus({ preventScroll: true }))
  form().addEventListener('submit', event => {
    // Sending the form would leave the page or close the dialog at once; `save` closes it only
    // after storing.
    event.preventDefault()
    saveChosen()
  })
  // Takes the same way as a chosen style, so the default is stored too and a failure is shown. The
  // fields are not read.
  $('#scripture-appearance-restore').addEventListener('click', () => save(defaultDisplay))
}

// Parallel translations: which editions stand beside the primary text, their texts, and the panel in which
// the operator picks them.

import type { BibleEdition, ComparisonLayout, ScripturePassage, Verse } from '../common/frames/scripture.ts'
import { interfaceErrorMessage, t } from '../common/i18n.ts'
import { change, followed } from '../common/signals.ts'
import { localState, readLocal } from '../common/storage.ts'
import { $, anchorCommandPopover, element, placeCommandPopover, showFeedback } from '../common/ui-actions.ts'
import {
  bibleEditions,
  compareScriptureEditions,
  type EditionContext,
  loadBibleEdition,
  scriptureEditionName,
  scripturePreferenceKey,
  scriptureVersionOf,
} from './bible-versions.ts'
import { panelState } from './panel-state.ts'
import { books } from './scripture.ts'
import { loadInTime } from './timed-load.ts'
import { normalizeScriptureComparisonLayout } from './verse-elements.ts'

const comparisonKey = 'hanxing-scripture-comparison-v1'

interface ComparisonChoice {
  ids: readonly string[]
  layout: ComparisonLayout
}

const comparison = followed<ComparisonChoice & { contexts: readonly EditionContext[]; loadError: string }>({
  ids: [],
  layout: 'stacked',
  contexts: [],
  /** Why the editions of the last run could not be loaded. */
  loadError: '',
})

const nameOf = (id: string) => scriptureEditionName(id).join(' · ')

/** What was chosen beside an edition, if ever. The oldest form is the list of the editions alone. */
function savedChoice(primary: Pick<BibleEdition, 'id'> | undefined): ComparisonChoice | undefined {
  const key = scripturePreferenceKey(comparisonKey, primary)
  const saved = readLocal<Partial<ComparisonChoice> | unknown[] | null>(key, null)
  if (saved === null) return undefined
  const ids: unknown = Array.isArray(saved) ? saved : saved.ids
  const known = bibleEditions.map(edition => edition.id).filter(id => id !== primary?.id)
  return {
    ids: Array.isArray(ids) ? [...new Set<string>(ids)].filter(id => known.includes(id)) : [],
    layout: normalizeScriptureComparisonLayout(Array.isArray(saved) ? undefined : saved.layout),
  }
}

export function readComparisonChoice(): void {
  change(comparison, savedChoice(panelState.bibleEdition) ?? { ids: [], layout: 'stacked' })
}

/**
 * What stands beside a passage of this edition. Who leads a service in another language than it was prepared in has
 * chosen nothing there yet: the passage keeps what was chosen beside its own edition.
 */
function choiceBeside(primary: string | undefined): ComparisonChoice {
  const { bibleEdition } = panelState
  const prepared = primary && !savedChoice(bibleEdition) ? savedChoice({ id: primary }) : undefined
  return prepared ?? comparison
}

/** All editions at once; a failure names the edition, unless the signal has ended the load. */
function loadComparisonEditions(ids: readonly string[], signal: AbortSignal): Promise<EditionContext[]> {
  return Promise.all(
    ids.map(async id => {
      try {
        return await loadBibleEdition(id, { signal })
      } catch (error) {
        throw signal.aborted ? error : new Error(t('无法读取译本「{0}」，请重试。', [nameOf(id)]))
      }
    }),
  )
}

/** Loads the editions that were chosen. A failure is told when the operator opens the panel. */
export async function loadChosenTranslations(): Promise<void> {
  const chosen = comparison.ids
  const ids = [...new Set(bibleEditions.flatMap(({ id }) => choiceBeside(id).ids))].filter(
    id => id !== panelState.bibleEdition?.id,
  )
  if (!ids.length) return
  const load = loadInTime(signal => loadComparisonEditions(ids, signal))
  const [contexts, error] = await load.then(
    loaded => [loaded, ''] as const,
    failure => [[], interfaceErrorMessage(failure)] as const,
  )
  // The operator may have chosen others meanwhile.
  if (comparison.ids !== chosen) return
  change(comparison, { contexts, loadError: error })
}

export function scriptureComparisonFor(
  groups: readonly (readonly Verse[])[],
  state?: ScripturePassage,
): Required<Pick<ScripturePassage, 'scriptureTranslations' | 'scriptureComparisonLayout'>> {
  if (Array.isArray(state?.scriptureTranslations)) {
    return {
      scriptureTranslations: state.scriptureTranslations,
      scriptureComparisonLayout: normalizeScriptureComparisonLayout(state.scriptureComparisonLayout),
    }
  }
  const { bibleEdition: edition, verses } = panelState
  const primary = state ? scriptureVersionOf(state) : edition?.id
  const { ids, layout } = choiceBeside(primary)
  const own = edition && verses.length ? { books: [...books], verses, edition } : undefined
  const contexts = ids.flatMap(id => {
    // A reading may be in the language that was chosen beside the console's: then the two change places.
    const isOwn = id === primary || id === edition?.id
    return (isOwn ? own : comparison.contexts.find(context => context.edition.id === id)) ?? []
  })
  return {
    scriptureTranslations: compareScriptureEditions(groups, primary ?? '', contexts),
    scriptureComparisonLayout: layout,
  }
}

/** Something stands beside the passage that it doesn't carry itself. */
export const hasChosenTranslations = (passage: ScripturePassage): boolean =>
  !passage.scriptureTranslations && choiceBeside(scriptureVersionOf(passage)).ids.length > 0

/** The edition whose text the preview shows first. */
function primaryEdition(): string | undefined {
  const { preview, bibleEdition } = panelState
  return (preview.snapshot && scriptureVersionOf(preview.snapshot)) ?? bibleEdition?.id
}

/** The apply that runs, and how it changes a passage. It counts also when the panel closes; only cancelling ends it. */
let applying: { end: AbortController; change: Promise<ChangePassage> } | undefined

type ChangePassage = <Passage extends ScripturePassage>(passage: Passage) => Passage
const unchanged: ChangePassage = passage => passage

/** The passage with the editions that are still being read; nothing when none are. */
export const withAppliedEditions = <Passage extends ScripturePassage>(passage: Passage): Promise<Passage> | undefined =>
  applying?.change.then(change => change(passage))

const panel = () => $<HTMLFormElement>('#scripture-version-panel')
const checkedIds = () =>
  [...panel().querySelectorAll<HTMLInputElement>('[name="edition"]:checked')].map(({ value }) => value)

const showStatus = (text: string, state: 'working' | 'error' | '' = '') =>
  showFeedback($('#scripture-version-status'), text, state)

function showLayoutChoice(): void {
  $('#scripture-version-layout').hidden = !checkedIds().length
}

function editionChoice(id: string, checked: boolean): HTMLElement {
  const label = element('label', 'check')
  const box = element('input')
  box.type = 'checkbox'
  box.name = 'edition'
  box.value = id
  box.checked = checked
  label.append(box, nameOf(id))
  return label
}

/** Fills the panel with what the preview shows now. */
function fillPanel(): void {
  const { snapshot } = panelState.preview
  const primary = primaryEdition()
  const own = Array.isArray(snapshot?.scriptureTranslations) ? snapshot : undefined
  const choice = choiceBeside(primary)
  const checked = own?.scriptureTranslations?.map(({ version }) => version) ?? choice.ids
  const layout = own ? normalizeScriptureComparisonLayout(own.scriptureComparisonLayout) : choice.layout
  $('#scripture-version-note').textContent =
    primary === panelState.bibleEdition?.id
      ? t('应用后会记住此主译本的对照译本和排列方式。')
      : t('更改译本仅用于当前预览。')
  $('#scripture-version-primary').textContent = nameOf(primary ?? '')
  $('#scripture-version-editions').replaceChildren(
    ...bibleEditions.filter(({ id }) => id !== primary).map(({ id }) => editionChoice(id, checked.includes(id))),
  )
  for (const choice of panel().querySelectorAll<HTMLInputElement>('[name="layout"]')) {
    choice.checked = choice.value === layout
  }
  showLayoutChoice()
  showProgress()
}

/** The choice holds from now on, for this page and the next. Fails when it cannot be saved. */
function remember(choice: ComparisonChoice, contexts: EditionContext[]): void {
  localState.setItem(scripturePreferenceKey(comparisonKey, panelState.bibleEdition), JSON.stringify(choice))
  change(comparison, { ...choice, contexts, loadError: '' })
}

const isOpen = () => panel().matches(':popover-open')

function closePanel(): void {
  panel().hidePopover()
  $('#scripture-versions').focus({ preventScroll: true })
}

/** Reads the chosen editions and puts them beside the preview's passage. Never fails. */
async function readEditions(end: AbortController): Promise<ChangePassage> {
  const { snapshot } = panelState.preview
  const primary = primaryEdition()
  const ids = checkedIds()
  const layout = normalizeScriptureComparisonLayout(new FormData(panel()).get('layout'))
  try {
    const contexts = await loadInTime(signal => loadComparisonEditions(ids, signal), end.signal)
    if (end.signal.aborted || panelState.preview.snapshot !== snapshot) return unchanged
    const withEditions: ChangePassage = passage => ({
      ...passage,
      scriptureTranslations: compareScriptureEditions(passage.groups ?? [], primary ?? '', contexts),
      scriptureComparisonLayout: layout,
    })
    if (primary === panelState.bibleEdition?.id) remember({ ids, layout }, contexts)
    if (snapshot) panelState.preview.snapshot = withEditions(snapshot)
    if (isOpen()) closePanel()
    return withEditions
  } catch (error) {
    if (!end.signal.aborted) comparison.loadError = interfaceErrorMessage(error)
    return unchanged
  }
}

async function apply(): Promise<void> {
  if (applying) return
  const end = new AbortController()
  const own = { end, change: readEditions(end) }
  applying = own
  showProgress()
  await own.change
  if (applying === own) applying = undefined
  showProgress()
}

/** Cancelling stays possible while the editions load. */
function showProgress(): void {
  $<HTMLFieldSetElement>('#scripture-version-fields').disabled = applying !== undefined
  $<HTMLButtonElement>('#scripture-version-apply').disabled = applying !== undefined
  if (applying) showStatus(t('正在读取译本…'), 'working')
  else showStatus(comparison.loadError, 'error')
}

function cancel(): void {
  applying?.end.abort()
  applying = undefined
  closePanel()
}

export function setupTranslations(): void {
  const trigger = $<HTMLButtonElement>('#scripture-versions')
  const form = panel()
  anchorCommandPopover(trigger, form, { align: 'end' })
  new ResizeObserver(() => placeCommandPopover(trigger, form, 'end')).observe(form)
  form.addEventListener('beforetoggle', ({ newState }) => {
    if (newState === 'open') fillPanel()
  })
  form.addEventListener('toggle', ({ newState }) => {
    if (newState === 'open') $('#scripture-version-title').focus({ preventScroll: true })
  })
  form.addEventListener('change', showLayoutChoice)
  form.addEventListener('submit', event => {
    event.preventDefault()
    void apply()
  })
  $('#scripture-version-cancel').addEventListener('click', cancel)
}

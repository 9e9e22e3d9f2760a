// What a choice in the format fields or in the floating bar changes: the selected letters, a whole text of the page,
// or the selected object.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import type { Slide } from '../../slides/types.ts'
import { refreshPreview } from '../canvas/preview.ts'
import { resumeCanvasText } from '../canvas-text.ts'
import { session } from '../given.ts'
import { syncFloatingTools } from '../inspector/floating-tools.ts'
import { selectedObject, updateStyles } from '../object-editor.ts'
import type { PageTextField, TextChanges, TextRange } from '../types.ts'
import { blockRuns, formatPageBlock, formatPageLetters, isForLetters, type PageTextChanges } from './blocks.ts'
import type { FormatField } from './format-fields.ts'
import { syncTextFormat } from './format-state.ts'
import { richBody } from './rich-body.ts'

/**
 * A mere caret, with start and end equal, doesn't count, nor do letters left over from another
 * slide or from the other text.
 */
function selectedLetters(field: PageTextField): TextRange | undefined {
  const { selectedLetters: letters } = session
  const isHere = letters?.slide === session.slide() && letters?.text === field
  return isHere && letters && letters.end > letters.start ? letters : undefined
}

function loadBody(slide: Slide): void {
  richBody.load(blockRuns(slide, 'body'))
}

/**
 * The body editor holds its own copy of the runs and has to be loaded again after the slide's runs
 * change. Loading also drops its remembered selection and its undo steps.
 */
function formatLetters(slide: Slide, field: PageTextField, letters: TextRange, changes: PageTextChanges): void {
  formatPageLetters(slide, field, letters, changes)
  if (field === 'body') loadBody(slide)
}

/**
 * Loads the body again only when the runs were replaced, so that a change of style alone keeps the
 * editor's selection and undo steps.
 */
function formatBlock(slide: Slide, field: PageTextField, changes: PageTextChanges): void {
  const hasNewRuns = formatPageBlock(slide, field, changes)
  if (hasNewRuns && field === 'body') loadBody(slide)
}

function syncFormat(): void {
  resumeCanvasText(false)
  syncTextFormat()
  syncFloatingTools()
}

/**
 * Offers the change to the selected object, then to letters selected on the canvas, then to
 * letters selected in the body editor, and at last to the whole text. The first that takes it ends
 * the search.
 */
function change({ key, property, control }: FormatField): void {
  if (!session.isReady() || !control.validity.valid) return
  const slide = session.slide()!
  const field = key === 'titleStyle' ? 'title' : 'body'
  // Line height is a number for an object but stays text for the page: "1.5" becomes 1.5 for the
  // one and "1.5" for the other. An emptied field stays an empty string, since Number would turn
  // it into 0.
  const isNumber = property === 'size' || (property === 'lineHeight' && session.formatTarget === 'elementStyle')
  const value = isNumber && control.value ? Number(control.value) : control.value
  const changes = { [property]: value } as PageTextChanges

  if (session.formatTarget === 'elementStyle' && field === 'body' && updateStyles(changes)) {
    syncFormat()
    return
  }
  const isForSelection = property === 'font' || property === 'color'
  if (isForSelection && selectedLetters(field)) {
    formatPageText(field, changes)
    syncFormat()
    // Has to come after formatPageText: for the body that loads the editor again, and loading
    // empties this same status line.
    $('#slide-inspector-text-status').textContent = t('已仅修改选中文字的{0}。', [
      t(property === 'font' ? '字体' : '颜色'),
    ])
    return
  }
  const isBodySelection = isForSelection && field === 'body' && richBody.selectedRuns().length > 0
  // No refresh is needed after a success. Styling the selection sends an input event from the body
  // editor, and the listener in page-fields.ts stores the runs and redraws the preview.
  if (isBodySelection && richBody.styleSelection(property, String(value))) return
  formatBlock(slide, field, changes)
  refreshPreview()
  syncFormat()
}

/**
 * Formats the selected letters if the changes suit letters and `whole` is not set, otherwise the
 * whole text. One checkpoint is captured before the slide is touched and another once the preview
 * is refreshed.
 */
function formatPageText(field: PageTextField, changes: PageTextChanges, whole = false): void {
  const letters = !whole && isForLetters(changes) ? selectedLetters(field) : undefined
  session.captureCheckpoint()
  if (letters) formatLetters(session.slide()!, field, letters, changes)
  else formatBlock(session.slide()!, field, changes)
  refreshPreview()
  session.captureCheckpoint()
}

export function formatFloatingText(changes: TextChanges, { whole = false }: { whole?: boolean } = {}): void {
  if (!session.isReady()) return
  if (selectedObject()) {
    if (!updateStyles(changes, { whole })) return
  } else if (session.selectedBaseField) {
    // Vertical alignment is left out for a page's title and body; only objects receive it.
    const { verticalAlign: _, ...pageChanges } = changes
    formatPageText(session.selectedBaseField, pageChanges, whole)
  } else return
  syncFormat()
}

export function setupFormatting(fields: readonly FormatField[]): void {
  const status = $('#slide-inspector-text-status')

  for (const field of fields) field.control.addEventListener('input', () => change(field))

  $('#slide-format-reset').addEventListener('click', () => {
    const isReset = session.change(() => {
      const slide = session.slide()!
      session.selectedLetters = undefined
      // The runs go together with the styles, since they carry looks of their own. The body is
      // loaded only afterwards, because blockRuns reads the slide as it is then.
      for (const key of ['titleRuns', 'titleStyle', 'bodyStyle', 'bodyRuns'] as const) delete slide[key]
      loadBody(slide)
      refreshPreview()
    })
    if (!isReset) return
    syncFormat()
    // Written last, because loadBody has emptied this status line during the reset.
    status.textContent = t('已将本页标题和正文恢复为模板默认样式，文字内容保持不变。')
  })
}

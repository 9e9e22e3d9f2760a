// What a choice in the format fields or in the floating bar changes: the selected letters, a whole text of the page,
// or the selected object.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import type { Slide } from '../../slides/types.ts'
import { resumeCanvasText } from '../canvas-text.ts'
import type { Editor, PageTextField, PageTextOperations, TextChanges, TextRange } from '../types.ts'
import { blockRuns, formatPageBlock, formatPageLetters, isForLetters, type PageTextChanges } from './blocks.ts'
import type { FormatField } from './format-fields.ts'

export function createFormatting(
  editor: Editor,
  fields: readonly FormatField[],
): Pick<PageTextOperations, 'formatFloatingText'> {
  const { session } = editor
  const status = $('#slide-inspector-text-status')

  function selectedLetters(field: PageTextField): TextRange | undefined {
    const { selectedLetters: letters } = session
    const isHere = letters?.slide === session.slide() && letters?.text === field
    return isHere && letters && letters.end > letters.start ? letters : undefined
  }

  function loadBody(slide: Slide): void {
    editor.operations.richBody.load(blockRuns(slide, 'body'))
  }

  function formatLetters(slide: Slide, field: PageTextField, letters: TextRange, changes: PageTextChanges): void {
    formatPageLetters(slide, field, letters, changes)
    if (field === 'body') loadBody(slide)
  }

  function formatBlock(slide: Slide, field: PageTextField, changes: PageTextChanges): void {
    const hasNewRuns = formatPageBlock(slide, field, changes)
    if (hasNewRuns && field === 'body') loadBody(slide)
  }

  function syncFormat(): void {
    const { operations } = editor
    resumeCanvasText(false)
    operations.syncTextFormat()
    operations.syncFloatingTools()
  }

  function change({ key, property, control }: FormatField): void {
    const { operations } = editor
    if (!session.isReady() || !control.validity.valid) return
    const slide = session.slide()!
    const field = key === 'titleStyle' ? 'title' : 'body'
    const isNumber = property === 'size' || (property === 'lineHeight' && session.formatTarget === 'elementStyle')
    const value = isNumber && control.value ? Number(control.value) : control.value
    const changes = { [property]: value } as PageTextChanges

    if (session.formatTarget === 'elementStyle' && field === 'body' && operations.objectEditor.updateStyles(changes)) {
      syncFormat()
      return
    }
    const isForSelection = property === 'font' || property === 'color'
    if (isForSelection && selectedLetters(field)) {
      formatPageText(field, changes)
      syncFormat()
      status.textContent = t('已仅修改选中文字的{0}。', [t(property === 'font' ? '字体' : '颜色')])
      return
    }
    const isBodySelection = isForSelection && field === 'body' && operations.richBody.selectedRuns().length > 0
    if (isBodySelection && operations.richBody.styleSelection(property, String(value))) return
    formatBlock(slide, field, changes)
    operations.refreshPreview()
    syncFormat()
  }

  for (const field of fields) field.control.addEventListener('input', () => change(field))

  $('#slide-format-reset').addEventListener('click', () => {
    const { operations } = editor
    const isReset = session.change(() => {
      const slide = session.slide()!
      session.selectedLetters = undefined
      for (const key of ['titleRuns', 'titleStyle', 'bodyStyle', 'bodyRuns'] as const) delete slide[key]
      loadBody(slide)
      operations.refreshPreview()
    })
    if (!isReset) return
    syncFormat()
    status.textContent = t('已将本页标题和正文恢复为模板默认样式，文字内容保持不变。')
  })

  function formatPageText(field: PageTextField, changes: PageTextChanges, whole = false): void {
    const letters = !whole && isForLetters(changes) ? selectedLetters(field) : undefined
    session.captureCheckpoint()
    if (letters) formatLetters(session.slide()!, field, letters, changes)
    else formatBlock(session.slide()!, field, changes)
    editor.operations.refreshPreview()
    session.captureCheckpoint()
  }

  return {
    formatFloatingText(changes: TextChanges, { whole = false } = {}) {
      const { operations } = editor
      if (!session.isReady()) return
      if (operations.objectEditor.current()) {
        if (!operations.objectEditor.updateStyles(changes, { whole })) return
      } else if (session.selectedBaseField) {
        const { verticalAlign: _, ...pageChanges } = changes
        formatPageText(session.selectedBaseField, pageChanges, whole)
      } else return
      syncFormat()
    },
  }
}

// The commands that both table widgets offer: equal columns, and merging or splitting the selected cells.
import { t } from '../../common/i18n.ts'
import { actionIcon, button, type iconButton } from '../../common/ui-actions.ts'
import { equalizeTableColumns, tableMergeAt, toggleTableMerge } from '../../slides/slide-data-objects.ts'
import type { TableToolOptions } from '../types.ts'

/**
 * Makes the two buttons with the maker that the caller passes, so that inspector and toolbar share
 * the behaviour but not the look. Clicks change the table through mutate. What is enabled, and
 * whether the second button merges or splits, is settled in sync alone, which must run after each
 * change of table or selection.
 */
export interface TableActions {
  distribute: HTMLButtonElement
  merge: HTMLButtonElement
  sync(): void
}

export const labelledButton = (label: string, icon: string, action: () => void): HTMLButtonElement =>
  actionIcon(button(label, action), icon)

export function tableActions(
  { read, mutate }: Pick<TableToolOptions, 'read' | 'mutate'>,
  makeButton: typeof labelledButton | typeof iconButton,
): TableActions {
  const distribute = makeButton(t('均分列宽'), 'distributeColumns', () => mutate(equalizeTableColumns))
  const toggle = () =>
    mutate((data, range) => {
      if (range) toggleTableMerge(data, range)
    })
  const merge = makeButton(t('合并单元格'), 'mergeCells', toggle)

  /** One button with two faces, so that the focus stays on it. */
  function showFace(label: string, icon: string): void {
    // The label is looked up in the text or, for a button without text, in the title.
    if ((merge.textContent || merge.title) === label) return
    // A throwaway button lends its look; its empty action is dropped, and merge keeps its own.
    const face = makeButton(label, icon, () => {})
    merge.title = face.title
    merge.ariaLabel = face.ariaLabel
    merge.style.cssText = face.style.cssText
    merge.replaceChildren(...face.childNodes)
  }

  return {
    distribute,
    merge,
    sync() {
      const { data, range } = read()
      distribute.disabled = !data || data.columns.length < 2
      // A single cell, 1 by 1, can't be merged.
      merge.disabled = !data || !range || range.rowSpan * range.columnSpan < 2
      if (data && tableMergeAt(data, range)) showFace(t('拆分单元格'), 'splitCells')
      else showFace(t('合并单元格'), 'mergeCells')
    },
  }
}

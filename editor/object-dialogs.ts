// The dialogs for the data of a table or chart, and for the crop of a picture. Each works on a copy and changes the
// page only when it is applied.

import { t } from '../common/i18n.ts'
import { createFormDialog, element, sameJson } from '../common/ui-actions.ts'
import { tableColumnLimit, tableRowLimit, updateSlideTable } from '../slides/slide-data-objects.ts'
import { copyRecord } from '../slides/slide-geometry.ts'
import type { SlideObject, SlideTable } from '../slides/types.ts'
import { refreshPreview } from './canvas/preview.ts'
import { finishCanvasText } from './canvas-text/writing.ts'
import { session } from './given.ts'
import { positionFloatingTools } from './inspector/floating-tools.ts'
import { chartGrid } from './object-dialogs/chart-grid.ts'
import { convertibleTable } from './object-dialogs/convertible-table.ts'
import { createCropFields, cropPicture } from './object-dialogs/crop.ts'
import { createDataGrid, type DataGrid, type GridContent } from './object-dialogs/data-grid.ts'
import { addObject, readTable, selectedObject, selectObject } from './object-editor.ts'
import { growTable } from './table-growth.ts'

const isTable = (object: SlideObject): object is SlideTable => object.kind === 'table' && object.tableData !== undefined

/**
 * Passes only the text of each cell to the grid. Whatever else a cell holds stays in the table,
 * and openTable later brings the texts back into a copy of it.
 */
function tableContent({ tableData: { cells, merges } }: SlideTable): GridContent {
  return {
    values: cells.map(row => row.map(({ text }) => text)),
    column: index => ({ label: t('列 {0}', [index + 1]), kind: 'text' }),
    rows: { limit: tableRowLimit, add: t('添加行'), remove: t('删除末行') },
    columns: { limit: tableColumnLimit, add: t('添加列'), remove: t('删除末列') },
    ...(merges && { merges }),
  }
}

/** `submit` answers false while the dialog is to stay. */
function showObjectDialog(
  title: string,
  content: HTMLElement,
  submit: () => boolean,
  applyLabel = t('应用'),
  isChanged?: () => boolean,
): void {
  finishCanvasText()
  const { dialog, open } = createFormDialog({
    id: 'slide-object-dialog',
    className: 'slide-object-dialog',
    title,
    content: [content],
    confirm: element('button', 'primary', applyLabel),
    isChanged,
    submit() {
      // A false answer leaves the dialog open with its input, whether the values were refused or
      // the page has moved on.
      if (submit()) dialog.close()
    },
    // The tool that opened the dialog may be gone by now.
    focusElsewhere: session.focus,
  })
  open()
  positionFloatingTools()
}

/** Runs the change as one step while page and object are still those that the dialog was opened for. */
function changeOf(object: SlideObject | undefined): (change: () => void) => boolean {
  // Taken when the dialog is built, so changeOf has to be called before the dialog opens and not
  // inside submit; otherwise the comparison below would compare the slide with itself.
  const slide = session.slide()
  return change => {
    // Both are compared by identity. Without an object, as for a chart still to be inserted, only
    // the slide has to be the same.
    if (session.slide() !== slide || (object && selectedObject() !== object)) return false
    return session.change(() => {
      change()
      refreshPreview()
    })
  }
}

function showGrid(title: string, grid: DataGrid, submit: () => boolean, applyLabel?: string): void {
  // Read back from the fields and not from the object, because a field may normalise its value,
  // such as line ends in a textarea. An untouched grid then counts as unchanged.
  const former = grid.read()
  showObjectDialog(title, grid.element, submit, applyLabel, () => !sameJson(grid.read(), former))
  // Starts in the first cell of the selected range, or in the top left one without a range. This
  // follows the opening, as fields take focus only once they are shown.
  const { row = 0, column = 0 } = readTable().range ?? {}
  grid.focus(row, column)
}

function openChart(object: SlideObject, insert: boolean): void {
  const chart = chartGrid(object)
  if (!chart) return
  const grid = createDataGrid(chart.content)
  const change = changeOf(insert ? undefined : object)
  const submit = () => {
    // Converted before the step begins, so that refused numbers leave the page untouched and the
    // dialog open.
    const data = chart.toChart(grid.read())
    if (!data) return false
    return change(() => {
      if (insert) addObject({ ...object, ...data })
      else {
        // Changes the object in place, which keeps its identity. The data holds only the chart
        // field, so position and size stay.
        Object.assign(object, data)
        selectObject(object.id)
      }
    })
  }
  showGrid(t('编辑图表数据'), grid, submit, insert ? t('插入') : undefined)
}

function openTable(object: SlideObject): void {
  // Three cases: a real table is edited itself, a cell of a split table stands for the table
  // collected around it, and for anything else no dialog opens.
  const separate = isTable(object) ? undefined : convertibleTable(session.slide(), object)
  const table = isTable(object) ? object : separate?.element
  if (!table) return
  const grid = createDataGrid(tableContent(table))
  const change = changeOf(object)
  const submit = () =>
    change(() => {
      // Texts and growth are worked out on a copy, and the page gets the result only when both are
      // done.
      const edited = copyRecord(table)
      updateSlideTable(edited, grid.read())
      growTable(edited, session.slide())
      if (separate) {
        edited.id = crypto.randomUUID()
        // The new table takes the place of its cells in the list: with first 4 and length 6, items
        // 4 to 9 give way to one table at 4.
        separate.items.splice(separate.first, separate.length, edited)
      } else Object.assign(object, edited)
      selectObject(edited.id)
    })
  showGrid(t('编辑表格'), grid, submit)
}

export function openSlideData(object: SlideObject, insert = false): void {
  if (!session.isReady() || object.locked) return
  // Every other kind goes to openTable, because an object that is no table itself may still be a
  // cell of a split one.
  if (object.kind === 'chart') openChart(object, insert)
  else openTable(object)
}

export function openPictureCrop(object: SlideObject): void {
  const { blob } = object
  if (!session.isReady() || object.locked || object.kind !== 'image' || !blob) return
  // The check above narrows only the local blob, so it is put into a new object to meet the type
  // that the fields ask for.
  const fields = createCropFields({ ...object, blob })
  const change = changeOf(object)
  const submit = () =>
    change(() => {
      Object.assign(object, cropPicture(object, fields.read()))
      selectObject(object.id)
    })
  showObjectDialog(t('裁剪图片'), fields.element, submit)
}

// Asks how many rows and columns a new table gets: by pointing at a grid of tiles, or in two fields.
import { t } from '../../common/i18n.ts'
import {
  button,
  captionedField,
  createSharedPopover,
  element,
  namedGroup,
  numberField,
} from '../../common/ui-actions.ts'
import { tableColumnLimit, tableRowLimit } from '../../slides/slide-data-objects.ts'
import type { TableSizePicker } from '../types.ts'

/**
 * Two number fields hold the size, and the tiles are a second way to set it. Pointing at a tile or
 * focusing it writes its numbers into the fields, and preview derives the text, the marked tiles
 * and the state of the button from the fields. A click on a tile or the button closes the menu and
 * passes the size to the callback of the latest opening.
 */
type InsertTable = Parameters<TableSizePicker['open']>[1]

/**
 * Row and column count from 1, so they are the size that the tile inserts.
 */
interface Tile {
  row: number
  column: number
  tile: HTMLButtonElement
}

const gridSide = 9
const firstSize = 3

const steps: Record<string, readonly [rows: number, columns: number]> = {
  ArrowUp: [-1, 0],
  ArrowDown: [1, 0],
  ArrowLeft: [0, -1],
  ArrowRight: [0, 1],
}

const sizeText = (rows: number, columns: number) => t('{0} 行 × {1} 列', [rows, columns])

function countField(caption: string, max: number) {
  const input = element('input')
  // Without this an empty field would count as valid, and the button would stay enabled.
  input.required = true
  const { show } = numberField(input, { min: 1, max })
  return { input, show, field: captionedField(caption, input) }
}

export function createTableSizePicker(parent: HTMLElement): TableSizePicker {
  let insertTable: InsertTable | undefined
  const menu = element('div', 'table-size-picker')
  menu.id = 'slide-table-size-picker'
  menu.ariaLabel = t('插入表格')
  const popover = createSharedPopover(menu, {
    tellsState: source => source.getAttribute('aria-controls') === menu.id,
  })

  const size = element('output')
  const header = element('header')
  header.append(element('h3', undefined, t('插入表格')), size)

  const insert = (rows: number, columns: number) => {
    popover.close()
    insertTable?.(rows, columns)
  }
  const rows = countField(t('行数'), tableRowLimit)
  const columns = countField(t('列数'), tableColumnLimit)
  const confirm = button(t('插入'), () => insert(rows.input.valueAsNumber, columns.input.valueAsNumber), 'primary')
  const footer = element('footer')
  footer.append(rows.field, columns.field, confirm)

  const tiles: Tile[] = Array.from({ length: gridSide ** 2 }, (_, index) => {
    // Tiles run row by row: index 30 is row 4, column 4.
    const row = Math.floor(index / gridSide) + 1
    const column = (index % gridSide) + 1
    const tile = button('', () => insert(row, column))
    tile.ariaLabel = sizeText(row, column)
    return { row, column, tile }
  })
  // Finds nothing beyond the edges of the grid.
  const tileAt = (row: number, column: number) => tiles.find(each => each.row === row && each.column === column)
  const grid = namedGroup('table-size-grid', t('表格尺寸'), ...tiles.map(({ tile }) => tile))

  function preview(): void {
    // An empty field gives NaN, which no tile compares with, so none is marked.
    const rowCount = rows.input.valueAsNumber
    const columnCount = columns.input.valueAsNumber
    const isTyped = Number.isFinite(rowCount) && Number.isFinite(columnCount)
    size.textContent = isTyped ? sizeText(rowCount, columnCount) : ''
    // Sizes beyond the grid are held at its edge: 12 by 10 gives the tile for 9 by 9. For NaN or a
    // fraction there is no tile, and the first one steps in.
    const current = tileAt(Math.min(rowCount, gridSide), Math.min(columnCount, gridSide)) ?? tiles[0]!
    for (const { row, column, tile } of tiles) {
      // Just one tile is in the tab order; the arrow keys reach the others.
      tile.tabIndex = tile === current.tile ? 0 : -1
      tile.classList.toggle('is-within', row <= rowCount && column <= columnCount)
    }
    // Validity covers empty fields, numbers outside the limits and fractions.
    confirm.disabled = !rows.input.validity.valid || !columns.input.validity.valid
  }

  function choose(row: number, column: number): void {
    rows.show(row)
    columns.show(column)
    // Must follow the two fields, because it reads them.
    preview()
  }

  const findTile = (target: EventTarget | null) => tiles.find(({ tile }) => tile === target)
  // Not when a tile appears under a resting pointer, as after a choice in the menu.
  grid.addEventListener('pointermove', ({ target }) => {
    const pointed = findTile(target)
    // Who is typing isn't disturbed.
    const isTyping = [rows.input, columns.input].some(input => input === document.activeElement)
    if (pointed && !isTyping) choose(pointed.row, pointed.column)
  })
  grid.addEventListener('focusin', ({ target }) => {
    const focused = findTile(target)
    // The focus makes the choice, so the arrow keys below need only move it.
    if (focused) choose(focused.row, focused.column)
  })
  grid.addEventListener('keydown', event => {
    const step = steps[event.key]
    const from = findTile(event.target)
    if (!step || !from) return
    event.preventDefault()
    event.stopPropagation()
    // At an edge there is no next tile, and the focus stays where it is.
    tileAt(from.row + step[0], from.column + step[1])?.tile.focus()
  })
  for (const { input } of [rows, columns]) {
    input.addEventListener('input', preview)
    input.addEventListener('keydown', event => {
      if (event.key !== 'Enter' || event.isComposing) return
      event.preventDefault()
      // A disabled button ignores this click, so Enter can't insert an invalid size.
      confirm.click()
    })
  }
  menu.append(header, grid, footer)
  parent.append(menu)

  return {
    menu,
    open(source, insertNext) {
      // A call while the menu is open only closes it, and the earlier callback stays in place.
      if (popover.isOpen()) {
        menu.hidePopover()
        return
      }
      insertTable = insertNext
      // Each opening starts at 3 by 3 again, whatever was typed before.
      choose(firstSize, firstSize)
      popover.open(source)
      // After an opening by keyboard the arrow keys work at once; a pointer leaves the focus
      // alone.
      if (source.matches(':focus-visible')) tileAt(firstSize, firstSize)?.tile.focus({ preventScroll: true })
    },
  }
}

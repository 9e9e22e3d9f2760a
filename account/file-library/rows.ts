// The list of files: one row for each, of which one is chosen by mouse or keyboard.
import type { CloudFile } from '../../common/account-records.ts'
import { $, element, renderIcon } from '../../common/ui-actions.ts'
import { fileType, formatDate, formatSize } from './files.ts'

export interface FileRows {
  show(files: readonly CloudFile[], selected: CloudFile | undefined, isBusy: boolean): void
  focus(file: CloudFile): void
  /** Answers whether the key was for the rows. */
  handleKey(event: KeyboardEvent): boolean
}

export interface FileRowOptions {
  choose(file: CloudFile): void
  /** Imports or downloads the chosen file. */
  use(): void
}

/**
 * The id in `data-file` ties row and file together: `rowOf` and `fileOf` find one from the other
 * by it.
 */
function createRow(file: CloudFile): HTMLLIElement {
  const row = element('li', 'row cloud-file')
  row.role = 'option'
  row.dataset.file = file.id
  const icon = element('span')
  icon.dataset.icon = fileType(file)
  renderIcon(icon, icon.dataset.icon)
  const name = element('span', 'row-text', file.name)
  name.title = file.name
  row.append(icon, name, element('span', '', formatSize(file.size)), element('span', '', formatDate(file.uploaded)))
  return row
}

export function createFileRows({ choose, use }: FileRowOptions): FileRows {
  const list = $('#file-library-list')
  // The files last drawn. `show` compares with them, and the keys move along their order.
  let shown: readonly CloudFile[] = []

  const rowOf = ({ id }: CloudFile) =>
    [...list.children].find((row): row is HTMLElement => row instanceof HTMLElement && row.dataset.file === id)
  // An event may start at the icon or a text inside the row, hence `closest`. Outside the rows
  // there is no file.
  const fileOf = (target: EventTarget | null) => {
    const row = target instanceof Element ? target.closest<HTMLElement>('.cloud-file') : undefined
    return row && shown.find(({ id }) => id === row.dataset.file)
  }

  list.addEventListener('click', event => {
    const file = fileOf(event.target)
    // The mark is set by `show`; while an operation runs the choice stays as it is.
    if (file && list.ariaBusy !== 'true') choose(file)
  })
  list.addEventListener('dblclick', event => {
    // Needs no file of its own, since the clicks before it have already chosen the row.
    if (fileOf(event.target)) use()
  })

  return {
    show(files, selected, isBusy) {
      // Rows that stay keep the second click of a double click, and the place of the focus.
      const isSame = files.length === shown.length && files.every((file, index) => file === shown[index])
      // Files are compared as objects, so a list that was read anew gets new rows even if its
      // names are the same.
      if (!isSame) list.replaceChildren(...files.map(createRow))
      shown = files
      list.hidden = !files.length
      list.ariaBusy = String(isBusy)
      // Only one row can be reached with Tab: the chosen one, or the first if none is chosen.
      // Three files without a choice get 0, -1 and -1; while busy all get -1.
      const entry = selected ?? files[0]
      for (const file of files) {
        const row = rowOf(file)!
        const isSelected = file === selected
        row.ariaSelected = String(isSelected)
        if (isSelected) row.dataset.state = 'chosen'
        else delete row.dataset.state
        row.tabIndex = file === entry && !isBusy ? 0 : -1
      }
    },
    // Call it after `show`, as it looks among the rows that stand there; without a row nothing
    // happens. The focus itself doesn't scroll, and then the list moves just as far as needed.
    focus(file) {
      const row = rowOf(file)
      row?.focus({ preventScroll: true })
      row?.scrollIntoView({ block: 'nearest' })
    },
    handleKey({ key, target }) {
      const file = fileOf(target)
      if (!file) return false
      const position = shown.indexOf(file)
      const last = shown.length - 1
      // Positions stop at both ends: with 20 files, ArrowDown at 19 gives 19 again.
      const places: Record<string, number> = {
        Enter: position,
        ' ': position,
        ArrowUp: Math.max(position - 1, 0),
        ArrowDown: Math.min(position + 1, last),
        Home: 0,
        End: last,
      }
      // Any other key leads to index -1, where an array holds nothing, so it is answered with
      // false.
      const next = shown[places[key] ?? -1]
      if (!next) return false
      choose(next)
      // Comes after `choose`, because `use` works on the chosen file.
      if (key === 'Enter') use()
      return true
    },
  }
}

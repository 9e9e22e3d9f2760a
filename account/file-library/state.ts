// What the page of cloud files knows while it is open. The view shows it; the operations and the operator change it.
import type { CloudFile, CloudFileList } from '../../common/account-records.ts'
import type { FileOrder, FileQuery } from './files.ts'

/** The file input that gets the chosen file. */
export interface ImportTarget {
  input: HTMLInputElement
  /** The button that opens the input's own chooser. */
  trigger: HTMLButtonElement
  /** The input's `accept` when the page opened. */
  accept: string
}

export interface LibraryState extends FileQuery {
  isOpen: boolean
  /** Changes with every closing and account; what was begun before no longer counts. */
  epoch: number
  isBusy: boolean
  /** The operator may leave although something runs. */
  canLeave: boolean
  target: ImportTarget | undefined
  list: CloudFileList | undefined
  loadError: string
  order: FileOrder
  selected: CloudFile | undefined
  /** The file that has just been saved to this computer. */
  downloaded: { fileId: string; revealId: string } | undefined
}

/** How each opening begins. */
export const freshPage = () =>
  ({
    isBusy: false,
    canLeave: false,
    target: undefined,
    list: undefined,
    loadError: '',
    type: '',
    search: '',
    page: 1,
    order: 'latest',
    selected: undefined,
    downloaded: undefined,
  }) satisfies Partial<LibraryState>

export const createLibraryState = (): LibraryState => ({ isOpen: false, epoch: 0, ...freshPage() })

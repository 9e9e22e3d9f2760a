// The files that an account keeps in the cloud: listed, sent, fetched to this computer or into the console, and
// deleted. One file travels at a time.
import type {
  CloudFile,
  CloudFileLink,
  FileDownload,
  FileLibraryProgress,
  FileUploads,
} from '../../common/account-records.ts'
import { fieldsOf } from '../../common/unchecked.ts'
import type { PlainWindow, Shell } from '../shell/api.ts'
import { proposedName } from '../whole-file.ts'
import { type AccountClient, AccountError, type FileLibrarySession, isServiceId } from './account-client.ts'
import { createDownloads, type ListedFile } from './file-library/downloads.ts'
import { createImportLinks } from './file-library/import-links.ts'
import { createTransferSlot } from './file-library/slot.ts'
import { uploadFiles } from './file-library/uploads.ts'

export interface FileLibraryOptions {
  account: Pick<AccountClient, 'fileLibrarySession'>
  dialog: Pick<Shell['dialog'], 'showOpenDialog' | 'showSaveDialog'>
  /** The console window, as long as there is one. */
  window(): PlainWindow | undefined
  label(source: string): string
  notify(progress: FileLibraryProgress): void
  revealFile(path: string): void
  /**
   * Left out, this is the system clock; it is handed on only to the import links, which reckon
   * their expiry by it.
   */
  now?(): number
}

export interface FileLibrary {
  control(action: unknown, id: unknown): Promise<unknown>
  /** Answers an import link; each token counts once. */
  serve(token: string): Promise<Response>
}

const pictures = ['png', 'jpg', 'jpeg', 'webp']
const films = ['mp4', 'webm', 'mov', 'm4v']
const sounds = ['mp3', 'wav', 'm4a', 'ogg', 'flac']
const slides = ['ppt', 'pptx', 'pdf', 'hxslides']

/** The service's entry for a file, as far as the host uses it. */
function readListedFile(value: unknown): ListedFile | undefined {
  const { id, name, size } = fieldsOf(value)
  // An entry that fails one of these checks reads as undefined, so the search in control passes
  // over it instead of failing the whole request.
  const isFile = isServiceId(id) && typeof name === 'string' && typeof size === 'number'
  return isFile ? { id, name, size } : undefined
}

export function createDesktopFileLibrary(options: FileLibraryOptions): FileLibrary {
  const { account, dialog, window, label, notify, revealFile, now = Date.now } = options
  const slot = createTransferSlot()
  const downloads = createDownloads(revealFile)
  const links = createImportLinks({ slot, notify, now })

  // Runs an operation with the slot held from start to end. Uploads and downloads open their
  // dialogs inside it, so a second transfer is refused even while the user is still choosing.
  async function alone<Result>(operation: (signal: AbortSignal) => Promise<Result>): Promise<Result> {
    const signal = slot.take()
    // This stands before the try: a refused caller must not reach the finally, which would free
    // the slot of the transfer that is running.
    if (!signal) throw new AccountError('已有文件正在传输，请稍候。')
    try {
      // The await matters: without it the finally would free the slot as soon as the promise is
      // handed back, with the bytes still on their way.
      return await operation(signal)
    } finally {
      slot.free()
    }
  }

  async function choosePaths(): Promise<string[]> {
    const parent = window()
    if (!parent) return []
    const { canceled, filePaths } = await dialog.showOpenDialog(parent, {
      title: label('上传文件'),
      properties: ['openFile', 'multiSelections'],
      filters: [{ name: label('可用素材'), extensions: [...pictures, ...films, ...sounds, ...slides] }],
    })
    return canceled ? [] : filePaths
  }

  const upload = (session: FileLibrarySession): Promise<FileUploads> =>
    alone(async signal => {
      const paths = await choosePaths()
      // No window, a closed dialog and an empty choice all end here, as an upload of nothing and
      // not as an error.
      if (!paths.length) return { count: 0, failures: [] }
      return uploadFiles(paths, { session, signal, label, notify })
    })

  const download = (session: FileLibrarySession, file: ListedFile): Promise<FileDownload> =>
    alone(async signal => {
      // Done before the dialog opens, so the reveal id of the previous download is void even when
      // the user then cancels this one.
      downloads.forget()
      const parent = window()
      const choice =
        parent &&
        (await dialog.showSaveDialog(parent, { title: label('下载到本机'), defaultPath: proposedName(file.name) }))
      if (!choice?.filePath || choice.canceled) return { saved: false }
      return downloads.save(choice.filePath, { session, file, signal, notify })
    })

  async function control(action: unknown, id: unknown): Promise<unknown> {
    // These two are answered before a session is asked for, so a cancel does not wait for the
    // account.
    if (action === 'cancel-transfer') return slot.cancel()
    if (action === 'reveal-download') return downloads.reveal(id)

    const session = await account.fileLibrarySession()
    if (action === 'status') return session.availability()
    if (action === 'list') return session.control('')
    if (action === 'upload') return upload(session)
    // The actions below name one file, so the id is checked once for them all, before it goes into
    // a request.
    if (!isServiceId(id)) throw new AccountError('无效的文件编号。')
    if (action === 'delete') return session.control('delete', { id })
    if (action !== 'download' && action !== 'import') throw new AccountError('无效的资料库操作。')

    // The caller gives only an id. Name and size come from a fresh list, since fetchFile later
    // holds the answer to exactly this size.
    const { files } = ((await session.control('')) ?? {}) as { files?: unknown }
    const entries: unknown[] = Array.isArray(files) ? files : []
    const entry = entries.find(entry => readListedFile(entry)?.id === id)
    const file = readListedFile(entry)
    if (!file) throw new AccountError('找不到此云端文件，请刷新后重试。')
    if (action === 'download') return download(session, file)
    // Nothing is transferred yet, and the slot stays untouched until the page asks for this
    // address.
    return { ...(entry as CloudFile), url: links.create(file, session) } satisfies CloudFileLink
  }

  return { control, serve: links.serve }
}

// The dialog that makes a hymnal, and the button that imports songs.
import { holdLanguageWhile, interfaceErrorMessage, namedErrorMessage, t } from '../../common/i18n.ts'
import { $, holdBusyDialog, showFeedback } from '../../common/ui-actions.ts'
import type { UserHymnal } from '../records.ts'
import type { Given } from './area.ts'
import { builtInBookLabel, hymnBooks, newUserBookId } from './hymnals.ts'
import { importHymns } from './import.ts'
import { normalize } from './songs.ts'
import { userBooksKey, writeHymns } from './store.ts'

/**
 * Wires two controls: a button that picks files and imports songs from them, and a dialog that
 * creates a hymnal under a title of the user's choice. Both wait for state.loading before they
 * write, and both lock their controls meanwhile. writeHymnal throws TakenTitle for a title in use,
 * and create then marks the field as invalid, which it doesn't do for other errors it catches.
 * After a successful write create replaces state.userBooks, clears the query and moves to the new
 * hymnal.
 */
class TakenTitle extends Error {}

function setupImport(area: Given<'state' | 'options' | 'load'>): void {
  const { state, options } = area
  const control = $<HTMLButtonElement>('#import-hymns')
  const files = $<HTMLInputElement>('#hymn-files')
  /** The hymnal that was chosen when the picker opened; without one the songs name theirs. */
  let target: UserHymnal | undefined

  async function run(picked: File[]): Promise<void> {
    // The disabled button doubles as the busy flag: the change listener and holdLanguageWhile both
    // read it.
    control.disabled = true
    options.onFeedback(t('正在导入诗歌资料…'))
    try {
      await state.loading
      const count = await importHymns(picked, target, state)
      await area.load()
      options.onFeedback(t('已导入 {0} 首诗歌。', [count]), 'success')
    } catch (error) {
      options.onFeedback(t('导入失败。{0}', [namedErrorMessage(error)]))
    }
    // So that the same files can be picked again.
    files.value = ''
    control.disabled = false
  }

  control.addEventListener('click', () => {
    // Fixed at the click, so that a change of the chosen book while the picker is open doesn't
    // redirect the import.
    target = state.userBooks.get(state.chosenBook)
    files.click()
  })
  const template = $<HTMLAnchorElement>('.hymn-template-link')
  template.addEventListener('click', () =>
    options.onFeedback(t('「{0}」已保存到下载文件夹。', [template.download]), 'success'),
  )
  files.addEventListener('change', () => {
    const picked = [...(files.files ?? [])]
    // An empty choice starts nothing, and neither does a change while an import is running.
    if (picked.length && !control.disabled) void run(picked)
  })
  holdLanguageWhile(() => control.disabled)
}

/** Adds the hymnal and gives the list of all. */
function writeHymnal(hymnal: UserHymnal): Promise<UserHymnal[]> {
  return writeHymns(async library => {
    // Read from the store within the same writeHymns call, not from state.userBooks, so that
    // hymnals saved by another window are compared and kept too.
    const books = ((await library.get('preferences', userBooksKey)) ?? []) as UserHymnal[]
    const titles = [...Object.values(hymnBooks), builtInBookLabel('custom'), ...books.map(({ title }) => title)]
    if (titles.some(title => normalize(title) === normalize(hymnal.title))) {
      // Thrown before the put, so the stored list stays as it was. The names of the built-in
      // hymnals are reserved in the same way.
      throw new TakenTitle(t('已有同名诗集，请使用其他名称。'))
    }
    const all = [...books, hymnal]
    library.put('preferences', userBooksKey, all)
    return all
  })
}

export function setupOwnHymnals(area: Given<'state' | 'options' | 'load' | 'clearQuery' | 'browseBook'>): void {
  const { state, options } = area
  setupImport(area)
  const dialog = $<HTMLDialogElement>('#hymn-book-dialog')
  const form = $<HTMLFormElement>('#hymn-book-form')
  const field = form.querySelector('input')!
  const controls = [field, ...form.querySelectorAll('button')]
  const status = $('#hymn-book-status')
  let isBusy = false

  // Called without arguments it clears both the message and the invalid mark.
  const report = (message = '', isFaulty = false) => {
    field.ariaInvalid = isFaulty ? 'true' : null
    showFeedback(status, message)
  }
  const setBusy = (busy: boolean) => {
    isBusy = busy
    for (const control of controls) control.disabled = busy
  }

  async function create(title: string): Promise<void> {
    setBusy(true)
    showFeedback(status, t('正在保存…'), 'working')
    try {
      await state.loading
      const hymnal = { id: newUserBookId(), title }
      const books = await writeHymnal(hymnal)
      // The write gives back the complete list, so the map is rebuilt, not extended. It has to
      // hold the new id before browseBook is asked to show it.
      state.userBooks = new Map(books.map(book => [book.id, book]))
      area.clearQuery()
      area.browseBook(hymnal.id)
      dialog.close()
      options.onFeedback(t('已创建诗集「{0}」。', [title]), 'success')
    } catch (error) {
      report(interfaceErrorMessage(error), error instanceof TakenTitle)
    }
    // The field must be enabled before it can take the focus. After a success the dialog is closed
    // and the focus is left alone.
    setBusy(false)
    if (dialog.open) field.focus()
  }

  $('#add-hymn-book').addEventListener('click', event => {
    ;(event.currentTarget as HTMLElement).focus({ preventScroll: true })
    form.reset()
    report()
    dialog.showModal()
  })
  field.addEventListener('input', () => report())
  $('#hymn-book-cancel').addEventListener('click', () => dialog.close())
  holdBusyDialog(dialog, { isBusy: () => isBusy })
  form.addEventListener('submit', event => {
    event.preventDefault()
    if (isBusy) return
    // A title of spaces alone becomes empty here and is refused below.
    const title = field.value.trim()
    if (title) {
      void create(title)
      return
    }
    report(t('请输入诗集名称。'), true)
    field.focus()
  })
}

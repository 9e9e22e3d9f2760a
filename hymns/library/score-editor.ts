// The editor of a song's score pages. What it saves is a local edit; the hymnal's own pages stay.
import type { ScorePage } from '../../common/frames/hymn.ts'
import { namedErrorMessage, t } from '../../common/i18n.ts'
import { button, element } from '../../common/ui-actions.ts'
import type { HymnOverride, Song } from '../records.ts'
import type { Given } from './area.ts'
import { createEditorDialog, keepOverride, readOverride } from './editor-dialog.ts'
import { createThumbnails, type EditedPage, scoreRows } from './score-pages.ts'
import { overrideId, songLabel, songSections } from './songs.ts'
import { inspectScore, isOverrideConflict, scoreTypes, writeOverride } from './store.ts'

/**
 * Each call makes new wrapper objects, and thumbnails are kept by wrapper, so two calls for the
 * same pages give separate elements. The cast holds for score formats alone; lyric sections must
 * not come here.
 */
const asPages = (sections: HymnOverride['sections']): EditedPage[] => (sections as ScorePage[]).map(page => ({ page }))

/**
 * Stores nothing yet: the key becomes the page's image, and the file travels beside it until
 * `store` hands both over. Throws when the type is not accepted or the picture cannot be read.
 */
async function readPicture(file: File): Promise<EditedPage> {
  const { key, width, height } = await inspectScore(file)
  return { page: { image: key }, picked: { file, width, height } }
}

export function editScore(
  area: Given<'state' | 'options' | 'collectionLabel' | 'replaceSelected' | 'select'>,
  song: Song,
  format: 'numbered' | 'staff',
): void {
  const { state, options } = area
  const id = overrideId(song.id, format)
  // Read once, at opening. Its revision goes back with the save, so that an edit changed elsewhere
  // in the meantime is noticed.
  const stored = state.overrides.get(id)
  /** A hymn that the operator added has one picture and no more. */
  const isSingle = song.book === 'custom'
  // Held as one array, so that a reset brings back the same wrappers and with them the thumbnails
  // already read.
  const ownPages = asPages(songSections(song, format))
  let pages = stored ? asPages(stored.sections) : ownPages
  let isDirty = false
  // While true, saving removes the local edit and writes no pages.
  let isReset = false
  let isBusy = false
  /** The page that the next picked picture replaces; without one all of them. */
  let replaced: number | undefined

  const { dialog, body, cancel, save, report, open } = createEditorDialog(area, song, {
    id: 'hymn-score-editor',
    title: t('替换歌谱'),
    isBusy: () => isBusy,
    submit: () => void store(),
  })
  const thumbnails = createThumbnails(options.loadScore, songLabel(song))
  const picker = element('input')
  picker.type = 'file'
  picker.accept = scoreTypes.join(',')
  picker.ariaLabel = t('歌谱图片')
  picker.hidden = true
  const list = element('ol', 'score-pages')

  const pick = (index?: number) => {
    // Must be set before the click, since the answer comes later in a change event. Several files
    // may be picked only when the whole list is replaced.
    replaced = index
    picker.multiple = !isSingle && index === undefined
    picker.click()
  }
  const pickAll = button(isSingle ? t('选择新谱图') : t('替换整首谱页'), () => pick())
  const reset = button(t('恢复原谱'), () => {
    pages = ownPages
    isReset = true
    // With a stored edit there is something to remove, so Save opens; without one the hymnal's
    // pages are what is stored already.
    isDirty = stored !== undefined
    report(stored ? t('保存后将恢复原谱。') : t('已恢复到原谱。'), stored ? '' : 'success')
    render()
    // The reset button has just been hidden, and the focus would be lost with it.
    pickAll.focus()
  })
  const enlarge = button(t('放大谱页'), () => {
    enlarge.ariaPressed = String(dialog.toggleAttribute('data-enlarged'))
  })
  enlarge.ariaPressed = 'false'
  const tools = element('div', 'score-tools')
  tools.append(pickAll, reset, enlarge, picker)

  const original = element('details')
  original.append(element('summary', '', t('查看原谱')))
  // The originals are read when first unfolded, and once only, so an editor that never shows them
  // loads nothing for them.
  original.addEventListener(
    'toggle',
    () => {
      const originals = element('ol', 'score-pages')
      // Elements of their own: the working list may show the same pages.
      originals.append(...scoreRows(asPages(songSections(song, format)), thumbnails, false, undefined))
      original.append(originals)
    },
    { once: true },
  )
  body.append(tools, list, original)

  function render(): void {
    // Rows are built anew each time, which drops a focus inside the list; `move` and `take`
    // therefore set it again afterwards.
    list.replaceChildren(...scoreRows(pages, thumbnails, isBusy, isSingle ? undefined : { replace: pick, move }))
    reset.hidden = isReset || (!stored && !isDirty)
    for (const control of [pickAll, reset, cancel]) control.disabled = isBusy
    save.disabled = isBusy || !isDirty
  }

  function change(next: EditedPage[]): void {
    pages = next
    isDirty = true
    // New pages end a pending reset; otherwise `store` would delete the edit and drop them.
    isReset = false
    render()
  }

  // `to` is the place the page has afterwards. With pages A, B, C, move(0, 2) first leaves B, C
  // and then puts A at 2: B, C, A.
  function move(from: number, to: number): void {
    if (isBusy || from === to) return
    const next = pages.toSpliced(from, 1)
    next.splice(to, 0, pages[from]!)
    change(next)
    ;(list.children[to] as HTMLElement).focus()
  }

  // The working list changes after the last file has been read, so one bad picture leaves it as it
  // was.
  async function take(files: File[]): Promise<void> {
    isBusy = true
    report(t('正在检查图片…'), 'working')
    render()
    try {
      if (isSingle && files.length !== 1) throw new Error(t('请选择一张歌谱图片。'))
      const picked: EditedPage[] = []
      // One after another: a whole hymn of scans is never open at once.
      for (const file of files) picked.push(await readPicture(file))
      // Cleared before `change`, which renders at once and would otherwise leave the buttons
      // disabled.
      isBusy = false
      change(replaced === undefined ? picked : pages.with(replaced, picked[0]!))
      report(isSingle ? t('请核对谱图，然后保存。') : t('请核对谱页和顺序，然后保存。'), '')
    } catch (error) {
      isBusy = false
      render()
      report(namedErrorMessage(error))
    }
    ;(list.children[replaced ?? 0] as HTMLElement | undefined)?.focus()
  }

  picker.addEventListener('change', () => {
    const files = [...(picker.files ?? [])]
    // The files are copied first, because clearing the value empties the input's list. Without
    // clearing, picking the same file again would fire no change event.
    picker.value = ''
    if (files.length && !isBusy) void take(files)
  })

  async function store(): Promise<void> {
    if (isBusy || !isDirty) return
    isBusy = true
    report(t('正在保存谱页…'), 'working')
    render()
    const override = isReset
      ? undefined
      : { id, revision: crypto.randomUUID(), sections: pages.map(({ page }) => page) }
    // Pages without a picked file pass undefined, and `writeOverride` then stores no picture for
    // them.
    const assets = isReset ? [] : pages.map(({ page, picked }) => [page, picked?.file] as const)
    try {
      await writeOverride(id, stored?.revision, override, assets)
    } catch (error) {
      // So that the next opening starts from what the other window has saved.
      if (isOverrideConflict(error)) await readOverride(area, id).catch(() => {})
      // The dialog stays open with its pages and is still dirty. Rendering comes before the focus,
      // as a disabled button cannot take it.
      isBusy = false
      render()
      report(namedErrorMessage(error))
      save.focus()
      return
    }
    isBusy = false
    // The edit is handed on before `select`, which works out what to show from the overrides in
    // the state.
    keepOverride(area, id, override)
    dialog.close()
    // The song is looked up by id because the list may have been loaded anew while the dialog was
    // open. `keepBook` leaves the chosen hymnal alone.
    area.select(state.songs.find(each => each.id === song.id) ?? song, format, { keepBook: true })
    options.onFeedback(override ? t('已保存本机谱页。') : t('已恢复原谱。'), 'success')
  }
  dialog.addEventListener('close', thumbnails.release)

  render()
  open()
}

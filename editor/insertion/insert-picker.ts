// What the panel for scripture and songs offers: the library, the choice in it, and the button that inserts it.

import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { $, element, writeHidden, writeText } from '../../common/ui-actions.ts'
import { renderRangeSelects } from '../../common/widgets/kit.ts'
import { pageLimit } from '../../slides/slide-geometry.ts'
import { options, session } from '../given.ts'
import { pageBeforeNext } from '../pages/insert-pages.ts'
import type {
  CanvasScripturePicker,
  ContentKind,
  ContentLibrary,
  InsertChoice,
  ScriptureChoice,
  SongChoice,
} from '../types.ts'
import { createCanvasScripturePicker } from './canvas-scripture.ts'
import { changeSelection, insertChoice, type PickerField } from './insert-choice.ts'
import { insertState } from './insert-state.ts'
import { createScriptureBrowser } from './scripture-browser.ts'
import { renderSongPreview } from './song-preview.ts'

/**
 * Made anew on each call, so t is asked at that moment and not once at loading.
 */
export const kindNames = (): Readonly<Record<ContentKind, string>> => ({
  scripture: t('经文'),
  lyrics: t('歌词'),
  score: t('歌谱'),
})

export const chosenKind = (): ContentKind => $<HTMLSelectElement>('#slide-insert-kind').value as ContentKind

function confirmLabel(choice: InsertChoice | undefined, insertToCanvas: boolean): string {
  const name = kindNames()[chosenKind()]
  if (insertToCanvas) return t('插入{0}到当前页', [name])
  if (!choice) return t('插入{0}页', [name])
  if (choice.kind === 'scripture') return t('插入{0}页（{1} 页 · {2} 节）', [name, choice.pages, choice.verseCount])
  return t('插入{0}页（{1} 页）', [name, choice.pages])
}

/** `before` is the number of the page that it follows, where that isn't the current one. */
function placeLabel({ title, pages }: InsertChoice, room: number, before?: number): string {
  // With room for 2 pages, a choice of 3 falls through to the last label, which names the 2 that
  // still fit.
  if (pages <= room && before) return t('{0} · 将插入第 {1} 页之后', [title, before])
  if (pages <= room) return t('{0} · 将插入当前页之后', [title])
  return t('{0} · 将插入当前页之后（还可添加 {1} 页，请减少选择范围）', [title, room])
}

/** Each verse with its number in front, as it is read before it goes in. */
function excerptLines(excerpt: string): HTMLElement[] {
  return excerpt.split('\n').map(text => {
    // Splits "3:16-17  神爱世人" at the two spaces that scriptureChoice puts after the place. A line
    // without them, such as the closing ellipsis, gets an empty place and is kept whole.
    const [, place = '', verse = text] = text.match(/^(\S+)( {2}.*)$/) ?? []
    const line = element('p')
    line.append(element('small', '', place), verse)
    return line
  })
}

/** Goes up with every loading and closing: a library that comes later is dropped. */
let searchVersion = 0
/**
 * Assigned by setupInsertPicker, which must run before a passage is rendered for pages.
 */
let renderScriptureBrowser: (choice: ScriptureChoice) => void
/**
 * Made by currentChoice when first needed and dropped by closePicker, so a new load starts with a
 * fresh one.
 */
let canvasScripture: CanvasScripturePicker | undefined

/**
 * The value is read when the field is made, so a change shows after the next render, which
 * onChange starts itself.
 */
const pickerField: PickerField = (key, label, options) => ({
  id: `slide-insert-${key}`,
  label,
  options,
  value: insertState.insertSelection[key],
  disabled: session.busy,
  onChange(value) {
    if (!session.isReady()) return
    changeSelection(insertState.insertSelection, key, value)
    $('#slide-insert-status').textContent = ''
    renderInsertPicker()
  },
})

function renderSong(choice: SongChoice | undefined): void {
  const host = $('#slide-insert-picker')
  // The holder of the fields is reused between renders. It is missing at first or after something
  // else filled the host, and then replaceChildren clears that away.
  let fields = host.querySelector<HTMLElement>(':scope > .slide-song-fields')
  if (!fields) {
    fields = element('div', 'slide-song-fields')
    host.replaceChildren(fields)
  }
  renderRangeSelects(fields, choice?.fields ?? [], { compact: true })
  host.querySelector('.slide-song-preview')?.remove()
  renderSongPreview(host, choice)
}

/**
 * Pages and songs start with a resolved choice. Scripture for the canvas has none until something
 * is selected in its picker, so the starting John 3:16 can't be inserted there unasked.
 */
export function currentChoice(): InsertChoice | undefined {
  if (!insertState.insertToCanvas || chosenKind() !== 'scripture') return insertChoice(insertState, pickerField)
  // Without books, as while the library loads, no canvas picker is made.
  if (!insertState.insertLibrary?.books.length) return undefined
  canvasScripture ??= createCanvasScripturePicker($('#slide-insert-picker'), renderInsertPicker)
  return canvasScripture.hasSelection() ? insertChoice(insertState, pickerField) : undefined
}

export function renderInsertPicker(): void {
  const confirm = $<HTMLButtonElement>('#slide-insert-confirm')
  // Every long work asks for it, and a song's preview costs something.
  if ($('#slide-insert-panel').hidden) return
  const { insertToCanvas } = insertState
  const choice = currentChoice()
  // An existing canvas picker is also told when there is no choice. Without one, an empty choice
  // goes to renderSong, which clears the host while a library loads, for scripture as well.
  if (canvasScripture) canvasScripture.update(choice?.kind === 'scripture' ? choice : undefined)
  else if (choice?.kind === 'scripture') renderScriptureBrowser(choice)
  else renderSong(choice)
  $('#slide-insert-picker').classList.toggle('scripture-browser', !insertToCanvas && choice?.kind === 'scripture')

  const room = pageLimit - (session.model?.slides.length ?? 0)
  // Text on the canvas adds no page, so the page limit doesn't count there.
  const fits = insertToCanvas || !choice || choice.pages <= room
  confirm.disabled = session.busy || !choice || !fits
  confirm.textContent = confirmLabel(choice, insertToCanvas)
  const previous = session.model ? pageBeforeNext() : session.index
  // Positions count from 0 and page numbers from 1: with the current page at 2 and the new pages
  // going after 4, the label names page 5. When both are equal it speaks of the current page.
  const before = previous === session.index ? undefined : previous + 1
  writeText($('#slide-insert-selection'), choice && !insertToCanvas ? placeLabel(choice, room, before) : '')
  const excerpt = !insertToCanvas && choice?.kind === 'scripture' ? choice.excerpt : ''
  writeHidden($('#slide-insert-excerpt'), !excerpt)
  $('#slide-insert-excerpt').replaceChildren(...(excerpt ? excerptLines(excerpt) : []))
}

/** Drops the library that still loads, and what was made for the canvas. */
export function closePicker(): void {
  searchVersion += 1
  canvasScripture?.dispose()
  canvasScripture = undefined
}

/**
 * Starts over for the chosen kind. A call outdates the loads still under way, so with quick
 * switching just the latest may touch the panel.
 */
export async function loadInsertLibrary(): Promise<void> {
  const status = $('#slide-insert-status')
  const reload = $('#slide-insert-reload')
  closePicker()
  // Taken after closePicker has raised it; taken before, this load would count itself as outdated.
  const version = searchVersion
  const kind = chosenKind()
  // Rendering without a library disables the confirm button, so nothing from the former kind can
  // be inserted while the new one loads.
  insertState.insertLibrary = undefined
  renderInsertPicker()
  reload.hidden = true
  status.textContent = t('正在载入可选内容…')
  let message = ''
  try {
    // Where the options offer no library, an empty one stands in and ends in the message below
    // with the reload button.
    const library = (await options.contentLibrary?.(kind)) ?? { books: [], songs: [] }
    // A newer load or a closing came in between, and the status now belongs to that.
    if (version !== searchVersion) return
    insertState.insertLibrary = { kind, ...library } as ContentLibrary
    renderInsertPicker()
    // Moves the focus to the search field if it still waits on the title; an operator who has gone
    // elsewhere isn't interrupted.
    const isWaiting = document.activeElement === $('#slide-inspector-title')
    if (isWaiting) canvasScripture?.search.focus({ preventScroll: true })
    if (!library.books.length) message = t('暂无可插入的内容，请先添加对应资料后重新载入。')
  } catch (error) {
    // An outdated failure must not replace the message of the newer load.
    if (version !== searchVersion) return
    message = interfaceErrorMessage(error, '无法载入内容列表，请重试。')
  }
  // An empty message means success: it clears the loading text and keeps the reload button hidden.
  status.textContent = message
  reload.hidden = !message
}

export function setupInsertPicker(): void {
  renderScriptureBrowser = createScriptureBrowser(insertState, $('#slide-insert-picker'), renderInsertPicker)
  $('#slide-insert-reload').addEventListener('click', () => void loadInsertLibrary())
}

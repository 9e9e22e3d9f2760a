// The list of songs that match: rows with a star, appended a batch at a time.
import { t } from '../../common/i18n.ts'
import { $, createLongList, cutText, element, iconSVG, type LongRow, moveInList } from '../../common/ui-actions.ts'
import type { Song } from '../records.ts'
import type { Given } from './area.ts'
import { matchingLine } from './matching.ts'
import { lyricsFor, songNumberLabel } from './songs.ts'

const resultBatchSize = 100
/** The next batch is made when the end of the list comes so near. */
const nearEnd = '120px 0px'
const lineUnits = 90

interface ListView {
  /** Stands for everything but the songs that the list shows. */
  signature: string
  matches: readonly Song[]
  showsBook: boolean
  /** Rows tell which line of the words holds it. */
  wordsKey?: string
  /** What stands above the songs. */
  notices(): HTMLElement[]
}

interface Row extends LongRow {
  song: Song
  /** What the song is called. */
  name: string
  open: HTMLButtonElement
  star: HTMLButtonElement
  /** The number with the words around it, for which a narrow list has no room. */
  number: Text[]
  title: Text
  details: Text
}

export interface ResultList {
  /** Leaves the list in place, with scroll and focus, as long as it shows the same. */
  render(view: ListView): void
  /** Moves the focus from the search box into the list. */
  focusFirst(): boolean
}

export function createResultList(area: Given<'state' | 'collectionLabel' | 'select' | 'toggleFavorite'>): ResultList {
  const { state } = area
  const region = $('#hymn-results')
  const list = element('div', 'rows')
  const longList = createLongList(list)
  const progress = element('p', 'empty-text')
  region.append(list)
  // A copy is made faster than a row from scratch.
  const rowTemplate = element('template')
  rowTemplate.innerHTML = `<div class="hymn-result">
    <button class="row" type="button"><span><span class="hymn-number"><span></span></span></span><small></small></button>
    <button class="hymn-star" type="button">${iconSVG('star')}</button>
  </div>`.replace(/>\s+</g, '><')
  let shown: ListView | undefined
  /** In their order. The next search writes its songs into the same rows, which is far faster than new ones. */
  const rows: Row[] = []
  const observer = new IntersectionObserver(
    entries => {
      if (entries.at(-1)?.isIntersecting) appendBatch()
    },
    { root: region, rootMargin: nearEnd },
  )

  const rowOf = (id: string) => rows.find(({ song }) => song.id === id)
  const marksOf = ({ open, star }: Row) => `${open.ariaCurrent} ${star.ariaPressed}`

  function markRow({ song, name, open, star }: Row): void {
    if (state.selected?.id === song.id) open.ariaCurrent = 'true'
    else open.removeAttribute('aria-current')
    const isFavorite = state.favoriteIds.has(song.id)
    const label = t(isFavorite ? '取消收藏：{0}' : '收藏：{0}', [name])
    if (star.ariaLabel === label) return
    star.ariaPressed = String(isFavorite)
    star.ariaLabel = star.title = label
  }

  function pressStar(song: Song): void {
    area.toggleFavorite(song)
    const star = (rowOf(song.id) ?? rows[0])?.star ?? $('#hymn-view-favorites')
    star.focus({ preventScroll: true })
  }

  function createRow(song: Song): Row {
    const item = rowTemplate.content.firstElementChild!.cloneNode(true) as HTMLElement
    const [open, star] = item.children as unknown as [HTMLButtonElement, HTMLButtonElement]
    const [label, small] = open.children
    const number = [new Text(), new Text(), new Text()]
    const [title, details] = [new Text(), new Text()]
    const numbered = label!.firstElementChild!
    numbered.firstElementChild!.append(number[1]!)
    numbered.prepend(number[0]!)
    numbered.append(number[2]!)
    label!.append(title)
    small!.append(details)
    // The copy has all that a row shows.
    const complete = () => {}
    const row = { song, name: '', element: item, complete, open, star, number, title, details }
    open.addEventListener('click', () => area.select(row.song))
    star.addEventListener('click', () => pressStar(row.song))
    return row
  }

  function describe(song: Song, { showsBook, wordsKey }: ListView): string {
    if (!showsBook) return ''
    const line = wordsKey && matchingLine(lyricsFor(song, state.overrides), wordsKey)
    const words = line ? `\n${t('歌词：{0}', [cutText(line, lineUnits)])}` : ''
    return area.collectionLabel(song.book) + words
  }

  function writeRow(row: Row, song: Song, view: ListView): void {
    const number = songNumberLabel(song)
    row.song = song
    row.name = row.open.title = `${number} ${song.title}`
    const [before = '', after = ''] = number.split(song.number)
    for (const [place, text] of [before, song.number, after].entries()) row.number[place]!.data = text
    row.title.data = ` ${song.title}`
    row.details.data = describe(song, view)
    markRow(row)
  }

  /** Makes the rows that are missing up to the end, and tells how far the list goes. */
  function showRows(view: ListView, end: number): void {
    const { matches } = view
    for (const song of matches.slice(rows.length, end)) {
      const row = createRow(song)
      writeRow(row, song, view)
      rows.push(row)
    }
    longList.show([...rows])
    // Watched anew, so that a line that is still in sight asks for more.
    observer.unobserve(progress)
    if (matches.length > resultBatchSize) region.append(progress)
    else progress.remove()
    if (rows.length < matches.length) {
      progress.textContent = t('已显示 {0} 首，继续下滑加载', [rows.length])
      observer.observe(progress)
    } else {
      progress.textContent = t('已显示全部 {0} 首', [matches.length])
    }
  }

  function appendBatch(): void {
    if (!shown || rows.length >= shown.matches.length) return
    showRows(shown, Math.min(rows.length + resultBatchSize, shown.matches.length))
  }

  function rewriteRow(row: Row, song: Song, view: ListView): void {
    const marks = marksOf(row)
    writeRow(row, song, view)
    // Put in anew, it has its colours at once; else those of the former song would fade.
    if (marksOf(row) !== marks) row.element.replaceWith(row.element)
  }

  function rebuild(view: ListView): void {
    const { matches } = view
    const isSameSearch = view.signature === shown?.signature
    const count = isSameSearch ? Math.max(rows.length, resultBatchSize) : resultBatchSize
    const active = document.activeElement
    const focused = rows.find(({ open }) => open === active)?.song
    // Before anything else changes, which would have to be laid out for it.
    if (!isSameSearch && rows.length) region.scrollTop = 0
    shown = view
    const end = Math.min(count, matches.length)
    rows.length = Math.min(rows.length, end)
    for (const [position, row] of rows.entries()) rewriteRow(row, matches[position]!, view)
    while (region.firstChild !== list) region.firstChild!.remove()
    list.before(...view.notices())
    showRows(view, end)
    // The focus stays with the song, not with its place.
    if (active instanceof HTMLElement && list.contains(active)) active.blur()
    if (focused) rowOf(focused.id)?.open.focus({ preventScroll: true })
  }

  function moveFocus(event: KeyboardEvent): void {
    const buttons = () => rows.map(({ open }) => open)
    if (event.key === 'ArrowDown' && event.target === buttons().at(-1)) appendBatch()
    moveInList(event, buttons())
  }
  region.addEventListener('keydown', moveFocus)

  return {
    render(view) {
      const isSame =
        view.signature === shown?.signature &&
        view.matches.length === shown.matches.length &&
        view.matches.every((song, position) => song === shown?.matches[position])
      if (!isSame) return rebuild(view)
      for (const row of rows) {
        markRow(row)
        // Its words may have been edited.
        if (row.song === state.selected) row.details.data = describe(row.song, view)
      }
    },
    focusFirst() {
      rows[0]?.open.focus()
      return rows.length > 0
    },
  }
}

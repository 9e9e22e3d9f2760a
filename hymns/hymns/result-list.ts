// The list of songs that match: rows with a star, appended a batch at a time.
import { t } from '../../common/i18n.ts'
import { $, cutText, element, iconSVG, moveInList } from '../../common/ui-actions.ts'
import type { Song } from '../records.ts'
import type { HymnArea } from './area.ts'
import { matchingLine } from './matching.ts'
import { lyricsFor, songNumberLabel } from './songs.ts'

const resultBatchSize = 100
/** The next batch is made when the end of the list comes so near. */
const nearEnd = '120px 0px'
/** So many rows are laid out together once one of them comes near the view. */
const groupSize = 20
const lineUnits = 90

export interface ListView {
  /** Stands for everything but the songs that the list shows. */
  signature: string
  matches: readonly Song[]
  showsBook: boolean
  /** Rows tell which line of the words holds it. */
  wordsKey?: string
  /** What stands above the songs. */
  notices(): HTMLElement[]
}

interface Row {
  /** What the song is called. */
  name: string
  open: HTMLButtonElement
  star: HTMLButtonElement
}

export interface ResultList {
  /** Leaves the list in place, with scroll and focus, as long as it shows the same. */
  render(view: ListView): void
  /** Moves the focus from the search box into the list. */
  focusFirst(): boolean
}

export function createResultList(area: HymnArea): ResultList {
  const { state } = area
  const region = $('#hymn-results')
  const list = element('div')
  const progress = element('p', 'empty-text')
  // A copy is made faster than a row from scratch, of which every search needs a hundred.
  const rowTemplate = element('template')
  rowTemplate.innerHTML = `<div class="hymn-result">
    <button class="row" type="button"><span><span class="hymn-number"></span></span><small></small></button>
    <button class="hymn-star" type="button">${iconSVG('star')}</button>
  </div>`.replace(/>\s+</g, '><')
  let shown: ListView | undefined
  /** By song id, in their order. */
  const rows = new Map<string, Row>()
  const observer = new IntersectionObserver(
    entries => {
      if (entries.at(-1)?.isIntersecting) appendBatch()
    },
    { root: region, rootMargin: nearEnd },
  )

  function markRow({ name, open, star }: Row, song: Song): void {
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
    const [first] = rows.values()
    const star = rows.get(song.id)?.star ?? first?.star ?? $('#hymn-view-favorites')
    star.focus({ preventScroll: true })
  }

  function createRow(song: Song, { showsBook, wordsKey }: ListView): Node {
    const item = rowTemplate.content.firstElementChild!.cloneNode(true) as HTMLElement
    const [open, star] = item.children as unknown as [HTMLButtonElement, HTMLButtonElement]
    const [label, details] = open.children
    const number = songNumberLabel(song)
    const name = `${number} ${song.title}`
    open.title = name
    label!.firstElementChild!.textContent = number
    label!.append(` ${song.title}`)
    if (showsBook) {
      const line = wordsKey && matchingLine(lyricsFor(song, state.overrides), wordsKey)
      const words = line ? `\n${t('歌词：{0}', [cutText(line, lineUnits)])}` : ''
      details!.textContent = area.collectionLabel(song.book) + words
    }
    open.addEventListener('click', () => area.select(song))
    star.addEventListener('click', () => pressStar(song))
    const row = { name, open, star }
    markRow(row, song)
    rows.set(song.id, row)
    return item
  }

  function appendBatch(): void {
    if (!shown || rows.size >= shown.matches.length) return
    const view = shown
    const { matches } = view
    const end = rows.size + resultBatchSize
    while (rows.size < Math.min(end, matches.length)) {
      const group = element('div', 'hymn-group')
      group.append(...matches.slice(rows.size, rows.size + groupSize).map(song => createRow(song, view)))
      list.append(group)
    }
    progress.hidden = matches.length <= resultBatchSize
    // Watched anew, so that a line that is still in sight asks for more.
    observer.unobserve(progress)
    if (rows.size < matches.length) {
      progress.textContent = t('已显示 {0} 首，继续下滑加载', [rows.size])
      observer.observe(progress)
    } else {
      progress.textContent = t('已显示全部 {0} 首', [matches.length])
    }
  }

  function rebuild(view: ListView): void {
    const isSameSearch = view.signature === shown?.signature
    const [count, { scrollTop }] = [rows.size, region]
    const focused = [...rows].find(([, { open }]) => open === document.activeElement)?.[0]
    // Before the rows are there: afterwards it would have them laid out twice.
    if (!isSameSearch) region.scrollTop = 0
    shown = view
    rows.clear()
    list.replaceChildren()
    observer.unobserve(progress)
    progress.hidden = true
    appendBatch()
    while (isSameSearch && rows.size < Math.min(count, view.matches.length)) appendBatch()
    region.replaceChildren(...view.notices(), list, progress)
    if (isSameSearch) region.scrollTop = scrollTop
    if (focused) rows.get(focused)?.open.focus({ preventScroll: true })
  }

  function moveFocus(event: KeyboardEvent): void {
    const buttons = () => Array.from(rows.values(), ({ open }) => open)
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
      for (const song of view.matches) {
        const row = rows.get(song.id)
        if (!row) break
        markRow(row, song)
      }
    },
    focusFirst() {
      const [first] = rows.values()
      first?.open.focus()
      return first !== undefined
    },
  }
}

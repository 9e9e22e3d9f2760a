// The list of songs that match: rows with a star, appended a batch at a time.
import { t } from '../../common/i18n.ts'
import { $, button, cutText, element, iconSVG } from '../../common/ui-actions.ts'
import type { Song } from '../records.ts'
import type { HymnArea } from './area.ts'
import { matchingLine } from './matching.ts'
import { lyricsFor, songLabel, songNumberLabel } from './songs.ts'

const resultBatchSize = 100
/** The next batch is made when the end of the list comes so near. */
const nearEnd = '120px 0px'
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
  const list = element('div', 'rows')
  const progress = element('p', 'empty-text')
  const starIcon = element('template')
  starIcon.innerHTML = iconSVG('star')
  let shown: ListView | undefined
  /** By song id, in their order. */
  const rows = new Map<string, Row>()
  const observer = new IntersectionObserver(
    entries => {
      if (entries.at(-1)?.isIntersecting) appendBatch()
    },
    { root: region, rootMargin: nearEnd },
  )

  function markRow({ open, star }: Row, song: Song): void {
    if (state.selected?.id === song.id) open.ariaCurrent = 'true'
    else open.removeAttribute('aria-current')
    const isFavorite = state.favoriteIds.has(song.id)
    const label = t(isFavorite ? '取消收藏：{0}' : '收藏：{0}', [songLabel(song)])
    if (star.ariaLabel === label) return
    star.ariaPressed = String(isFavorite)
    star.ariaLabel = star.title = label
  }

  function favoriteButton(song: Song): HTMLButtonElement {
    const star = button(
      '',
      () => {
        area.toggleFavorite(song)
        const [first] = rows.values()
        const next = rows.get(song.id)?.star ?? first?.star ?? $('#hymn-view-favorites')
        next.focus({ preventScroll: true })
      },
      'hymn-star',
    )
    star.append(starIcon.content.cloneNode(true))
    return star
  }

  function createRow(song: Song, { showsBook, wordsKey }: ListView): HTMLElement {
    const open = button('', () => area.select(song), 'row')
    open.title = songLabel(song)
    const text = element('span', 'row-text')
    const label = element('span')
    label.append(element('span', 'hymn-number', songNumberLabel(song)), ` ${song.title}`)
    text.append(label)
    if (showsBook) text.append(element('small', '', area.collectionLabel(song.book)))
    const line = wordsKey && matchingLine(lyricsFor(song, state.overrides), wordsKey)
    if (line) text.append(element('small', 'hymn-found-line', t('歌词：{0}', [cutText(line, lineUnits)])))
    open.append(text)
    const row = { open, star: favoriteButton(song) }
    markRow(row, song)
    rows.set(song.id, row)
    const item = element('div', 'hymn-result')
    item.append(row.open, row.star)
    return item
  }

  function appendBatch(): void {
    if (!shown || rows.size >= shown.matches.length) return
    const view = shown
    const { matches } = view
    list.append(...matches.slice(rows.size, rows.size + resultBatchSize).map(song => createRow(song, view)))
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
    shown = view
    rows.clear()
    list.replaceChildren()
    observer.unobserve(progress)
    progress.hidden = true
    appendBatch()
    while (isSameSearch && rows.size < Math.min(count, view.matches.length)) appendBatch()
    region.replaceChildren(...view.notices(), list, progress)
    region.scrollTop = isSameSearch ? scrollTop : 0
    if (focused) rows.get(focused)?.open.focus({ preventScroll: true })
  }

  function moveFocus(event: KeyboardEvent): void {
    const open = event.target instanceof Element && event.target.closest('.row')
    if (!open || !['ArrowDown', 'ArrowUp', 'Home', 'End'].includes(event.key)) return
    event.preventDefault()
    event.stopPropagation()
    const position = [...rows.values()].findIndex(row => row.open === open)
    if (event.key === 'ArrowDown' && position === rows.size - 1) appendBatch()
    const last = rows.size - 1
    const next = { ArrowDown: Math.min(position + 1, last), ArrowUp: Math.max(position - 1, 0), Home: 0, End: last }
    ;[...rows.values()][next[event.key as keyof typeof next]]?.open.focus()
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

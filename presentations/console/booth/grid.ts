// The thumbnails of the booth. Only those near the view are painted, and far ones are emptied again: hundreds of
// painted canvases would fill the memory.

import type { PresentationFrame } from '../../../common/frames/presentation.ts'
import { t } from '../../../common/i18n.ts'
import { drawNow, drawn } from '../../../common/signals.ts'
import { $, button, element, writeHidden } from '../../../common/ui-actions.ts'
import { paintBooth, showPicture } from '../paint-booth.ts'
import type { Shown } from './shown.ts'

/** Thumbnails are painted a little before they come into sight. */
const paintMargin = '150px'
const keptPaintings = 48

interface GridOptions {
  pick(page: number): void
  /** A double click; the page is chosen already. */
  send(page: number): void
}

interface Grid {
  /** The chosen page takes the focus. */
  focus(): void
  clear(): void
}

export function setupGrid(
  { open, chosen, outlineOf, live }: Shown,
  pages: () => readonly number[],
  { pick, send }: GridOptions,
): Grid {
  const grid = $('#booth-grid')
  const thumbnails = new Map<number, HTMLButtonElement>()
  const painted = new Set<HTMLCanvasElement>()
  /** The painted ones out of view, those that left it first at the front. */
  const far = new Set<HTMLCanvasElement>()
  /** The document that the thumbnails are of. */
  let source: PresentationFrame | undefined

  const canvasOf = (thumbnail: Element) => thumbnail.querySelector('canvas')!

  function empty(canvas: HTMLCanvasElement): void {
    canvas.width = 16
    canvas.height = 9
    painted.delete(canvas)
    far.delete(canvas)
  }

  async function paint(thumbnail: Element): Promise<void> {
    const state = source
    const canvas = canvasOf(thumbnail)
    if (!state || painted.has(canvas)) return
    painted.add(canvas)
    const { activeAnimationTriggers: _triggers, ...first } = state
    const page = Number((thumbnail as HTMLElement).dataset.page)
    const picture = element('canvas')
    try {
      await paintBooth(picture, { ...first, page, step: 1 })
    } catch {
      // It stays blank; the preview says why.
      return
    }
    if (source !== state || !painted.has(canvas)) return
    if (!canvas.clientWidth) {
      // Hidden meanwhile: it is painted when it comes back into sight.
      painted.delete(canvas)
      return
    }
    showPicture(picture, canvas)
  }

  const observer = new IntersectionObserver(
    entries => {
      for (const { target, isIntersecting } of entries) {
        const canvas = canvasOf(target)
        far.delete(canvas)
        if (isIntersecting) void paint(target)
        else if (painted.has(canvas)) far.add(canvas)
      }
      for (const canvas of far) {
        if (painted.size <= keptPaintings) break
        empty(canvas)
      }
    },
    { root: grid, rootMargin: paintMargin },
  )

  let shownWidth = 0
  /** Each picture has the size in which it shows. All thumbnails are as wide as the first. */
  const resizing = new ResizeObserver(([first]) => {
    const { width } = first!.contentRect
    // A hidden grid keeps its pictures.
    if (!width || width === shownWidth) return
    if (shownWidth) watch()
    shownWidth = width
  })

  /** Paints those in sight, and others when they come near. */
  function watch(): void {
    observer.disconnect()
    for (const canvas of far) empty(canvas)
    painted.clear()
    for (const thumbnail of thumbnails.values()) observer.observe(thumbnail)
  }

  function createThumbnail(page: number): HTMLButtonElement {
    const { title = '', hiddenInShow = false } = outlineOf(page) ?? {}
    const label = title || t('页面')
    const thumbnail = button('', () => pick(page), 'card booth-thumbnail')
    thumbnail.dataset.page = String(page)
    thumbnail.addEventListener('dblclick', () => send(page))
    const hidden = hiddenInShow ? ` · ${t('隐藏页')}` : ''
    thumbnail.title = thumbnail.ariaLabel = `${t('第 {0} 页', [page])} · ${label}${hidden}`
    thumbnail.toggleAttribute('data-hidden-page', hidden !== '')
    const canvas = element('canvas', 'card-cover')
    Object.assign(canvas, { width: 320, height: 180 })
    const info = element('span', 'booth-thumbnail-info')
    const marker = element('span', 'tag booth-live-marker', t('正在上屏'))
    marker.id = `booth-live-page-${page}`
    marker.dataset.state = 'live'
    marker.hidden = true
    info.append(
      element('span', 'booth-thumbnail-number', String(page)),
      element('span', 'booth-thumbnail-title', label),
      marker,
    )
    thumbnail.append(canvas, info)
    return thumbnail
  }

  function clear(): void {
    thumbnails.clear()
    watch()
    resizing.disconnect()
    shownWidth = 0
    source = undefined
  }

  /** Scrolls no farther than it must. */
  function reveal(thumbnail: HTMLElement): void {
    const frame = grid.getBoundingClientRect()
    const box = thumbnail.getBoundingClientRect()
    const margin = 8
    if (box.top < frame.top) grid.scrollTop += box.top - frame.top - margin
    else if (box.bottom > frame.bottom) grid.scrollTop += box.bottom - frame.bottom + margin
  }

  function drawThumbnails(): void {
    if (!open.isOpen) return
    const { activeElement } = document
    const focused = grid.contains(activeElement) ? Number((activeElement as HTMLElement).dataset.page) : 0
    clear()
    source = open.document
    for (const page of pages()) thumbnails.set(page, createThumbnail(page))
    grid.replaceChildren(...thumbnails.values())
    grid.scrollTop = 0
    thumbnails.get(focused)?.focus({ preventScroll: true })
    watch()
    const [first] = thumbnails.values()
    if (first) resizing.observe(first)
  }

  function markChosen(): void {
    // The thumbnails may just have been drawn anew.
    pages()
    const page = chosen()?.page
    if (!page) return
    for (const [each, thumbnail] of thumbnails) {
      const isPressed = String(each === page)
      if (thumbnail.ariaPressed === isPressed) continue
      thumbnail.ariaPressed = isPressed
      if (each === page) reveal(thumbnail)
    }
  }

  function markLive(): void {
    pages()
    const page = live()?.page
    for (const [each, thumbnail] of thumbnails) {
      const isLive = each === page
      const marker = thumbnail.querySelector<HTMLElement>('.booth-live-marker')!
      if (marker.hidden === !isLive) continue
      writeHidden(marker, !isLive)
      if (isLive) {
        thumbnail.dataset.state = 'live'
        thumbnail.ariaCurrent = 'page'
        thumbnail.setAttribute('aria-describedby', marker.id)
      } else {
        delete thumbnail.dataset.state
        thumbnail.removeAttribute('aria-current')
        thumbnail.removeAttribute('aria-describedby')
      }
    }
  }

  for (const draw of [drawThumbnails, markChosen, markLive]) drawn(draw)

  return {
    clear,
    focus() {
      drawNow()
      const thumbnail = grid.querySelector<HTMLElement>('[aria-pressed="true"]')
      if (!thumbnail) return
      reveal(thumbnail)
      thumbnail.focus({ preventScroll: true })
    },
  }
}

// The list of score pages in their editor: pictures, order, and one action row for each page.
import type { ScorePage } from '../../common/frames/hymn.ts'
import { t } from '../../common/i18n.ts'
import { button, element } from '../../common/ui-actions.ts'
import type { HymnWorkspaceOptions } from './area.ts'

/** A page of the working list; one that was just picked comes with its file. */
export interface EditedPage {
  page: ScorePage
  picked?: { file: File; width: number; height: number }
}

/** Narrower pictures look coarse on a large screen. */
const leastWidth = 1000

export interface Thumbnails {
  /** The same element for the same page, so that moving a page reads nothing again. */
  of(page: EditedPage, position: number): HTMLElement
  /**
   * Frees the object URLs of picked pictures; call it when the thumbnails are no longer shown.
   */
  release(): void
}

export function createThumbnails(loadScore: HymnWorkspaceOptions['loadScore'], songTitle: string): Thumbnails {
  // Keyed by the wrapper object, not by the image. Entries stay after a page leaves the list, so a
  // reset finds its box again.
  const boxes = new Map<EditedPage, HTMLElement>()
  const addresses: string[] = []

  // A rejected load and an element marked as an error end in the same short message, so the caller
  // need not handle a failure.
  async function read(box: HTMLElement, page: ScorePage, position: number): Promise<void> {
    const failure = element('p', '', t('无法读取第 {0} 张谱页。', [position + 1]))
    const loaded = await loadScore(page, songTitle, position).catch(() => failure)
    box.replaceChildren(loaded.classList.contains('hymn-score-error') ? failure : loaded)
  }

  // Returns the box at once and lets `read` fill it later. That is why the box is cached and not
  // the picture.
  function create({ page, picked }: EditedPage, position: number): HTMLElement {
    const box = element('div', 'score-thumbnail')
    if (!picked) {
      box.append(element('p', '', t('正在读取谱页…')))
      void read(box, page, position)
      return box
    }
    const picture = element('img')
    // Shows the file straight from the browser, since a picked page is not stored before the save.
    picture.src = URL.createObjectURL(picked.file)
    picture.alt = picked.file.name
    addresses.push(picture.src)
    box.append(picture)
    return box
  }

  return {
    of(page, position) {
      const box = boxes.get(page) ?? create(page, position)
      boxes.set(page, box)
      // A moved page gets a label with its new number, so this runs on each call. Picked pictures
      // keep their file name, and a page still being read has nothing to label yet.
      const loaded = page.picked ? null : box.querySelector('img, canvas')
      const label = `${songTitle}${t(' · 谱页 ')}${position + 1}`
      if (loaded instanceof HTMLImageElement) loaded.alt = label
      else if (loaded) loaded.ariaLabel = label
      return box
    },
    release() {
      for (const address of addresses) URL.revokeObjectURL(address)
    },
  }
}

/**
 * Indexes count from 0, and `to` is the index after the move.
 */
export interface PageActions {
  replace(index: number): void
  move(from: number, to: number): void
}

function pictureFacts({ file, width, height }: NonNullable<EditedPage['picked']>): HTMLElement {
  // A width of 999 gets the hint, 1000 does not.
  const clarity = width < leastWidth ? t(' · 请检查大屏清晰度') : ''
  return element('small', '', `${file.name} · ${width} × ${height}${clarity}`)
}

/** The rows of the working list. A hymn of one picture has neither order nor actions. */
export function scoreRows(
  pages: readonly EditedPage[],
  thumbnails: Thumbnails,
  isBusy: boolean,
  actions: PageActions | undefined,
): HTMLElement[] {
  return pages.map((page, index) => {
    const row = element('li', 'score-page')
    // Lets the editor focus a row by script without adding a stop for the Tab key.
    row.tabIndex = -1
    row.append(thumbnails.of(page, index))
    if (actions) {
      const caption = t('第 {0} 页', [index + 1])
      const title = element('span', 'score-caption', caption)
      const action = (label: string, act: () => void, isPossible = true) => {
        const control = button(label, act, 'text')
        // The buttons read the same in each row, so the spoken label also names the page.
        control.ariaLabel = `${caption} · ${label}`
        control.disabled = isBusy || !isPossible
        return control
      }
      row.append(
        title,
        action(t('换这一页'), () => actions.replace(index)),
        action(t('上移'), () => actions.move(index, index - 1), index > 0),
        action(t('下移'), () => actions.move(index, index + 1), index < pages.length - 1),
      )
      title.draggable = pages.length > 1 && !isBusy
      title.addEventListener('dragstart', ({ dataTransfer }) => dataTransfer?.setData(dragType, String(index)))
      row.addEventListener('dragover', event => {
        // During dragover a page may see the types but not the data. Cancelling the event is what
        // permits the drop, so files dragged in from outside are not accepted here.
        if (event.dataTransfer?.types.includes(dragType)) event.preventDefault()
      })
      row.addEventListener('drop', event => {
        const from = event.dataTransfer?.getData(dragType)
        // Empty when something else was dropped. The first page passes, as its index arrives as
        // the non-empty string "0".
        if (!from) return
        event.preventDefault()
        actions.move(Number(from), index)
      })
    }
    if (page.picked) row.append(pictureFacts(page.picked))
    return row
  })
}

/**
 * Must be lower case: DataTransfer lowers the type when it is set, and `includes` compares
 * exactly.
 */
const dragType = 'application/x-score-page'

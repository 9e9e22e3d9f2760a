// Finds the texts that don't fit their boxes, names them, and makes them fit.

import { t } from '../../../common/i18n.ts'
import { button, element } from '../../../common/ui-actions.ts'
import { activeObjects, slidePageSize } from '../../../slides/slide-geometry.ts'
import { textOverflows } from '../../../slides/slide-objects.ts'
import { defaultTextStyle, objectTextOverflow, scaleObjectText } from '../../../slides/slide-text.ts'
import type { SlideObject, TextFields } from '../../../slides/types.ts'
import { growTable } from '../../table-growth.ts'
import { selectedObject } from '../canvas-half/selected.ts'
import { objectChanged, selectObject } from '../canvas-half/selection.ts'
import { options } from '../given.ts'
import { showObjects } from '../inspected.ts'
import { objectName } from './layers.ts'

/**
 * Measures the active objects, lists those whose text is too large, and offers the selected one a
 * taller box or smaller type. `check` measures on each call but rebuilds the panel only when its
 * signature has changed, so the buttons otherwise stay in place; `forget` drops that signature. A
 * fix edits the object directly, has the inspector shown again, and measures once more to choose
 * its message.
 */
const highestBox = 1800
const lowestBox = 4
const smallestSize = 8
const shrinkRatio = 0.95
/**
 * Ends the loop in `shrinkText` even if scaling makes no progress.
 */
const mostPasses = 100

export interface Overflow {
  readonly panel: HTMLElement
  /** The objects whose text doesn't fit. */
  check(): ReadonlySet<SlideObject>
  /** The next check builds the panel anew. */
  forget(): void
}

/** The object itself, or the cells of a table. */
const textsOf = (object: SlideObject): readonly TextFields[] => object.tableData?.cells.flat() ?? [object]

/**
 * Takes the base size and those that paragraphs and runs set themselves; 0 stands for none and is
 * filtered out. A base of 24 with one run of 12 gives 12.
 */
function smallestTextSize({ style, paragraphs }: TextFields): number {
  const parts = paragraphs?.flatMap(paragraph => [paragraph, ...paragraph.runs]) ?? []
  const sizes = [style?.size ?? defaultTextStyle.size, ...parts.map(part => part.style?.size ?? 0)]
  return Math.min(...sizes.filter(size => size > 0))
}

export function createOverflow(): Overflow {
  // Never put into the page; it serves to measure text.
  const context = document.createElement('canvas').getContext('2d')!
  // `undefined` differs from every string, so the first check builds the panel even when nothing
  // overflows.
  let signature: string | undefined
  const panel = element('section', 'slide-inspector-section slide-text-overflow')
  panel.ariaLabel = t('文字溢出检查')
  panel.hidden = true

  /** The pressed button has been replaced. */
  const focusCanvas = () => options.canvas.focus({ preventScroll: true })
  const overflows = (object: SlideObject) => textOverflows(context, object)

  function growBox(object: SlideObject): void {
    if (object.kind === 'table') {
      growTable(object, options.getSlide())
      return
    }
    // Without a measured overflow the present height stands in for the required one.
    const { requiredHeight = object.height } = objectTextOverflow(context, object) ?? {}
    // Keeps the box from reaching below the page, yet leaves at least 4 when it starts near or
    // past the lower edge.
    const room = Math.max(lowestBox, slidePageSize(options.getSlide()).height - object.y)
    // The smallest limit wins. On a page 900 high, a box at y 700 that needs 300 gets 200; its
    // text still overflows, and the report says so.
    object.height = Math.min(highestBox, room, requiredHeight)
  }

  function shrinkText(object: SlideObject): void {
    // Measured again before each pass, so shrinking stops as soon as the text fits.
    for (let pass = 0; pass < mostPasses && overflows(object); pass++) {
      const texts = textsOf(object)
      // A step takes off 5 percent at most, less near the lower limit: for a smallest text of 8.2
      // the ratio is 8 / 8.2, about 0.976, which leads to 8 and not below.
      const ratio = Math.max(shrinkRatio, smallestSize / Math.min(...texts.map(smallestTextSize)))
      // The smallest text is at the limit already; a ratio above 1 would even enlarge it.
      if (ratio >= 1) return
      // One ratio for all cells and runs keeps their sizes in proportion.
      for (const text of texts) scaleObjectText(text, ratio)
    }
  }

  function fixButton(label: string, object: SlideObject, fix: (object: SlideObject) => void): HTMLButtonElement {
    const made = button(label, () => {
      // The selection or the lock may have changed since the button was made, so both are asked
      // again on the press.
      if (options.isBusy() || object.locked || selectedObject() !== object) return
      options.finishText()
      options.beforeChange()
      fix(object)
      showObjects()
      objectChanged()
      options.selected(object, { fromLayers: false, multiple: false })
      options.beforeChange()
      focusCanvas()
      options.report(
        overflows(object)
          ? t('已调整，仍有文字超出边界，请增大文本框或减少文字。')
          : t('已调整文本框，文字已完整容纳，可撤销。'),
      )
    })
    made.disabled = object.locked === true
    return made
  }

  function show(overflowing: readonly SlideObject[], current: SlideObject | undefined): void {
    panel.hidden = !overflowing.length
    panel.replaceChildren(
      element('p', undefined, t('有 {0} 个文本框的文字超出边界，投影时可能被裁切。', [overflowing.length])),
      ...overflowing.map(object =>
        button(
          t('定位：{0}', [objectName(object)]),
          () => {
            selectObject(object.id)
            focusCanvas()
          },
          'text',
        ),
      ),
    )
    // Every overflowing object gets a button that selects it, but only the selected one can be
    // fixed.
    if (!current || !overflowing.includes(current)) return
    const fixes = element('div')
    fixes.append(fixButton(t('适应文字高度'), current, growBox), fixButton(t('缩小字号以适应'), current, shrinkText))
    panel.append(fixes)
  }

  return {
    panel,
    forget() {
      signature = undefined
    },
    check() {
      const slide = options.getSlide()
      const current = selectedObject()
      const overflowing = slide ? activeObjects(slide).filter(overflows) : []
      // Holds what decides which buttons there are and whether they work. An object with id `a`
      // that is locked and not selected adds `a:false:true`.
      const next = overflowing.map(object => `${object.id}:${object === current}:${object.locked === true}`).join('|')
      if (next !== signature) show(overflowing, current)
      signature = next
      return new Set(overflowing)
    },
  }
}

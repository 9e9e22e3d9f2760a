// The list of the page's objects from front to back, and what can be done with those that are selected.

import { t } from '../../../common/i18n.ts'
import { button, cutText, element, namedGroup, rescueFocus } from '../../../common/ui-actions.ts'
import { activeObjects, objectKindName } from '../../../slides/slide-geometry.ts'
import type { SlideObject } from '../../../slides/types.ts'
import { openMenu } from '../canvas-half/menu.ts'
import { selectedObject } from '../canvas-half/selected.ts'
import { objectChanged, selectLayers, selectObject } from '../canvas-half/selection.ts'
import { options, selection } from '../given.ts'
import { showObjects } from '../inspected.ts'
import { createLayerActions } from './layer-actions.ts'

/**
 * Draws one button for each object and turns clicks on these buttons into changes of the shared
 * selection. Rows and objects are two lists matched by index, so a handler finds its object
 * through the position of the row that was hit. `sync` brings the slide, the selection and the
 * overflowing objects into the rows, and must run after any of them changes. Hiding and showing
 * writes to the objects themselves and then has the inspector shown again.
 */
const titleUnits = 18

/**
 * An empty name falls through to the text. The answer is empty when there is neither, so callers
 * may need a fallback; `layerTitle` uses the kind.
 */
export const objectName = ({ name, text }: SlideObject): string => name || cutText(text ?? '', titleUnits)

export interface Layers {
  readonly panel: HTMLElement
  /** Shows the objects as they are now. */
  sync(overflowing: ReadonlySet<SlideObject>): void
}

/**
 * A row doesn't know its object: that is whichever one has the same index at the moment.
 */
interface LayerRow {
  item: HTMLButtonElement
  overflow: HTMLElement
  title: HTMLElement
  state: HTMLElement
  /** What it shows. With a thousand rows only those that change may be written. */
  shown?: string
}

/**
 * Both marks are in the row from the start; `syncRow` only switches their `hidden`.
 */
function newRow(): LayerRow {
  const item = element('button')
  item.type = 'button'
  const overflow = element('strong', undefined, `${t('溢出')} · `)
  const title = element('span')
  const state = element('small', undefined, t('已隐藏'))
  item.append(overflow, title, state)
  return { item, overflow, title, state }
}

/**
 * Positions count from 1 here: a locked frontmost object named Logo reads `已锁定 · 1 · Logo`.
 */
function layerTitle(object: SlideObject, position: number): string {
  const name = objectName(object) || t(objectKindName(object))
  return `${object.locked ? `${t('已锁定')} · ` : ''}${position} · ${name}`
}

export function createLayers(): Layers {
  /** From front to back, like the rows. */
  let objects: SlideObject[] = []
  const rows: LayerRow[] = []

  const list = namedGroup('slide-layer-list', t('可编辑元素'))
  // Finds the row also when a span inside the button was hit, and gives -1 between the rows.
  const positionOf = ({ target }: Event) => rows.findIndex(({ item }) => item.contains(target as Node))

  // Shift takes the range from the anchor, multi-select mode or a modifier key toggles one layer,
  // and a plain click replaces the selection. If the anchor is not in the list, a Shift click is
  // handled like one without Shift.
  function choose(position: number, { shiftKey, ctrlKey, metaKey }: MouseEvent): void {
    // Position -1 and an object without an id both give `undefined` and end at the next line.
    const id = objects[position]?.id
    if (options.isBusy() || !id) return
    const anchor = objects.findIndex(object => object.id === selection.anchor)
    if (shiftKey && anchor >= 0) {
      // The click may lie on either side of the anchor: anchor 5 and position 2 give `slice(2,
      // 6)`, which includes both ends.
      const range = objects.slice(Math.min(anchor, position), Math.max(anchor, position) + 1)
      selectLayers(
        range.flatMap(({ id }) => id ?? []),
        selection.anchor,
        true,
      )
    } else if (selection.multiSelect || ctrlKey || metaKey) {
      // A copy, so that the current set stays untouched until `selectLayers` gets the new one.
      const ids = new Set(selection.layers)
      // `delete` answers false when the id wasn't in the set, and only then is it added.
      if (!ids.delete(id)) ids.add(id)
      // The clicked layer becomes the anchor even if it has just been taken out.
      selectLayers(ids, id, true)
    } else selectObject(id, { fromLayers: true })
    rows[position]?.item.focus({ preventScroll: true })
  }
  list.addEventListener('click', event => choose(positionOf(event), event))
  list.addEventListener('contextmenu', event => {
    const position = positionOf(event)
    // Between the rows the browser keeps its own menu.
    if (position < 0) return
    event.preventDefault()
    selectObject(objects[position]?.id, { fromLayers: true })
    const anchor = rows[position]!.item
    if (!options.isBusy()) openMenu(event.clientX, event.clientY, undefined, { anchor })
  })

  const multiple = button(
    t('多选'),
    () => {
      if (options.isBusy()) return
      selection.multiSelect = !selection.multiSelect
      const { layers, anchor, multiSelect } = selection
      // Leaving the mode with two or more layers selected reduces them to one, the anchor if it is
      // still among them. Otherwise the selection stays and only the display follows.
      if (multiSelect || layers.size < 2) return showObjects()
      const [first] = layers
      selectObject(anchor && layers.has(anchor) ? anchor : first, { fromLayers: true })
    },
    'text',
  )
  multiple.title = t('按住 ⌘ 或 Ctrl 可逐个选择，按住 Shift 可选择连续图层。')

  function setLayerVisibility(hidden: boolean): void {
    // `!isHidden === hidden` keeps visible layers when hiding and hidden ones when showing,
    // whether the field is false or missing. So the report counts real changes only.
    const changing = objects.filter(({ id, hidden: isHidden }) => selection.layers.has(id!) && !isHidden === hidden)
    if (options.isBusy() || !changing.length) return
    // Text being typed is finished before anything is touched, and `beforeChange` runs on both
    // sides of the change. The fix buttons and the presets keep the same order.
    options.finishText()
    options.beforeChange()
    for (const object of changing) {
      if (hidden) object.hidden = true
      else delete object.hidden
    }
    showObjects()
    options.selected(selectedObject(), { fromLayers: true, multiple: selection.layers.size > 1 })
    objectChanged()
    options.beforeChange()
    // The pressed button has nothing left to do and `sync` disables it, so the focus is offered to
    // its opposite.
    rescueFocus(hidden ? show : hide)
    options.report(t(hidden ? '已隐藏 {0} 个图层。' : '已显示 {0} 个图层。', [changing.length]))
  }
  const show = button(t('显示所选'), () => setLayerVisibility(false), 'text')
  const hide = button(t('隐藏所选'), () => setLayerVisibility(true), 'text')
  const count = element('small')
  const visibility = namedGroup('slide-layer-visibility', t('图层显隐'), count, show, hide)

  const title = element('h4', undefined, t('图层'))
  title.title = t('列表从上到下对应画面从前到后，右键可调整层级')
  const heading = element('div', 'slide-section-heading')
  heading.append(title, multiple)
  const actions = createLayerActions(() => {
    // The first selected row, else the front one; the canvas when the list is empty.
    const focusable = rows.find(({ item }) => item.ariaPressed === 'true') ?? rows[0]
    return focusable?.item ?? options.canvas
  })
  const panel = element('section', 'slide-inspector-section slide-inspector-layers')
  panel.append(heading, list, visibility, actions.toolbar)

  function syncRow(row: LayerRow, position: number, isOverflowing: boolean): void {
    const object = objects[position]!
    const isSelected = selection.layers.has(object.id!)
    const text = layerTitle(object, position + 1)
    // Must hold everything the lines below depend on, or a change would not be drawn. The lock is
    // covered by `text`.
    const shown = [isSelected, isOverflowing, object.hidden === true, text].join()
    if (row.shown === shown) return
    row.shown = shown
    const { item, overflow, title, state } = row
    title.textContent = item.title = text
    state.hidden = !object.hidden
    overflow.hidden = !isOverflowing
    item.classList.toggle('has-text-overflow', isOverflowing)
    // The function given to `createLayerActions` finds the selected row by this value.
    item.ariaPressed = String(isSelected)
    // The label replaces the button's content for screen readers, so both marks are repeated in
    // it.
    const label = object.hidden ? `${text} ${t('已隐藏')}` : text
    item.ariaLabel = isOverflowing ? t('文字溢出：{0}', [label]) : label
  }

  return {
    panel,
    sync(overflowing) {
      const slide = options.getSlide()
      // Reversed, so that index 0 is the frontmost object.
      objects = slide ? activeObjects(slide).reverse() : []
      // Rows that stay keep the place of the list, and the focus.
      for (const { item } of rows.splice(objects.length)) item.remove()
      // Not negative, as surplus rows are gone by now: three rows and five objects make two new
      // ones.
      const added = Array.from({ length: objects.length - rows.length }, newRow)
      rows.push(...added)
      list.append(...added.map(({ item }) => item))
      for (const [position, row] of rows.entries()) syncRow(row, position, overflowing.has(objects[position]!))

      const selected = objects.filter(({ id }) => selection.layers.has(id!))
      panel.hidden = !objects.length
      multiple.hidden = objects.length < 2
      multiple.ariaPressed = String(selection.multiSelect)
      visibility.hidden = !selected.length
      count.textContent = selected.length ? t('已选 {0} 个图层', [selected.length]) : ''
      show.disabled = !selected.some(({ hidden }) => hidden)
      // `every` is also true for an empty selection, so then both buttons are disabled. With a
      // mixed one both work.
      hide.disabled = selected.every(({ hidden }) => hidden)
      actions.sync(objects)
    },
  }
}

// The tools that float beside what is selected on the canvas.

import { t } from '../../common/i18n.ts'
import { $, iconButton, namedGroup, placeCommandPopover, writeHidden } from '../../common/ui-actions.ts'
import { slidePageSize } from '../../slides/slide-geometry.ts'
import { defaultTextStyle } from '../../slides/slide-text.ts'
import type { SlideObject } from '../../slides/types.ts'
import { findCanvas } from '../canvas/find-canvas.ts'
import { session } from '../given.ts'
import { convertibleTable } from '../object-dialogs/convertible-table.ts'
import { mutateTable, readTable, selectedObject, textStyle } from '../object-editor.ts'
import { fullColor } from '../page-text/body-runs.ts'
import { includeSlideFont, populateSlideFonts } from '../page-text/fonts.ts'
import { pageTextLook } from '../page-text/format-state.ts'
import { usedSlideTextColors } from '../page-text/used-colors.ts'
import { createSlideFormatToolbar } from '../slide-format-toolbar.ts'
import { createTableToolbar } from '../slide-table-controls.ts'
import type { PageTextField, TextChanges, TextLook } from '../types.ts'

/** What the tools ask of those that stand above them. */
export interface FloatingActions {
  format(changes: TextChanges, options?: { whole?: boolean }): void
  editData(object: SlideObject): void
  crop(picture: SlideObject): void
  showInspector(object: SlideObject | undefined): void
}

/** Free between the tools and the frame with its handles, or the outline of a page text. */
const frameGapPx = 14
const outlineGapPx = 10
const windowEdgesPx = 16
const densities = [
  { from: 560, name: 'regular' },
  { from: 390, name: 'compact' },
  { from: 0, name: 'tight' },
]

const hasFormattedText = ({ kind, text, widget }: SlideObject): boolean =>
  !widget && (kind === 'text' || (kind === 'shape' && Boolean(text?.trim())))

/** The bar knows line spacing only as a share of the size, and colours only with six digits. */
function barLook({ lineHeightPx, ...look }: TextLook): TextLook {
  const { size = defaultTextStyle.size, color } = look
  return {
    ...look,
    ...(color && { color: fullColor(color) }),
    ...(lineHeightPx && { lineHeight: lineHeightPx / size }),
  }
}

function createParts({ format, editData, crop, showInspector }: FloatingActions) {
  const withObject = (action: (object: SlideObject) => void) => () => {
    const object = selectedObject()
    if (object) action(object)
  }
  const text = createSlideFormatToolbar({
    apply: format,
    populateFonts: populateSlideFonts,
    includeFont: includeSlideFont,
    getColors: usedSlideTextColors,
  })
  const table = createTableToolbar({
    read: readTable,
    mutate: mutateTable,
    getColors: usedSlideTextColors,
    edit: withObject(editData),
    showInspector: () => showInspector(selectedObject()),
  })
  const buttons = {
    replace: iconButton(t('替换图片'), 'image', () => {
      // The panel makes this field anew for each picture.
      document.querySelector<HTMLElement>('#slide-object-replace')?.click()
    }),
    crop: iconButton(t('裁剪图片'), 'crop', withObject(crop)),
    editTable: iconButton(t('编辑表格'), 'table', withObject(editData)),
    editChart: iconButton(t('编辑图表数据'), 'chart', withObject(editData)),
  }
  const members = [text.bar, table.bar, ...Object.values(buttons)]
  const tools = namedGroup('slide-floating-tools command-popover', t('选中对象快捷格式'), ...members)
  tools.popover = 'manual'
  return { tools, members, text, table, buttons }
}

let parts: ReturnType<typeof createParts>
let isMenuOpen = false
let textTarget: SlideObject | PageTextField | undefined
let tableTarget: SlideObject | undefined
let wasLocked = false

/** Where the tools may stand: in a narrow window the inspector lies over the right side of the canvas. */
function roomOnCanvas(): DOMRect {
  const { left, top, right, bottom, width, height } = $('.slide-canvas-well').getBoundingClientRect()
  const cover = $('#slide-inspector').getBoundingClientRect()
  const isCovered = cover.left > left && cover.left < right && cover.top < bottom
  return new DOMRect(left, top, isCovered ? cover.left - left : width, height)
}

/** What the tools stand beside, while it can be seen. */
function findAnchor(room: DOMRect): HTMLElement | undefined {
  const isElsewhere = ['animation', 'notes'].includes($('#slide-editor').dataset.inspector ?? '') || isMenuOpen
  if (isElsewhere || document.querySelector('dialog:modal') || !findCanvas().checkVisibility()) return undefined
  if (parts.members.every(({ hidden }) => hidden)) return undefined
  const frames = ['.slide-object-selection', '.slide-base-selection']
  const anchor = frames.map(frame => $(frame)).find(frame => frame.checkVisibility({ visibilityProperty: true }))
  const box = anchor?.getBoundingClientRect()
  const isInSight =
    box && box.bottom > room.top && box.top < room.bottom && box.right > room.left && box.left < room.right
  return isInSight ? anchor : undefined
}

/** Whether the page's own text stands in that stretch of the canvas, or the place where a click begins it. */
function coversPageText(from: number, to: number): boolean {
  const canvas = findCanvas()
  const shown = canvas.getBoundingClientRect()
  const scale = shown.width / slidePageSize(session.slide()).width
  const regions = [...(canvas.editableRegions ?? []), ...(canvas.placeholderRegions ?? [])]
  return regions.some(({ field, y, height }) => {
    const top = shown.top + y * scale
    return field !== 'image' && field !== session.selectedBaseField && top < to && top + height * scale > from
  })
}

const isLocked = () => selectedObject()?.locked === true

export function positionFloatingTools(): void {
  // A lock takes the tools away, and its end gives them back.
  if (isLocked() !== wasLocked) {
    syncFloatingTools()
    return
  }
  const { tools, text, table } = parts
  const within = roomOnCanvas()
  const anchor = findAnchor(within)
  if (!anchor) {
    tools.hidePopover()
    return
  }
  const room = Math.min($('.slide-canvas-well').clientWidth, within.width, window.innerWidth - windowEdgesPx)
  if (!tools.matches(':popover-open')) tools.showPopover()
  // The bar of a text is wider than the least room for its density.
  for (const { name } of densities.filter(({ from }) => room >= from)) {
    tools.dataset.density = name
    if (tools.offsetWidth + windowEdgesPx <= within.width) break
  }
  if (tools.offsetWidth > within.width) {
    tools.hidePopover()
    return
  }

  const gap = anchor.matches('.slide-object-selection') ? frameGapPx : outlineGapPx
  const { top } = anchor.getBoundingClientRect()
  // Above it would lie over the commands of the canvas when the object reaches up to them.
  const hasRoomAbove = top - gap - tools.offsetHeight >= within.top
  const hasBar = !text.bar.hidden || !table.bar.hidden
  const preferAbove = hasRoomAbove && hasBar && !coversPageText(top - gap - tools.offsetHeight, top)
  placeCommandPopover(anchor, tools, 'start', { preferAbove, within, gap })
  text.reposition()
  table.reposition()
  // A page text gets its size when it is drawn.
  if (typeof textTarget === 'string') showLook(textTarget)
}

function showLook(target: SlideObject | PageTextField): void {
  // Only a text in a box of its own can stand higher or lower in it.
  const look = typeof target === 'string' ? pageTextLook(target) : { verticalAlign: 'top' as const, ...textStyle() }
  parts.text.sync(barLook(look))
}

function syncText(next: typeof textTarget): void {
  const { text } = parts
  if (next !== textTarget) text.close()
  textTarget = next
  writeHidden(text.bar, !next)
  if (next) showLook(next)
}

function syncTable(next: typeof tableTarget): void {
  const { table } = parts
  if (next !== tableTarget) table.close()
  tableTarget = next
  writeHidden(table.bar, !next)
  if (next) table.sync()
}

export function syncFloatingTools(object = selectedObject()): void {
  const { replace, crop, editTable, editChart } = parts.buttons
  wasLocked = isLocked()
  const shown = object?.locked || object?.hidden ? undefined : object
  const hasText = shown && (hasFormattedText(shown) || readTable().range)
  const textObject = hasText ? shown : undefined
  syncText(object ? textObject : session.selectedBaseField)
  syncTable(shown?.kind === 'table' ? shown : undefined)
  writeHidden(replace, shown?.kind !== 'image')
  writeHidden(crop, shown?.kind !== 'image')
  writeHidden(editTable, !shown || !convertibleTable(session.slide(), shown))
  writeHidden(editChart, shown?.kind !== 'chart')
  positionFloatingTools()
}

/** They make room for the context menu. */
export function followMenu(isOpen: boolean): void {
  isMenuOpen = isOpen
  positionFloatingTools()
}

export function closeFloatingTools(): void {
  parts.tools.hidePopover()
}

export function setupFloatingTools(actions: FloatingActions): void {
  parts = createParts(actions)
  const { tools, text, table } = parts
  $('#slide-editor-fields').append(tools)

  // A press leaves the caret in a text that is being written, also one that misses the button.
  tools.addEventListener('mousedown', event => {
    const takesFocus = 'input, .kit-select-control, [popover] [popover], .slide-floating-table'
    if (event.target instanceof Element && !event.target.closest(takesFocus)) event.preventDefault()
  })
  tools.addEventListener('beforetoggle', event => {
    if (event.target !== tools || event.newState === 'open') return
    text.close()
    table.close()
  })

  // The window may have changed its size beneath a dialog.
  document.addEventListener('close', () => positionFloatingTools(), { capture: true })
  // In a higher window the page keeps its size, but not its place.
  const resizes = new ResizeObserver(() => positionFloatingTools())
  for (const element of [findCanvas(), $('.slide-canvas-well')]) resizes.observe(element)
  $('#slide-editor').addEventListener(
    'scroll',
    ({ target }) => {
      if (target instanceof Node && !tools.contains(target)) positionFloatingTools()
    },
    { capture: true },
  )
}

// The tools that float beside what is selected on the canvas.

import { t } from '../../common/i18n.ts'
import { $, iconButton, namedGroup, placeCommandPopover, writeHidden } from '../../common/ui-actions.ts'
import { slidePageSize } from '../../slides/slide-geometry.ts'
import { defaultTextStyle } from '../../slides/slide-text.ts'
import type { SlideObject } from '../../slides/types.ts'
import { isInText } from '../canvas-meant.ts'
import { resumeCanvasText } from '../canvas-text.ts'
import { convertibleTable } from '../object-dialogs.ts'
import { fullColor, includeSlideFont, populateSlideFonts } from '../page-text.ts'
import { createSlideFormatToolbar } from '../slide-format-toolbar.ts'
import { createTableToolbar } from '../slide-table-controls.ts'
import type { Editor, EditorCanvas, InspectorOperations, PageTextField, TextLook } from '../types.ts'

export interface FloatingTools {
  operations: Pick<InspectorOperations, 'syncFloatingTools' | 'positionFloatingTools'>
  /** They make room for the context menu. */
  setMenuOpen(isOpen: boolean): void
  syncTable(): void
  close(): void
}

/** Free between the tools and the frame with its handles, or the outline of a page text. */
const frameGapPx = 14
const outlineGapPx = 10
const windowEdgesPx = 16
const densities = [
  { below: 390, name: 'tight' },
  { below: 560, name: 'compact' },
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

export function createFloatingTools(editor: Editor): FloatingTools {
  const { session } = editor
  const panel = $('#slide-editor')
  const canvas = $<EditorCanvas>('#slide-editor-preview')
  const well = $('.slide-canvas-well')
  const inspector = $('#slide-inspector')
  let isMenuOpen = false
  let textTarget: SlideObject | PageTextField | undefined
  let tableTarget: SlideObject | undefined
  let wasLocked = false

  const currentObject = () => editor.operations.objectEditor.current()
  const getColors = () => editor.operations.usedSlideTextColors()

  const text = createSlideFormatToolbar({
    apply(changes, options) {
      editor.operations.formatFloatingText(changes, options)
      // A menu or list that closes now would keep the keys from the text that is written.
      setTimeout(() => resumeCanvasText(!isInText(document.activeElement)))
    },
    populateFonts: populateSlideFonts,
    includeFont: includeSlideFont,
    getColors,
  })
  const table = createTableToolbar({
    read: () => editor.operations.objectEditor.readTable(),
    mutate: change => editor.operations.objectEditor.mutateTable(change),
    getColors,
    edit: editData,
    showInspector: () => editor.operations.openTools('object', currentObject()),
  })

  function editData(): void {
    const object = currentObject()
    if (object) editor.operations.openSlideData(object)
  }

  const replace = iconButton(t('替换图片'), 'image', () => {
    // The panel makes this field anew for each picture.
    document.querySelector<HTMLElement>('#slide-object-replace')?.click()
  })
  const crop = iconButton(t('裁剪图片'), 'crop', () => {
    const object = currentObject()
    if (object) editor.operations.openPictureCrop(object)
  })
  const editTable = iconButton(t('编辑表格'), 'table', editData)
  const editChart = iconButton(t('编辑图表数据'), 'chart', editData)
  const members = [text.bar, table.bar, replace, crop, editTable, editChart]

  const tools = namedGroup('slide-floating-tools command-popover', t('选中对象快捷格式'), ...members)
  tools.popover = 'manual'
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

  /** Where the tools may stand: in a narrow window the inspector lies over the right side of the canvas. */
  function roomOnCanvas(): DOMRect {
    const { left, top, right, bottom, width, height } = well.getBoundingClientRect()
    const cover = inspector.getBoundingClientRect()
    const isCovered = cover.left > left && cover.left < right && cover.top < bottom
    return new DOMRect(left, top, isCovered ? cover.left - left : width, height)
  }

  /** What the tools stand beside, while it can be seen. */
  function findAnchor(room: DOMRect): HTMLElement | undefined {
    const isElsewhere = ['animation', 'notes'].includes(panel.dataset.inspector ?? '') || isMenuOpen
    if (isElsewhere || document.querySelector('.slide-object-dialog[open]') || !canvas.checkVisibility())
      return undefined
    if (members.every(({ hidden }) => hidden)) return undefined
    const frames = ['.slide-object-selection', '.slide-base-selection']
    const anchor = frames.map(frame => $(frame)).find(frame => frame.checkVisibility({ visibilityProperty: true }))
    const box = anchor?.getBoundingClientRect()
    const isInSight =
      box && box.bottom > room.top && box.top < room.bottom && box.right > room.left && box.left < room.right
    return isInSight ? anchor : undefined
  }

  /** Whether the page's own text stands in that stretch of the canvas, or the place where a click begins it. */
  function coversPageText(from: number, to: number): boolean {
    const shown = canvas.getBoundingClientRect()
    const scale = shown.width / slidePageSize(session.slide()).width
    const regions = [...(canvas.editableRegions ?? []), ...(canvas.placeholderRegions ?? [])]
    return regions.some(({ field, y, height }) => {
      const top = shown.top + y * scale
      return field !== session.selectedBaseField && top < to && top + height * scale > from
    })
  }

  const isLocked = () => currentObject()?.locked === true

  function positionFloatingTools(): void {
    // A lock takes the tools away, and its end gives them back.
    if (isLocked() !== wasLocked) {
      syncFloatingTools()
      return
    }
    const within = roomOnCanvas()
    const anchor = findAnchor(within)
    if (!anchor) {
      tools.hidePopover()
      return
    }
    const room = Math.min(well.clientWidth, within.width, window.innerWidth - windowEdgesPx)
    tools.dataset.density = densities.find(({ below }) => room < below)?.name ?? 'regular'
    if (!tools.matches(':popover-open')) tools.showPopover()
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
    const { operations } = editor
    const isPageText = typeof target === 'string'
    // Only a text in a box of its own can stand higher or lower in it.
    const look = isPageText
      ? operations.pageTextLook(target)
      : { verticalAlign: 'top' as const, ...operations.objectEditor.textStyle() }
    text.sync(barLook(look))
  }

  function syncText(next: typeof textTarget): void {
    if (next !== textTarget) text.close()
    textTarget = next
    writeHidden(text.bar, !next)
    if (next) showLook(next)
  }

  function syncTable(next: typeof tableTarget): void {
    if (next !== tableTarget) table.close()
    tableTarget = next
    writeHidden(table.bar, !next)
    if (next) table.sync()
  }

  function syncFloatingTools(object = currentObject()): void {
    wasLocked = isLocked()
    const shown = object?.locked || object?.hidden ? undefined : object
    const hasText = shown && (hasFormattedText(shown) || editor.operations.objectEditor.readTable().range)
    const textObject = hasText ? shown : undefined
    syncText(object ? textObject : session.selectedBaseField)
    syncTable(shown?.kind === 'table' ? shown : undefined)
    writeHidden(replace, shown?.kind !== 'image')
    writeHidden(crop, shown?.kind !== 'image')
    writeHidden(editTable, !shown || !convertibleTable(session.slide(), shown))
    writeHidden(editChart, shown?.kind !== 'chart')
    positionFloatingTools()
  }

  // In a higher window the page keeps its size, but not its place.
  const resizes = new ResizeObserver(() => positionFloatingTools())
  for (const element of [canvas, well]) resizes.observe(element)
  panel.addEventListener(
    'scroll',
    ({ target }) => {
      if (target instanceof Node && !tools.contains(target)) positionFloatingTools()
    },
    { capture: true },
  )

  return {
    operations: { syncFloatingTools, positionFloatingTools },
    setMenuOpen(isOpen) {
      isMenuOpen = isOpen
      positionFloatingTools()
    },
    syncTable: () => syncFloatingTools(),
    close: () => tools.hidePopover(),
  }
}

// The command bar in the header: puts things on the page, and opens the inspector.

import { t } from '../../common/i18n.ts'
import { $, actionIcon, anchorCommandPopover } from '../../common/ui-actions.ts'
import { newSlideChart, newSlideTable } from '../../slides/slide-data-objects.ts'
import { carriesText } from '../../slides/slide-geometry.ts'
import { finishCanvasText } from '../canvas-text/writing.ts'
import { session } from '../given.ts'
import { openResource } from '../insertion/insert-panel.ts'
import { openSlideData } from '../object-dialogs.ts'
import { addObject, editText, selectedObject } from '../object-editor.ts'
import { createShapeLibrary } from '../slide-shape-library.ts'
import { createTableSizePicker } from '../slide-table-controls.ts'
import type { InspectorMode, ObjectEditorOptions, ShapeLibrary, TableSizePicker } from '../types.ts'
import { syncFloatingTools } from './floating-tools.ts'
import { openTools, showTools } from './modes.ts'
import { newShape, newTextBox } from './new-objects.ts'

/** Those that stand in the bar where there is room for them, else first in the menu. */
const directCommands = ['text', 'shape', 'image']
/**
 * Commands that do not insert. Pressed while the insert menu is open, they are not treated as its
 * entries and keep their own button as anchor.
 */
const inspectorCommands: ReadonlySet<string | undefined> = new Set(['background', 'format', 'animation'])

const hasRoom = matchMedia('(width >= 1200px)')
/**
 * Both are filled by `setupCommandBar`; until then `closeCommandBar` and `chooseShape` have
 * nothing to work with and would throw.
 */
let shapes: ShapeLibrary
let tables: TableSizePicker

const commandButton = (name: string) => $<HTMLButtonElement>(`[data-command="${name}"]`)

/** The words show where all of them have room, in whatever language. */
function foldWords(): void {
  const bar = $('.slide-commandbar')
  // The bar has to be measured with its words showing. Measured while folded, it would seem to fit
  // and the words would flicker back. With 1300 of content in 1180 of width it folds.
  bar.classList.remove('is-folded')
  bar.classList.toggle('is-folded', bar.scrollWidth > bar.clientWidth)
}

/** Closes the insert menu and the pickers. */
export function closeCommandBar(): void {
  for (const popover of [$('#slide-insert-menu'), shapes.panel, tables.menu]) popover.hidePopover()
}

function arrangeInsertCommands(): void {
  const direct = $('.slide-direct-commands')
  closeCommandBar()
  const commands = directCommands.map(commandButton)
  // `append` and `prepend` move the very same buttons instead of copying them, so each command
  // exists once and keeps its state and icon wherever it stands.
  if (hasRoom.matches) direct.append(...commands)
  else $('#slide-insert-menu').prepend(...commands)
  direct.hidden = !hasRoom.matches
  foldWords()
}

function addTextBox(): void {
  const slide = session.slide()
  // Without a page nothing is added. Going through `session.change` is what makes the insertion a
  // step that can be undone.
  if (slide) session.change(() => addObject(newTextBox(slide)))
}

function openPalette(anchor: HTMLButtonElement): void {
  // Asked here as well, because `#slide-add-shape` calls this directly and not by way of the
  // listener on the bar.
  if (!session.isReady()) return
  shapes.open(anchor, {
    choose(item) {
      const slide = session.slide()!
      if (session.change(() => addObject(newShape(slide, item)))) session.focus()
    },
  })
}

/** The shape picker, for the selected shape. */
export const chooseShape: ObjectEditorOptions['chooseShape'] = (anchor, selected, choose) =>
  shapes.open(anchor, { selected, choose })

function openTablePicker(anchor: HTMLButtonElement): void {
  const slide = session.slide()
  tables.open(anchor, (rows, columns) => {
    // The picker can stay open while the page changes. A size chosen for the earlier page is then
    // dropped, not inserted into the new one.
    if (session.slide() !== slide) return
    const table = newSlideTable(t('表格'), rows, columns)
    if (session.change(() => addObject(table))) session.focus()
  })
}

function openInspector(mode: InspectorMode): void {
  const object = selectedObject()
  // A text still being written is finished before the panel changes to animation.
  if (mode === 'animation') finishCanvasText()
  if (mode !== 'text') openTools(mode)
  else if (object?.kind === 'table') openTools('object', object)
  else openTools('text', object && carriesText(object) ? object : undefined)
  syncFloatingTools()
}

export function setupCommandBar(): void {
  const bar = $('.slide-commandbar')
  const menu = $('#slide-insert-menu')
  const menuTrigger = $<HTMLButtonElement>('#slide-insert-menu-toggle')
  const place = $('#slide-editor-fields')
  shapes = createShapeLibrary(place)
  tables = createTableSizePicker(place)

  for (const command of bar.querySelectorAll<HTMLElement>('[data-command-icon]')) {
    actionIcon(command, command.dataset.commandIcon ?? '', { adaptive: true })
  }
  anchorCommandPopover(menuTrigger, menu, { menu: true, takesFocus: true })
  new ResizeObserver(foldWords).observe(bar)
  hasRoom.addEventListener('change', arrangeInsertCommands)
  // Comes after both pickers are made, since arranging the commands first closes them.
  arrangeInsertCommands()

  /** `anchor` is where a picker opens. */
  const run: Readonly<Record<string, (anchor: HTMLButtonElement) => void>> = {
    text() {
      // The box must exist before it can be opened for typing. `#slide-add-textbox` below calls
      // just the first of these two.
      addTextBox()
      editText()
    },
    shape: openPalette,
    lyrics: () => openResource('lyrics'),
    scripture: () => openResource('scripture'),
    image: () => $('#slide-image').click(),
    table: openTablePicker,
    chart() {
      const chart = newSlideChart(t('柱状图'), number => t('类别 {0}', [number]))
      openSlideData(chart, true)
    },
    background: () => openInspector('page'),
    format: () => openInspector('text'),
    animation: () => openInspector('animation'),
  }

  bar.addEventListener('click', ({ target }) => {
    // The press may land on the icon inside a button, so the button is looked for from there
    // upwards.
    const command = target instanceof Element ? target.closest<HTMLButtonElement>('[data-command]') : null
    const name = command?.dataset.command
    if (!command || !name || !session.isReady()) return
    const isFromMenu = menu.matches(':popover-open') && !inspectorCommands.has(name)
    if (isFromMenu) {
      // The pressed entry vanishes with the menu, so the focus goes to the button that opened it.
      menu.hidePopover()
      menuTrigger.focus({ preventScroll: true })
    }
    // A picker needs a visible anchor. A table chosen from the menu opens beside the menu button,
    // a shape pressed in the bar beside its own.
    run[name]?.(isFromMenu || !command.checkVisibility() ? menuTrigger : command)
  })
  $('#slide-add-textbox').addEventListener('click', addTextBox)
  $('#slide-add-shape').addEventListener('click', () => openPalette(menuTrigger))
  $('#slide-animation-close').addEventListener('click', () => {
    // Leaving the animation mode comes first: while it lasts, `findAnchor` keeps the floating
    // tools hidden, and the sync would not bring them back.
    showTools('text')
    syncFloatingTools(selectedObject())
    commandButton('animation').focus({ preventScroll: true })
  })
}

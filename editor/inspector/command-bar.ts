// The command bar in the header: puts things on the page, and opens the inspector.

import { t } from '../../common/i18n.ts'
import { $, actionIcon, anchorCommandPopover } from '../../common/ui-actions.ts'
import { newSlideChart, newSlideTable } from '../../slides/slide-data-objects.ts'
import { carriesText } from '../../slides/slide-geometry.ts'
import { finishCanvasText } from '../canvas-text/writing.ts'
import { createShapeLibrary } from '../slide-shape-library.ts'
import { createTableSizePicker } from '../slide-table-controls.ts'
import type { Editor, InspectorMode, InspectorOperations, ShapeLibrary } from '../types.ts'
import { newShape, newTextBox } from './new-objects.ts'

export interface CommandBar {
  operations: Pick<InspectorOperations, 'openPalette' | 'arrangeInsertCommands'>
  shapes: ShapeLibrary
  /** Closes the insert menu and the pickers. */
  close(): void
}

/** Those that stand in the bar where there is room for them, else first in the menu. */
const directCommands = ['text', 'shape', 'image']
const inspectorCommands: ReadonlySet<string | undefined> = new Set(['background', 'format', 'animation'])

export function createCommandBar(editor: Editor): CommandBar {
  const { session } = editor
  const bar = $('.slide-commandbar')
  const direct = $('.slide-direct-commands')
  const menu = $('#slide-insert-menu')
  const menuTrigger = $<HTMLButtonElement>('#slide-insert-menu-toggle')
  const hasRoom = matchMedia('(width >= 1200px)')
  const commandButton = (name: string) => $<HTMLButtonElement>(`[data-command="${name}"]`)
  const place = $('#slide-editor-fields')
  const shapes = createShapeLibrary(place)
  const tables = createTableSizePicker(place)

  for (const command of bar.querySelectorAll<HTMLElement>('[data-command-icon]')) {
    actionIcon(command, command.dataset.commandIcon ?? '', { adaptive: true })
  }
  anchorCommandPopover(menuTrigger, menu, { menu: true, takesFocus: true })

  /** The words show where all of them have room, in whatever language. */
  function foldWords(): void {
    bar.classList.remove('is-folded')
    bar.classList.toggle('is-folded', bar.scrollWidth > bar.clientWidth)
  }
  new ResizeObserver(foldWords).observe(bar)

  function close(): void {
    for (const popover of [menu, shapes.panel, tables.menu]) popover.hidePopover()
  }

  function arrangeInsertCommands(): void {
    close()
    const commands = directCommands.map(commandButton)
    if (hasRoom.matches) direct.append(...commands)
    else menu.prepend(...commands)
    direct.hidden = !hasRoom.matches
    foldWords()
  }
  hasRoom.addEventListener('change', arrangeInsertCommands)
  arrangeInsertCommands()

  function addTextBox(): void {
    const slide = session.slide()
    if (slide) session.change(() => editor.operations.objectEditor.add(newTextBox(slide)))
  }

  function openPalette(anchor: HTMLButtonElement): void {
    if (!session.isReady()) return
    shapes.open(anchor, {
      choose(item) {
        const slide = session.slide()!
        if (session.change(() => editor.operations.objectEditor.add(newShape(slide, item)))) session.focus()
      },
    })
  }

  function openTablePicker(anchor: HTMLButtonElement): void {
    const slide = session.slide()
    tables.open(anchor, (rows, columns) => {
      if (session.slide() !== slide) return
      const table = newSlideTable(t('表格'), rows, columns)
      if (session.change(() => editor.operations.objectEditor.add(table))) session.focus()
    })
  }

  function openInspector(mode: InspectorMode): void {
    const { operations } = editor
    const object = operations.objectEditor.current()
    if (mode === 'animation') finishCanvasText()
    if (mode !== 'text') operations.openTools(mode)
    else if (object?.kind === 'table') operations.openTools('object', object)
    else operations.openTools('text', object && carriesText(object) ? object : undefined)
    operations.syncFloatingTools()
  }

  /** `anchor` is where a picker opens. */
  const run: Readonly<Record<string, (anchor: HTMLButtonElement) => void>> = {
    text() {
      addTextBox()
      editor.operations.objectEditor.editText()
    },
    shape: openPalette,
    lyrics: () => editor.operations.openResource('lyrics'),
    scripture: () => editor.operations.openResource('scripture'),
    image: () => $('#slide-image').click(),
    table: openTablePicker,
    chart() {
      const chart = newSlideChart(t('柱状图'), number => t('类别 {0}', [number]))
      editor.operations.openSlideData(chart, true)
    },
    background: () => openInspector('page'),
    format: () => openInspector('text'),
    animation: () => openInspector('animation'),
  }

  bar.addEventListener('click', ({ target }) => {
    const command = target instanceof Element ? target.closest<HTMLButtonElement>('[data-command]') : null
    const name = command?.dataset.command
    if (!command || !name || !session.isReady()) return
    const isFromMenu = menu.matches(':popover-open') && !inspectorCommands.has(name)
    if (isFromMenu) {
      menu.hidePopover()
      menuTrigger.focus({ preventScroll: true })
    }
    run[name]?.(isFromMenu || !command.checkVisibility() ? menuTrigger : command)
  })
  $('#slide-add-textbox').addEventListener('click', addTextBox)
  $('#slide-add-shape').addEventListener('click', () => openPalette(menuTrigger))
  $('#slide-animation-close').addEventListener('click', () => {
    const { operations } = editor
    operations.showTools('text')
    operations.syncFloatingTools(operations.objectEditor.current())
    commandButton('animation').focus({ preventScroll: true })
  })

  return { operations: { openPalette, arrangeInsertCommands }, shapes, close }
}

// The buttons for bold and italic text of an editable field.
import { button } from '../../common/ui-actions.ts'

type Format = 'bold' | 'italic'

export function createFormatButtons(field: HTMLElement, labels: Record<Format, string>): HTMLButtonElement[] {
  /** The newest selection in the field: a button or a dialog may take it away. */
  let selected: Range | undefined

  function readSelection(): Range | undefined {
    const selection = getSelection()
    const range = selection?.rangeCount ? selection.getRangeAt(0) : undefined
    return range && field.contains(range.startContainer) && field.contains(range.endContainer) ? range : undefined
  }

  function followSelection(): void {
    const range = readSelection()
    if (!range) return
    selected = range.cloneRange()
    for (const [format, made] of buttons) made.ariaPressed = String(document.queryCommandState(format))
  }

  /** The field tells of the change as if it had been typed. */
  function toggle(format: Format): void {
    // Without a selection in it, the focus would put the caret at the field's start.
    const range = readSelection() ? undefined : selected
    field.focus()
    if (range) {
      getSelection()?.removeAllRanges()
      getSelection()?.addRange(range)
    }
    // It holds for the whole page, and marks made by style aren't read back.
    document.execCommand('styleWithCSS', false, 'false')
    document.execCommand(format)
    followSelection()
  }

  function createButton(format: Format): HTMLButtonElement {
    const made = button(labels[format], () => toggle(format), `text support-${format}`)
    made.ariaPressed = 'false'
    // The focus stays in the field.
    made.addEventListener('mousedown', event => event.preventDefault())
    return made
  }

  const buttons = (['bold', 'italic'] as const).map(format => [format, createButton(format)] as const)
  for (const name of ['keyup', 'pointerup', 'focus', 'blur']) field.addEventListener(name, followSelection)
  return buttons.map(([, made]) => made)
}

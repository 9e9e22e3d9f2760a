// Other programs end lines with signs that no page shows as one: PowerPoint's line break is a vertical tab.
const lineEnd = /\r\n?|[\v\u2028\u2029]/g

export const plainLineEnds = (text: string): string => text.replace(lineEnd, '\n')

/** What is written from here on is a step of its own. */
function endStep(field: HTMLInputElement | HTMLTextAreaElement): void {
  const { selectionStart, selectionEnd } = field
  // Fields for numbers and addresses tell of no selection, and text that is edited in place has none of this kind.
  if (typeof selectionEnd === 'number') field.setSelectionRange(selectionStart, selectionEnd)
}

/** Words that are pasted into any field of the page come in lines. */
export function setupPastedLines(): void {
  document.addEventListener('beforeinput', event => {
    const { inputType, data } = event
    if (inputType !== 'insertFromPaste' || !data || !/[\v\u2028\u2029]/.test(data)) return
    event.preventDefault()
    const field = event.target as HTMLInputElement | HTMLTextAreaElement
    endStep(field)
    // Unlike a new value, the field can take it back.
    document.execCommand('insertText', false, plainLineEnds(data))
    endStep(field)
  })
}

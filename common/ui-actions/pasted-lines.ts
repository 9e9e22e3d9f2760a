// Other programs end lines with signs that no page shows as one: PowerPoint's line break is a vertical tab.
const lineEnd = /\r\n?|[\v\u2028\u2029]/g

export const plainLineEnds = (text: string): string => text.replace(lineEnd, '\n')

/** Words that are pasted into any field of the page come in lines. */
export function setupPastedLines(): void {
  document.addEventListener('beforeinput', event => {
    const { inputType, data } = event
    if (inputType !== 'insertFromPaste' || !data || !/[\v\u2028\u2029]/.test(data)) return
    event.preventDefault()
    // Unlike a new value, it is a step that the field can take back.
    document.execCommand('insertText', false, plainLineEnds(data))
  })
}

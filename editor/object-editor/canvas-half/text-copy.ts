// Copies words to the system's clipboard. The page's own copy command comes first: the asynchronous clipboard isn't
// granted to pages everywhere.

function copyApart(text: string): boolean {
  const focused = document.activeElement
  const field = document.createElement('textarea')
  field.value = text
  field.ariaHidden = 'true'
  Object.assign(field.style, { position: 'fixed', inset: '0 auto auto 0', opacity: '0', pointerEvents: 'none' })
  document.body.append(field)
  try {
    field.focus({ preventScroll: true })
    field.select()
    return document.execCommand('copy')
  } finally {
    field.remove()
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true })
  }
}

/** Fails when the text wasn't copied. */
export async function copyCanvasText(text: string, editor?: HTMLTextAreaElement): Promise<void> {
  const isSelected =
    editor !== undefined &&
    document.activeElement === editor &&
    editor.value.slice(editor.selectionStart, editor.selectionEnd) === text
  const isCopied = isSelected ? document.execCommand('copy') : copyApart(text)
  if (!isCopied) await navigator.clipboard.writeText(text)
}

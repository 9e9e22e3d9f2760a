// The frame of a dialog that is built by code, and the answer of one that asks.
import { element } from './dom.ts'

/**
 * What stands in the dialog or in its form, from top to bottom. The title names the dialog, unless it has a name of its
 * own.
 */
export function dialogFrame(
  dialog: HTMLDialogElement,
  title: string,
  content: readonly Node[],
  actions: readonly Node[],
): [header: HTMLElement, body: HTMLElement, footer: HTMLElement] {
  const heading = element('h2', undefined, title)
  heading.id = `${dialog.id}-title`
  if (!dialog.ariaLabel) dialog.setAttribute('aria-labelledby', heading.id)
  const [header, body, footer] = [element('header'), element('div', 'dialog-body'), element('footer')]
  header.append(heading)
  body.append(...content)
  footer.append(...actions)
  return [header, body, footer]
}

/** Opens a dialog that asks; answers the value of the button that closed it, and an empty text after Escape. */
export async function answerOf(dialog: HTMLDialogElement): Promise<string> {
  // Escape leaves the answer of the last time.
  dialog.returnValue = ''
  dialog.showModal()
  await new Promise(closed => dialog.addEventListener('close', closed, { once: true }))
  return dialog.returnValue
}

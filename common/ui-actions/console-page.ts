// A full-page console page: while it is open the rest of the window can't be reached.

import { restSending } from './steady-hand.ts'

export function openConsolePage(page: HTMLElement, heading: HTMLElement, trigger: HTMLElement): () => void {
  const frozen: HTMLElement[] = []
  for (const element of document.body.children) {
    if (element === page || !(element instanceof HTMLElement) || element.inert) continue
    element.inert = true
    frozen.push(element)
  }
  document.body.classList.add('console-page-open')
  page.hidden = false
  heading.focus({ preventScroll: true })
  return () => {
    page.hidden = true
    restSending()
    for (const element of frozen) element.inert = false
    document.body.classList.remove('console-page-open')
    trigger.focus({ preventScroll: true })
  }
}

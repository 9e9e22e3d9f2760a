// A full-page console page: while it is open the rest of the window can't be reached.

import { focusFirst } from './focus.ts'

/** Closing it gives the focus back to where it was, or else to the trigger. */
export function openConsolePage(page: HTMLElement, heading: HTMLElement, trigger: HTMLElement): () => void {
  const before = document.activeElement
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
    for (const element of frozen) element.inert = false
    document.body.classList.remove('console-page-open')
    focusFirst(before, trigger)
  }
}

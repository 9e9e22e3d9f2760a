// Keeps the browser's own answers to keys, clicks and the wheel away from the program's pages. Its arguments
// leave few of them; what the page itself does with an event goes on.

/** Developer tools and a text cursor of the browser's: neither is easily got rid of again. */
const browserKeys = ['F7', 'F12']
const browserKeysWithShift = ['I', 'J', 'C']
const zoomKeys = ['+', '=', '-', '_', '0']
/** Loading a page anew would end its music and what is being typed. Remote controls send F5 to begin a show. */
const reloadKeys = ['F5', 'BrowserRefresh']

function isBrowserKey({ key, ctrlKey, shiftKey }: KeyboardEvent): boolean {
  if (reloadKeys.includes(key) || (ctrlKey && key.toUpperCase() === 'R')) return true
  if (!ctrlKey) return browserKeys.includes(key)
  return zoomKeys.includes(key) || (shiftKey && browserKeysWithShift.includes(key.toUpperCase()))
}

/** The link that the click would open beside the page instead of in it. */
function linkApart(event: MouseEvent): HTMLAnchorElement | undefined {
  const link = event.composedPath().find(part => part instanceof HTMLAnchorElement)
  if (!link?.href || link.hasAttribute('download')) return undefined
  const isAsked = event.button === 1 || event.ctrlKey || event.shiftKey || event.metaKey
  return isAsked || link.target === '_blank' ? link : undefined
}

/** Calls the listener after all others, which may want to know whether the event has been dealt with. */
function listenLast<Type extends 'click' | 'auxclick' | 'keydown'>(
  type: Type,
  listener: (event: WindowEventMap[Type]) => void,
): void {
  const moveToEnd = () => {
    window.removeEventListener(type, listener)
    window.addEventListener(type, listener)
  }
  window.addEventListener(type, moveToEnd, true)
}

/** `openWindow` is told of links that would open windows. */
export function guardPage(openWindow: (url: string) => void): void {
  const keepInPage = (event: MouseEvent) => {
    const link = event.defaultPrevented ? undefined : linkApart(event)
    if (!link) return
    event.preventDefault()
    openWindow(link.href)
  }
  listenLast('click', keepInPage)
  listenLast('auxclick', keepInPage)
  listenLast('keydown', event => {
    if (isBrowserKey(event)) event.preventDefault()
  })
  // Its zoom would be that of all pages, and last.
  const keepSize = (event: WheelEvent) => {
    if (event.ctrlKey) event.preventDefault()
  }
  window.addEventListener('wheel', keepSize, { capture: true, passive: false })
}

// Full-window workspaces: sections of class `slide-workspace` that cover the console. The console is hidden
// by style alone, so that its preview and its players go on.

const openClass = 'slide-workspace-open'

/** Covers the console with the panel, scrolled to its top, the focus on its `h2`. */
export function openWorkspace(panel: HTMLElement): void {
  document.body.classList.add(openClass)
  panel.hidden = false
  panel.scrollTop = 0
  const heading = panel.querySelector('h2')
  if (!heading) return
  heading.tabIndex = -1
  heading.focus({ preventScroll: true })
}

/** Hides the panel, then announces `close` on it. Where the focus goes is the caller's. */
export function closeWorkspace(panel: HTMLElement): void {
  panel.hidden = true
  const isOtherOpen = document.querySelector('.slide-workspace:not([hidden])') !== null
  document.body.classList.toggle(openClass, isOtherOpen)
  panel.dispatchEvent(new Event('close'))
}

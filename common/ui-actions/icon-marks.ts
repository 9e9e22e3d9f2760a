// Puts the named icons into the page: drawn inside an element, or as a mask before a button's label.
import { iconSVG } from './icons.ts'

/** The mask of each icon, made on its first use. */
const masks = new Map<string, string>()

function iconMask(name: string): string {
  let mask = masks.get(name)
  if (mask === undefined) {
    const image = iconSVG(name)
    mask = image && `url("data:image/svg+xml,${encodeURIComponent(image)}")`
    masks.set(name, mask)
  }
  return mask
}

/** The drawing of each icon, parsed on its first use: long lists have several in every row. */
const drawings = new Map<string, DocumentFragment>()

function iconDrawing(name: string): DocumentFragment {
  let drawing = drawings.get(name)
  if (!drawing) {
    const template = document.createElement('template')
    template.innerHTML = iconSVG(name)
    drawing = template.content
    drawings.set(name, drawing)
  }
  return document.importNode(drawing, true)
}

/** Replaces the element's content with the named icon. */
export function renderIcon(element: Element | null | undefined, name: string): void {
  const drawing = iconDrawing(name)
  if (element && drawing.firstChild) element.replaceChildren(drawing)
}

export interface ActionIconOptions {
  /** Show the icon alone; the label stays for assistive technology. */
  compact?: boolean
  /** Hide the label only where the layout is narrow. */
  adaptive?: boolean
}

export function actionIcon<T extends HTMLElement | null | undefined>(
  button: T,
  name: string,
  { compact = false, adaptive = false }: ActionIconOptions = {},
): T {
  const mask = iconMask(name)
  if (!button || !mask) return button
  button.style.setProperty('--action-icon', mask)
  button.classList.add('action-icon')
  if (!compact && !adaptive) return button

  const label = button.getAttribute('aria-label') || button.textContent?.trim()
  if (!label) return button
  button.classList.add(compact ? 'action-icon-only' : 'action-icon-adaptive')
  button.setAttribute('aria-label', label)
  if (!button.title) button.title = label
  if (!button.querySelector('.action-label')) {
    const wrapper = document.createElement('span')
    wrapper.className = 'action-label'
    wrapper.append(...button.childNodes)
    button.append(wrapper)
  }
  return button
}

export function applyActionIcons(root: ParentNode = document): void {
  for (const button of root.querySelectorAll<HTMLElement>('button[data-action-icon]')) {
    actionIcon(button, button.dataset.actionIcon ?? '', { compact: 'actionCompact' in button.dataset })
  }
}

/** The label of an icon button is its only text, so it follows every later change as well. */
function followCompactLabel(button: HTMLElement): void {
  button.classList.add('compact-icon-button')
  const label = button.querySelector('.compact-button-label')
  if (!label) return
  const update = () => {
    const text = label.textContent?.trim()
    if (!text) return
    button.setAttribute('aria-label', text)
    button.title = text
  }
  update()
  new MutationObserver(update).observe(label, { childList: true, characterData: true, subtree: true })
}

/** Draws every icon that the page's markup names. */
export function drawPageIcons(): void {
  for (const element of document.querySelectorAll<HTMLElement>('[data-icon]')) {
    renderIcon(element, element.dataset.icon ?? '')
  }
  applyActionIcons()
  for (const button of document.querySelectorAll<HTMLElement>('button[data-compact-icon]')) followCompactLabel(button)
}

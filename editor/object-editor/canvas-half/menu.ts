// The one context menu of the slide editor. It can stay beside a text field that keeps the focus meanwhile.

import { actionIcon, button, element, focusFirst, rescueFocus } from '../../../common/ui-actions.ts'
import type { MenuEntry, MenuItem, MenuOptions, ScreenPoint } from '../../types.ts'
import { options } from '../given.ts'
import { menuHeading, selectedTextItems } from './menu-heading.ts'
import { objectMenu } from './object-menu.ts'
import { placeOnPage } from './place.ts'
import { selectedObject } from './selected.ts'

const edgeGapPx = 4
const pointerGapPx = 10

interface OpenMenu {
  editor: HTMLTextAreaElement | undefined
  anchor: HTMLElement
  outline: HTMLElement | undefined
  listeners: AbortController
}

let menu: HTMLElement
let open: OpenMenu | undefined

const enabledEntries = () => [...menu.querySelectorAll<HTMLButtonElement>('button:enabled')]

/** Only while a text field has the focus. */
const currentEntry = () => menu.querySelector<HTMLButtonElement>('[data-current]')

export function closeMenu(focus = false): void {
  if (!open) return
  const { editor, anchor, outline, listeners } = open
  open = undefined
  listeners.abort()
  outline?.remove()
  menu.hidePopover()
  options.menuChanged(false)
  if (focus) focusFirst(editor, anchor, options.canvas)
}

/** The entry does its work only while it stands for what it was opened for. */
function menuEntry(entry: MenuEntry, stillHolds: () => boolean): HTMLButtonElement {
  const made = button(entry.label, () => {
    if (!open) return
    const { editor, anchor } = open
    closeMenu()
    if (stillHolds()) {
      if (editor && !entry.keepEditing) options.finishText()
      entry.action()
    }
    const isWriting = options.canvas.parentElement!.querySelector('.slide-canvas-writing') !== null
    if (!isWriting) rescueFocus(anchor, options.canvas)
  })
  made.role = 'menuitem'
  made.disabled = entry.disabled === true
  if (entry.icon) actionIcon(made, entry.icon)
  if (entry.icon === 'trash') made.dataset.destructive = ''
  return made
}

function place(x: number, y: number, anchor: HTMLElement): void {
  const { left, bottom } = anchor.getBoundingClientRect()
  const isAtPoint = x !== 0 || y !== 0
  const within = (wanted: number, size: number, room: number) =>
    `${Math.max(edgeGapPx, Math.min(wanted + pointerGapPx, room - size - edgeGapPx))}px`
  menu.style.left = within(isAtPoint ? x : left, menu.offsetWidth, window.innerWidth)
  menu.style.top = within(isAtPoint ? y : bottom, menu.offsetHeight, window.innerHeight)
}

function goTo(entry: HTMLButtonElement | undefined): void {
  if (!open?.editor) {
    // Where nothing can be chosen the menu itself hears the keys.
    const target = entry ?? menu
    target.focus({ preventScroll: true })
    return
  }
  // The text field keeps the focus, so the entry is only marked.
  currentEntry()?.removeAttribute('data-current')
  if (!entry) return
  entry.dataset.current = ''
  entry.scrollIntoView({ block: 'nearest' })
}

function entryAfter(key: string): HTMLButtonElement | undefined {
  const entries = enabledEntries()
  const current = entries.indexOf((open?.editor ? currentEntry() : document.activeElement) as HTMLButtonElement)
  if (key === 'ArrowDown') return entries[(current + 1) % entries.length]
  if (key === 'ArrowUp') return entries.at(current > 0 ? current - 1 : -1)
  return entries.at(key === 'Home' ? 0 : -1)
}

/** Answers whether the key has done its work. */
function handleKey(key: string): boolean {
  const entry = currentEntry()
  if (key === 'Escape') closeMenu(true)
  else if (['ArrowDown', 'ArrowUp', 'Home', 'End'].includes(key)) goTo(entryAfter(key))
  else if (key === 'Enter' && entry) entry.click()
  else {
    // The key goes on: Tab leads on from the anchor, and letters are typed.
    if (key === 'Tab' || open?.editor) closeMenu(!open?.editor)
    return false
  }
  return true
}

function pressKey(event: KeyboardEvent): void {
  if (!open || !handleKey(event.key)) return
  event.preventDefault()
  event.stopImmediatePropagation()
}

function listen({ editor, anchor, listeners: { signal } }: OpenMenu): void {
  // An entry that has the focus goes with the menu.
  const close = () => closeMenu(menu.contains(document.activeElement))
  window.addEventListener('resize', close, { signal })
  window.addEventListener(
    'pointerdown',
    event => {
      if (!menu.contains(event.target as Node)) closeMenu()
    },
    { capture: true, signal },
  )
  // The selection that came with the menu may have scrolled the inspector, which tells it only now.
  const { left, top } = anchor.getBoundingClientRect()
  document.addEventListener(
    'scroll',
    () => {
      const place = anchor.getBoundingClientRect()
      if (place.left !== left || place.top !== top) close()
    },
    { capture: true, signal },
  )
  editor?.addEventListener('keydown', pressKey, { capture: true, signal })
  editor?.addEventListener('blur', close, { signal })
}

function outlineOf({ region, editor }: MenuOptions): HTMLElement | undefined {
  if (!region || editor) return undefined
  const outline = element('div', 'slide-context-target')
  placeOnPage(outline, region, options.getSlide())
  options.canvas.parentElement!.append(outline)
  return outline
}

export function openMenu(x: number, y: number, entries?: readonly MenuItem[], menuOptions: MenuOptions = {}): void {
  const slide = options.getSlide()
  const object = selectedObject()
  if (options.isBusy() || !slide || !(object || entries)) return
  closeMenu()
  const { editor, anchor = options.canvas } = menuOptions
  const selected = editor && ([editor.selectionStart, editor.selectionEnd, editor.selectionDirection] as const)

  const items = [...selectedTextItems(editor), ...(entries ?? objectMenu(slide, object!, menuOptions.overlapping))]
  const stillHolds = () =>
    !options.isBusy() && options.getSlide() === slide && (entries !== undefined || selectedObject() === object)
  menu.replaceChildren(
    ...menuHeading(menu, menuOptions, object),
    ...items.map(item => (item === 'separator' ? element('hr') : menuEntry(item, stillHolds))),
  )
  open = { editor, anchor, outline: outlineOf(menuOptions), listeners: new AbortController() }
  menu.showPopover()
  options.menuChanged(true)
  place(x, y, anchor)
  if (selected) editor.setSelectionRange(...selected)
  listen(open)
  goTo(enabledEntries()[0])
}

export const showMenu = (
  entries: readonly MenuItem[],
  { clientX, clientY }: ScreenPoint,
  menuOptions?: MenuOptions,
): void => openMenu(clientX, clientY, entries, menuOptions)

export function setupMenu(): void {
  menu = element('div', 'command-popover slide-layer-menu')
  // In the top layer it lies over open popovers, and only what is written here closes it.
  menu.popover = 'manual'
  menu.role = 'menu'
  menu.tabIndex = -1
  document.body.append(menu)
  menu.addEventListener('keydown', pressKey)
  menu.addEventListener('mousedown', event => {
    if (open?.editor) event.preventDefault()
  })
  menu.addEventListener('contextmenu', event => event.preventDefault())
}

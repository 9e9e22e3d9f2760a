// The console's settings menu in the top bar: a disclosure that closes like a menu.
import { $, renderIcon } from '../common/ui-actions.ts'

export function setupSettingsMenu(): void {
  const menu = $<HTMLDetailsElement>('#console-settings')
  const summary = $('#console-settings > summary')
  const panel = $('#console-settings-panel')
  renderIcon(summary, 'gear')

  const guide = $<HTMLAnchorElement>('#console-help-guide')
  window.consoleWindowControl.userGuide().then(address => {
    guide.href = address
    guide.hidden = !address
  })

  const closeAndRefocus = () => {
    menu.open = false
    summary.focus()
  }
  // Captured, so that the menu is closed before the button's own action remembers who had the focus.
  panel.addEventListener(
    'click',
    event => {
      const pressed = event.target instanceof Element && event.target.closest('button')
      if (pressed && pressed.parentElement === panel) closeAndRefocus()
    },
    true,
  )
  // From the whole page: a zoom button that reaches its end is disabled and drops the focus.
  window.addEventListener(
    'keydown',
    event => {
      const { key, target } = event
      if (key !== 'Escape' || !menu.open || !(target instanceof Node)) return
      if (target !== document.body && !menu.contains(target)) return
      event.preventDefault()
      event.stopPropagation()
      closeAndRefocus()
    },
    true,
  )
  menu.addEventListener('focusout', ({ relatedTarget }) => {
    if (relatedTarget instanceof Node && !menu.contains(relatedTarget)) menu.open = false
  })
  document.addEventListener(
    'pointerdown',
    ({ target }) => {
      if (menu.open && target instanceof Node && !menu.contains(target)) menu.open = false
    },
    true,
  )
}

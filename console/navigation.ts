// The navigation rail: its place in the window, its toggle and its keys.
import { $, moveInList } from '../common/ui-actions.ts'
import { modeButton, setMode } from './modes.ts'
import { drawRail, toggleRail } from './rail.ts'
import { consoleModes } from './shell-state.ts'
import { syncWorkbenchPlacement } from './workbench.ts'

export function syncConsoleNavigation(): void {
  drawRail()
  syncWorkbenchPlacement()
}

function moveAlongRail(event: KeyboardEvent): void {
  if (!document.body.classList.contains('desktop-navigation')) return
  if (event.altKey || event.ctrlKey || event.metaKey) return
  const entries = [...$('#console-navigation-items').querySelectorAll('button')].filter(
    entry => !entry.disabled && !entry.hidden,
  )
  moveInList(event, entries)
}

export function setupNavigation(): void {
  $('#console-navigation-toggle').addEventListener('click', toggleRail)
  window.addEventListener('resize', syncConsoleNavigation)
  $('#console-navigation-items').addEventListener('keydown', moveAlongRail)
}

export function wireModeButtons(): void {
  for (const mode of consoleModes) modeButton(mode).addEventListener('click', () => setMode(mode))
}

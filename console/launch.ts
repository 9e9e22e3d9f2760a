// What a deep link asks of the console: it opens the presentations, and a tool of theirs.

import { projectionInProgress } from '../output/state.ts'
import { setMode } from './mode-switch.ts'

const launchControls: Readonly<Record<string, string>> = {
  create: '#presentation-create',
  import: '#presentation-import',
  quick: '#presentation-quick-use',
}

function followLaunch(action: unknown): void {
  const { classList } = document.body
  // A link never takes the operator out of a service or an open editor; it is not kept for later either.
  if (projectionInProgress() || document.querySelector('dialog:modal')) return
  if (classList.contains('slide-workspace-open') || classList.contains('console-page-open')) return
  setMode('presentation')
  if (typeof action === 'string' && Object.hasOwn(launchControls, action)) {
    document.querySelector<HTMLElement>(launchControls[action] ?? '')?.click()
  }
}

/** Tells the host only now that it may deliver, so that a link which came with the start waits there. */
export function acceptLaunches(): void {
  window.addEventListener('desktop-launch', event => followLaunch((event as CustomEvent<unknown>).detail))
  window.desktopLaunchControl.ready()
}

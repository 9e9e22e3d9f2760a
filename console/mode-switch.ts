// Switches between the console's content modes, and remembers the last one. What each of them does lies in `modes/`.
import { t } from '../common/i18n.ts'
import { localState, readLocal, saveLater } from '../common/storage.ts'
import { $, renderIcon } from '../common/ui-actions.ts'
import { modes } from './modes/index.ts'
import { setPreviewDeliveryFeedback } from './push.ts'
import { showSearchOf } from './search-box.ts'
import { type ConsoleMode, consoleModes, consoleState } from './state.ts'
import { setMonitorCollapsed } from './workbench.ts'

const modeKey = 'hanxing-console-mode-v1'

export const modeButton = (mode: ConsoleMode) => $<HTMLButtonElement>(`#mode-${mode}`)

function showPanes(mode: ConsoleMode): void {
  for (const each of consoleModes) {
    // `bible` has no class of its own: it is the mode in which this loop leaves none of the others
    // set.
    if (each !== 'bible') document.body.classList.toggle(`${each}-mode`, each === mode)
    modeButton(each).ariaPressed = String(each === mode)
  }
  // A pane listed under two modes would end up as the later one sets it.
  for (const each of consoleModes) for (const pane of modes[each].panes) $(`#${pane}`).hidden = each !== mode
  $('#native-presentation').hidden = mode !== 'presentation' || !window.presentationControl.native
}

function saveMode(): void {
  try {
    // Reads the mode when the save runs, so after several quick switches the latest one is stored.
    localState.setItem(modeKey, JSON.stringify(consoleState.mode))
  } catch {
    // Not saved: the mode lasts until the page is closed.
  }
}

/**
 * The order matters: the presentation is left before the mode changes, and the new mode opens
 * last, when its panes are visible.
 */
export function setMode(next: ConsoleMode): void {
  consoleState.liveAssistant.closeFlowWorkspace(false)
  // Choosing the current mode again saves and redraws nothing; only the presentation is entered
  // anew.
  if (next === consoleState.mode) {
    if (next === 'presentation') consoleState.presentation.enter()
    return
  }
  setPreviewDeliveryFeedback()
  consoleState.presentation.leave()
  consoleState.mode = next
  saveLater(saveMode)
  if (next === 'presentation' && document.body.classList.contains('preview-view-open')) {
    setMonitorCollapsed(true)
  }
  showPanes(next)
  renderIcon($('#library-icon'), modes[next].icon)
  $('#reading-title').textContent = t(modes[next].title)
  showSearchOf(next)
  modes[next].open()
}

/** The mode of the last run. */
export function savedMode(): ConsoleMode {
  const saved = readLocal<unknown>(modeKey, undefined)
  // A missing or unknown stored value falls back to the presentation.
  return consoleModes.find(mode => mode === saved) ?? 'presentation'
}

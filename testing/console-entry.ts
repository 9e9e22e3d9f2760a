// The console page as one module for tests: it has started once this module has run, and its shared state
// is at hand.
import { initializeI18n } from '../common/i18n.ts'
import type { ProjectionStatus } from '../common/projection-status.ts'
import { localState, storage } from '../common/storage.ts'
import { handleOutputMessage } from '../output/channel.ts'
import { setDesktopStatus } from '../output/desktop-windows.ts'
import { screens } from '../output/screens.ts'
import { outputState } from '../output/state.ts'
import { surroundings } from '../output/surroundings.ts'

export { drawNow } from '../common/signals.ts'
export { setMode } from '../console/mode-switch.ts'
export { scripturePreviewState } from '../console/modes/scripture.ts'
export { showLiveSelection } from '../console/preview/follow.ts'
export { matchesLive } from '../console/preview.ts'
export { forgetRecentDocument, recentEntries, rememberRecent } from '../console/recent/store.ts'
export { restoreRecent } from '../console/recent.ts'
export { consoleState } from '../console/state.ts'
export { setMonitorCollapsed, syncBoothLayout } from '../console/workbench.ts'
export { addHymnToFlow } from '../console/workspaces/hymns.ts'
export { findContent } from '../console/workspaces/slide-content.ts'
export { endNativeShow } from '../presentations/native-show.ts'
export { resolveScriptureSnapshot } from '../scripture/bible-versions.ts'
export { choose, initializeScripture, panelState, saveSameScreenDraft } from '../scripture/console.ts'
export { updatePreview } from '../scripture/preview.ts'
/**
 * Imported above and not re-exported directly, because `openScreen` uses some of them too.
 */
export { handleOutputMessage, localState, outputState, screens, storage }

/** From now on a screen shows every frame at once, and answers as soon as it was sent. */
export function openScreen(): void {
  const windowId = 'screen'
  // Looks up the frame when it runs, not when it is made, so the reply names whatever was sent
  // last by then; before any frame the id is undefined.
  const answer = () => handleOutputMessage({ type: 'applied', windowId, frameId: screens.sent()?.frameId })
  const { post } = surroundings
  // The message still goes out by the former `post`. The reply waits for a microtask, so the
  // sender's synchronous code ends before it comes. A second call of `openScreen` would wrap this
  // wrapper, and each message would be answered twice.
  surroundings.post = message => {
    post(message)
    queueMicrotask(answer)
  }
  const visible = [{ id: 2, receiptId: windowId }]
  const record: ProjectionStatus = { ...outputState.desktopState, status: 'visible', visible }
  // Later queries have to give the same record as the one set below, or the screen would seem
  // closed again.
  window.projectionWindowControl.status = async () => record
  setDesktopStatus(record)
  // Covers a frame that was sent before the screen opened, since the wrapper answers for later
  // messages alone.
  answer()
}

// The app is imported dynamically because a static import would run before this line, with the
// language not yet initialized. Both awaits stand at the top level, so whoever imports this module
// goes on after the console has started.
await initializeI18n(localState)
await import('../console/app.ts')

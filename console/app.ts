// Starts the console: every part of the page in its fixed order. The page counts as started when this
// module has run to its end; an error on the way ends the start there.
import { drawNow } from '../common/signals.ts'
import { $, drawPageIcons, setupPastedLines } from '../common/ui-actions.ts'
import { initializeFileUploads, initializeSelects } from '../common/widgets/index.ts'
import { mirrorScreens } from '../output/mirror.ts'
import { startOperatorMonitor } from '../output/operator-monitor.ts'
import { setupOutputTools, startNoticeDisplay } from '../output/output-extras.ts'
import { isProjectorOpen } from '../output/state.ts'
import { initializeScripture, setupPassageQueue, wireScriptureDialogs } from '../scripture/console.ts'
import { setupAppearance, setupConsoleZoom } from './appearance.ts'
import { endFormerSession } from './end-session.ts'
import { acceptLaunches } from './launch.ts'
import { setupLiveStatus } from './live-status.ts'
import { modeButton, savedMode, setMode } from './mode-switch.ts'
import { setupNavigation, wireModeButtons } from './navigation.ts'
import {
  followDisplays,
  listenToOutputs,
  readOutputState,
  startOutputTimers,
  wirePreviewControls,
} from './output-controls.ts'
import { followSession, setupPreview } from './preview.ts'
import { setupSearchBox } from './search-box.ts'
import { setupSettingsMenu } from './settings-menu.ts'
import { setupShortcutHelp } from './shortcut-help.ts'
import { setupShortcuts } from './shortcuts.ts'
import { consoleState } from './state.ts'
import { setupUpdatePrompt } from './update-prompt.ts'
import { buildWorkbench, startWorkbench, syncBoothWithPage } from './workbench.ts'
import { createAccount, createAccountPages } from './workspaces/account.ts'
import { createReminders } from './workspaces/media.ts'
import { createScripture } from './workspaces/scripture.ts'
import { createWorkspaces } from './workspaces.ts'

setupAppearance()
setupSettingsMenu()
setupUpdatePrompt()
createReminders()
const account = createAccount()
setupNavigation()
setupConsoleZoom()
drawPageIcons()

createScripture()
readOutputState()
createWorkspaces()
setupPreview()
setupLiveStatus()
followSession()
wirePreviewControls()
wireScriptureDialogs()

setupSearchBox()
wireModeButtons()
setupPassageQueue()
setupShortcutHelp()
setupShortcuts()
listenToOutputs()
followDisplays()
startOutputTimers()
startOperatorMonitor()
setupOutputTools({ isOpen: isProjectorOpen, mirror: mirrorScreens })
$('#presentation-quick-use').addEventListener('click', () => {
  consoleState.presentation.openQuick(document.activeElement as HTMLElement | null)
})
initializeFileUploads()
setupPastedLines()
initializeSelects()

// The operator can already work while the scripture is read, and the account shows once it is known. What can be pressed
// from here on has to answer.
modeButton('hymns').disabled = false
setMode(savedMode())
// Draws at once: the saved mode, with its preview, is the first thing to be seen.
drawNow()
delete document.body.dataset.starting
await initializeScripture()

buildWorkbench()
for (const preview of document.querySelectorAll<HTMLElement>('#preview-frame, #booth-preview')) {
  startNoticeDisplay('audience', preview)
}
startWorkbench()
syncBoothWithPage()
void endFormerSession()

createAccountPages(account)
acceptLaunches()

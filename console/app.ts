// Starts the console: every part of the page in its fixed order. The page counts as started when this
// module has run to its end; an error on the way ends the start there.
import { setupAccountUI } from '../account/account-ui.ts'
import { setupFileLibrary } from '../account/file-library.ts'
import { setupSupport } from '../account/support.ts'
import { $, anchorCommandPopover, drawPageIcons } from '../common/ui-actions.ts'
import {
  initializeFileUploads,
  initializeSelects,
  mountOutputTools,
  renderHymnLibraryMenu,
} from '../common/widgets/index.ts'
import { setupReminders } from '../media/reminders.ts'
import { setupOutputTools, startNoticeDisplay } from '../output/output-extras.ts'
import { loadScore } from '../output/stage.ts'
import { initializeScripture, setupPassageQueue, wireScriptureDialogs } from '../scripture/console.ts'
import { setupAppearance, setupConsoleZoom } from './appearance.ts'
import { acceptLaunches } from './launch.ts'
import { modeButton, savedMode, setMode } from './modes.ts'
import { setupNavigation, wireModeButtons } from './navigation.ts'
import {
  followScreens,
  listenToOutputs,
  readOutputState,
  startOperatorMonitor,
  startOutputTimers,
  wirePreviewControls,
} from './output-controls.ts'
import { isComposingSearch, setupSearchBox } from './search-box.ts'
import { setupSettingsMenu } from './settings-menu.ts'
import { shell } from './shell-state.ts'
import { setupShortcutHelp, setupShortcuts } from './shortcuts.ts'
import { setupUpdatePrompt } from './update-prompt.ts'
import { buildWorkbench, startWorkbench, syncBoothWithPage } from './workbench.ts'
import {
  connectOutput,
  createAssistant,
  createHymns,
  createMedia,
  createPresentations,
  createScripture,
} from './workspaces.ts'

connectOutput()

setupAppearance()
setupSettingsMenu()
setupUpdatePrompt()
setupReminders()
const account = setupAccountUI(() => $('#check-for-update').click())
setupNavigation()
setupConsoleZoom()
drawPageIcons()
renderHymnLibraryMenu($('#hymn-library-more'), $('#import-hymns'), $('.hymn-template-link'))
anchorCommandPopover($('#hymn-filter-toggle'), $('#hymn-filter-panel'), { align: 'end' })

createScripture()
readOutputState()
createHymns(loadScore)
createPresentations()
wirePreviewControls()
wireScriptureDialogs()
createMedia()
createAssistant()

setupSearchBox()
wireModeButtons()
setupPassageQueue()
setupShortcutHelp()
setupShortcuts(isComposingSearch)
listenToOutputs()
followScreens()
startOutputTimers()
initializeFileUploads()
initializeSelects()

// The operator can already work while the account and then the scripture are read.
modeButton('hymns').disabled = false
const startMode = savedMode()
await account.ready
setMode(startMode)
await initializeScripture()

buildWorkbench()
$('#presentation-quick-use').addEventListener('click', () => {
  shell.presentation?.openQuick(document.activeElement as HTMLElement | null)
})
setupOutputTools(mountOutputTools)
for (const preview of document.querySelectorAll<HTMLElement>('#preview-frame, #booth-preview')) {
  startNoticeDisplay('audience', preview)
}
startWorkbench(isComposingSearch)
startOperatorMonitor()
syncBoothWithPage()

setupFileLibrary()
setupSupport(() => account.open())
acceptLaunches()

// Every channel on which the host answers its pages; one module for each group.
export {
  registerAccount,
  registerFileLibrary,
  registerMotionBackgrounds,
  registerSlideCloud,
  registerSupport,
} from './channels/account.ts'
export {
  appearanceKey,
  consoleBackground,
  registerGuide,
  registerPreferences,
  registerZoom,
} from './channels/console.ts'
export { registerFlowBundles } from './channels/flow-bundle.ts'
export { registerPresentations, registerProjection, registerReminders } from './channels/projection.ts'
export { registerUpdates } from './channels/updates.ts'

// What the screens show besides the scene: live notice, projection clock, speaker message and caption
// background, with their settings.
export { outputCopy } from '../stage/stage.ts'
export * from './messages.ts'
export { startProjectionClock } from './output-extras/clock.ts'
export { createNoticeView, type NoticeView, startNoticeDisplay } from './output-extras/notice.ts'
export { mountPrompterControls } from './output-extras/prompter-controls.ts'
export { createRoleDisplay, type RoleRender } from './output-extras/role-display.ts'
export {
  broadcastBackground,
  broadcastBackgroundKey,
  normalizeNotice,
  noticeChanges,
  noticeKey,
  type ProjectionClockSettings,
  read,
  readNotice,
  readProjectionClock,
  save,
  saveProjectionClock,
  singleLineNotice,
  speakerMessageKey,
  // Others know the speakers by their stored role.
  speakerMessageKey as stageMessageKey,
} from './output-extras/settings.ts'
export { setupOutputTools } from './output-extras/tools.ts'

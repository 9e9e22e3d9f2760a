// What the screens show besides the scene: live notice, projection clock, stage message and broadcast
// background, with their settings.
export { startProjectionClock } from './output-extras/clock.ts'
export { createNoticeView, type NoticeView, startNoticeDisplay } from './output-extras/notice.ts'
export {
  type BroadcastBackground,
  broadcastBackground,
  broadcastBackgroundKey,
  type ClockSize,
  extrasChannel,
  type LiveNotice,
  normalizeNotice,
  noticeChanges,
  noticeKey,
  type ProjectionClockSettings,
  read,
  readProjectionClock,
  save,
  saveProjectionClock,
  singleLineNotice,
  stageMessageKey,
} from './output-extras/settings.ts'

// The media area as one module for tests, together with the library that it reads.
export { localState, storage } from '../common/storage.ts'
export * from '../media/countdown.ts'
export * from '../media/media.ts'
export * from '../media/reminders.ts'

// Films and sounds: the workspace, the player on a stage and the check of a file.

export { checkMedia, checkMediaFile, checkPicture, mediaDuration } from './media/checks.ts'
export { readMediaFile } from './media/files.ts'
export { acceptedFiles, listMedia, mediaTypeOf } from './media/lists.ts'
export { disposeMedia, keepInStep } from './media/player.ts'
export { releaseVideo, renderVideo, videoPosition } from './media/surface.ts'
export type { MediaWorkspace } from './media/surroundings.ts'
export { createMediaWorkspace } from './media/workspace.ts'

// Films and sounds: the workspace, the player on a stage and the check of a file.

export { isSilent } from './clips/audio-player.ts'
export { checkMedia, checkMediaFile, checkPicture, mediaDuration } from './clips/checks.ts'
export { readMediaFile } from './clips/files.ts'
export { acceptedFiles, listMedia, mediaTypeOf } from './clips/lists.ts'
export { disposeMedia, keepInStep } from './clips/player.ts'
export { releaseVideo, renderVideo, videoPosition } from './clips/surface.ts'
export type { MediaWorkspace } from './clips/surroundings.ts'
export { createMediaWorkspace } from './clips/workspace.ts'

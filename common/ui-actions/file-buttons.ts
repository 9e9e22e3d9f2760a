/** The page's file inputs that stand behind a visible button of their own: input id to button id. */
export const fileButtons: ReadonlyMap<string, string> = new Map([
  ['hymn-files', 'import-hymns'],
  ['presentation-file', 'presentation-import'],
  ['media-files', 'media-add'],
  ['slide-image', 'slide-image-button'],
  ['slide-background-file', 'slide-background-import'],
  ['slide-insert-picture', 'slide-insert-picture-button'],
  ['slide-insert-media', 'slide-insert-video-button'],
  ['slide-insert-audio', 'slide-insert-audio-button'],
  ['slide-object-replace', 'slide-object-replace-button'],
])

// Puts the upload widget in front of every file input of the page, also of those added later.
import { enhanceFileUpload, uploadAdapters, uploadHostClass } from './upload.ts'

/** File inputs that stand behind a visible button of their own: input id to button id. */
const uploadTriggers: ReadonlyMap<string, string> = new Map([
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

/** A workspace's inputs wait for its first opening: all together they would hold up the console's start. */
const fileInputs = 'input[type="file"]:not(.slide-workspace[hidden] *)'

function scan(): void {
  for (const input of document.querySelectorAll<HTMLInputElement>(fileInputs)) {
    if (uploadAdapters.has(input) || input.closest(`.${uploadHostClass}`)) continue
    const triggerId = uploadTriggers.get(input.id)
    enhanceFileUpload(input, { trigger: triggerId ? document.getElementById(triggerId) : null })
  }
  for (const { input, dispose } of [...uploadAdapters.values()]) if (!input.isConnected) dispose()
}

function concernsUpload({ type, target, addedNodes, removedNodes }: MutationRecord): boolean {
  if (type === 'attributes') return target instanceof Element && target.matches('.slide-workspace:not([hidden])')
  if (target instanceof Element && target.closest(`.${uploadHostClass}`)) return false
  return [...addedNodes, ...removedNodes].some(
    node =>
      node instanceof Element &&
      !node.classList.contains(uploadHostClass) &&
      (node.matches(`dialog, ${fileInputs}`) || node.querySelector(fileInputs) !== null),
  )
}

export function initializeFileUploads(): void {
  scan()
  new MutationObserver(records => {
    if (records.some(concernsUpload)) scan()
  }).observe(document.body, { subtree: true, childList: true, attributeFilter: ['hidden'] })
}

// Puts the upload widget in front of every file input of the page, also of those added later.
import { fileButtons } from '../ui-actions.ts'
import { enhanceFileUpload, uploadAdapters, uploadHostClass } from './upload.ts'

/** A workspace's inputs wait for its first opening: all together they would hold up the console's start. */
const fileInputs = 'input[type="file"]:not(.slide-workspace[hidden] *)'

function scan(): void {
  for (const input of document.querySelectorAll<HTMLInputElement>(fileInputs)) {
    if (uploadAdapters.has(input) || input.closest(`.${uploadHostClass}`)) continue
    const triggerId = fileButtons.get(input.id)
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

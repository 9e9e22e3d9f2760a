// Icons, popovers, status lines and the small page helpers. Every page module reaches them here.

export * from './same-json.ts'
export * from './service-day.ts'
export { createBarPopovers } from './ui-actions/bar-popovers.ts'
export { holdBusyDialog } from './ui-actions/busy-dialog.ts'
export { copyDrawing, createCanvas, releaseCanvas, saveCanvas } from './ui-actions/canvas.ts'
export { colorSwatches } from './ui-actions/color-swatches.ts'
export { answerKey, consoleKeys, type KeyPress } from './ui-actions/console-keys.ts'
export { openConsolePage } from './ui-actions/console-page.ts'
export { cutText } from './ui-actions/cut-text.ts'
export { deliveryMessage } from './ui-actions/delivery-message.ts'
export { answerOf, createFormDialog, type FormDialog } from './ui-actions/dialogs.ts'
export {
  $,
  button,
  element,
  type FeedbackState,
  fillStage,
  namedGroup,
  oncePerDoubleClick,
  replaceRows,
  setFeedback,
  setFeedbackState,
  showFeedback,
} from './ui-actions/dom.ts'
export { emptyState } from './ui-actions/empty-state.ts'
export { fileButtons } from './ui-actions/file-buttons.ts'
export { sha256Hex } from './ui-actions/file-hash.ts'
export { atFirstSight } from './ui-actions/first-sight.ts'
export { focusFirst, isFocusLost, keepAction, rememberFocus, rescueFocus } from './ui-actions/focus.ts'
export { moveAlong, moveInGrid, moveInList } from './ui-actions/grid-keys.ts'
export { HostFailure, hostValue } from './ui-actions/host-value.ts'
export { actionIcon, applyActionIcons, drawPageIcons, renderIcon } from './ui-actions/icon-marks.ts'
export { iconSVG, icons } from './ui-actions/icons.ts'
export { createLongList, type LongList, type LongRow } from './ui-actions/long-list.ts'
export { atNextSecond } from './ui-actions/next-second.ts'
export { type NumberLimits, numberField } from './ui-actions/number-field.ts'
export { createOutcome, type Outcome, Overtaken, Refusal } from './ui-actions/outcome.ts'
export { plainLineEnds, setupPastedLines } from './ui-actions/pasted-lines.ts'
export { loadPdfRenderer, openPdf, type PdfOptions } from './ui-actions/pdf.ts'
export { placeCommandPopover } from './ui-actions/popover-place.ts'
export { anchorCommandPopover, bindMenuKeys } from './ui-actions/popovers.ts'
export { reducedMotion } from './ui-actions/reduced-motion.ts'
export { createRowMenu } from './ui-actions/row-menu.ts'
export { screenText } from './ui-actions/screen-text.ts'
export { createSharedPopover } from './ui-actions/shared-popover.ts'
export { isConsoleCovered, isDialogOpen, scrollKeys, stepKeys } from './ui-actions/shortcut-keys.ts'
export { sayIfSlow } from './ui-actions/slow-work.ts'
export { contrastingTextColor, isHexColor, luminance } from './ui-actions/text-color.ts'
export { whenTyped } from './ui-actions/typed-text.ts'
export {
  createVersePicker,
  type Testament,
  testaments,
  type VerseDirectory,
  type VersePicker,
} from './ui-actions/verse-picker.ts'
export { captionedField, iconButton, searchBox, selectOf, setupSearchKeys } from './ui-actions/widget-controls.ts'
export { closeWorkspace, openWorkspace } from './ui-actions/workspace.ts'
export { writeHidden, writeIcon, writeName, writeText, writeTitle } from './ui-actions/write.ts'
export * from './unchecked.ts'

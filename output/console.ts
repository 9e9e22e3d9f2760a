// The console's side of live output: what `console/app` calls at start-up, in its order, and the
// operations that the other areas call.
import type { ConsoleOperations } from '../console/operations.ts'

export const outputOperations: Partial<ConsoleOperations> = {}

/** Reads the live state, the session record and the saved zooms. */
export function readOutputState(): void {}

/**
 * Every control of the output: the buttons of the preview and the push, the output status in the top bar,
 * the end-session button with its dialog.
 */
export function wirePreviewControls(): void {}

/** Messages of the output pages, changes of the stored live state, and the display settings. */
export function listenToOutputs(): void {}

/** Follows the host's status records and asks once for the current one. */
export function followScreens(): void {}

/** The one-second tick, the fitting of the preview and the panel with the state of each screen. */
export function startOutputTimers(): void {}

/** The popover that mirrors what the screens show. */
export function startOperatorMonitor(): void {}

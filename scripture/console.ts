// The scripture panel of the console: what `console/app` calls at start-up, in its order, and the
// operations that the other areas call.
import type { ConsoleOperations } from '../console/operations.ts'
import { resolveScriptureSnapshot } from './bible-versions.ts'

export const scriptureOperations: Partial<ConsoleOperations> = { resolveScriptureSnapshot }

/** Chooses the edition, reads the panel's preferences and wires the theme passage. */
export function readScriptureState(): void {}

/** The dialogs of the preview: edited copy, appearance and translations. */
export function wireScriptureDialogs(): void {}

/** What the search box does in the scripture mode when it is submitted. */
export function submitScriptureSearch(_text: string): void {}

/** Loads the primary edition and restores the reading state; a failure is shown, never thrown. */
export async function initializeScripture(): Promise<void> {}

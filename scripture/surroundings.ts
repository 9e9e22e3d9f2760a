// What the scripture panel needs of the console that it stands in.

import type { ScriptureFrame, VerseRange } from '../common/frames/scripture.ts'
import type { DeliveryResult, Screens } from '../common/screens.ts'

export interface ScriptureSurroundings {
  screens: Screens
  /** The console shows the scripture mode. */
  isShown(): boolean
  /** Brings the live content back into its workspace; answers whether that could be done. */
  showLive(options: { restoreQueue: boolean }): Promise<boolean>
  clearSearch(): void
  /** The kit's colour field: the screens load this area as well, and have no kit. */
  enhanceTextColor(input: HTMLInputElement, label: string): void
  /** The edition is at hand: from now on passages can be searched and named. */
  editionLoaded(): void
  /** Puts passages that leave the screens into the recent list. False when they can't be remembered. */
  rememberQueue(ranges: VerseRange[], cleared: boolean): boolean
  /** Puts the passage on the screens, in place of all that sounds. */
  project(frame: ScriptureFrame): Promise<DeliveryResult>
}

export let surroundings: ScriptureSurroundings

export function connectScripture(given: ScriptureSurroundings): void {
  surroundings = given
}

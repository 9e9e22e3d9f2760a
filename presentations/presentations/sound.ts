// The sound of the page on air, while no preview of the console shows that page.

import type { PresentationState } from '../../common/frames/presentation.ts'

/** `connected`: a screen shows the state. */
export function syncPresentationAudio(_state: PresentationState | undefined, _connected: boolean): void {}

// What the console's side of live output reaches outside its own records: the origin's storage, the
// channel to the output pages and the host's windows. Tests put their own in place.
import type { ProjectionWindowControl } from '../common/bridge-api.ts'
import { localState, type PreferenceStore } from '../common/storage.ts'
import { type ConsoleMessage, outputChannelName } from './messages.ts'

export interface Surroundings {
  storage: PreferenceStore
  post(message: ConsoleMessage): void
  readonly desktop: ProjectionWindowControl
}

let channel: BroadcastChannel | undefined

/** Opened once for the life of the page. */
export function outputChannel(): BroadcastChannel {
  channel ??= new BroadcastChannel(outputChannelName)
  return channel
}

export const surroundings: Surroundings = {
  storage: localState,
  post: message => outputChannel().postMessage(message),
  get desktop() {
    return window.projectionWindowControl
  },
}

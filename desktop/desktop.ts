// Start-up and shutdown order of the host, and the state that its parts share.
import type { Shell } from './shell/api.ts'

export function startHost(shell: Shell): void {
  void shell
}

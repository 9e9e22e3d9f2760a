// An event emitter for the host's listeners: what one of them throws is told and stops nothing else.
import { EventEmitter } from 'node:events'

/** Calls the host's code where the layer has to go on in any case. */
export function runSafely<T>(task: () => T): T | undefined {
  try {
    return task()
  } catch (error) {
    console.error(error)
    return undefined
  }
}

export class Events extends EventEmitter {
  override emit(name: string, ...details: unknown[]): boolean {
    const listeners = this.rawListeners(name)
    for (const listener of listeners) runSafely(() => listener.apply(this, details))
    return listeners.length > 0
  }
}

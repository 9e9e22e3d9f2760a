// What the host answers to a page: its value, or a failure that tells the service's status.
import type { HostResult } from '../bridge-api.ts'

export class HostFailure extends Error {
  readonly status: number
  constructor(message: string, status: number) {
    super(message)
    this.status = status
  }
}

export function hostValue<Value>(result: HostResult<Value>): Value {
  if (result.ok) return result.value
  throw new HostFailure(result.message, result.status)
}

/** A failed call's own words, as the host wrote them and not yet translated. */
export const hostMessage = (error: unknown): string =>
  (error instanceof Error ? error.message : String(error)).replace(
    /^Error invoking remote method '[^']*':\s*(?:Error:\s*)?/,
    '',
  )

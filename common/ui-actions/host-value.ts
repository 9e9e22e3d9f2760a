// What the host answers to a page: its value, or a failure that tells the service's status.
import type { HostResult } from '../bridge-api.ts'

export class HostFailure extends Error {
  readonly status: number
  constructor(message: string, status: number) {
    super(message)
    this.status = status
  }

  /** Nobody has signed in, or no longer: the service's status says so, never its words. */
  get isSignedOut(): boolean {
    return this.status === 401
  }
}

export function hostValue<Value>(result: HostResult<Value>): Value {
  if (result.ok) return result.value
  throw new HostFailure(result.message, result.status)
}

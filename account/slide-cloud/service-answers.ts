// What the service answers about cloud copies. Its refusals are known by their words, and here alone.
import type { HostResult } from '../../common/bridge-api.ts'
import { HostFailure } from '../../common/ui-actions.ts'

export class CloudFailure extends HostFailure {
  /** The copy in the cloud has changed since this computer last had it. */
  readonly isOutdated: boolean
  constructor(message: string, status: number) {
    super(message, status)
    // A full cloud may be refused with the same status.
    this.isOutdated = status === 409 && /云端文档/.test(message)
  }
}

export function cloudValue<Value>(result: HostResult<Value>): Value {
  if (result.ok) return result.value
  // The service also says 文稿 for what is a 文档 here.
  throw new CloudFailure(result.message.replace(/文稿/g, '文档'), result.status)
}

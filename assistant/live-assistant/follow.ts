// Keeps the position in step with what the screens show.

import { type Assistant, later } from './assistant.ts'
import type { FollowOperations } from './operations.ts'

export function createFollower(_assistant: Assistant): FollowOperations {
  return { sync: later }
}

// The displays that show a frame as text, by their role.

import type { DisplayRole } from '../../common/projection-status.ts'
import { createCaptionsDisplay } from './captions-display.ts'
import { createSpeakerDisplay } from './speaker-display.ts'
import type { RoleRender } from './text-display.ts'

/** Nothing for a role that draws scenes. */
export function createRoleDisplay(stage: HTMLElement, role: DisplayRole): RoleRender | undefined {
  if (role === 'stage') return createSpeakerDisplay(stage)
  return role === 'broadcast' ? createCaptionsDisplay(stage) : undefined
}

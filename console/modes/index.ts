// The console's five content modes.

import type { ConsoleMode } from '../state.ts'
import { countdown } from './countdown.ts'
import { hymns } from './hymns.ts'
import { media } from './media.ts'
import type { Mode } from './mode.ts'
import { presentation } from './presentation.ts'
import { bible } from './scripture.ts'

/**
 * Record over ConsoleMode demands an entry per mode, so one added to that type does not compile
 * until it appears here.
 */
export const modes: Readonly<Record<ConsoleMode, Mode>> = { bible, hymns, presentation, media, countdown }

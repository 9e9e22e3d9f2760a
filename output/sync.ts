// The call to all screens to show the stored frame, and to answer.

import { surroundings } from './surroundings.ts'

export const callScreens = (): void => surroundings.post({ type: 'sync' })

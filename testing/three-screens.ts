// The whole program as a larger church runs it: a hall, the live stream and the speaker's screen.
import type { Page } from 'playwright-core'
import { openExposed } from './console-parts.ts'
import { type Program, startProgram } from './program.ts'

export async function startOnThreeScreens(): Promise<{ program: Program; page: Page }> {
  const program = await startProgram({
    screens:
      '{0,0 1440x950 label=Booth}{1440,0 1280x720 label=Hall}{2720,0 1024x768 label=Stream}{3744,0 1280x720 label=Stage}',
    outputs: { Hall: 'audience', Stream: 'broadcast', Stage: 'stage' },
    exposed: true,
  })
  return { program, page: await openExposed(program) }
}

// The whole program as a larger church runs it: a hall, the live stream and the speaker's screen.
import type { Page } from 'playwright-core'
import { type Program, type ProgramOptions, startProgram } from './program.ts'

export async function startOnThreeScreens(
  prepare?: ProgramOptions['prepare'],
): Promise<{ program: Program; page: Page }> {
  const program = await startProgram({
    screens:
      '{0,0 1440x950 label=Booth}{1440,0 1280x720 label=Hall}{2720,0 1024x768 label=Stream}{3744,0 1280x720 label=Stage}',
    outputs: { Hall: 'audience', Stream: 'broadcast', Stage: 'stage' },
    prepare,
  })
  const page = await program.console()
  await page.waitForSelector('#mode-hymns:enabled')
  return { program, page }
}

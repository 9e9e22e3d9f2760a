// The whole program as a larger church runs it: a hall, the live stream and the speaker's screen.
import type { Page } from 'playwright-core'
import { type Program, type ProgramOptions, startProgram } from './program.ts'

export async function startOnThreeScreens(
  prepare?: ProgramOptions['prepare'],
): Promise<{ program: Program; page: Page }> {
  const program = await startProgram({
    screens:
      '{0,0 1440x950 label=Booth}{1440,0 1280x720 label=Hall}{2720,0 1024x768 label=Stream}{3744,0 1280x720 label=Stage}',
    prepare,
  })
  const page = await program.console()
  await page.evaluate(async () => {
    const { displays } = await window.projectionWindowControl.status()
    const [hall, stream, stage] = displays.filter(entry => !entry.console).map(entry => entry.id)
    const roles = { [stream!]: 'broadcast', [stage!]: 'stage' } as const
    await window.projectionWindowControl.saveSelection([hall!, stream!, stage!], roles)
  })
  // The console takes up the displays at its start.
  await page.reload()
  await page.waitForSelector('#mode-hymns:enabled')
  return { program, page }
}

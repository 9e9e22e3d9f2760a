/*
 * Starts the whole program once, with two displays side by side, and checks that its console opens
 * and that the output window fills the right one, 1920 by 1080 from x 1600 on.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Program, startProgram } from './program.ts'

let program: Program

beforeAll(async () => {
  program = await startProgram({ screens: '{0,0 1600x1000 label=Booth}{1600,0 1920x1080 label=Hall}' })
})
afterAll(() => program.close())

test('the program opens its console, and an output window on the other display', async () => {
  const page = await program.console()
  expect(await page.title()).toBe('岚光投影')
  await page.evaluate(() => window.projectionWindowControl.show())
  const [output] = await program.outputs(1)
  expect(await output?.evaluate(() => [innerWidth, innerHeight, screenX])).toEqual([1920, 1080, 1600])
})

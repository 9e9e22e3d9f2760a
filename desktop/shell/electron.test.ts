// A verse is pushed in Electron itself, wherever its binary has been fetched. The layer over Chromium takes the same
// steps, so that they are known to be right before the first Electron does.
import { existsSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { _electron, type Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { electronProgram } from '../../scripts/electron.mjs'
import { hasVirtualDisplay, openDisplay } from '../../testing/display.ts'
import { temporaryFolder } from '../../testing/fake-host.ts'
import { buildIfChanged, builtFile, startProgram } from '../../testing/program.ts'

// Importing the package itself would fetch what is missing.
const electron = electronProgram(resolve(import.meta.dirname, '../../node_modules/electron'))

/**
 * Takes a function instead of a list, because the projection page appears only after the push and
 * each look must see the pages of that moment.
 */
async function pushVerse(pages: () => Page[]): Promise<void> {
  const find = async (path: string) => {
    const look = () => pages().find(page => new URL(page.url()).pathname === path)
    await expect.poll(() => look() !== undefined, { message: path }).toBe(true)
    return look()!
  }
  const page = await find('/')
  await page.click('#mode-bible')
  // Waits until the search field is enabled, as keys typed before that would be lost.
  await page.focus('#search:enabled')
  await page.keyboard.type('约 3:16')
  await page.keyboard.press('Enter')
  await page.evaluate(async () => {
    const { displays } = await window.projectionWindowControl.status()
    // One display is saved, the last in the list, which is why the page reports one screen at the
    // end. With a single screen it is that one.
    await window.projectionWindowControl.saveSelection([displays.at(-1)!.id])
  })
  await page.click('#push')
  const output = await find('/projection.html')
  await output.getByText('约翰福音 3:16').waitFor()
  await page.getByText('已上屏 · 1 块屏幕').waitFor()
}

test('a verse is pushed in the layer over Chromium', async () => {
  const program = await startProgram({ entry: 'testing/electron-entry.ts', screens: '{0,0 1600x900}' })
  onTestFinished(() => program.close())
  const browser = (await program.console()).context().browser()!
  // Gathers the pages of all contexts, so the search doesn't depend on which one a window was
  // opened in.
  await pushVerse(() => browser.contexts().flatMap(context => context.pages()))
})

test.skipIf(!existsSync(electron) || !hasVirtualDisplay)('a verse is pushed in Electron', async () => {
  // Electron is started with the built `main.cjs`, so the build has to be current before the
  // launch.
  buildIfChanged()
  const display = await openDisplay()
  onTestFinished(() => display.close())
  const folder = temporaryFolder()
  // Settings and data both go to the temporary folder, which keeps the run apart from a library
  // already on this machine.
  const env = { ...process.env, DISPLAY: display.name, XDG_CONFIG_HOME: folder, HANXING_DATA_DIR: join(folder, 'data') }
  const program = await _electron.launch({ executablePath: electron, args: [builtFile('main.cjs')], env })
  onTestFinished(() => program.close())
  await pushVerse(() => program.windows())
})

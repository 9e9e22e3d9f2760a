// Contact sheets of everything that slides can show, for looking at: `node testing/slide-sheets.ts [NAME…]` writes
// `build/sheets/NAME.png`. SLIDE_PICTURES names a folder for shipped pictures that aren't made yet.
import { existsSync, mkdirSync, readFileSync } from 'node:fs'
import { basename, join, resolve } from 'node:path'
import { closeBrowser, openPart } from './browser.ts'

/**
 * Opens one browser page that holds all sheets, shows the wanted ones in turn and saves a picture
 * of each at its full height. Names come from the command line or, without any, from the page's
 * own list in its order. Pictures that the page requests are read from disk by the handler given
 * when it opens.
 */
const root = resolve(import.meta.dirname, '..')
const target = join(root, 'build/sheets')

const css = `
  body { display: flex; flex-wrap: wrap; gap: 10px; margin: 12px; background: #8a9099; font: 12px sans-serif }
  figure { margin: 0 } canvas { display: block } figcaption { max-width: 480px; padding: 2px 0 }
  .transition { position: relative; overflow: hidden; background: #000 }
  .transition canvas { position: relative } .transition canvas + canvas { position: absolute; inset: 0 }
  .shape { display: flex; align-items: center; gap: 6px; background: #fff }
  .shape span { padding: 8px; color: #20253b } .shape .dark { background: #151d36; color: #fff }
  .shape svg { display: block; width: 24px; height: 24px }`

/**
 * The repository goes first; the second folder is searched by file name alone, so
 * /assets/backgrounds/silk.jpg is looked for there as silk.jpg. Undefined means that there is no
 * answer from here.
 */
function answer(request: Request): Response | undefined {
  const path = decodeURIComponent(new URL(request.url).pathname)
  if (!path.startsWith('/assets/')) return undefined
  const file = [join(root, path), join(process.env.SLIDE_PICTURES ?? '', basename(path))].find(existsSync)
  return file ? new Response(new Uint8Array(readFileSync(file))) : undefined
}

mkdirSync(target, { recursive: true })
const { page, errors } = await openPart('testing/slide-sheets/index.ts', {
  css,
  isPainted: true,
  width: 1500,
  handle: answer,
})
type SheetPage = typeof globalThis & { part: typeof import('./slide-sheets/index.ts') }
const names = await page.evaluate(() => Object.keys((window as unknown as SheetPage).part.sheets))
for (const name of process.argv.length > 2 ? process.argv.slice(2) : names) {
  // A sheet that fails doesn't stop the next ones. Setting exitCode instead of exiting lets the
  // loop finish and the browser be closed.
  try {
    await page.evaluate(name => (window as unknown as SheetPage).part.showSheet(name), name)
    await page.screenshot({ path: join(target, `${name}.png`), fullPage: true })
    console.log(`build/sheets/${name}.png`)
  } catch (error) {
    process.exitCode = 1
    console.error(`${name}: ${error instanceof Error ? error.message : error}`)
  }
}
for (const error of errors) console.error(error)
await closeBrowser()

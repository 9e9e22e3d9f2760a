// Draws the brand mark of the pages and the icon of the windows: `node pictures/brand.ts`.
import { resolve } from 'node:path'
import { closeBrowser, launchBrowser } from '../testing/browser.ts'

const wave = 'M4.2 13c1.2-3 2.3-3.8 3.6-3.8 2 0 2.1 2.8 4.2 2.8 1.6 0 2.6-2.4 3.6-4.8'

/** The margin is in units of the mark, which is 20 wide. */
const mark = (margin: number) => `
  <svg xmlns="http://www.w3.org/2000/svg" viewBox="${-margin} ${-margin} ${20 + 2 * margin} ${20 + 2 * margin}">
    <rect width="20" height="20" rx="5.6" fill="#166de8"/>
    <path d="${wave}" fill="none" stroke="#fff" stroke-width="1.9" stroke-linecap="round" stroke-linejoin="round"/>
  </svg>`

const page = await (await launchBrowser()).newPage()
for (const { name, size, margin } of [
  { name: 'brand-mark', size: 216, margin: 0 },
  // Systems set application icons side by side and expect some room around them.
  { name: 'app-icon', size: 512, margin: 1.6 },
]) {
  await page.setViewportSize({ width: size, height: size })
  await page.setContent(`<style>body{margin:0}svg{display:block}</style>${mark(margin)}`)
  await page.screenshot({ path: resolve(import.meta.dirname, `../assets/${name}.png`), omitBackground: true })
}
await closeBrowser()

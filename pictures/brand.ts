// Draws the brand mark of the pages and the icon of the program and its windows: `node pictures/brand.ts`.
import { writeFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { closeBrowser, launchBrowser } from '../testing/browser.ts'

const wave = 'M4.2 13c1.2-3 2.3-3.8 3.6-3.8 2 0 2.1 2.8 4.2 2.8 1.6 0 2.6-2.4 3.6-4.8'
// Systems set program icons side by side and expect some room around them.
const iconMargin = 1.6

/** The margin is in units of the mark, which is 20 wide. */
const mark = (margin: number) => `
  <svg xmlns="http://www.w3.org/2000/svg" viewBox="${-margin} ${-margin} ${20 + 2 * margin} ${20 + 2 * margin}">
    <rect width="20" height="20" rx="5.6" fill="#166de8"/>
    <path d="${wave}" fill="none" stroke="#fff" stroke-width="1.9" stroke-linecap="round" stroke-linejoin="round"/>
  </svg>`

const page = await (await launchBrowser()).newPage()

async function draw(size: number, margin = iconMargin): Promise<Buffer> {
  await page.setViewportSize({ width: size, height: size })
  await page.setContent(`<style>body{margin:0}svg{display:block}</style>${mark(margin)}`)
  return page.screenshot({ omitBackground: true })
}

/** For Windows: a table of pictures, then the pictures. */
async function windowsIcon(): Promise<Buffer> {
  const pictures: { size: number; bytes: Buffer }[] = []
  for (const size of [16, 24, 32, 48, 64, 256]) pictures.push({ size, bytes: await draw(size) })
  const head = Buffer.alloc(6 + 16 * pictures.length)
  head.writeUInt16LE(1, 2)
  head.writeUInt16LE(pictures.length, 4)
  let offset = head.length
  for (const [position, { size, bytes }] of pictures.entries()) {
    const row = 6 + 16 * position
    // 256 is written as 0.
    head.set([size, size], row)
    head.writeUInt16LE(1, row + 4)
    head.writeUInt16LE(32, row + 6)
    head.writeUInt32LE(bytes.length, row + 8)
    head.writeUInt32LE(offset, row + 12)
    offset += bytes.length
  }
  return Buffer.concat([head, ...pictures.map(({ bytes }) => bytes)])
}

/** For macOS: each picture after its kind and length. */
async function macIcon(): Promise<Buffer> {
  const kinds = { ic11: 32, ic12: 64, ic07: 128, ic13: 256, ic08: 256, ic14: 512, ic09: 512, ic10: 1024 }
  const part = (kind: string, bytes: Buffer) => {
    const head = Buffer.from(`${kind}....`)
    head.writeUInt32BE(8 + bytes.length, 4)
    return Buffer.concat([head, bytes])
  }
  const pictures: Buffer[] = []
  for (const [kind, size] of Object.entries(kinds)) pictures.push(part(kind, await draw(size)))
  return part('icns', Buffer.concat(pictures))
}

for (const [name, bytes] of [
  ['brand-mark.png', await draw(216, 0)],
  ['app-icon.png', await draw(512)],
  ['app-icon.ico', await windowsIcon()],
  ['app-icon.icns', await macIcon()],
] as const) {
  writeFileSync(resolve(import.meta.dirname, '../assets', name), bytes)
}
await closeBrowser()

// Draws the pictures that ship with the program, for slides and beside the sign-in: `node pictures/draw.ts [id…]`.
// They are kept in the project, so no build needs this.
import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname, resolve } from 'node:path'
import { imageBackgrounds } from '../slides/slide-background-catalog.ts'
import { closeBrowser, openPart } from '../testing/browser.ts'

const folder = resolve(import.meta.dirname, '../assets')
const wanted = process.argv.slice(2)
const { page, close } = await openPart('pictures/index.ts')
for (const { id, image } of [...imageBackgrounds, { id: 'hall', image: 'auth-venue-photo.jpg' }]) {
  if (wanted.length > 0 && !wanted.includes(id)) continue
  const start = performance.now()
  const bytes = await page.evaluate(
    id => (Reflect.get(window, 'part') as typeof import('./index.ts')).drawPicture(id),
    id,
  )
  const path = resolve(folder, image)
  mkdirSync(dirname(path), { recursive: true })
  writeFileSync(path, bytes, 'base64')
  const seconds = ((performance.now() - start) / 1000).toFixed(1)
  console.log(`${id}: ${Math.round((bytes.length * 3) / 4 / 1024)} KB in ${seconds} s`)
}
await close()
await closeBrowser()

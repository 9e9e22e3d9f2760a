// The slide editor for tests that work on its canvas with the real pointer: places are given in page units.
import type { Page } from 'playwright-core'
import type { Slide, SlideObject } from '../slides/types.ts'
import type { EditorParts } from './editor-page.ts'
import { page } from './shared-editor.ts'

declare const part: EditorParts

async function place(x: number, y: number): Promise<[number, number]> {
  const canvas = (await page.locator('#slide-editor-preview').boundingBox())!
  return [canvas.x + (x * canvas.width) / 1600, canvas.y + (y * canvas.width) / 1600]
}

/** For files that call `shareEditor`. */
export const canvas = {
  get page() {
    return page
  },
  /** Opens a document of one page with these objects. */
  async show(objects: readonly Partial<SlideObject>[], slide?: Partial<Slide>): Promise<void> {
    await page.evaluate(page => part.edit([JSON.parse(page)]), JSON.stringify({ ...slide, overlays: objects }))
    // The first drawing gives the canvas its shape.
    await page.waitForFunction(() => {
      const { width, height } = document.querySelector<HTMLCanvasElement>('#slide-editor-preview')!
      return Math.abs(width / height - 16 / 9) < 0.01
    })
  },
  objects: (): Promise<SlideObject[]> => page.evaluate(() => part.copyRecord(part.session.slide()?.overlays ?? [])),
  /** The id of the selected object. */
  selected: (): Promise<string | undefined> => page.evaluate(() => part.selectedObject()?.id),
  click: async (x: number, y: number, options?: Parameters<Page['mouse']['click']>[2]): Promise<void> =>
    page.mouse.click(...(await place(x, y)), options),
  /** Presses at the first place and goes to the others; without a release the pointer stays down. */
  async drag(places: readonly (readonly [x: number, y: number])[], isReleased = true): Promise<void> {
    const [press, ...way] = await Promise.all(places.map(([x, y]) => place(x, y)))
    await page.mouse.move(...press!)
    await page.mouse.down()
    for (const point of way) await page.mouse.move(...point)
    if (isReleased) await page.mouse.up()
  },
  focused: (): Promise<string | undefined> =>
    page.evaluate(() => document.activeElement?.id || document.activeElement?.className),
  status: (): Promise<string | null> => page.locator('#slide-editor-status').textContent(),
}

// The slide editor for tests that work on its canvas with the real pointer: places are given in page units.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect } from 'vitest'
import type { Slide, SlideObject } from '../slides/types.ts'
import type { PartPage } from './browser.ts'
import { type EditorParts, openEditor } from './editor-page.ts'

declare const part: EditorParts

export interface EditorCanvas extends PartPage {
  /** Opens a document of one page with these objects. */
  show(objects: readonly Partial<SlideObject>[], slide?: Partial<Slide>): Promise<void>
  objects(): Promise<SlideObject[]>
  /** The id of the selected object. */
  selected(): Promise<string | undefined>
  click(x: number, y: number, options?: Parameters<Page['mouse']['click']>[2]): Promise<void>
  /** Presses at the first place and goes to the others; without a release the pointer stays down. */
  drag(places: readonly (readonly [x: number, y: number])[], isReleased?: boolean): Promise<void>
  focused(): Promise<string | undefined>
  status(): Promise<string | null>
}

async function openEditorCanvas(): Promise<EditorCanvas> {
  const opened = await openEditor({ pages: [] })
  const { page } = opened

  async function place(x: number, y: number): Promise<[number, number]> {
    const canvas = (await page.locator('#slide-editor-preview').boundingBox())!
    return [canvas.x + (x * canvas.width) / 1600, canvas.y + (y * canvas.width) / 1600]
  }

  return {
    ...opened,
    async show(objects, slide) {
      await page.evaluate(page => part.edit([JSON.parse(page)]), JSON.stringify({ ...slide, overlays: objects }))
      // The first drawing gives the canvas its shape.
      await page.waitForFunction(() => {
        const { width, height } = document.querySelector<HTMLCanvasElement>('#slide-editor-preview')!
        return Math.abs(width / height - 16 / 9) < 0.01
      })
    },
    objects: () => page.evaluate(() => part.copyRecord(part.session.slide()?.overlays ?? [])),
    selected: () => page.evaluate(() => part.selectedObject()?.id),
    click: async (x, y, options) => page.mouse.click(...(await place(x, y)), options),
    async drag(places, isReleased = true) {
      const [press, ...way] = await Promise.all(places.map(([x, y]) => place(x, y)))
      await page.mouse.move(...press!)
      await page.mouse.down()
      for (const point of way) await page.mouse.move(...point)
      if (isReleased) await page.mouse.up()
    },
    focused: () => page.evaluate(() => document.activeElement?.id || document.activeElement?.className),
    status: () => page.locator('#slide-editor-status').textContent(),
  }
}

export let canvas: EditorCanvas

/** Opens it before the first test of a file. No test may leave an error in it. */
export function shareCanvas(): void {
  beforeAll(async () => {
    canvas = await openEditorCanvas()
  })
  afterAll(() => expect(canvas.errors).toEqual([]))
}

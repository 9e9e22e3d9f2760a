// What the slide editor does with each key that is typed into a text on the canvas.
import { closeBrowser } from '../testing/browser.ts'
import { type EditorParts, openEditor } from '../testing/editor-page.ts'
import { type Measure, median } from './measure.ts'

const textCount = 300
const keyCount = 60
const keyLimit = 8

declare const part: EditorParts

export async function measureCanvasTyping(): Promise<Measure[]> {
  const overlays = Array.from({ length: textCount }, (_, n) => ({
    id: `text-${n}`,
    kind: 'text' as const,
    x: (n % 20) * 80,
    y: Math.floor(n / 20) * 60,
    width: 200,
    height: 60,
    text: '人若渴了，可以到我这里来喝。',
    style: { size: 20 },
  }))
  const { page, close } = await openEditor({ pages: [{ overlays }] })
  const { bare, canvas } = await page.evaluate(async keyCount => {
    const { operations } = part.editor
    Object.assign(operations, { refreshPreview() {} })
    async function time(field: HTMLTextAreaElement): Promise<number[]> {
      field.focus()
      const times: number[] = []
      for (let key = 0; key < keyCount; key++) {
        await new Promise(requestAnimationFrame)
        const start = performance.now()
        document.execCommand('insertText', false, '水')
        times.push(performance.now() - start)
      }
      return times
    }
    const field = document.createElement('textarea')
    document.body.append(field)
    const bare = await time(field)
    operations.objectEditor.select('text-150')
    operations.objectEditor.editText()
    const canvas = await time(document.querySelector<HTMLTextAreaElement>('.slide-canvas-text-editor')!)
    return { bare, canvas }
  }, keyCount)
  await close()
  await closeBrowser()
  const ms = median(canvas) - median(bare)
  return [{ name: 'A key in a canvas text beside 299 others, beyond a bare text area', ms, limit: keyLimit }]
}

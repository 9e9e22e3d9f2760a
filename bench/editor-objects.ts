// What the slide editor does with each key that is typed into a text on the canvas, and with each object that is chosen.
import { closeBrowser } from '../testing/browser.ts'
import { type EditorParts, openEditor } from '../testing/editor-page.ts'
import { type Measure, median } from './measure.ts'

const textCount = 300
const keyCount = 60
const keyLimit = 8

declare const part: EditorParts

export async function measureCanvasTyping(): Promise<Measure[]> {
  // Twenty texts in a row, 80 apart but 200 wide, so that neighbours overlap. The one that is
  // typed into, text-150, lies at x 800 and y 420, in the midst of the others.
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
    // Starts each key in a fresh frame and stops when the insertion returns. It therefore holds
    // what the listeners do at once, but not the painting that follows.
    async function time(field: HTMLTextAreaElement): Promise<number[]> {
      field.focus()
      const times: number[] = []
      for (let key = 0; key < keyCount; key++) {
        await new Promise(requestAnimationFrame)
        const start = performance.now()
        // Types into the field that has the focus and fires the input event, which setting the
        // value would not do.
        document.execCommand('insertText', false, '水')
        times.push(performance.now() - start)
      }
      return times
    }
    const field = document.createElement('textarea')
    document.body.append(field)
    const bare = await time(field)
    // The text has to be chosen before it can be edited, and its text area is looked up only after
    // that.
    part.selectObject('text-150')
    part.editText()
    const canvas = await time(document.querySelector<HTMLTextAreaElement>('.slide-canvas-text-editor')!)
    return { bare, canvas }
  }, keyCount)
  await close()
  await closeBrowser()
  const ms = median(canvas) - median(bare)
  return [{ name: 'A key in a canvas text beside 299 others, beyond a bare text area', ms, limit: keyLimit }]
}

const objectCount = 1000
const choiceCount = 20

export async function measureChoosing(): Promise<Measure[]> {
  // Forty objects in a row make 25 rows, with shapes at the even numbers and texts at the odd
  // ones.
  const elements = Array.from({ length: objectCount }, (_, n) => ({
    id: `object-${n}`,
    kind: n % 2 ? ('text' as const) : ('shape' as const),
    x: (n % 40) * 40,
    y: Math.floor(n / 40) * 36,
    width: 160,
    height: 40,
    text: '人若渴了',
    style: { size: 20 },
  }))
  const { page, close } = await openEditor({ pages: [{ sourceMode: 'elements', elements }] })
  const { bare, chosen } = await page.evaluate(
    async ([objectCount, choiceCount]) => {
      // Unlike the time of a key, this one reaches to the painted frame, so it also holds the
      // layout of what the action changed.
      async function time(action: (turn: number) => void): Promise<number[]> {
        const times: number[] = []
        for (let turn = 0; turn < choiceCount!; turn++) {
          await new Promise(requestAnimationFrame)
          const start = performance.now()
          action(turn)
          await new Promise(painted => requestAnimationFrame(() => setTimeout(painted)))
          times.push(performance.now() - start)
        }
        return times
      }
      const list = document.createElement('div')
      // With this class and in this place the bare list gets the styles that the page has for such
      // a list.
      list.className = 'slide-layer-list'
      document.querySelector('#slide-object-editor')!.prepend(list)
      const bare = await time(() => {
        // All the buttons are built anew in each turn, so that no turn profits from the one
        // before.
        const rows = Array.from({ length: objectCount! }, (_, n) => {
          const row = document.createElement('button')
          row.textContent = `${n} · 人若渴了`
          return row
        })
        list.replaceChildren(...rows)
      })
      // Gone before the choices are timed, or its thousand buttons would still be part of the
      // page.
      list.remove()
      // Takes object-0, object-40 and so on up to object-760, so each turn chooses another object.
      // All of them are shapes in the first column. More than 25 turns would run past the last
      // object.
      const chosen = await time(turn => part.selectObject(`object-${turn * 40}`))
      return { bare, chosen }
    },
    [objectCount, choiceCount],
  )
  await close()
  await closeBrowser()
  const name = `Another one of ${objectCount} objects is chosen, against building the buttons of their list`
  return [{ name, ms: median(chosen), bareMs: median(bare), limit: 2 }]
}

// The road of a frame, from the operator's hand to the screens, against the same messages with nothing to draw.
import type { Page } from 'playwright-core'
import { type ConsoleParts, exposeConsole } from '../testing/console-parts.ts'
import { startProgram } from '../testing/program.ts'

declare const parts: ConsoleParts

interface Result {
  measuredMs: number
  bareMs: number
  limit?: number
  note?: string
}

const rounds = 20
const frameMs = 1000 / 60

const median = (values: number[]): number => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!

/** What may come on top of the bare messages, as the runner compares it. */
const within = (measured: number[], bare: number[], extraMs: number): Result => {
  const [measuredMs, bareMs] = [median(measured), median(bare)]
  const note = `${Math.round(measuredMs - bareMs)} ms more, at most ${Math.round(extraMs)}`
  return { measuredMs, bareMs, limit: (bareMs + extraMs) / bareMs, note }
}

/** The booth's display and three more with output windows; in each a listener that answers and draws nothing. */
async function withOutputs(work: (page: Page, outputs: Page[]) => Promise<Result>): Promise<Result> {
  const program = await startProgram({
    screens:
      '{0,0 1440x950 label=Booth}{1440,0 1920x1080 label=Hall}{3360,0 1920x1080 label=Side}{5280,0 1920x1080 label=Gallery}',
  })
  try {
    const page = await program.console()
    await exposeConsole(page)
    await page.evaluate(async () => {
      const { displays } = await window.projectionWindowControl.status()
      const others = displays.filter(display => !display.console).map(display => display.id)
      parts.shell.desktopState = await window.projectionWindowControl.saveSelection(others)
      await parts.operations.sendFrame({ kind: 'quick-page', title: '', text: '' })
    })
    const outputs = await program.outputs(3)
    for (const output of outputs) {
      await output.evaluate(() => {
        const channel = new BroadcastChannel('bench')
        channel.onmessage = ({ data }) => {
          if (data === 'ask') channel.postMessage(localStorage.getItem('bench')?.length)
        }
      })
    }
    return await work(page, outputs)
  } finally {
    await program.close()
  }
}

/** Stores a text of the frame's length, asks all windows and waits for the three answers. */
const askBare = (page: Page, length: number): Promise<number> =>
  page.evaluate(
    length =>
      new Promise<number>(resolve => {
        const channel = new BroadcastChannel('bench')
        let answers = 0
        channel.onmessage = ({ data }) => {
          if (data === 'ask' || ++answers < 3) return
          channel.close()
          resolve(performance.now() - start)
        }
        const start = performance.now()
        localStorage.setItem('bench', Math.random().toString().padEnd(length))
        channel.postMessage('ask')
      }),
    length,
  )

/** Runs the action in the console and waits until the three windows have answered with a new frame. */
const untilShown = (page: Page, action: string): Promise<number> =>
  page.evaluate(
    action =>
      new Promise<number>(resolve => {
        const before = parts.shell.live?.frameId
        const channel = new BroadcastChannel('hanxing-projection-v1')
        const answered = new Set<string>()
        channel.onmessage = ({ data }) => {
          if (data.type === 'applied' && data.frameId !== before) answered.add(data.windowId)
          if (answered.size < 3) return
          channel.close()
          resolve(performance.now() - start)
        }
        const start = performance.now()
        new Function(action)()
      }),
    action,
  )

const idle = (page: Page) => page.waitForFunction(() => !parts.shell.pendingDelivery)

const verse = '神爱世人，甚至将他的独生子赐给他们，叫一切信他的，不至灭亡，反得永生。'
const passage = (count: number, version: string, language: string) =>
  Array.from({ length: count }, (_, index) => ({
    id: 'JOH',
    bookName: '约翰福音',
    chapter: 3,
    number: index + 1,
    text: language === 'en' ? 'For God so loved the world, that he gave his only begotten Son.' : verse,
    index,
    language,
    bibleVersion: version,
  }))

/** From the click on the push button until three output windows have answered. */
export const push = (): Promise<Result> =>
  withOutputs(async page => {
    const measured: number[] = []
    const bare: number[] = []
    await page.click('#mode-bible')
    for (let round = 0; round < rounds; round++) {
      await page.evaluate(
        ([verses, from]) => {
          const groups = [verses.slice(from, from + 4)] as never
          Object.assign(parts.shell.preview, { groups, ranges: [{ from, to: from + 3 }] })
          parts.operations.renderPreview()
        },
        [passage(rounds + 4, 'cuvs', 'zh-CN'), round] as const,
      )
      bare.push(await askBare(page, 1500))
      measured.push(await untilShown(page, "document.querySelector('#push').click()"))
      await idle(page)
    }
    return within(measured, bare, 70)
  })

/** A scroll on one screen, from the stored change until another screen has drawn it. */
export const scroll = (): Promise<Result> =>
  withOutputs(async (page, [hall, side]) => {
    const groups = [passage(60, 'cuvs', 'zh-CN')]
    await page.evaluate(groups => parts.operations.sendFrame({ groups } as never), groups)
    // The clocks of the windows agree, since they count from the same moment.
    await side!.evaluate(() => {
      const now = () => performance.timeOrigin + performance.now()
      const seen = { scroll: 0, bare: 0 }
      document.addEventListener(
        'scroll',
        () => requestAnimationFrame(() => setTimeout(() => (seen.scroll = now()))),
        true,
      )
      window.addEventListener('storage', ({ key }) => {
        if (key === 'bench') seen.bare = now()
      })
      Object.assign(window, { seen })
    })
    const measured: number[] = []
    const bare: number[] = []
    for (let round = 0; round < rounds; round++) {
      const start = await hall!.evaluate(async round => {
        const now = () => performance.timeOrigin + performance.now()
        const bare = now()
        localStorage.setItem('bench', String(bare))
        await new Promise(resolve => setTimeout(resolve, 100))
        const viewport = document.querySelector('.stage-scroll-viewport')!
        const stored = new Promise<number>(resolve => {
          const { setItem } = Storage.prototype
          Storage.prototype.setItem = function (key, value) {
            resolve(now())
            Storage.prototype.setItem = setItem
            setItem.call(this, key, value)
          }
        })
        viewport.scrollTo(0, 40 + ((round * 53) % 400))
        return { bare, scroll: await stored }
      }, round)
      await new Promise(resolve => setTimeout(resolve, 150))
      const seen = await side!.evaluate<{ scroll: number; bare: number }>('({ ...seen })')
      bare.push(seen.bare - start.bare)
      measured.push(seen.scroll - start.scroll)
    }
    return within(measured, bare, 2 * frameMs)
  })

/** Forty verses in three editions, from the stored frame until the screens show it. */
export const comparison = (): Promise<Result> =>
  withOutputs(async page => {
    const measured: number[] = []
    const bare: number[] = []
    for (let round = 0; round < rounds; round++) {
      const frame = {
        groups: [passage(40, 'cuvs', 'zh-CN')],
        scriptureTranslations: [
          { version: 'niv', language: 'en', groups: [passage(40, 'niv', 'en')] },
          { version: 'cuvt', language: 'zh-TW', groups: [passage(40, 'cuvt', 'zh-TW')] },
        ],
        title: String(round),
        scriptureComparisonLayout: round % 2 ? 'columns' : 'stacked',
      }
      const text = JSON.stringify(frame)
      bare.push(await askBare(page, text.length))
      measured.push(await untilShown(page, `parts.operations.publish(${text})`))
    }
    return within(measured, bare, 100)
  })

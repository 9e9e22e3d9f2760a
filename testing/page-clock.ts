// A clock of one page, which a test moves on. Playwright's own stays in the browser's process, which is then of no use for
// the next page.
import type { Page } from 'playwright-core'

/** Runs in the page. */
function install(standsAt?: number): void {
  interface Timer {
    id: number
    at: number
    every?: number
    run(): void
  }
  const { setTimeout, clearTimeout, Date: SystemDate } = window
  const isRunning = standsAt === undefined
  const readTime = isRunning ? performance.now.bind(performance) : () => 0
  const [channel, echo] = [new BroadcastChannel('clock'), new BroadcastChannel('clock')]
  let origin = standsAt ?? SystemDate.now() - readTime()
  let ahead = 0
  let timers: Timer[] = []
  /** Above those that the browser has given. */
  let lastId = 1e6
  let alarm = 0

  const now = () => readTime() + ahead
  function setAlarm(): void {
    timers.sort((a, b) => a.at - b.at)
    clearTimeout(alarm)
    if (timers[0] && isRunning) alarm = setTimeout(runFirst, timers[0].at - now())
  }
  function runFirst(): void {
    const timer = timers[0]!
    if (timer.every) timer.at += timer.every
    else timers.shift()
    setAlarm()
    try {
      timer.run()
    } catch (error) {
      reportError(error)
    }
  }
  const start =
    (repeats: boolean) =>
    (handler: (...values: unknown[]) => void, delay = 0, ...values: unknown[]) => {
      const every = repeats ? Math.max(1, delay) : undefined
      timers.push({ id: ++lastId, at: now() + delay, every, run: () => handler(...values) })
      setAlarm()
      return lastId
    }
  const stop = (id?: number) => {
    clearTimeout(id)
    timers = timers.filter(timer => timer.id !== id)
    setAlarm()
  }
  /** Resolves when windows have heard what they told each other before. */
  const settle = () =>
    new Promise<unknown>(resolve => {
      echo.onmessage = resolve
      channel.postMessage('')
    })

  performance.now = now
  window.Date = class extends SystemDate {
    constructor(...values: []) {
      super(...((values.length ? values : [window.Date.now()]) as []))
    }
    static override now = () => Math.round(origin + now())
  } as DateConstructor
  Object.assign(window, {
    setTimeout: start(false),
    setInterval: start(true),
    clearTimeout: stop,
    clearInterval: stop,
    setTime(time: number) {
      origin = time - now()
    },
    async passTime(milliseconds: number) {
      const end = now() + milliseconds
      while (now() < end) {
        ahead += Math.max(0, Math.min(timers[0]?.at ?? end, now() + 100, end) - now())
        while (timers[0] && timers[0].at <= now()) runFirst()
        await settle()
      }
    },
  })
}

/** It runs on by itself, unless it is told the time at which it stands. */
export const setClock = (page: Page, standsAt?: number): Promise<void> => page.evaluate(install, standsAt)

export const passTime = (page: Page, milliseconds: number): Promise<void> => page.evaluate(`passTime(${milliseconds})`)

/** As when somebody sets the computer's clock. */
export const setTime = (page: Page, time: number): Promise<void> => page.evaluate(`setTime(${time})`)

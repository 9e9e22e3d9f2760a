// What a released program reports: opened with a double click, it has no terminal that would show or keep it.
import { statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { format } from 'node:util'
import type { Shell } from './shell/api.ts'

const longestLogBytes = 1_000_000

export function keepLog(directory: string): void {
  const file = join(directory, 'program.log')

  function keep(...report: unknown[]): void {
    try {
      const isLong = Number(statSync(file, { throwIfNoEntry: false })?.size) > longestLogBytes
      // Reads the same in every country.
      const time = new Date().toLocaleString('sv')
      writeFileSync(file, `${time} ${format(...report)}\n`, { flag: isLong ? 'w' : 'a', mode: 0o600 })
    } catch {
      // The program goes on without it.
    }
  }

  for (const name of ['log', 'warn', 'error'] as const) {
    const tell = console[name]
    console[name] = (...report) => {
      keep(...report)
      tell(...report)
    }
  }
  // Electron shows an error that nobody else hears, so this only watches. Once the host hears them, it reports them.
  process.on('uncaughtExceptionMonitor', error => {
    if (process.listenerCount('uncaughtException') < 2) keep(error)
  })
}

/** People have typed what an address asks for, and the engine quotes a text that it can't read. */
const withoutTyped = (text: string) => text.replace(/(:\/\/[^\s?#]*)[?#]\S*/g, '$1').replace(/".*"/gs, '"…"')

/** What fails again after so long is another failure, not another try. */
const quietMs = 10_000

/** Tells what fails in the pages. What can't be drawn is tried again every second, and told once. */
export function reportPages({ app }: Shell): void {
  app.on('web-contents-created', (_event, page) => {
    let last = ''
    let heardAt = 0
    page.on('console-message', ({ level, message }) => {
      const report = withoutTyped(message)
      // The browser repeats, without its stack, what the page itself has told.
      const words = report.replace(/^Uncaught (\(in promise\) )?(\w+: )?/, '')
      if (level !== 'error') return
      const isRepeated = last.includes(words) && Date.now() - heardAt < quietMs
      heardAt = Date.now()
      if (isRepeated) return
      last = report
      console.error('页面出错', withoutTyped(page.getURL()), report)
    })
  })
}

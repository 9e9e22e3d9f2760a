// What a released program reports: opened with a double click, it has no terminal that would show or keep it.
import { statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { format } from 'node:util'
import type { Shell, WebContents } from './shell/api.ts'

const longestLogBytes = 1_000_000
const longestReport = 10_000

export function keepLog(directory: string): void {
  const file = join(directory, 'program.log')

  function keep(...report: unknown[]): void {
    try {
      const isLong = Number(statSync(file, { throwIfNoEntry: false })?.size) > longestLogBytes
      // Reads the same in every country.
      const time = new Date().toLocaleString('sv')
      const words = format(...report).slice(0, longestReport)
      writeFileSync(file, `${time} ${words}\n`, { flag: isLong ? 'w' : 'a', mode: 0o600 })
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

const names = new WeakMap<WebContents, string>()

/** For pages that have the same address: which of the projectors it is. */
export function nameInLog(page: WebContents, name: string): void {
  names.set(page, name)
}

/** Tells what fails in the pages. What can't be drawn is tried again every second, and told once. */
export function reportPages({ app }: Shell): void {
  app.on('web-contents-created', (_event, page) => {
    /** When each failure was heard last: several may take turns. */
    const heard = new Map<string, number>()
    page.on('console-message', ({ level, message }) => {
      if (level !== 'error') return
      const report = withoutTyped(message)
      // The browser repeats, without its stack, what the page itself has told.
      const words = report.replace(/^Uncaught (\(in promise\) )?(\w+: )?/, '')
      const now = Date.now()
      for (const [known, heardAt] of heard) if (now - heardAt >= quietMs) heard.delete(known)
      const told = [...heard.keys()].find(known => known.includes(words))
      heard.set(told ?? report, now)
      if (told !== undefined) return
      const address = withoutTyped(page.getURL())
      console.error('页面出错', [address, names.get(page)].filter(Boolean).join(' '), report)
    })
  })
}

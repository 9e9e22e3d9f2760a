// What a released program reports: opened with a double click, it has no terminal that would show or keep it.
import { statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { format } from 'node:util'

const longestLogBytes = 1_000_000

export function keepLog(directory: string): void {
  const file = join(directory, 'program.log')

  function keep(...report: unknown[]): void {
    try {
      const isLong = Number(statSync(file, { throwIfNoEntry: false })?.size) > longestLogBytes
      writeFileSync(file, `${format(...report)}\n`, { flag: isLong ? 'w' : 'a', mode: 0o600 })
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

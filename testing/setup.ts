// Before each test file. The files of a process share its browser; nothing else that one of them leaves behind reaches
// the next.
import { afterAll, afterEach, beforeEach, vi } from 'vitest'

const environment = { ...process.env }
vi.resetModules()

const openPages = () => [...(globalThis.testBrowser?.closers ?? [])]
let pagesOfFile = openPages()

beforeEach(() => {
  pagesOfFile = openPages()
})
afterEach(async () => {
  for (const close of openPages()) if (!pagesOfFile.includes(close)) await close()
})
afterAll(async () => {
  for (const close of openPages()) await close()
  vi.useRealTimers()
  vi.unstubAllGlobals()
  globalThis.__languangLocale = undefined
  for (const name of Object.keys(process.env)) if (!(name in environment)) delete process.env[name]
  Object.assign(process.env, environment)
})

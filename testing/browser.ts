// One page in the real Chromium for a test of a single part: the given page modules are bundled on the
// spot, so that such a test needs neither the host nor the page build.
import { existsSync } from 'node:fs'
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core'
import { pageModules } from '../desktop/app-files.ts'
import { disabledFeatures } from '../desktop/shell/chromium/habits.ts'
import { bundle } from './bundle.ts'
import { createTestLibrary, preferenceBridge, type TestLibrary } from './library.ts'
import { type PageServer, startPageServer } from './page-server.ts'

/** The browser without its own windows starts in a third of the time, and has less to draw with every page. */
const executables = ['/usr/bin/chromium-headless-shell', '/usr/bin/chromium']
const origin = 'http://localhost'
const usualSize = { width: 1440, height: 950 }

interface Running {
  browser: Browser
  server: PageServer
}

/** What pages of one test share: storage and a process. */
interface Profile {
  context: BrowserContext
  /** Keeps the process alive between two tests, and with it the compiled scripts. */
  keeper: Page
}

interface TestBrowser {
  running?: Promise<Running>
  freeProfiles: Profile[]
  /** Closes each page that is open. */
  closers: Set<() => Promise<void>>
}

declare global {
  var testBrowser: TestBrowser | undefined
}

/** One browser serves all test files of a process, though each of them loads this module anew. */
globalThis.testBrowser ??= { freeProfiles: [], closers: new Set() }
const own = globalThis.testBrowser

async function start(): Promise<Running> {
  const server = await startPageServer()
  const browser = await chromium.launch({
    executablePath: process.env.CHROMIUM_PATH ?? executables.find(existsSync),
    args: [
      '--disable-gpu',
      '--hide-scrollbars',
      '--autoplay-policy=no-user-gesture-required',
      '--enable-features=NetworkServiceInProcess2',
      // A script that the process knows already would be read again beside it.
      `--disable-features=${disabledFeatures},ScriptStreaming`,
      // Pages with one storage share a process.
      '--process-per-site',
      '--renderer-process-limit=1',
      server.rule,
    ],
    handleSIGTERM: false,
  })
  // So the process of a test file is ended, and the browser with it: it would outlive a process that just stops.
  process.once('SIGTERM', () => process.exit())
  // Also when it crashes: the next page starts another one.
  browser.once('disconnected', () => {
    server.close()
    own.freeProfiles.length = 0
    own.running = undefined
  })
  return { browser, server }
}

function run(): Promise<Running> {
  own.running ??= start().catch(error => {
    own.running = undefined
    throw error
  })
  return own.running
}

export const launchBrowser = async (): Promise<Browser> => (await run()).browser

/** For a program that goes on without it. The browser of tests ends with their process. */
export async function closeBrowser(): Promise<void> {
  await (await own.running)?.browser.close()
}

async function takeProfile({ browser, server }: Running): Promise<Profile> {
  const free = own.freeProfiles.pop()
  if (free) return free
  const context = await browser.newContext({ viewport: usualSize })
  const keeper = await context.newPage()
  await server.answerFor(context, () => new Response('<!doctype html>', { headers: { 'Content-Type': 'text/html' } }))
  await keeper.goto(`${origin}/`)
  return { context, keeper }
}

/** Leaves nothing for the next test to find. */
async function freeProfile(profile: Profile): Promise<void> {
  const { context, keeper } = profile
  for (const page of context.pages()) if (page !== keeper) await page.close()
  // A clock that a test has set goes on in every later page.
  const isTimeReal = await keeper.evaluate(() => String(setTimeout).includes('[native code]')).catch(() => false)
  if (!isTimeReal) return context.close()
  const session = await context.newCDPSession(keeper)
  await session.send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' })
  await session.detach()
  await context.clearPermissions()
  own.freeProfiles.push(profile)
}

export interface PartOptions {
  html?: string
  css?: string
  /** For a screenshot. Nobody looks at the other pages, and painting is a quarter of the work of opening one. */
  isPainted?: boolean
  width?: number
  height?: number
  /** Runs in the page before anything else, for example to put bridge objects in place. */
  init?: string
  /**
   * Answers the page's further requests. What it leaves open (no answer or 404) goes to an empty library
   * of the page's own when it is a library request.
   */
  handle?(request: Request): Response | undefined | Promise<Response | undefined>
}

export interface PartPage {
  page: Page
  /** Messages of uncaught errors in the page. */
  errors: string[]
  close(): Promise<void>
}

/** Opens a page with the markup, and with the module's exports as the global `part`. */
export async function openPart(source: string, options: PartOptions = {}): Promise<PartPage> {
  const { browser, server } = await run()
  const profile = await takeProfile({ browser, server })
  const { context } = profile
  const script = await context.addInitScript(`${preferenceBridge};\n${options.init ?? ''}`)
  let ownLibrary: TestLibrary | undefined
  // A real origin: local storage, broadcast channels and secure-context features work as in the program.
  const endAnswers = await server.answerFor(context, async request => {
    const { pathname } = new URL(request.url)
    // Workers have files of their own.
    const module = pathname === '/part.js' ? source : pageModules[pathname.slice(1, -'.js'.length)]
    if (module) {
      return new Response(await bundle(module), { headers: { 'Content-Type': 'text/javascript; charset=utf-8' } })
    }
    if (pathname === '/') {
      return new Response(
        `<!doctype html><html lang="zh-CN"><head><style>${options.isPainted ? '' : 'body { opacity: 0 }'} ${options.css ?? ''}</style></head><body>${options.html ?? ''}</body></html>`,
        { headers: { 'Content-Type': 'text/html; charset=utf-8' } },
      )
    }
    const given = await options.handle?.(request.clone())
    if (given && given.status !== 404) return given
    if (!pathname.startsWith('/storage')) return given ?? new Response('Not found', { status: 404 })
    ownLibrary ??= createTestLibrary()
    return ownLibrary.library.handle(request)
  })
  const page = await context.newPage()
  const { width = usualSize.width, height = usualSize.height } = options
  if (width !== usualSize.width || height !== usualSize.height) await page.setViewportSize({ width, height })
  const errors: string[] = []
  page.on('pageerror', error => errors.push(error.message))
  await page.goto(`${origin}/`)
  await page.evaluate("import('/part.js').then(part => { window.part = part })")
  const close = async () => {
    if (!own.closers.delete(close)) return
    if (browser.isConnected()) {
      await script.dispose()
      await freeProfile(profile)
    }
    endAnswers()
    ownLibrary?.remove()
  }
  own.closers.add(close)
  return { page, errors, close }
}

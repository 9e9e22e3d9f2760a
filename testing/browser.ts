// One page in the real Chromium for a test of a single part: the given page modules are bundled on the
// spot, so that such a test needs neither the host nor the page build.
import { resolve } from 'node:path'
import { type Browser, chromium, type Page } from 'playwright-core'
import { rolldown } from 'rolldown'
import { pageModules } from '../desktop/app-files.ts'
import { disabledFeatures } from '../desktop/shell/chromium/habits.ts'
import { editionTable } from '../scripts/texts.ts'
import { createTestLibrary, preferenceBridge, type TestLibrary } from './library.ts'

const root = resolve(import.meta.dirname, '..')
let browser: Browser | undefined

export async function launchBrowser(): Promise<Browser> {
  browser ??= await chromium.launch({
    executablePath: process.env.CHROMIUM_PATH ?? '/usr/bin/chromium',
    args: [
      '--disable-gpu',
      '--hide-scrollbars',
      '--autoplay-policy=no-user-gesture-required',
      `--disable-features=${disabledFeatures}`,
    ],
  })
  return browser
}

export async function closeBrowser(): Promise<void> {
  await browser?.close()
  browser = undefined
}

const bundles = new Map<string, Promise<string>>()

/** A source file as one module with its exports, bundled once in a run. */
function bundle(source: string): Promise<string> {
  let code = bundles.get(source)
  if (!code) {
    code = buildBundle(source)
    bundles.set(source, code)
  }
  return code
}

async function buildBundle(source: string): Promise<string> {
  const build = await rolldown({
    input: resolve(root, source),
    platform: 'browser',
    transform: { define: { 'process.env.NODE_ENV': '"production"', ...editionTable() } },
    onLog(level, log, handler) {
      if (log.code !== 'MODULE_LEVEL_DIRECTIVE') handler(level, log)
    },
  })
  const { output } = await build.generate({ format: 'esm', codeSplitting: false })
  return output[0].code
}

export interface PartOptions {
  html?: string
  css?: string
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
  const context = await (await launchBrowser()).newContext({
    viewport: { width: options.width ?? 1440, height: options.height ?? 950 },
  })
  const page = await context.newPage()
  const errors: string[] = []
  page.on('pageerror', error => errors.push(error.message))
  await context.addInitScript(preferenceBridge)
  if (options.init) await context.addInitScript(options.init)
  let ownLibrary: TestLibrary | undefined
  async function answer(request: Request): Promise<Response> {
    const given = await options.handle?.(request.clone())
    if (given && given.status !== 404) return given
    if (!new URL(request.url).pathname.startsWith('/storage'))
      return given ?? new Response('Not found', { status: 404 })
    ownLibrary ??= createTestLibrary()
    return ownLibrary.library.handle(request)
  }
  const code = await bundle(source)
  // A real origin: local storage, broadcast channels and secure-context features work as in the program.
  await context.route('http://localhost/**', async route => {
    const { pathname } = new URL(route.request().url())
    // Workers have files of their own.
    const worker = pageModules[pathname.slice(1, -'.js'.length)]
    if (pathname === '/part.js' || worker) {
      const body = worker ? await bundle(worker) : code
      return route.fulfill({ contentType: 'text/javascript; charset=utf-8', body })
    }
    if (pathname === '/') {
      return route.fulfill({
        contentType: 'text/html; charset=utf-8',
        body: `<!doctype html><html lang="zh-CN"><head><style>${options.css ?? ''}</style></head><body>${options.html ?? ''}</body></html>`,
      })
    }
    const asked = route.request()
    const body = asked.postDataBuffer()
    const response = await answer(
      new Request(asked.url(), {
        method: asked.method(),
        headers: asked.headers(),
        body: body && new Uint8Array(body),
      }),
    )
    return route.fulfill({
      status: response.status,
      headers: Object.fromEntries(response.headers),
      body: Buffer.from(await response.arrayBuffer()),
    })
  })
  await page.goto('http://localhost/')
  await page.evaluate("import('/part.js').then(part => { window.part = part })")
  return {
    page,
    errors,
    async close() {
      await context.close()
      ownLibrary?.remove()
    },
  }
}

// The whole program for a test: host, browser and pages in processes of their own, without a display, on
// folders that vanish with it. Pages come as Playwright's, windows and dialogs through the shell's side door.
import { type ChildProcess, execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { type AddressInfo, connect, createServer, type Socket } from 'node:net'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { createInterface } from 'node:readline'
import { setTimeout as sleep } from 'node:timers/promises'
import { type Browser, chromium, type Page } from 'playwright-core'
import type { DisplayRole } from '../common/projection-status.ts'
import type { Rectangle } from '../desktop/shell/api.ts'
import { disabledFeatures } from '../desktop/shell/chromium/habits.ts'
import { createStorage } from '../desktop/storage-host.ts'
import { isBuilt, testProgram } from '../scripts/build-state.mjs'

const root = resolve(import.meta.dirname, '..')
const startTimeoutMs = 30_000
const pollMs = 25
const loadEventMs = 5000

/**
 * A start with an output window takes the processor two seconds less. Tests that bring a host of their own are about the
 * shell, and get the browser as users have it.
 */
const savingArguments = [
  // One process less to start and to talk to.
  '--enable-features=NetworkServiceInProcess2',
  // It would read each script beside the page, which then does it again.
  `--disable-features=${disabledFeatures},ScriptStreaming`,
]

/** The browser without windows of its own, which does the same with a third less work. */
const windowless = '/usr/lib/chromium/chromium-headless-shell'

export interface ProgramOptions {
  /** The displays as the browser describes them, for example `{0,0 1600x1000 label=A}{1600,0 1920x1080}`. */
  screens?: string
  /** The operator's saved choice of displays for the output, by their labels. Without it, it comes to the first free one. */
  outputs?: Record<string, DisplayRole>
  /** Pages of the console have its parts as the global `parts`: see `ConsoleParts`. */
  exposed?: boolean
  /** Launch arguments of the program. */
  arguments?: string[]
  env?: Record<string, string>
  /** Runs before the start, for example to put files into the data directory. */
  prepare?(folders: { data: string; user: string }): void
  /** A host other than the program's own. */
  entry?: string
  /** Runs this instead of the host itself, for example `npm start`. */
  command?: [program: string, ...args: string[]]
}

interface WindowRecord {
  url: string
  title: string
  bounds: Rectangle
  visible: boolean
  minimized: boolean
  fullScreen: boolean
  muted: boolean
  focusable: boolean
  alwaysOnTop: boolean
  clickThrough: boolean
  transparent: boolean
  backgroundColor: string
}

interface ShownDialog {
  kind: 'open' | 'save' | 'message' | 'error'
  options: Record<string, unknown>
}

export interface Program {
  /** Data directory (library, backups) and user-data directory (the pages' own storage). */
  readonly data: string
  readonly user: string
  /** Where the files arrive that pages offer for download. */
  readonly downloads: string
  /** The host's process; the browser and its pages descend from it. */
  pid(): number
  /** The console's page, loaded. */
  console(): Promise<Page>
  /** The output windows' pages, loaded, from the leftmost display on; waits until there are so many. */
  outputs(count: number): Promise<Page[]>
  /** The first page whose address (`hanxing://app/…`) contains the text; waits for it. */
  page(address: string): Promise<Page>
  windows(): Promise<WindowRecord[]>
  dialogs(): Promise<ShownDialog[]>
  /** Addresses and folders handed to the system. */
  opened(): Promise<string[]>
  /** Answers the dialog that waits, else the next one: a path, paths, a button's number, or null to cancel. */
  answer(value: string | string[] | number | null): Promise<void>
  /** Does to the window what a user would. */
  act(order: 'minimize' | 'restore' | 'close' | 'move', url: string, bounds?: Partial<Rectangle>): Promise<void>
  /** What the program and its second copies have written to their error streams. */
  errors(): string
  /** Runs a second copy with these arguments, as a user would; gives its exit code. */
  launch(...args: string[]): Promise<number | null>
  /** Waits for the program to end by itself; gives its exit code. */
  ended(): Promise<number | null>
  /** Ends the host at once, as a crash or a power cut would. */
  kill(): Promise<void>
  /** Starts again on the same folders after `kill` or `ended`. */
  start(): void
  /** Ends the program in order and starts it again on the same folders. */
  restart(): Promise<void>
  close(): Promise<void>
}

interface Running {
  host: ChildProcess
  ended: Promise<number | null>
  browser?: Browser
  control?: Socket
}

/** The address as the host knows it, whatever the browser is shown. */
function addressOf(page: Page): string {
  return page.url().replace(/^http:\/\/([\w.-]+)\.([\w-]+)\.localhost/, '$2://$1')
}

/** Ends a page as a fault of the browser would; its window stays. */
export async function crash(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page)
  await Promise.race([session.send('Page.crash'), page.waitForEvent('crash')]).catch(() => {})
}

/** Its window stays, and answers nobody: the page waits for a server that never answers, which costs no processor time. */
export async function hang(page: Page): Promise<void> {
  const silent = createServer(socket =>
    socket
      .unref()
      .on('error', () => {})
      .once('close', () => silent.close()),
  )
  await once(silent.unref().listen(0, '127.0.0.1'), 'listening')
  const { port } = silent.address() as AddressInfo
  await page.evaluate(port => {
    const request = new XMLHttpRequest()
    request.open('GET', `http://127.0.0.1:${port}/`, false)
    setTimeout(() => request.send())
  }, port)
}

async function until<T>(what: string, look: () => T | undefined | Promise<T | undefined>): Promise<T> {
  const end = Date.now() + startTimeoutMs
  while (Date.now() < end) {
    const found = await look()
    if (found !== undefined) return found
    await sleep(pollMs)
  }
  throw new Error(`Timed out waiting for ${what}`)
}

/** As the operator has saved it, when the displays had other numbers: their names tell. */
function storeOutputs(data: string, screens: string, outputs: Record<string, DisplayRole>): void {
  const displays = [...screens.matchAll(/(\d+)x(\d+)[^}]* label=(\w+)/g)].flatMap(([, width, height, label], id) =>
    outputs[label!] ? [{ id, name: `${label}（${width} × ${height}）`, role: outputs[label!] }] : [],
  )
  const selection = displays.map(({ id, name }) => ({ id, name }))
  const roles = Object.fromEntries(displays.map(({ id, role }) => [id, role]))
  const library = createStorage({ directory: data })
  library.commit([
    { space: 'preferences', key: 'projection-displays', type: 'put', value: selection },
    { space: 'preferences', key: 'projection-display-roles', type: 'put', value: roles },
  ])
  library.close()
}

/** A file of the host that tests start. */
export const builtFile = (name: string): string => join(testProgram.folder, 'build', name)

/** Whoever starts a test by itself tests what is written now. */
export function buildIfChanged(): void {
  if (isBuilt(testProgram)) return
  const args = ['scripts/build-pages.ts', '--if-changed', '--for-tests']
  execFileSync(process.execPath, args, { cwd: root, stdio: 'inherit' })
}

export async function startProgram(options: ProgramOptions = {}): Promise<Program> {
  buildIfChanged()
  const folder = mkdtempSync(join(tmpdir(), 'program-'))
  const data = join(folder, 'data')
  const config = join(folder, 'config')
  const user = join(config, 'languang-projection-saas')
  const socketPath = join(folder, 'control')
  const portFile = join(user, 'chromium/DevToolsActivePort')
  const downloads = join(folder, 'downloads')
  mkdirSync(config)
  writeFileSync(join(config, 'user-dirs.dirs'), `XDG_DOWNLOAD_DIR="${downloads}"`)
  const { screens = '{0,0 1600x1000 label=A}{1600,0 1920x1080 label=B}' } = options
  options.prepare?.({ data, user })
  if (options.outputs) storeOutputs(data, screens, options.outputs)

  let errors = ''
  let running: Running
  let lastId = 0
  const waiting = new Map<number, (answer: { ok: boolean; value: unknown; error: string }) => void>()

  function spawnHost(args: string[], control: boolean): ChildProcess {
    const { DISPLAY: _, WAYLAND_DISPLAY: __, ...env } = process.env
    // Who brings a host, a command or a display, measures or draws gets the browser as users have it.
    const hasOwn = options.entry || options.command || options.env?.DISPLAY || env.CHROMIUM_PATH
    const isWindowless = env.VITEST && !hasOwn && existsSync(windowless)
    const browserArguments = [
      '--remote-debugging-port=0',
      `--screen-info=${screens}`,
      ...(options.entry ? [] : savingArguments),
      // It ends without a first page.
      ...(isWindowless ? ['about:blank'] : []),
    ]
    const additions = ['testing/evaluating-pages.ts', ...(options.exposed ? ['testing/exposed-console.ts'] : [])]
    const imports = additions.flatMap(file => ['--import', join(root, file)])
    const own = [process.execPath, ...imports, options.entry ?? builtFile('main-chromium.mjs')] as const
    const [program, ...before] = options.command ?? own
    return spawn(program, [...before, ...args], {
      cwd: root,
      // The channel tells the host when this process has gone, so that it ends too.
      stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
      env: {
        ...env,
        NODE_COMPILE_CACHE: join(root, 'build/compile-cache'),
        XDG_CONFIG_HOME: config,
        HANXING_DATA_DIR: data,
        SHELL_ARGS: JSON.stringify(browserArguments),
        ...(isWindowless ? { CHROMIUM_PATH: windowless } : {}),
        ...(control ? { SHELL_CONTROL: socketPath } : {}),
        ...options.env,
      },
    })
  }

  const keepErrors = ({ stderr }: ChildProcess) =>
    stderr?.on('data', chunk => {
      errors += chunk
    })

  function start(): void {
    rmSync(portFile, { force: true })
    const host = spawnHost(options.arguments ?? [], true)
    host.stdout?.resume()
    keepErrors(host)
    running = { host, ended: new Promise(resolve => host.once('exit', resolve)) }
  }

  async function attach(): Promise<Browser> {
    running.browser ??= await until('the browser', async () => {
      if (running.host.exitCode !== null) throw new Error(`The program ended at its start:\n${errors}`)
      const [port, path] = existsSync(portFile) ? readFileSync(portFile, 'utf8').split('\n') : []
      if (!port || !path) return undefined
      // Its own defaults would take the downloads away from the program.
      return await chromium.connectOverCDP(`ws://127.0.0.1:${port}${path}`, { noDefaults: true })
    })
    return running.browser
  }

  async function findPage(what: string, fits: (page: Page) => boolean): Promise<Page> {
    const browser = await attach()
    const page = await until(what, () =>
      browser
        .contexts()
        .flatMap(context => context.pages())
        .find(fits),
    )
    // Playwright can miss the event of a page that loads just while it is found, and would wait for it in vain.
    await page.waitForLoadState('load', { timeout: loadEventMs }).catch(() =>
      until(`${what} to load`, async () => {
        const state = await page.evaluate(() => document.readyState).catch(() => undefined)
        return state === 'complete' || undefined
      }),
    )
    return page
  }

  async function control(): Promise<Socket> {
    running.control ??= await until('the control socket', async () => {
      const socket = connect(socketPath)
      const connected = await new Promise<boolean>(resolve => {
        socket.once('connect', () => resolve(true)).once('error', () => resolve(false))
      })
      if (!connected) return undefined
      socket.on('error', () => {})
      createInterface(socket).on('line', line => {
        const answer = JSON.parse(line)
        waiting.get(answer.id)?.(answer)
        waiting.delete(answer.id)
      })
      return socket
    })
    return running.control
  }

  async function order<T>(name: string, details: object = {}): Promise<T> {
    const socket = await control()
    const id = ++lastId
    const answer = await new Promise<{ ok: boolean; value: unknown; error: string }>(resolve => {
      waiting.set(id, resolve)
      socket.write(`${JSON.stringify({ ...details, id, order: name })}\n`)
    })
    if (!answer.ok) throw new Error(answer.error)
    return answer.value as T
  }

  async function stop(signal: 'SIGTERM' | 'SIGKILL'): Promise<void> {
    const { host, ended, browser, control } = running
    control?.destroy()
    host.kill(signal)
    await ended
    await browser?.close().catch(() => {})
  }

  const program: Program = {
    data,
    user,
    downloads,
    pid: () => running.host.pid ?? 0,
    console: () => findPage('the console', page => addressOf(page) === 'hanxing://app/'),
    async outputs(count) {
      const windows = await until(`${count} output windows`, async () => {
        const found = (await program.windows()).filter(({ url }) => url.startsWith('hanxing://app/projection.html'))
        return found.length === count ? found : undefined
      })
      windows.sort((a, b) => a.bounds.x - b.bounds.x || a.bounds.y - b.bounds.y)
      return Promise.all(windows.map(({ url }) => program.page(url)))
    },
    page: address => findPage(address, page => addressOf(page).includes(address)),
    windows: () => order('windows'),
    dialogs: () => order('dialogs'),
    opened: () => order('opened'),
    answer: value => order('answer', { value }),
    act: (name, url, bounds) => order(name, { url, bounds }),
    errors: () => errors,
    launch(...args) {
      const second = spawnHost(args, false)
      keepErrors(second)
      return new Promise(resolve => second.once('close', resolve))
    },
    ended: () => running.ended,
    kill: () => stop('SIGKILL'),
    start,
    async restart() {
      await stop('SIGTERM')
      start()
    },
    async close() {
      await stop('SIGTERM')
      rmSync(folder, { recursive: true, force: true, maxRetries: 10 })
    },
  }
  start()
  return program
}

// The browser process: found, started on its profile, spoken to over pipes, and gone when the host is.
import { type ChildProcess, spawn } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, readlinkSync, rmSync, writeFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import type { Readable, Writable } from 'node:stream'
import { setTimeout as sleep } from 'node:timers/promises'
import { type Connection, connect } from './connection.ts'
import { disabledFeatures, switchOffHabits } from './habits.ts'

const closeTimeoutMs = 5000
const leftoverTimeoutMs = 3000
const complaintLength = 2000

const commonArguments = [
  '--disable-popup-blocking',
  `--disable-features=${disabledFeatures}`,
  '--remote-debugging-pipe',
  '--no-first-run',
  '--no-default-browser-check',
  '--hide-crash-restore-bubble',
  '--test-type',
  '--disable-gpu',
  // Its watcher delays the start, and nobody would read the reports.
  '--disable-crash-reporter',
  '--disable-breakpad',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--disable-quic',
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
  '--autoplay-policy=no-user-gesture-required',
  '--password-store=basic',
]

const visibleArguments = [
  // The browser then leaves out its own menus and nearly all of its keys, and its notice about full screen.
  '--force-app-mode',
  `--app-id=${'a'.repeat(32)}`,
  '--window-size=1,1',
  '--gtk-version=3',
  '--enable-unsafe-extension-debugging',
  // On Wayland, which it would choose by itself, no program can place its windows.
  ...(process.env.DISPLAY ? ['--ozone-platform=x11'] : []),
]

export interface Browser {
  readonly connection: Connection
  /** Settles when the process has ended, whoever ended it, with the last that it wrote to its error stream. */
  readonly ended: Promise<string>
  close(): Promise<void>
}

export interface BrowserOptions {
  profile: string
  headless: boolean
  /** After the layer's own; of two arguments of one kind the browser takes the last. */
  arguments: string[]
}

/** Debian's `chromium` is a script that takes a while to find this. */
const debianBrowser = '/usr/lib/chromium/chromium'

function findBrowser(): string {
  const { CHROMIUM_PATH, PATH = '' } = process.env
  const files = [debianBrowser, ...PATH.split(delimiter).map(folder => join(folder, 'chromium'))]
  const file = CHROMIUM_PATH || files.find(existsSync)
  if (!file) throw new Error('Chromium is missing: install the system package chromium')
  return file
}

/** The process that holds the profile, when it is a browser on this very profile. */
function holder(profile: string): number | undefined {
  try {
    const id = Number(readlinkSync(join(profile, 'SingletonLock')).split('-').at(-1))
    return readFileSync(`/proc/${id}/cmdline`, 'utf8').includes(`--user-data-dir=${profile}\0`) ? id : undefined
  } catch {
    return undefined
  }
}

/** After a crash of the host its browser ends by itself, but may need a moment, and leaves its locks. */
async function clearLeftovers(profile: string): Promise<void> {
  const patience = AbortSignal.timeout(leftoverTimeoutMs)
  for (let id = holder(profile); id !== undefined; id = holder(profile)) {
    if (patience.aborted) process.kill(id, 'SIGKILL')
    await sleep(20)
  }
  for (const name of ['SingletonLock', 'SingletonSocket', 'SingletonCookie'])
    rmSync(join(profile, name), { force: true })
}

/**
 * Until a page has painted, the desktop fills its window with the theme's colour, which would light up a
 * projector. Dialogs keep their own.
 */
const theme = `@import url("resource:///org/gtk/libgtk/theme/Adwaita/gtk-contained.css");
window.background:not(.dialog) { background-color: black; }`

function writeTheme(profile: string): NodeJS.ProcessEnv {
  const data = join(profile, 'shell-data')
  const folder = join(data, 'themes/Shell/gtk-3.0')
  mkdirSync(folder, { recursive: true })
  writeFileSync(join(folder, 'gtk.css'), theme)
  const { XDG_DATA_DIRS = '/usr/local/share:/usr/share' } = process.env
  return { ...process.env, XDG_DATA_DIRS: `${data}:${XDG_DATA_DIRS}`, GTK_THEME: 'Shell' }
}

function stop(child: ChildProcess): void {
  try {
    // The browser leads a process group of its own.
    if (child.pid) process.kill(-child.pid, 'SIGKILL')
  } catch {
    // It has just ended.
  }
}

export async function startBrowser({ profile, headless, ...options }: BrowserOptions): Promise<Browser> {
  mkdirSync(profile, { recursive: true, mode: 0o700 })
  await clearLeftovers(profile)
  switchOffHabits(profile)
  const child = spawn(
    findBrowser(),
    [
      ...commonArguments,
      `--user-data-dir=${profile}`,
      ...(headless ? ['--headless=new', '--hide-scrollbars'] : visibleArguments),
      ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
      ...options.arguments,
    ],
    // A group of its own: an interrupt from the terminal reaches the host alone, which then closes in order.
    {
      stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
      detached: true,
      env: headless ? process.env : writeTheme(profile),
    },
  )
  let complaints = ''
  child.stderr?.on('data', (text: Buffer) => {
    complaints = (complaints + text).slice(-complaintLength)
  })
  const ended = new Promise<string>(resolve => {
    child.once('exit', () => resolve(complaints))
    child.once('error', error => resolve(error.message))
  })
  // It answers as soon as it can; until then the first orders wait in the pipe.
  const connection = connect(child.stdio[4] as Readable, child.stdio[3] as Writable)
  return {
    connection,
    ended,
    async close() {
      connection.send('Browser.close').catch(() => {})
      await Promise.race([ended, sleep(closeTimeoutMs, undefined, { ref: false })])
      stop(child)
    },
  }
}

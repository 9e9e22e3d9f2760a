// Prepares a clone: packages, the browser and fonts from the system's packages, texts and the page build.
// Runs on the Node that the user has; everything after it runs on the project's own. What is in place is
// only looked at, so that a prepared clone starts at once.
import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { delimiter, dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { isBuilt } from './build-state.mjs'
import { missingSources } from './text-state.mjs'

export const root = join(dirname(fileURLToPath(import.meta.url)), '..')
export const node = join(root, 'node_modules/node/bin', process.platform === 'win32' ? 'node.exe' : 'node')

const { DISPLAY, WAYLAND_DISPLAY } = process.env
const systemPackages = ['chromium', 'fonts-liberation', 'fonts-noto-cjk']
// Shows the file and message dialogs.
if (DISPLAY || WAYLAND_DISPLAY) systemPackages.push('zenity')

/** Runs a program in the foreground; its own output says what went wrong, so nothing is added to it. */
export function run(program, ...args) {
  const { status, error } = spawnSync(program, args, { cwd: root, stdio: 'inherit' })
  if (error) console.error(error.message)
  if (status !== 0) process.exit(status ?? 1)
}

/** Answers whether there was anything to install. */
function installPackages() {
  const stamp = join(root, 'node_modules/.prepared')
  const lock = readFileSync(join(root, 'package-lock.json'), 'utf8')
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === lock) return false
  console.error('Installing packages')
  // The npm that runs this script is a JavaScript file, which no platform needs a shell for.
  const npm = process.env.npm_execpath
  const args = ['ci', '--no-audit', '--no-fund', '--loglevel=error']
  if (npm) run(process.execPath, npm, ...args)
  else run('npm', ...args)
  installSystemPackages()
  writeFileSync(stamp, lock)
  return true
}

function isInstalled(program) {
  const { PATH = '' } = process.env
  return PATH.split(delimiter).some(folder => existsSync(join(folder, program)))
}

function hasBrowser() {
  return Boolean(process.env.CHROMIUM_PATH) || isInstalled('chromium')
}

function hasChineseFont() {
  const { stdout } = spawnSync('fc-list', [':lang=zh-cn', 'file'], { encoding: 'utf8' })
  return Boolean(stdout?.trim())
}

const mayInstall = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')
const installCommands = packages => [
  ['update', '-qq'],
  ['install', '-y', '-qq', '--no-install-recommends', ...packages],
]

function installSystemPackages() {
  if (process.platform !== 'linux' || (hasBrowser() && hasChineseFont())) return
  if (mayInstall) {
    console.error('Installing the browser and fonts')
    process.env.DEBIAN_FRONTEND = 'noninteractive'
    for (const command of installCommands(systemPackages)) run('apt-get', ...command)
    return
  }
  console.error(`Install these system packages: ${systemPackages.join(' ')}`)
  // Without the fonts the program still runs.
  if (!hasBrowser()) process.exit(1)
}

/** Fetches the Bible texts that would be samples. What doesn't come in time comes at a later start. */
export function fetchTexts({ firstAnswerMs = 10_000, timeoutMs } = {}) {
  if (!missingSources().length) return
  const args = ['--use-env-proxy', 'scripts/texts/download.ts', `${firstAnswerMs}`]
  const { status } = spawnSync(node, args, { cwd: root, timeout: timeoutMs })
  if (status === 0) return
  console.error('The Chinese and Korean Bible texts could not be fetched: samples stand in until a later start.')
}

/**
 * What tests alone need: a virtual display for visible windows, and an office program whose pages imported ones are
 * compared with. Without them these tests are skipped.
 */
export function installForTests() {
  if (process.platform !== 'linux') return
  const hasDisplay = ['Xvfb', 'openbox', 'xdotool'].every(isInstalled)
  const hasOffice = existsSync('/usr/lib/libreoffice/program/libsdlo.so')
  const packages = [
    ...(hasDisplay ? [] : ['xvfb', 'openbox', 'xdotool']),
    ...(hasOffice ? [] : ['libreoffice-impress-nogui', 'fonts-crosextra-carlito']),
  ]
  if (!packages.length) return
  if (!mayInstall) {
    console.error(`Some tests are skipped; they need these system packages: ${packages.join(' ')}`)
    return
  }
  console.error('Installing what tests need')
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  for (const command of installCommands(packages)) spawnSync('apt-get', command, { stdio: 'inherit', env })
}

/** Texts are fetched when the program itself is to start, never for tests. */
export function prepare({ isStart = false } = {}) {
  const isFirst = installPackages()
  if (!hasBrowser()) installSystemPackages()
  // Before the build, on which other starts wait.
  if (isStart) fetchTexts({ firstAnswerMs: isFirst ? undefined : 1500, timeoutMs: 30_000 })
  if (!isBuilt()) run(node, 'scripts/build-pages.ts', '--if-changed')
}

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

function hasBrowser() {
  const { CHROMIUM_PATH, PATH = '' } = process.env
  return Boolean(CHROMIUM_PATH) || PATH.split(delimiter).some(folder => existsSync(join(folder, 'chromium')))
}

function hasChineseFont() {
  const { stdout } = spawnSync('fc-list', [':lang=zh-cn', 'file'], { encoding: 'utf8' })
  return Boolean(stdout?.trim())
}

const mayInstall = () => process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')

/** Tests compare imported pages with those of an office program; where there is none they are skipped. */
export function installOffice() {
  if (process.platform !== 'linux' || existsSync('/usr/lib/libreoffice/program/libsdlo.so') || !mayInstall()) return
  console.error('Installing the office program that tests compare with')
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  const packages = ['libreoffice-impress-nogui', 'fonts-crosextra-carlito']
  for (const args of [['update'], ['install', '-y', '--no-install-recommends', ...packages]]) {
    spawnSync('apt-get', ['-qq', ...args], { stdio: 'inherit', env })
  }
}

function installSystemPackages() {
  if (process.platform !== 'linux' || (hasBrowser() && hasChineseFont())) return
  if (mayInstall()) {
    console.error('Installing the browser and fonts')
    process.env.DEBIAN_FRONTEND = 'noninteractive'
    run('apt-get', 'update', '-qq')
    run('apt-get', 'install', '-y', '-qq', '--no-install-recommends', ...systemPackages)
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

/** Texts are fetched when the program itself is to start, never for tests. */
export function prepare({ isStart = false } = {}) {
  const isFirst = installPackages()
  if (!hasBrowser()) installSystemPackages()
  // Before the build, on which other starts wait.
  if (isStart) fetchTexts({ firstAnswerMs: isFirst ? undefined : 1500, timeoutMs: 30_000 })
  if (!isBuilt()) run(node, 'scripts/build-pages.ts', '--if-changed')
}

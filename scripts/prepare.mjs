// Prepares a clone: packages, the browser and fonts from the system's packages, texts and the page build.
// Runs on the Node that the user has; everything after it runs on the project's own. What is in place is
// only looked at, so that a prepared clone starts at once.
import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { delimiter, dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { isBuilt, ownProgram, testProgram } from './build-state.mjs'
import { electronProgram, fetchElectron } from './electron.mjs'
import { say, stop } from './say.mjs'
import { missingSources } from './text-state.mjs'
import { foreground } from './turn.mjs'

export const root = join(dirname(fileURLToPath(import.meta.url)), '..')
export const electronFolder = join(root, 'node_modules/electron')
const packagedNode = join(root, 'node_modules/node/bin', process.platform === 'win32' ? 'node.exe' : 'node')
export const oldestNode = 24

/** The Node that runs the sources: the project's own or, on a system that its package doesn't know, the user's. */
export function findNode() {
  if (existsSync(packagedNode)) return packagedNode
  // Some systems build theirs without TypeScript.
  const runsSources = Number.parseInt(process.versions.node, 10) >= oldestNode && process.features.typescript
  return runsSources ? process.execPath : stop('请从 nodejs.org 安装 Node.js 24 或更高版本，然后重新启动。')
}

const { DISPLAY, WAYLAND_DISPLAY } = process.env
const systemPackages = ['chromium', 'fonts-liberation', 'fonts-noto-cjk']
// Shows the file and message dialogs.
if (DISPLAY || WAYLAND_DISPLAY) systemPackages.push('zenity')

/** Runs a program in the foreground; its own output says what went wrong, so nothing is added to it. */
export function run(program, ...args) {
  const { status, error } = spawnSync(program, args, { cwd: root, stdio: foreground() })
  if (error) console.error(error.message)
  if (status !== 0) process.exit(status ?? 1)
}

/** Answers whether there was anything to install. */
function installPackages() {
  const stamp = join(root, 'node_modules/.prepared')
  const lock = readFileSync(join(root, 'package-lock.json'), 'utf8')
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === lock) return false
  say('正在安装程序包')
  // The npm that runs this script is a JavaScript file, which no platform needs a shell for.
  const npm = process.env.npm_execpath
  const args = ['ci', '--no-audit', '--no-fund', '--loglevel=error']
  if (npm) run(process.execPath, npm, ...args)
  else run('npm', ...args)
  // npm says nothing of an optional package that it couldn't install. Without any Node the next start tries again.
  findNode()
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
    say('正在安装浏览器和字体')
    process.env.DEBIAN_FRONTEND = 'noninteractive'
    for (const command of installCommands(systemPackages)) run('apt-get', ...command)
    return
  }
  say('请安装这些系统软件包：{0}', systemPackages.join(' '))
  // Without the fonts the program still runs.
  if (!hasBrowser()) process.exit(1)
}

/** Fetches the Bible texts that would be samples. What doesn't come in time comes at a later start. */
export function fetchTexts({ firstAnswerMs = 10_000, timeoutMs } = {}) {
  if (!missingSources().length) return
  const args = ['--use-env-proxy', 'scripts/texts/download.ts', `${firstAnswerMs}`]
  const { status } = spawnSync(findNode(), args, { cwd: root, timeout: timeoutMs })
  if (status === 0) return
  say('中文和韩文圣经未能下载，先用示例代替；以后启动时会再试。')
}

/** Runs the system's own installation; what it can't have is missing. */
function tryInstall(packages) {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  for (const command of installCommands(packages)) spawnSync('apt-get', command, { stdio: 'inherit', env })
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
  if (packages.length && mayInstall) {
    console.error('Installing what tests need')
    tryInstall(packages)
  } else if (packages.length) {
    console.error(`Some tests are skipped; they need these system packages: ${packages.join(' ')}`)
  }
  if (mayInstall && !isInstalled('chromium-headless-shell')) installTestBrowser()
}

/** The browser without windows: tests of single pages need a third less time with it. */
function installTestBrowser() {
  const { stdout } = spawnSync('dpkg-query', ['--show', 'chromium'], { encoding: 'utf8' })
  const version = stdout?.trim().split('\t')[1]
  // In any other version it would bring another Chromium along.
  if (version) tryInstall([`chromium-headless-shell=${version}`])
}

/** New Windows computers may refuse all code without a certificate: the bundler, and what unpacks Electron. */
function checkNativeCode(node) {
  const load = `Promise.all([import('rolldown'), import('@electron-internal/extract-zip')])
    .catch(error => console.error(require('node:util').inspect(error, { depth: null })))`
  const { stderr } = spawnSync(node, ['--eval', load], { cwd: root, encoding: 'utf8' })
  if (!stderr.includes('ERR_DLOPEN_FAILED')) return
  stop(
    'Windows 的“智能应用控制”拦住了没有证书的程序：请在“Windows 安全中心 > 应用和浏览器控制 > 智能应用控制设置”中将它关闭，然后重新启动。',
  )
}

/** Texts and Electron are fetched when the program itself is to start, never for tests. */
export function prepare({ isStart = false } = {}) {
  const program = isStart ? ownProgram : testProgram
  const isFirst = installPackages()
  if (!hasBrowser()) installSystemPackages()
  const node = findNode()
  const isReady = () => isBuilt(program) && existsSync(electronProgram(electronFolder))
  if (process.platform === 'win32' && !isReady()) checkNativeCode(node)
  // Before the build, on which other starts wait.
  if (isStart) fetchTexts({ firstAnswerMs: isFirst ? undefined : 1500, timeoutMs: 30_000 })
  if (isStart && process.platform !== 'linux') fetchElectron(node, electronFolder)
  if (!isBuilt(program)) run(node, 'scripts/build-pages.ts', '--if-changed', ...(isStart ? [] : ['--for-tests']))
}

// Prepares a clone: packages, the browser and fonts from the system's packages, texts and the page build.
// Runs on the Node that the user has; everything after it runs on the project's own.
import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

export const root = join(dirname(fileURLToPath(import.meta.url)), '..')
export const node = join(root, 'node_modules/.bin/node')

function installPackages() {
  const stamp = join(root, 'node_modules/.prepared')
  const lock = readFileSync(join(root, 'package-lock.json'), 'utf8')
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === lock) return
  execFileSync('npm', ['ci', '--no-audit', '--no-fund'], {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  })
  writeFileSync(stamp, lock)
}

function installBrowser() {
  if (process.platform !== 'linux' || spawnSync('which', ['chromium']).status === 0) return
  const packages = ['chromium', 'fonts-noto-cjk']
  if (process.getuid?.() !== 0 || !existsSync('/usr/bin/apt-get')) {
    throw new Error(`Install these system packages first: ${packages.join(' ')}`)
  }
  execFileSync('apt-get', ['update', '-q'], { stdio: 'inherit' })
  execFileSync('apt-get', ['install', '-y', '-q', ...packages], { stdio: 'inherit' })
}

export function prepare() {
  installPackages()
  installBrowser()
  execFileSync(node, ['scripts/build-pages.ts'], { cwd: root, stdio: 'inherit' })
}

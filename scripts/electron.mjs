// Electron's own program for this computer. Its package comes without it and would fetch it at the first start, but
// past no proxy, and would answer a failure with a stack.
import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { electronMissing, say, stop } from './say.mjs'
import { foreground } from './turn.mjs'

/** Where the program lies in the package, or in the folder that Electron's own setting names. */
export function electronProgram(folder) {
  const { ELECTRON_OVERRIDE_DIST_PATH: dist = join(folder, 'dist') } = process.env
  const pathFile = join(folder, 'path.txt')
  return join(dist, existsSync(pathFile) ? readFileSync(pathFile, 'utf8') : 'electron')
}

export function fetchElectron(node, folder) {
  if (existsSync(electronProgram(folder))) return
  say('正在下载 Electron（约 120 MB），可能需要几分钟')
  const { ELECTRON_MIRROR, ...env } = process.env
  // A mirror that someone has named is nearer than Electron's own place, but may lack this version.
  for (const mirror of ELECTRON_MIRROR ? [{ ELECTRON_MIRROR }, {}] : [{}]) {
    const { status } = spawnSync(node, ['--stack-trace-limit=0', join(folder, 'install.js')], {
      stdio: foreground(),
      env: { ...env, ...mirror, ELECTRON_GET_USE_PROXY: '1' },
    })
    if (status === 0) return
  }
  stop(electronMissing)
}

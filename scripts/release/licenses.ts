// The licences of what others have made and the program holds: each has to come along with what it covers.
import { cpSync, existsSync, globSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'

const root = resolve(import.meta.dirname, '../..')
const renderer = 'node_modules/pdfjs-dist'
/** Where they lie in the application directory, and where they come from. */
const licenseFiles: Record<string, string> = {
  'assets/fonts/LICENSE.txt': 'assets/fonts/LICENSE.txt',
  'pdfjs/LICENSE': `${renderer}/LICENSE`,
  'pdfjs/wasm/LICENSE_JBIG2': `${renderer}/wasm/LICENSE_JBIG2`,
  'pdfjs/wasm/LICENSE_OPENJPEG': `${renderer}/wasm/LICENSE_OPENJPEG`,
}

/** The packages that the scripts of a folder were built from, by what their maps name. */
function findPackages(folder: string): string[] {
  const maps = globSync('**/*.js.map', { cwd: folder }).map(file => readFileSync(join(folder, file), 'utf8'))
  const sources = maps.flatMap(map => JSON.parse(map).sources as string[])
  const names = sources.flatMap(source => /.*node_modules\/((?:@[^/]+\/)?[^/]+)/.exec(source)?.[1] ?? [])
  return [...new Set(names)].sort()
}

/** Its own file, or what it says of itself elsewhere. */
function readNotice(folder: string): string {
  const file = readdirSync(folder).find(name => /^licen[cs]e/i.test(name))
  if (file) return readFileSync(join(folder, file), 'utf8')
  const readme = join(folder, 'README.md')
  const [notice] = (existsSync(readme) && /^#+ Licen[cs]e$[^#]*/im.exec(readFileSync(readme, 'utf8'))) || []
  const { license, homepage } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))
  return notice ?? `${license}, ${homepage}`
}

/** Adds them to a copy of the application directory, whose maps may be left out there. */
export function addLicenses(built: string, application: string): void {
  for (const [path, source] of Object.entries(licenseFiles)) cpSync(join(root, source), join(application, path))
  const notices = findPackages(built).map(name => {
    const notice = readNotice(join(root, 'node_modules', name))
    return `${name}\n${'-'.repeat(name.length)}\n\n${notice.trim()}\n`
  })
  writeFileSync(join(application, 'LICENSES.txt'), notices.join('\n\n'))
}

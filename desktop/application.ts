// Where the program's own files lie, and the one private origin that all its pages come from.
import { join } from 'node:path'
import description from '../package.json' with { type: 'json' }

// The sources in `desktop` and Electron's bundle in `build` both lie one folder below the project.
const project = join(import.meta.dirname, '..')

export const applicationDirectory = join(project, 'build/app')
export const appIcon = join(project, 'assets/app-icon.png')
export const bridgeFile = join(project, 'build/bridge.cjs')

export const { version, updateManifestUrl } = description

// Neither the origin nor the folder's name ever changes, whatever the product is called: what older
// versions kept in the pages' own storage is found only through both.
export const privateScheme = 'hanxing'
export const privateOrigin = `${privateScheme}://app`
export const consoleAddress = `${privateOrigin}/`
export const userDirectoryName = 'languang-projection-saas'

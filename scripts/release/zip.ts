// A folder as one file to hand on. Links and the right to run are kept, since a Mac program is lost without them, and
// empty folders, by whose names a Mac knows which languages it speaks.
import { lstatSync, readdirSync, readFileSync, readlinkSync } from 'node:fs'
import { join } from 'node:path'
import { type Zippable, zipSync } from 'fflate'

const unix = 3

/** Everything in the folder lies in one folder of that name. */
export function zipFolder(folder: string, name: string): Uint8Array {
  const files: Zippable = {}
  const add = (file: string, path: string) => {
    const entry = lstatSync(file)
    const attributes = { os: unix, attrs: entry.mode << 16 }
    if (entry.isDirectory()) {
      const names = readdirSync(file)
      for (const inner of names) add(join(file, inner), `${path}/${inner}`)
      if (!names.length) files[`${path}/`] = [new Uint8Array(), { ...attributes, level: 0 }]
      return
    }
    const bytes = entry.isSymbolicLink() ? Buffer.from(readlinkSync(file)) : readFileSync(file)
    files[path] = [bytes, attributes]
  }
  add(folder, name)
  return zipSync(files)
}

// A folder as one file to hand on. Links and the right to run are kept: a Mac program is lost without them.
import { lstatSync, readdirSync, readFileSync, readlinkSync } from 'node:fs'
import { join } from 'node:path'
import { type Zippable, zipSync } from 'fflate'

const unix = 3

/** Everything in the folder lies in one folder of that name. */
export function zipFolder(folder: string, name: string): Uint8Array {
  const files: Zippable = {}
  const add = (file: string, path: string) => {
    const entry = lstatSync(file)
    if (entry.isDirectory()) {
      for (const inner of readdirSync(file)) add(join(file, inner), `${path}/${inner}`)
      return
    }
    const bytes = entry.isSymbolicLink() ? Buffer.from(readlinkSync(file)) : readFileSync(file)
    files[path] = [bytes, { os: unix, attrs: entry.mode << 16 }]
  }
  add(folder, name)
  return zipSync(files)
}

// One host for each user-data folder. The lock is the system's own on an open file, so none outlives a crash;
// a second start leaves its arguments in the folder for the first.
import { type FSWatcher, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, watch, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'

const launchFile = /^launch-.*\.json$/

export interface InstanceLock {
  release(): void
}

/** Takes the lock, or hands this start's arguments to the process that holds it. */
export function lockInstance(folder: string, onLaunch: (argv: string[]) => void): InstanceLock | undefined {
  const launches = join(folder, 'launches')
  mkdirSync(launches, { recursive: true, mode: 0o700 })
  const file = new DatabaseSync(join(folder, 'instance.lock'))
  try {
    file.exec('PRAGMA locking_mode = EXCLUSIVE; BEGIN EXCLUSIVE')
  } catch {
    file.close()
    const name = `launch-${process.pid}-${Date.now()}.json`
    const draft = join(launches, `${name}.part`)
    writeFileSync(draft, JSON.stringify(process.argv), { mode: 0o600 })
    renameSync(draft, join(launches, name))
    return undefined
  }

  /** Each file once, whoever sees it first; those of a former holder are out of date. */
  function take(): string[] {
    return readdirSync(launches)
      .filter(name => launchFile.test(name))
      .map(name => {
        const text = readFileSync(join(launches, name), 'utf8')
        rmSync(join(launches, name))
        return text
      })
  }
  take()
  const watcher: FSWatcher = watch(launches, { persistent: false }, () => {
    for (const text of take()) onLaunch(JSON.parse(text))
  })
  return {
    release() {
      watcher.close()
      file.close()
    },
  }
}

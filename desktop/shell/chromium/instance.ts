// One host for each user-data folder. The lock is the system's own on an open file, so none outlives a crash;
// a second start leaves its arguments in the folder and waits until the first has taken them, or has ended.
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'

const launchFile = /^launch-(\d+)\.json$/
const takePollMs = 100
const waitPollMs = 20
/** Longer than the first needs to end. */
const patienceMs = 15_000
/** SQLite's code for a lock that somebody else holds. */
const busy = 5

export interface InstanceOptions {
  onLaunch(argv: string[]): void
  /** What is about to end takes no launch: the second start then runs in its place. */
  isLeaving(): boolean
}

export interface InstanceLock {
  release(): void
}

/** False while another process holds the lock; any other failure is the disk's or the folder's. */
function tryLock(file: DatabaseSync): boolean {
  try {
    // Without a journal of its own on the disk, which may be full.
    file.exec('PRAGMA journal_mode = MEMORY; BEGIN EXCLUSIVE')
    return true
  } catch (error) {
    if ((error as { errcode?: number }).errcode === busy) return false
    throw error
  }
}

function isRunning(process: number): boolean {
  return existsSync(`/proc/${process}`)
}

/** Nothing else runs yet in a process that waits for its lock. */
function pause(ms: number): void {
  Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, ms)
}

/** Takes the lock, or hands this start's arguments to the process that holds it. */
export function lockInstance(folder: string, { onLaunch, isLeaving }: InstanceOptions): InstanceLock | undefined {
  const launches = join(folder, 'launches')
  mkdirSync(launches, { recursive: true, mode: 0o700 })
  const file = new DatabaseSync(join(folder, 'instance.lock'))

  if (!tryLock(file)) {
    const launch = join(launches, `launch-${process.pid}.json`)
    writeFileSync(`${launch}.part`, JSON.stringify(process.argv), { mode: 0o600 })
    renameSync(`${launch}.part`, launch)
    const end = performance.now() + patienceMs
    while (!tryLock(file)) {
      const isTaken = !existsSync(launch)
      if (isTaken || performance.now() > end) {
        console.error(isTaken ? 'Already running: handed over to it' : 'The running program does not answer')
        rmSync(launch, { force: true })
        file.close()
        return undefined
      }
      pause(waitPollMs)
    }
    rmSync(launch, { force: true })
  }

  function takeLaunches(): void {
    if (isLeaving()) return
    for (const name of readdirSync(launches)) {
      const [, starter] = launchFile.exec(name) ?? []
      if (!starter) continue
      const text = readFileSync(join(launches, name), 'utf8')
      rmSync(join(launches, name))
      // Whoever left it and no longer waits was ended meanwhile.
      if (isRunning(Number(starter))) onLaunch(JSON.parse(text))
    }
  }
  const timer = setInterval(takeLaunches, takePollMs).unref()
  return {
    release() {
      clearInterval(timer)
      file.close()
    },
  }
}

// A worker thread for the library's long work, which would block the host's main thread. It starts with its first task
// and does one after another.
import { extname, join } from 'node:path'
import { Worker } from 'node:worker_threads'
import { libraryClosed } from './storage-error.ts'
import type { StorageTasks, ThreadAnswer, ThreadData } from './storage-worker.ts'

export interface StorageThread {
  /** Byte arrays are transferred, not copied: the caller loses them. */
  run<Name extends keyof StorageTasks>(
    name: Name,
    ...args: Parameters<StorageTasks[Name]>
  ): Promise<ReturnType<StorageTasks[Name]>>
  /** Returns when the task under way is done with its file. What waits behind it fails. */
  end(): void
}

// Beside the bundles lies the thread's own; from the sources Node runs it as it is.
const workerFile = join(
  import.meta.dirname,
  extname(import.meta.filename) === '.ts' ? 'storage-worker.ts' : 'storage-worker.cjs',
)
const longestEndMs = 10_000

export function createStorageThread(path: string): StorageThread {
  const busy = new Int32Array(new SharedArrayBuffer(4))
  let worker: Worker | undefined
  let task: PromiseWithResolvers<unknown> | undefined
  let last: Promise<unknown> = Promise.resolve()
  let ended = false

  function start(): Worker {
    const data: ThreadData = { path, busy }
    const started = new Worker(workerFile, { workerData: data })
    started.on('message', ({ value, failure }: ThreadAnswer) => {
      if (failure) task?.reject(Object.assign(new Error(failure.message), failure))
      else task?.resolve(value)
    })
    // It has run out of memory, for example: the next task gets a new one.
    started.on('error', error => {
      busy[0] = 0
      worker = undefined
      task?.reject(error)
    })
    return started
  }

  async function perform(name: string, args: unknown[]): Promise<unknown> {
    if (ended) throw libraryClosed()
    worker ??= start()
    task = Promise.withResolvers()
    busy[0] = 1
    const bytes = args.filter(argument => argument instanceof Uint8Array)
    worker.postMessage(
      { name, args },
      bytes.map(({ buffer }) => buffer as ArrayBuffer),
    )
    return task.promise
  }

  return {
    run(name, ...args) {
      const result = last.then(() => perform(name, args))
      last = result.catch(() => {})
      return result as Promise<ReturnType<StorageTasks[typeof name]>>
    },
    end() {
      if (ended) return
      ended = true
      Atomics.wait(busy, 0, 1, longestEndMs)
      worker?.terminate()
      task?.reject(libraryClosed())
    },
  }
}

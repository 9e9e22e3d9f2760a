// Fetches the sources of the Bible texts that are missing. The set-up starts it as a process of its own and ends
// it when it takes too long.
import { mkdirSync, writeFileSync } from 'node:fs'
import { missingSources, textFolders } from '../text-state.mjs'
import { isWhole, sourceFile } from './sources.mjs'

export interface TextSource {
  address: string
  size: number
  sha256: string
}

export interface Patience {
  /** Until the first answer. */
  firstAnswerMs: number
  /** Between two signs of life after it. */
  silenceMs: number
}

async function readBody(response: Response, size: number, onPart: () => void): Promise<Buffer> {
  const parts: Uint8Array[] = []
  let length = 0
  for await (const part of response.body ?? []) {
    onPart()
    length += part.length
    if (length > size) throw new Error(`More than ${size} bytes`)
    parts.push(part)
  }
  return Buffer.concat(parts)
}

/** Keeps each source as soon as it is whole. The first failure ends it. */
export async function download(sources: readonly TextSource[], folder: string, patience: Patience): Promise<void> {
  const waiting = new AbortController()
  let timer = setTimeout(() => waiting.abort(), patience.firstAnswerMs)
  const keepWaiting = () => {
    clearTimeout(timer)
    timer = setTimeout(() => waiting.abort(), patience.silenceMs)
  }
  try {
    for (const source of sources) {
      const response = await fetch(source.address, { signal: waiting.signal })
      keepWaiting()
      const bytes = await readBody(response, source.size, keepWaiting)
      // A packed answer that was cut off, or a guest network's login page, looks like any other answer.
      if (!isWhole(source, bytes)) throw new Error(`Not the file that ${source.address} had`)
      mkdirSync(folder, { recursive: true })
      writeFileSync(sourceFile(source, folder), bytes)
    }
  } finally {
    clearTimeout(timer)
  }
}

if (import.meta.main) {
  const patience = { firstAnswerMs: Number(process.argv[2]), silenceMs: 5000 }
  try {
    await download(missingSources(), textFolders.fetched, patience)
  } catch {
    // While a name is being looked up, for ten seconds perhaps, not even `process.exit` ends a process.
    process.kill(process.pid, 'SIGKILL')
  }
  // Its open connections would hold it for a while.
  process.exit()
}

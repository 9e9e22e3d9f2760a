// A host process that does nothing but save: for tests that kill it or take its disk space away.
// Prints the number of every batch whose answer has arrived, and ends with the first failure: to save, or to print, since
// then the test run has gone.
import { writeSync } from 'node:fs'
import { createStorage } from '../desktop/storage-host.ts'

const recordsPerBatch = 20
const [directory = '', first = '0'] = process.argv.slice(2)
const library = createStorage({ directory })

for (let batch = Number(first); ; batch += 1) {
  const operations = Array.from({ length: recordsPerBatch }, (_, index) => ({
    space: 'hymnSongs',
    key: `${batch}:${index}`,
    type: 'put',
    value: { batch, text: 'x'.repeat(1000) },
  }))
  const headers = { 'Content-Type': 'application/json' }
  const body = JSON.stringify({ action: 'batch', operations })
  const answer = await library.handle(new Request('hanxing://app/storage', { method: 'POST', headers, body }))
  if (!answer.ok) {
    const kept = library.execute({ action: 'keys', space: 'hymnSongs' }) as string[]
    console.log(`status ${answer.status}, ${kept.length / recordsPerBatch} batches kept`)
    break
  }
  // The console would keep quiet about a reader that has gone.
  writeSync(1, `${batch}\n`)
}
library.close()

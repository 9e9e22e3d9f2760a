// Cloud files: what the program's way adds to a large file on its way, and how soon the search shows its finds.
import { execFile } from 'node:child_process'
import { createWriteStream, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { finished } from 'node:stream/promises'
import { promisify } from 'node:util'
import type { Page } from 'playwright-core'
import type { Program } from '../testing/program.ts'
import { account, type Measure, median, openSignedIn } from './measure.ts'

/**
 * In units of a million bytes, as the pieces of writeFilm and the size given to the bare process
 * both assume.
 */
const fileMb = 500
const rounds = 3
const growthLimitMb = 100
const manyFiles = 5000
const keys = 20
/** Three frames still feel immediate. */
const keyLimitMs = 50

const run = promisify(execFile)

/** The same bytes up and down by a process that does nothing else. */
const bareRoad = `
  import { createReadStream, createWriteStream } from 'node:fs'
  import { pipeline } from 'node:stream/promises'
  const [origin, account, source, target, size] = process.argv.slice(1)
  const post = (route, body, headers = {}) =>
    fetch(origin + '/api/' + route, { method: 'POST', headers: { 'Content-Type': 'application/json', ...headers }, body })
  const Cookie = (await post('login', account)).headers.get('Set-Cookie').split(';')[0]
  const reservation = await post('file-library/prepare', JSON.stringify({ name: 'bare.mp4', size: Number(size) }), { Cookie })
  const { id } = await reservation.json()
  const file = origin + '/api/file-library/file/' + id
  const start = performance.now()
  const body = createReadStream(source)
  await fetch(file, { method: 'PUT', duplex: 'half', headers: { Cookie, 'Content-Length': size }, body })
  await pipeline((await fetch(file, { headers: { Cookie } })).body, createWriteStream(target))
  console.log(performance.now() - start)
  await post('file-library/delete', JSON.stringify({ id }), { Cookie })`

/**
 * Writes the same piece of a million bytes fileMb times. The writes are not awaited one by one,
 * but those that queue up all point to one buffer, so memory stays small. Waiting for finished
 * makes sure the whole film is on disk before it is sent.
 */
async function writeFilm(path: string): Promise<void> {
  const film = createWriteStream(path)
  const piece = Buffer.alloc(1e6, 'film')
  for (let written = 0; written < fileMb; written++) film.write(piece)
  film.end()
  await finished(film)
}

/** Of the host alone, in MB. */
const memoryMb = (program: Program, figure: 'VmRSS' | 'VmHWM') =>
  (Number(new RegExp(`${figure}:\\s+(\\d+)`).exec(readFileSync(`/proc/${program.pid()}/status`, 'utf8'))?.[1]) * 1024) /
  1e6

/**
 * Both paths are handed over before the page asks for them: first the source for the upload, then
 * the target for the download. The times are taken in the page, around its own calls.
 */
async function timeRoad(program: Program, page: Page, source: string, target: string): Promise<number> {
  await program.answer([source])
  await program.answer(target)
  return page.evaluate(async () => {
    const { fileLibraryControl: control } = window
    const start = performance.now()
    await control.call('upload')
    const list = await control.call('list')
    // Takes the first file as the film just sent. That holds because every round, here and in the
    // bare process, deletes its file again.
    const id = list.ok ? list.value.files[0]!.id : ''
    const download = await control.call('download', id)
    // Stopped before the check and the deletion, so that neither counts as part of the way.
    const time = performance.now() - start
    if (!download.ok || !download.value.saved) throw new Error('The file did not arrive')
    await control.call('delete', id)
    return time
  })
}

/** Types one letter after another; times from the key to the painted frame. */
function timeKeys(page: Page): Promise<number[]> {
  return page.evaluate(async keys => {
    const search = document.querySelector<HTMLInputElement>('#file-library-search')!
    const paint = () => new Promise(painted => requestAnimationFrame(() => setTimeout(painted)))
    const times: number[] = []
    for (let key = 0; key < keys; key++) {
      // Begins just after a frame, so that each key is charged the full wait for the next one.
      await paint()
      const start = performance.now()
      // Replaces the text instead of adding to it, so the field holds one digit at a time: key 13
      // searches for 3. The files are named 0.png to 4999.png, so every digit has many finds.
      search.value = `${key % 10}`
      // A value set by script raises no input event, and without one the search would not start.
      search.dispatchEvent(new Event('input', { bubbles: true }))
      await paint()
      times.push(performance.now() - start)
    }
    return times
  }, keys)
}

export async function measureCloudFiles(): Promise<Measure[]> {
  const folder = mkdtempSync(join(tmpdir(), 'file-library-'))
  const [source, target] = [join(folder, 'film.mp4'), join(folder, 'copy.mp4')]
  await writeFilm(source)
  const { service, program, page, close } = await openSignedIn()

  // The memory resident now, read from /proc, which ties this measure to Linux. The file gives
  // units of 1024 bytes and the result is in millions of bytes: 1000 there becomes 1.024 here.
  const before = memoryMb(program, 'VmRSS')
  // From here on the highest figure counts anew.
  writeFileSync(`/proc/${program.pid()}/clear_refs`, '5')
  const times: number[] = []
  const bareTimes: number[] = []
  const bareArguments = [service.origin, JSON.stringify(account), source, target, `${fileMb * 1e6}`]
  for (let round = 0; round < rounds; round++) {
    times.push(await timeRoad(program, page, source, target))
    // Runs the script in a new process of the same Node. With -e there is no script path in
    // process.argv, so its own arguments start at index 1. It prints only the time of the two
    // transfers; login, reservation and deletion lie outside it.
    const { stdout } = await run(process.execPath, ['--input-type=module', '-e', bareRoad, ...bareArguments])
    bareTimes.push(Number(stdout))
  }
  // The highest figure since the reset, less what was resident before. The bare process is
  // separate and adds nothing to it.
  const growth = memoryMb(program, 'VmHWM') - before

  // Puts files of one byte straight into the service, as only their number matters here. The page
  // is then reloaded to fetch the list anew.
  for (let file = 0; file < manyFiles; file++) service.files.add(service.accounts[0]!, `${file}.png`, Buffer.alloc(1))
  await page.reload()
  await page.click('#cloud-file-library-open')
  // The keys may only start once the list is there; before that they would search among nothing.
  await page.waitForSelector('.cloud-file')
  const keyTimes = await timeKeys(page)

  await close()
  rmSync(folder, { recursive: true })
  const road = `a cloud file of ${fileMb} MB up and down`
  // The fastest round is the one least disturbed by other work on the machine, so the two ways are
  // compared by their minimum.
  return [
    { name: road, ms: Math.min(...times), bareMs: Math.min(...bareTimes), limit: 1.5 },
    { name: `${road}: growth of the host`, mb: growth, limit: growthLimitMb },
    { name: `a key in the search among ${manyFiles} cloud files`, ms: median(keyTimes), limit: keyLimitMs },
  ]
}

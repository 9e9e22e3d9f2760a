/*
 * Runs `download` against a local HTTP server that gives good answers, wrong ones and ones that
 * never finish. Each path in `answers` stands for one behaviour, and `source` describes them all
 * as the same whole `text`, so only the server's answer differs. The server lives for all tests,
 * while the folder is new for each, which lets a test judge by the folder's exact contents.
 */
import { createHash } from 'node:crypto'
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import { download, type TextSource } from './download.ts'

const text = 'In the beginning\n'.repeat(1000)
const packed = gzipSync(text)

const answers: Record<string, (response: ServerResponse) => void> = {
  '/plain.txt': response => response.end(text),
  '/moved.txt': response => response.writeHead(302, { location: '/plain.txt' }).end(),
  '/login.txt': response => response.end('Welcome, guest'),
  '/cut.txt': response => response.writeHead(200, { 'content-encoding': 'gzip' }).end(packed.subarray(0, -20)),
  '/long.txt': response => void response.write(text + text),
  '/silent.txt': () => {},
  '/stuck.txt': response => void response.write(text.slice(20)),
}

const server = createServer((request, response) => answers[request.url!]!(response))
let folder: string

beforeAll(() => new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve)))
afterAll(() => {
  server.closeAllConnections()
  server.close()
})
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'download-'))
})
afterEach(() => rmSync(folder, { recursive: true, force: true }))

/**
 * The port is known only once the server listens, so this is called inside a test; the table of
 * cases holds bare paths.
 */
const source = (path: string): TextSource => ({
  address: `http://127.0.0.1:${(server.address() as AddressInfo).port}${path}`,
  size: text.length,
  sha256: createHash('sha256').update(text).digest('hex'),
})

/**
 * Given to the limit that is not being tested, so that only the one of 100 ms can end the wait.
 */
const long = 60_000
const patient = { firstAnswerMs: long, silenceMs: long }

test('whole files are kept, and the first failure ends it', async () => {
  // The last path has no entry in `answers`. It is never asked for, since the login page before it
  // ends the run.
  const sources = ['/plain.txt', '/moved.txt', '/login.txt', '/plain.txt?again'].map(source)
  await expect(download(sources, folder, patient)).rejects.toThrow('Not the file')
  expect(readdirSync(folder).sort()).toEqual(['moved.txt', 'plain.txt'])
  expect(readFileSync(join(folder, 'moved.txt'), 'utf8')).toBe(text)
})

test.each([
  ['an answer that was cut off', '/cut.txt', patient, 'Not the file'],
  ['one that never ends', '/long.txt', patient, 'More than'],
  ['silence before the answer', '/silent.txt', { firstAnswerMs: 100, silenceMs: long }, 'aborted'],
  ['silence within it', '/stuck.txt', { firstAnswerMs: long, silenceMs: 100 }, 'aborted'],
])('%s ends in time and leaves nothing behind', async (_, path, patience, reason) => {
  await expect(download([source(path)], folder, patience)).rejects.toThrow(reason)
  expect(readdirSync(folder)).toEqual([])
})

import { hash } from 'node:crypto'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { temporaryFolder } from '../../testing/fake-host.ts'
import { createFakeShell, fakeDisplay } from '../../testing/fake-shell.ts'
import { startHost } from '../desktop.ts'
import { serviceConfiguration } from '../service-config.ts'
import { contentAssets, openContentPack } from './content-pack.ts'

const texts: Record<string, string> = Object.fromEntries(contentAssets.map(path => [path, `{"text": "${path} 起初"}`]))
const checksums = Object.fromEntries(Object.entries(texts).map(([path, text]) => [path, hash('sha256', text)]))
const pack = { format: 'velarion-content', schema: 1, files: texts }

const mebibyte = 1024 * 1024
const text = JSON.stringify(pack)
const padded = (size: number): string => text + ' '.repeat(size - Buffer.byteLength(text))

function install(content: string, folder = temporaryFolder()): string {
  writeFileSync(join(folder, 'faith-content.json'), content)
  return folder
}

test('a pack gives its eleven texts', async () => {
  const files = { 'data/kjv.txt': 'In the beginning', ...texts }
  expect(await openContentPack(install(JSON.stringify({ ...pack, files })), checksums)).toEqual({ files: texts })
  expect(await openContentPack(install(padded(40 * mebibyte)), checksums)).toEqual({ files: texts })
})

test.each([
  ['is missing', undefined],
  ['is empty', ''],
  ['is too big', padded(40 * mebibyte + 1)],
  ['breaks off', text.slice(0, -1)],
  ['has another format', JSON.stringify({ ...pack, format: 'other' })],
  ['belongs to a later release', JSON.stringify({ ...pack, schema: 2 })],
  ['has no files', JSON.stringify({ ...pack, files: null })],
  ['lacks a text', JSON.stringify({ ...pack, files: { ...texts, 'hymn-oss.json': undefined } })],
  ['has a text too many', JSON.stringify({ ...pack, files: { ...texts, 'data/niv.txt': '' } })],
  ['has one wrong character', text.replace('cuvs.txt 起初', 'cuvs.txt 起末')],
])('a pack that %s is none, silently', async (_, content) => {
  const errors = vi.spyOn(console, 'error')
  expect(await openContentPack(content === undefined ? temporaryFolder() : install(content), checksums)).toBeUndefined()
  expect(errors).not.toHaveBeenCalled()
})

test('without checksums no pack is valid', async () => {
  expect(await openContentPack(install(text))).toBeUndefined()
  const { 'data/cuvs.txt': _, ...others } = checksums
  expect(await openContentPack(install(text), others)).toBeUndefined()
})

/** Starts a host of this edition; `ask` gives status and text of what its pages get. */
async function start(edition: 'built-in' | 'generic', content: string) {
  const [appData, data] = [temporaryFolder(), temporaryFolder()]
  install(content, data)
  vi.stubEnv('HANXING_DATA_DIR', data)
  onTestFinished(() => void vi.unstubAllEnvs())
  const fake = createFakeShell([fakeDisplay(1, 'Booth', 0)])
  fake.appData = appData
  let handle: Parameters<typeof fake.shell.protocol.handle>[1] | undefined
  fake.shell.protocol.handle = (_, handler) => {
    handle = handler
  }
  startHost(fake.shell, { ...serviceConfiguration, edition, contentChecksums: checksums })
  onTestFinished(() => fake.windows[0]?.close())
  await expect.poll(() => fake.windows).toHaveLength(1)
  return async (path: string, method = 'GET') => {
    const answer = await handle!(new Request(`hanxing://app/${path}`, { method }))
    return `${answer.status} ${await answer.text()}`.trim()
  }
}

test('the generic edition takes Bible texts from the pack alone, and hymnals from the pack first', async () => {
  const ask = await start('generic', text)
  expect(await ask('data/cuvs.txt')).toBe(`200 ${texts['data/cuvs.txt']}`)
  expect(await ask('data/cuvs.txt', 'HEAD')).toBe('200')
  expect(await ask('data/cuvs.txt', 'POST')).toBe('405')
  expect(await ask('data/niv.txt')).toBe('404')
  expect(await ask('data/hymn-lyrics.json')).toBe(`200 ${texts['data/hymn-lyrics.json']}`)
  expect(await ask('local-hymns/yage.json')).toBe(`200 ${texts['tmp/pdfs/yage/index.json']}`)
  expect(await (await start('generic', 'damaged'))('data/cuvs.txt')).toBe('404')
})

test('the built-in edition never reads a pack', async () => {
  const ask = await start('built-in', text)
  expect(await ask('data/hymn-lyrics.json')).not.toContain('起初')
})

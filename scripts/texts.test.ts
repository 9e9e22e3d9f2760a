import { createHash } from 'node:crypto'
import { mkdtempSync, readdirSync, readFileSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { hasCurrentTexts, textsFolder } from './text-state.mjs'
import { sampleText } from './texts/sample.ts'
import { writeTexts } from './texts.ts'

let source: string
let target: string

beforeEach(() => {
  source = mkdtempSync(join(tmpdir(), 'texts-'))
  target = join(source, 'data')
})

afterEach(() => rmSync(source, { recursive: true, force: true }))

const textOf = (id: string) => readFileSync(join(target, `${id}.txt`), 'utf8')

function keyDigest(id: string): string {
  const keys = textOf(id)
    .trim()
    .split('\n')
    .map(row => row.split(' ', 2).join(' '))
  return createHash('sha256').update(keys.join('\n')).digest('hex')
}

// Positions in these rows are saved in records of passages: a digest here never changes.
const chineseKeys = '42f54a39275861627e2b1717f1039ef4e8c4de5e41ba9d39e0be59573b059580'
const keyDigests = {
  cuvs: chineseKeys,
  cuvt: chineseKeys,
  nkrv: '43f8323a384cd39ab83d2fec525c93aa3d2328e6ba8236a4e7d607d1d3de8e40',
  niv: 'ad55463dcf0a4223d8bf27d2bffff61a1415042d26b0bbd06bb2b5a243380c40',
}

test('texts and the samples that stand in for them have the same rows', { timeout: 120_000 }, () => {
  const own = sampleText('nkrv').replaceAll('예시', '새')
  writeFileSync(join(source, 'nkrv.txt'), own)
  const written = writeTexts({ source, target })
  expect(written.map(({ title }) => title)).toEqual([
    '和合本（简体） · 示例',
    '和合本（繁體・上帝版） · 範例',
    '개역한글 (1961)',
    'English',
  ])
  expect(Object.fromEntries(written.map(({ id }) => [id, keyDigest(id)]))).toEqual(keyDigests)
  expect(textOf('cuvs')).toMatch(/^GEN 1:1 示例/)
  expect(textOf('niv')).toContain('\nROM 16:25 Now to him who is able to establish you')

  expect(hasCurrentTexts(source, target)).toBe(true)
  // Another text, even one with an old date.
  writeFileSync(join(source, 'cuvt.txt'), 'GEN 1:1 a')
  utimesSync(join(source, 'cuvt.txt'), 0, 0)
  expect(hasCurrentTexts(source, target)).toBe(false)

  // The real texts, where they are. Else the own text stays, although its source is out of sight.
  const again = writeTexts({ source: textsFolder, target })
  expect(Object.fromEntries(again.map(({ id }) => [id, keyDigest(id)]))).toEqual(keyDigests)
  expect(again[2]!.title).toBe('개역한글 (1961)')
})

test('other rows than those of saved passages are refused, and the texts stay as they were', () => {
  writeFileSync(
    join(source, 'cuvs.txt'),
    sampleText('cuvs')
      .replace('GEN 1:2 ', 'GEN 1:2-3 ')
      .replace(/GEN 1:3 .*\n/, ''),
  )
  expect(() => writeTexts({ source, target })).toThrow('saved passages would show other verses')
  expect(readdirSync(target)).toEqual([])
})

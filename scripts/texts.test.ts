/*
 * Checks how the Bible texts are written from three origins, the user's own files, fetched sources
 * and samples, and when they count as current. Each test gets three empty folders of its own,
 * fills `given` and `fetched`, lets `writeTexts` fill `written`, and compares the result with what
 * `missingSources` and `hasCurrentTexts` say of the same folders. What ties the tests together is
 * the row keys: whatever the origin, a text must keep the same rows in the same order, which
 * `keyDigest` sums up in one hash.
 */
import { createHash } from 'node:crypto'
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'
import { hasCurrentTexts, missingSources, sampleMarks, tableName } from './text-state.mjs'
import { sampleText } from './texts/sample.ts'
import { sourceFile, textSources } from './texts/sources.mjs'
import { writeTexts } from './texts.ts'

/**
 * The texts that have a source to fetch. English is absent, since it comes from a package.
 */
const ids = ['cuvs', 'cuvt', 'nkrv'] as const

let folder: string
let folders: { given: string; fetched: string; written: string }

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'texts-'))
  folders = { given: join(folder, 'given'), fetched: join(folder, 'fetched'), written: join(folder, 'written') }
  for (const path of Object.values(folders)) mkdirSync(path)
})

afterEach(() => rmSync(folder, { recursive: true, force: true }))

const textOf = (id: string) => readFileSync(join(folders.written, `${id}.txt`), 'utf8')

/** Puts a file in place with an old date, as one that was copied or unpacked has it. */
function putOld(file: string, content: string | Buffer): void {
  writeFileSync(file, content)
  // Older than any table, so the date alone would call the file unchanged and only its size can
  // give it away.
  utimesSync(file, 0, 0)
}

/**
 * Hashes the keys without the words: of `GEN 1:1 In the beginning` only `GEN 1:1` counts. A
 * reworded verse keeps the digest, while a row added, lost or moved changes it.
 */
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
  // The sample without its mark passes for a user's own text with the right rows.
  const own = sampleText('nkrv').replaceAll('예시', '새')
  writeFileSync(join(folders.given, 'nkrv.txt'), own)
  writeFileSync(sourceFile(textSources.cuvs, folders.fetched), 'A damaged file counts as missing.')
  // The Korean text is given, so its source isn't missed although nothing was fetched.
  expect(missingSources(folders)).toEqual([textSources.cuvs, textSources.cuvt])
  const written = writeTexts(folders)
  expect(written.map(({ title }) => title)).toEqual([
    '和合本（简体） · 示例',
    '和合本（繁體・上帝版） · 範例',
    '개역한글 (1961)',
    'English',
  ])
  expect(written.map(({ sample }) => sample)).toEqual([true, true, undefined, undefined])
  expect(Object.fromEntries(written.map(({ id }) => [id, keyDigest(id)]))).toEqual(keyDigests)
  expect(textOf('cuvs')).toMatch(/^GEN 1:1 .*示例/)
  expect(textOf('niv')).toContain('\nROM 16:25 Now to him who is able to establish you')

  expect(hasCurrentTexts(folders)).toBe(true)
  // Nine bytes with an old date: the size differs from that of the written copy, so the texts no
  // longer count as current.
  putOld(join(folders.given, 'cuvt.txt'), 'GEN 1:1 a')
  expect(hasCurrentTexts(folders)).toBe(false)

  // The own text stays, although its source is out of sight.
  rmSync(folders.given, { recursive: true })
  expect(writeTexts(folders)[2]!.title).toBe('개역한글 (1961)')
  expect(textOf('nkrv')).toBe(own)
})

test.each(ids)('the sample %s has the passages that many try first in words of its own', id => {
  const own = sampleText(id)
    .split('\n')
    .filter(row => row && !/示例文字，并非圣经原文：|範例文字，並非聖經原文：|예시 문장입니다:/.test(row))
  // Rows left once those with the filler sentence are dropped, the same count in all three
  // languages.
  expect(own).toHaveLength(133)
})

test('other rows than those of saved passages are refused, and the texts stay as they were', () => {
  writeFileSync(
    join(folders.given, 'cuvs.txt'),
    sampleText('cuvs')
      .replace('GEN 1:2 ', 'GEN 1:2-3 ')
      .replace(/GEN 1:3 .*\n/, ''),
  )
  expect(() => writeTexts(folders)).toThrow('saved passages would show other verses')
  // The check comes before any writing: not even the texts without fault, or the table, are there.
  expect(readdirSync(folders.written)).toEqual([])
})

/** Verses as their sources have them, and as they are shown. */
const fetchedVerses = {
  cuvs: {
    'GEN 1:1': ['〔首日〕起头有了天，。「牠美」（原文是好）', '起头有了天，“它美”'],
    'PSA 23:1': ['（大卫的诗。）神牧养我。', '神牧养我。'],
  },
  cuvt: {
    'GEN 1:1': ['神造了天。「', '上帝造了天。'],
    'GEN 1:2': ['地是空的。」', '「地是空的。」'],
    'EXO 20:3': ['不可有別神。', '不可有別神。'],
  },
  nkrv: { 'GEN 1:1': ['[처음에] 벡성이', '처음에 백성이'] },
}

/** The whole source with these verses in it, and with one that stands in the row above it. */
function fetchedSource(id: keyof typeof fetchedVerses): string {
  const verses: Record<string, string[]> = fetchedVerses[id]
  const rows = sampleText(id).trim().split('\n')
  const texts = rows.map(row => verses[row.split(' ', 2).join(' ')]?.[0] ?? row.split(' ').slice(2).join(' '))
  // An extra entry that only says its verse stands in the row above. The source now has one entry
  // more than the text has rows, and unless it is dropped, every later verse slips by one key.
  texts.splice(2, 0, { cuvs: '并于上节', cuvt: '併於上節', nkrv: '(없음)' }[id])
  // Each verse carries the same number, so the right keys can come only from the order of the
  // verses.
  return texts.map(text => (id === 'nkrv' ? `[1:1]${text}` : `<v id="1"/>${text}<ve/>`)).join('\n')
}

test('fetched sources take the place of samples, without their notes and misprints', () => {
  for (const id of ids) writeFileSync(join(folders.written, `${id}.txt`), sampleText(id))
  writeFileSync(join(folders.written, tableName), JSON.stringify(sampleMarks))
  // The table holds the marks of the samples, so all three sources are missing, yet the texts are
  // current: nothing better is at hand.
  expect([hasCurrentTexts(folders), missingSources(folders).length]).toEqual([true, 3])
  for (const id of ids) {
    const source = textSources[id]
    const { sha256 } = source
    // `textSources` is shared by the tests of this file, so each real digest is put back even when
    // the test fails.
    onTestFinished(() => void Object.assign(source, { sha256 }))
    const text = fetchedSource(id)
    source.sha256 = createHash('sha256').update(text).digest('hex')
    putOld(sourceFile(source, folders.fetched), text)
  }
  // The sources can be read now, but the table doesn't name their digests yet, so the texts are
  // out of date with nothing missing.
  expect([hasCurrentTexts(folders), missingSources(folders)]).toEqual([false, []])

  const written = writeTexts(folders)
  for (const id of ids) {
    const rows = textOf(id).split('\n')
    for (const [key, [, shown]] of Object.entries(fetchedVerses[id])) expect(rows).toContain(`${key} ${shown}`)
    expect(keyDigest(id), id).toBe(keyDigests[id])
    const { address, sha256 } = textSources[id]
    expect(written.find(row => row.id === id)).toMatchObject({ download: address, archiveSha256: sha256 })
  }
  expect(hasCurrentTexts(folders)).toBe(true)
})

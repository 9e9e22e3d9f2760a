import { expect, test } from 'vitest'
import { alignScriptureVerses } from './bible-versions.ts'
import { reference } from './scripture.ts'
import type { Verse } from './types.ts'

function verse(bibleVersion: string, place: string, bookName = ''): Verse {
  const [, id, chapter, number, endNumber] = /^(\w+) (\d+):(\d+)(?:-(\d+))?$/.exec(place)!
  const row = { id, chapter: Number(chapter), number: Number(number), text: place, bibleVersion, bookName }
  return (endNumber ? { ...row, endNumber: Number(endNumber) } : row) as Verse
}

test('a reference names the first and last verse, and the chapter where it changes', () => {
  const cases: [start: string, end: string | undefined, label: string][] = [
    ['JOH 3:16', undefined, '约翰福音 3:16'],
    ['JOH 3:16-17', undefined, '约翰福音 3:16–17'],
    ['JOH 3:16', 'JOH 3:18', '约翰福音 3:16–18'],
    ['JOH 3:36', 'JOH 4:2', '约翰福音 3:36–4:2'],
    ['JOH 3:16-17', 'JOH 3:18-19', '约翰福音 3:16–19'],
  ]
  for (const [start, end, label] of cases) {
    expect(reference(verse('cuvs', start), end === undefined ? undefined : verse('cuvs', end))).toBe(label)
  }
  expect(reference(verse('niv', 'JOH 3:16', 'John'))).toBe('John 3:16')
})

test('verses that cover each other share a row, whatever their edition calls them', () => {
  const align = (...editions: [version: string, ...places: string[]][]) =>
    alignScriptureVerses(
      editions.map(([version, ...places]) => ({ version, verses: places.map(place => verse(version, place)) })),
    ).map(row => row.map(cell => cell.map(({ text }) => text)))

  expect(align(['cuvs', 'JOH 3:16', 'JOH 3:17', 'JOH 3:18'], ['nkrv', 'JOH 3:16-17'])).toEqual([
    [['JOH 3:16', 'JOH 3:17'], ['JOH 3:16-17']],
    [['JOH 3:18'], []],
  ])
  expect(align(['cuvs', 'REV 12:18', 'REV 13:1'], ['niv', 'REV 13:1'])).toEqual([
    [['REV 12:18', 'REV 13:1'], ['REV 13:1']],
  ])
  expect(align(['cuvs', 'ROM 1:1'], ['niv', 'JOH 1:1', 'ROM 1:1'])).toEqual([
    [[], ['JOH 1:1']],
    [['ROM 1:1'], ['ROM 1:1']],
  ])
})

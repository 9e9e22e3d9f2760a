import { expect, test } from 'vitest'
import type { Cue } from '../../common/flow-records.ts'
import { countdownCue, hymnCue, mediaCue, pageCue } from '../../testing/flows.ts'
import { groupIssues, type ScanResult, scanReadiness } from './scan.ts'

const deck = { kind: 'presentation', deckId: 'deck', revision: 'first', title: 'Sermon', page: 1, pages: 9 } as const
/**
 * Its controller is dropped at once, so nothing can abort this signal.
 */
const never = new AbortController().signal

/**
 * A missing repair joins as an empty text, which is why the line for `clock` ends in a space.
 */
const problems = (results: readonly ScanResult[]) =>
  results.map(({ issue }) => issue && [issue.message, issue.repair].join(' '))

test('every problem has its reason and what ends it, in the order of the lists', async () => {
  const late = new DOMException('', 'TimeoutError')
  // Titles are the keys. `song` has no entry and passes; `lost` has none either, as its missing
  // page is reported before the check is called.
  const failures: Record<string, unknown> = {
    page: new Error('文档版本已更新。', { cause: 'update' }),
    gone: new Error('该页已移除，请重新选择。'),
    score: new Error('歌谱需要联网下载。', { cause: 'download-score' }),
    film: late,
    clock: new Error('找不到本机素材。'),
  }
  const cues: Cue[] = [
    { ...pageCue(deck, 1), title: 'page' },
    hymnCue('a', 'song'),
    { ...pageCue(deck, 2), title: 'gone' },
    hymnCue('b', 'score'),
    mediaCue('c', 'video', 'film'),
    mediaCue('d', 'audio', 'lost', 'd', { missingPageAnchor: 'page-9' }),
  ]
  const results = await scanReadiness(
    cues,
    [countdownCue('e', 'clock', 60)],
    async ({ title }) => {
      if (failures[title]) throw failures[title]
    },
    never,
  )
  expect(problems(results)).toEqual([
    'page：文档版本已更新。 update',
    undefined,
    'gone：该页已移除，请重新选择。 locate',
    'score：歌谱需要联网下载。 download',
    'film：读取媒体超时，请检查文件。 replace',
    'lost：需重新选择位置 locate',
    'clock：找不到本机素材。 ',
  ])
})

test('three items are checked at a time, and none after an abort', async () => {
  const waiting: (() => void)[] = []
  const job = new AbortController()
  const cues = Array.from({ length: 9 }, (_, index) => hymnCue(`${index}`, 'song'))
  const scan = scanReadiness(cues, [], () => new Promise(resolve => waiting.push(resolve)), job.signal)
  // Each worker runs up to its first `await` within the call itself, so three checks are already
  // pending here.
  expect(waiting).toHaveLength(3)
  waiting[0]!()
  await expect.poll(() => waiting.length).toBe(4)
  job.abort()
  // The workers wake up, see the abort at their next entry and stop, so the count stays at four.
  for (const end of waiting) end()
  await scan
  expect(waiting).toHaveLength(4)
})

test('lost files and scores stand alone, other problems that read the same are one', () => {
  const issue = (message: string, repair?: 'replace' | 'download' | 'locate') => ({ message, repair })
  const issues = [
    issue('a', 'replace'),
    issue('b', 'locate'),
    issue('a', 'replace'),
    issue('c', 'download'),
    issue('b', 'locate'),
    issue('c', 'download'),
  ]
  expect(groupIssues(issues).map(group => group.map(({ message }) => message).join(''))).toEqual([
    'a',
    'bb',
    'a',
    'c',
    'c',
  ])
})

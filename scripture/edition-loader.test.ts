/*
 * Runs the edition loader and the snapshot resolver in a real page, with edition texts served by
 * the test. A test may set `fault` to spoil one answer, then calls the page's functions through
 * `load` or `resolveFrame`, which turn a rejection into its message so that results and failures
 * compare alike. The page is shared and a loaded edition stays in it, so the order matters:
 * failing loads of an edition come before its first good one.
 */
import { beforeAll, expect, test } from 'vitest'
import type { ScripturePassage } from '../common/frames/scripture.ts'
import { openPart, type PartPage } from '../testing/browser.ts'
import { serveTexts } from '../testing/texts.ts'

type Part = typeof import('./bible-versions.ts')

let opened: PartPage
/** What the next request for a text gets in place of the text. */
let fault: ((text: Response) => Response | Promise<Response>) | undefined

beforeAll(async () => {
  const serve = serveTexts()
  opened = await openPart('scripture/bible-versions.ts', {
    handle(request) {
      const text = serve(request)
      const change = fault
      // Cleared before use, so a fault spoils a single request and the next gets the true text.
      fault = undefined
      return text && change ? change(text) : text
    },
  })
})

/** The number of verses, or the failure's message. */
const load = (id: string) =>
  opened.page.evaluate(async id => {
    const { loadBibleEdition } = Reflect.get(window, 'part') as Part
    return loadBibleEdition(id).then(
      ({ verses }) => verses.length,
      (error: Error) => error.message,
    )
  }, id)

test('only a text with its own digest is taken, and a failed load is made up for by the next', async () => {
  // One extra space is enough to change the digest.
  fault = async text => new Response((await text.text()).replace('GEN 1:1 ', 'GEN 1:1  '))
  expect(await load('cuvs')).toBe('经文文件校验失败，请重新安装或恢复原始资料。')
  fault = () => new Response('gone', { status: 410 })
  expect(await load('cuvs')).toBe('经文数据读取失败')
  expect(await load('kjv')).toBe('经文版本不可用，请重新选择。')
  expect(await load('cuvs')).toBe(31032)

  // Now it is kept, but whoever has given up still gets the failure.
  fault = () => new Response('gone', { status: 410 })
  // The pending fault would spoil any request, so getting 31032 verses shows that the kept edition
  // was used. The aborted signal is still honoured, although nothing needs loading.
  const again = await opened.page.evaluate(async () => {
    const { loadBibleEdition } = Reflect.get(window, 'part') as Part
    const { verses } = await loadBibleEdition('cuvs')
    const signal = AbortSignal.abort(new Error('too late'))
    return [verses.length, await loadBibleEdition('cuvs', { signal }).catch((error: Error) => error.message)]
  })
  // The fault was not used up above and would otherwise hit a request of the next test.
  fault = undefined
  expect(again).toEqual([31032, 'too late'])
})

const resolveFrame = (state: ScripturePassage) =>
  opened.page.evaluate(async state => {
    const { resolveScriptureSnapshot } = Reflect.get(window, 'part') as Part
    return resolveScriptureSnapshot(state).catch((error: Error) => error.message)
  }, state)

test('a saved passage gets its verses from its own edition or brings them along', async () => {
  const lost = '经文无法定位，请重新加入流程。'
  const ranges = [{ from: 0, to: 2 }]
  // Both ends of a range count: 0 to 2 gives three verses, and 31031 is the last position among
  // 31032 verses, so 31032 is refused below.
  const found = await resolveFrame({ ranges: [...ranges, { from: 31031, to: 31031 }], textZoom: 120 })
  expect(found).toMatchObject({
    kind: 'scripture',
    bibleVersion: 'cuvs',
    scriptureRevision: 6,
    textZoom: 120,
    title: '创世记 1:1–3 · 启示录 22:21',
  })
  const groups = (found as ScripturePassage).groups!
  expect(groups.map(group => group.length)).toEqual([3, 1])

  // Names an edition that cannot be loaded. Ranges alone are then lost, while groups carry their
  // verses and keep 'kjv', taken from the part before the colon. The revision 'x' has no such part
  // and yields no edition.
  const retired = `kjv:${'0a'.repeat(8)}`
  const cases: [state: ScripturePassage, result: unknown][] = [
    [{ ranges: [{ from: 0, to: 31032 }] }, lost],
    [{ ranges: [{ from: -1, to: 2 }] }, lost],
    [{ ranges: [{ from: 0.5, to: 2 }] }, lost],
    [{ ranges: [] }, lost],
    // The text was replaced since: its positions may mean other verses.
    [{ ranges, bibleVersion: 'cuvt', scriptureRevision: 'cuvt:0123456789abcdef' }, lost],
    [{ ranges, scriptureRevision: retired }, lost],
    [
      { groups, title: '主题', scriptureRevision: retired },
      expect.objectContaining({ bibleVersion: 'kjv', title: '主题', groups }),
    ],
    [{ groups, scriptureRevision: 'x' }, expect.not.objectContaining({ bibleVersion: expect.anything() })],
  ]
  for (const [state, result] of cases) expect(await resolveFrame(state)).toEqual(result)
})

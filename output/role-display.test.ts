/*
 * Runs the role displays, their texts and the prompter controls in a real browser page, fed with
 * slides from a test library. `outputCopy` is checked first, as plain data in a table of cases;
 * after that whole displays are drawn and their sizes, scroll places and colours measured. Many
 * tests share one page, and the display that the black test puts on its `window` as `draw` serves
 * the later ones there, so their order matters. Tests with a clock, markup, window size or
 * background of their own open another page and close it.
 */
import { createHash } from 'node:crypto'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { LiveState } from '../common/frames/live-state.ts'
import { openPart, type PartOptions, type PartPage } from '../testing/browser.ts'
import { createTestLibrary } from '../testing/library.ts'
import { countdownTask } from '../testing/media.ts'
import { passTime, setClock } from '../testing/page-clock.ts'
import { pageStyles } from '../testing/page-styles.ts'
import { makeVerses } from '../testing/stage.ts'
import type * as extras from './output-extras.ts'

/**
 * Both are types only on this side. The callbacks of `evaluate` run in the browser, where `part`
 * and `draw` have to be globals; a test sets `draw` itself before it uses it.
 */
declare const part: typeof extras
declare const draw: extras.RoleRender

/**
 * The base of the animations below: each adds its own id and target. One with the trigger `with`
 * belongs to the click before it, so two objects can arrive in one step.
 */
const appear = { phase: 'enter', effect: 'appear', trigger: 'click', direction: 'l', duration: 0, delay: 0 }
const leave = { ...appear, phase: 'exit' }
/**
 * The asset goes by the SHA-256 of its bytes. The same word is imported below, so the two have to
 * change together.
 */
const film = { $asset: createHash('sha256').update('film').digest('hex'), type: 'video/mp4' }
/**
 * Places a text by its baseline: the top lies one `size` above it. A character counts as one
 * `size` wide, or half of that in a text with a digit. So 信 at 100 ends at 160, where 心的 begins,
 * and the two read as one word, while 顺服 ends at 280 and 2026 begins at 300, which gives a space.
 */
const piece = (text: string, x: number, baseline: number, size = 60) => ({
  id: text,
  kind: 'text',
  text,
  x,
  y: baseline - size,
  width: size * (/\d/.test(text) ? 0.5 : 1) * text.length,
  pdfBaseline: size,
  style: { size },
})
/**
 * Has no title and stands twice at the end of the deck, so that page 7 is followed by a page with
 * the same words.
 */
const chorus = { title: '', body: '', sourceMode: 'original', elements: [{ id: 'a', kind: 'text', text: '哈利路亚' }] }
/**
 * The cases below name these slides by position, counted from 1, so a new one belongs at the end.
 * Step 1 is a page before its first click: the second slide has two clicks and is complete at step
 * 3. On the first slide each line that is not blank is a step, four in all.
 */
const slides = [
  { title: '活水', body: '一\n\n二\n三\n四', reveal: true, backgroundVideo: film },
  {
    title: ' 图文 ',
    body: '',
    sourceMode: 'elements',
    elements: [
      { id: 'a', kind: 'text', text: '先在' },
      { id: 'b', kind: 'text', paragraphs: [{ runs: [{ text: '后' }, { text: '来' }] }, { runs: [{ text: '的' }] }] },
      { id: 'c', kind: 'text', text: '隐藏', hidden: true },
      { id: 'd', kind: 'shape', text: '形状' },
    ],
    animations: [
      { ...appear, id: '1', target: 'b' },
      { ...leave, id: '2', target: 'a' },
    ],
  },
  { title: '讲员页', body: '要点', notes: ` ${'弟兄姊妹平安。\n'.repeat(60)} ` },
  { title: '另一页', body: '其他', notes: '稿子' },
  {
    title: '聚会',
    body: '',
    sourceMode: 'elements',
    elements: [
      {
        id: 'whole',
        kind: 'table',
        tableData: {
          columns: [1, 1, 1],
          rows: [1, 1],
          cells: [
            [{ text: '时间' }, { text: '地点\n二楼' }, { text: '看不见' }],
            [{ text: '周三' }, { text: '' }, { text: '副堂' }],
          ],
          merges: [{ row: 0, column: 1, rowSpan: 1, columnSpan: 2 }],
        },
      },
      ...['周五', '青年', '周六', '诗班'].map((text, index) => ({
        id: text,
        kind: 'text',
        text,
        tablePart: { id: 'loose', row: index >> 1, column: index % 2 },
      })),
      { id: 'picture', kind: 'image' },
    ],
    animations: [
      { ...appear, id: '1', target: '周五' },
      { ...appear, id: '2', target: '青年', trigger: 'with' },
      { ...appear, id: '3', target: '周六' },
      { ...appear, id: '4', target: '诗班', trigger: 'with' },
      { ...appear, id: '5', target: 'picture' },
    ],
  },
  {
    title: '',
    body: '',
    sourceMode: 'elements',
    elements: [
      // In two columns, as the pieces of a PDF lie on its page.
      piece('信', 100, 200),
      piece('心的', 160, 200),
      piece('•', 100, 289, 30),
      piece('顺服', 160, 300),
      piece('2026', 300, 300),
      piece('16', 800, 182, 36),
      piece('神爱世人', 836, 200),
      piece('反得永生', 800, 280),
      piece('1', 40, 205),
      // Columns, which are read from the right.
      { ...piece('平安', 1500, 500), rotation: 90 },
      { ...piece('归于你们', 1400, 500), rotation: 90 },
    ],
  },
  chorus,
  chorus,
]

const { library, remove } = createTestLibrary()
// Has to be the content whose hash `film` carries.
library.importAsset(film.$asset, Buffer.from('film'))
// Deck id and revision are the ones that `deck` puts into its frames; a frame with others would
// not find these slides.
library.commit([{ space: 'presentations', key: 'deck', type: 'put', value: { deckId: 'deck', revision: 'r', slides } }])

/**
 * A frame for one page of the stored deck. `fields` come last and can override everything: a
 * smaller `pages` makes page 1 the last one, and `revision: undefined` cuts the frame off from its
 * slides. Page 9 is one more than the library holds.
 */
const deck = (page: number, fields: object = {}) =>
  ({
    kind: 'presentation',
    frameId: `page ${page}`,
    deckId: 'deck',
    revision: 'r',
    title: '主日信息',
    page,
    pages: slides.length,
    ...fields,
  }) as LiveState
const passage: LiveState = {
  kind: 'scripture',
  frameId: 'passage',
  title: '约翰福音 1:1–2',
  groups: [makeVerses(1, 2)],
}
/**
 * Without `lyricPage` the frame stands for the whole song; with 0 it is the first section, and the
 * second is what comes next. The cast lets the cases leave out fields that the type asks for.
 */
const hymn = (fields: object) =>
  ({
    kind: 'hymn',
    frameId: 'hymn',
    title: '晨光颂',
    sections: [
      { label: '主歌', lines: ['甲', '乙'], stageNote: '吉他停' },
      { label: '副歌', lines: ['丙'] },
    ],
    ...fields,
  }) as unknown as LiveState

/** Texts need no files: a big film would hold them up. */
const withoutFiles = (request: Request) =>
  request.url.includes('/asset') ? new Response(null, { status: 500 }) : library.handle(request)

const countdown = { ...countdownTask, kind: 'countdown', frameId: 'c' } as LiveState & { kind: 'countdown' }

/**
 * `options` are spread last, so a test can bring its own markup or let the library answer requests
 * for files too.
 */
const open = (options: Pick<PartOptions, 'html' | 'handle'> = {}) =>
  openPart('output/output-extras.ts', {
    css: `${pageStyles} #output { position: fixed; inset: 0 }`,
    html: '<main id="output" class="stage"></main>',
    width: 1280,
    height: 720,
    handle: withoutFiles,
    ...options,
  })

/**
 * Opened once for the tests that need no page of their own. Whatever one of them saves or draws
 * there is still in place for the next.
 */
let opened: PartPage
let page: Page

beforeAll(async () => {
  opened = await open()
  page = opened.page
})
// The page goes before the library, which answers its requests.
afterAll(async () => {
  await opened.close()
  remove()
})

const lines = (...texts: string[]) => texts.join('\n')
/**
 * Stands in for the words when a slide cannot be found, be it that the page is not stored or that
 * the frame names no revision.
 */
const missing = '此页为图片或导入文档，请查看主投影。'

/**
 * Each case lists just the fields that it is about. `next` tells what one more step would show,
 * headed by the title of that page if it has one. The paused countdowns have 298.5 seconds left,
 * which are rounded up to 299 and read 04:59. In the table, the cell under the merged one is left
 * out, and an empty cell leaves no gap. Of the upright columns the one at 1500 is read before the
 * one at 1400.
 */
const texts: { name: string; live: LiveState | null; role?: 'broadcast'; shows: object }[] = [
  { name: 'nothing', live: null, shows: { title: '大屏待播', text: '' } },
  {
    name: 'a passage',
    live: passage,
    shows: { title: '约翰福音 1:1–2', text: lines('1 太初有道，道与神同在。', '2 太初有道，道与神同在。') },
  },
  {
    name: 'verses that share a row, with an Enter behind them',
    live: { kind: 'scripture', frameId: 'x', groups: [makeVerses(3, 3, { endNumber: 5, text: '神说\n' })] },
    shows: { title: '经文', text: '3–5 神说' },
  },
  {
    name: 'cleared passages',
    live: { kind: 'scripture', frameId: 'x', title: '', groups: [] },
    shows: { title: '', text: '' },
  },
  {
    name: 'a revealed line',
    live: deck(1, { step: 2 }),
    shows: { text: lines('一', '', '二'), next: lines('活水', '一', '', '二', '三') },
  },
  { name: 'the last step', live: deck(1, { step: 4 }), shows: { next: lines('图文', '先在', '后来', '的', '形状') } },
  {
    name: 'objects that come with a click',
    live: deck(2),
    shows: { title: '图文', text: lines('先在', '形状'), next: lines('图文', '先在', '后来', '的', '形状') },
  },
  { name: 'objects that left with a click', live: deck(2, { step: 3 }), shows: { text: lines('后来', '的', '形状') } },
  {
    name: 'a table that comes row by row',
    live: deck(5, { step: 2 }),
    shows: {
      text: lines('时间 地点 二楼', '周三 副堂', '周五 青年'),
      next: lines('聚会', '时间 地点 二楼', '周三 副堂', '周五 青年', '周六 诗班'),
    },
  },
  { name: 'a step that only brings a picture', live: deck(5, { step: 3 }), shows: { next: '' } },
  { name: 'speaker notes', live: deck(4), shows: { title: '另一页', text: '', script: '稿子' } },
  { name: 'no notes on a broadcast', live: deck(4), role: 'broadcast', shows: { text: '其他', next: '' } },
  {
    name: 'a page from a PDF',
    live: deck(6),
    role: 'broadcast',
    shows: { title: '', text: lines('1 信心的', '• 顺服 2026', '16 神爱世人', '反得永生', '平安', '归于你们') },
  },
  { name: 'a page that shows its original', live: deck(8), role: 'broadcast', shows: { text: '哈利路亚' } },
  { name: 'a chorus that comes on the next page again', live: deck(7), shows: { next: '哈利路亚' } },
  { name: 'the last page', live: deck(1, { step: 4, pages: 1 }), shows: { next: '文档已到最后一页' } },
  { name: 'a page that is not stored', live: deck(9), shows: { title: '主日信息', text: missing } },
  { name: 'a document without revision', live: deck(1, { revision: undefined }), shows: { text: missing } },
  {
    name: 'a screen of a song',
    live: hymn({ lyricPage: 0 }),
    shows: { text: lines('甲', '乙'), next: lines('副歌', '丙'), notes: '吉他停' },
  },
  { name: 'a whole song', live: hymn({}), shows: { text: lines('甲', '乙', '丙'), next: '' } },
  {
    name: 'a song’s title page',
    live: hymn({ lyricTitlePage: true, lyricCredits: { text: '词：佚名' } }),
    shows: { title: '晨光颂', text: '词：佚名' },
  },
  {
    name: 'a video',
    live: { kind: 'video', frameId: 'v', mediaId: 'm', title: '短片' } as LiveState,
    shows: { title: '短片', text: '视频播放中' },
  },
  {
    name: 'a countdown that is paused',
    live: { ...countdown, pausedMs: 298_500 },
    shows: { title: '会前', text: lines('距离活动开始还剩', '04:59') },
  },
  { name: 'a countdown that is over', live: { ...countdown, endAt: 1 }, shows: { title: '会前', text: '活动开始' } },
  {
    name: 'a countdown that is named after its text',
    live: { ...countdown, title: '请就座', text: '请就座', pausedMs: 298_500 },
    shows: { title: '', text: lines('请就座', '04:59') },
  },
]

test.each(texts)('the text of $name', async ({ live, role, shows }) => {
  const text = await page.evaluate(({ live, role }) => part.outputCopy(live, role), { live, role })
  // A partial match: fields that a case does not name may hold anything.
  expect(text).toMatchObject(shows)
})

test('the time of a countdown passes on a stage display', async () => {
  const { page: live, close } = await open({ handle: request => library.handle(request) })
  const text = live.locator('.role-current')
  // The end is worked out inside the page, so it is two seconds ahead on the clock that the
  // display reads. `void` keeps `evaluate` from waiting for the drawing.
  await live.evaluate(countdown => {
    Object.assign(window, { draw: part.createRoleDisplay(document.querySelector('#output')!, 'stage') })
    void draw({ ...countdown, endAt: Date.now() + 2000 })
  }, countdown)
  await expect.poll(() => text.innerText()).toBe('活动开始')
  await close()
})

test('a countdown that has given way to a song does not come back', async () => {
  const { page: live, close } = await open()
  // Comes before the first drawing, so that the countdown already starts under the clock that the
  // test moves.
  await setClock(live)
  await live.evaluate(
    async frames => {
      // Each frame is awaited before the next, so the countdown really stands there when the song
      // replaces it. A timer that it left behind would then have two seconds to write over the
      // title.
      const draw = part.createRoleDisplay(document.querySelector('#output')!, 'stage')!
      for (const frame of frames) await draw(frame)
    },
    [{ ...countdown, endAt: Date.now() + 60_000 }, hymn({})],
  )
  await passTime(live, 2000)
  expect(await live.locator('h1').innerText()).toBe('晨光颂')
  await close()
})

test('black takes everything off a stage display, its message included', async () => {
  await page.evaluate(() => {
    part.save(part.speakerMessageKey, '再唱一遍')
    // This display stays on the shared page: the tests up to the prompter draw on it without
    // making one. Run alone, they would find no `draw`.
    Object.assign(window, { draw: part.createRoleDisplay(document.querySelector('#output')!, 'stage') })
  })
  await page.evaluate(live => draw(live), hymn({ lyricPage: 0 }))
  const message = page.getByText('再唱一遍')
  expect(await message.isVisible()).toBe(true)
  expect(await page.locator('.role-next').innerText()).toBe(lines('下一页', '副歌', '丙'))
  await page.evaluate(() => draw({ kind: 'black', frameId: 'b' }))
  // `innerText` leaves out what is not rendered, so the display may hide its parts instead of
  // removing them. That the message is back with the next song shows that black did not delete it.
  expect(await page.locator('#output').innerText()).toBe('')
  await page.evaluate(live => draw(live), hymn({ sections: [{ lines: ['Amazing grace'] }] }))
  expect(await message.isVisible()).toBe(true)
  expect(await message.evaluate(line => getComputedStyle(line).fontVariantEastAsian)).toBe('normal')
})

test('the band can read all that comes next, every note and the current words', async () => {
  // An element without height would have nothing to overflow, so it must not pass as fitting. One
  // pixel is allowed because both heights are rounded to whole numbers.
  const fits = (selector: string) =>
    page.locator(selector).evaluate(part => part.clientHeight > 0 && part.scrollHeight <= part.clientHeight + 1)
  const size = (selector: string) =>
    page.locator(selector).evaluate(part => Number.parseFloat(getComputedStyle(part).fontSize))
  const stageNote = '吉他停，只留钢琴，领唱独唱两句，众人第三句再进。\n'.repeat(2)
  const verse = { label: '主歌', lines: ['甲', '乙', '丙', '丁'], stageNote }
  const next = { label: '副歌', lines: Array.from('一二三四五六') }
  await page.evaluate(live => draw(live), hymn({ sections: [verse, next], lyricPage: 0 }))
  // The size of the words while the long note and the next section both claim room; the later
  // sizes are compared with it.
  const crowded = await size('.role-current > div')
  expect([await fits('.role-next'), await fits('.role-notes'), await fits('.role-current')]).toEqual([true, true, true])
  const beside = await size('.role-next')
  expect(beside / crowded, 'no text gets small for the others alone').toBeGreaterThan(0.45)
  // The same words without the note: both the current and the next text have to gain from the room
  // that it leaves.
  await page.evaluate(live => draw(live), hymn({ sections: [{ ...verse, stageNote: '' }, next], lyricPage: 0 }))
  expect(await size('.role-next'), 'with more room it is larger').toBeGreaterThan(beside)
  const full = await size('.role-current > div')
  expect(full).toBeGreaterThan(crowded)
  // Six lines instead of four. The next section must still be readable to its end, so the current
  // words are what gives way.
  const longer = { ...verse, lines: [...verse.lines, '戊', '己'] }
  await page.evaluate(live => draw(live), hymn({ sections: [longer, next], lyricPage: 0 }))
  expect(await size('.role-current > div'), 'before a line of the others is hidden, it gets smaller').toBeLessThan(full)
  expect([await fits('.role-next'), await fits('.role-notes'), await fits('.role-current')]).toEqual([true, true, true])
})

test('a long next page takes at most 30 % of their size from the current words', async () => {
  const size = async (next: number) => {
    // The six current lines stay the same, and only the length of the next section changes. The
    // limit of 20 lines lies above both sections.
    const sections = [6, next].map(count => ({ lines: Array(count).fill('你的慈爱存到永远') }))
    await page.evaluate(live => draw(live), hymn({ sections, lyricPage: 0, lyricStyle: { lines: 20 } }))
    return page.locator('.role-current > div').evaluate(words => Number.parseFloat(getComputedStyle(words).fontSize))
  }
  // At most 30 % less leaves a ratio of 0.7, and the last hundredth is for rounding: words of 100
  // px beside a single line may shrink to 70 px beside fourteen.
  expect((await size(14)) / (await size(1))).toBeGreaterThan(0.69)
})

test('a slow slide never covers a newer frame', async () => {
  await page.evaluate(
    async ([slow, fast]) => {
      // Both start without waiting for each other. The slide has to fetch its deck, while the
      // passage carries its verses in the frame and can be drawn at once. `Promise.all` waits for
      // the slower one too, so it has had its chance to cover the title before that is read.
      await Promise.all([draw(slow), draw(fast)])
    },
    [deck(1), passage] as const,
  )
  expect(await page.locator('#output h1').innerText()).toBe('约翰福音 1:1–2')
})

test('the prompter obeys orders for its page and frame, keeps its place and gives way to the hand', async () => {
  const prompter = page.getByRole('region', { name: '讲员稿' })
  const top = () => prompter.evaluate(region => region.scrollTop)
  // The defaults fit the frame that `deck(3)` makes; a test changes one of them to send an order
  // that should be ignored.
  const order = (action: string, frameId = 'page 3', rate = 2, number = 3) =>
    page.evaluate(
      async message => {
        // A channel does not hear its own messages, so the order needs a second one of the same
        // name, even within the same page.
        const console = new BroadcastChannel('hanxing-output-extras-v1')
        console.postMessage({ key: 'hanxing-prompter-control-v1', ...message })
        // Gives the display time to act. Without the pause, a check that nothing has moved would
        // pass simply because the order had not arrived yet.
        await new Promise(done => setTimeout(done, 150))
        console.close()
      },
      { action, frameId, rate, page: JSON.stringify(['deck', 'r', number]) },
    )
  await page.evaluate(live => draw(live), deck(3))
  // The first order has the right page but another frame, the second the right frame but page 4.
  // Each alone has to be enough to refuse it.
  await order('play', 'page 2')
  await order('play', 'page 3', 2, 4)
  expect(await top()).toBe(0)
  await order('play')
  await expect.poll(top).toBeGreaterThan(20)
  // The wheel stands for the speaker's hand and stops the scrolling. A new speed afterwards must
  // not set it going again; `down` still moves the text, by more than 200 px.
  await prompter.dispatchEvent('wheel')
  const paused = await top()
  await order('speed')
  expect(await top()).toBe(paused)
  await order('down')
  const lower = await top()
  expect(lower).toBeGreaterThan(paused + 200)

  // A passage comes over the slide: the speaker keeps the notes and their place.
  await page.evaluate(live => draw(live), {
    ...passage,
    assistantInterruption: 'cue',
    stagePrompter: { kind: 'presentation', deckId: 'deck', revision: 'r', page: 3, step: 1, title: '' },
  } as LiveState)
  // `stagePrompter` names page 3, whose notes are already shown, so they keep their place to the
  // pixel. The passage appears just as a cue with its title, and its verses stay hidden.
  expect([await top(), await page.locator('.role-scripture-cue').innerText()]).toEqual([lower, '约翰福音 1:1–2'])
  expect(await page.locator('.role-current').isVisible()).toBe(false)

  // So they do when the screens are black for a moment.
  await page.evaluate(() => draw({ kind: 'black', frameId: 'b' }))
  expect(await prompter.isVisible()).toBe(false)
  await page.evaluate(live => draw(live), deck(3))
  expect(await top()).toBe(lower)

  // The notes still take orders after both interruptions. Only another page, with other notes,
  // starts from the top again.
  await order('down')
  expect(await top()).toBeGreaterThan(lower)
  await page.evaluate(live => draw(live), deck(4))
  expect([await top(), await prompter.innerText()]).toEqual([0, '稿子'])
  // The page has been open since the first test, so this also covers the drawings of the tests
  // before.
  expect(opened.errors).toEqual([])
})

test('the console steers the prompter only while a stage display shows notes', async () => {
  const { page: consolePage, close } = await open({ html: '<div id="host"></div>' })
  const sync = (live: LiveState | null, stageVisible = true) =>
    consolePage.evaluate(
      ({ live, stageVisible }) => {
        // The first call mounts the controls and keeps `sync` on the window; later calls find
        // `orders` there and go on with the same controls. The listener stands before the controls
        // are mounted, so it misses none of their orders.
        const orders = (window as unknown as { orders?: unknown[] }).orders
        if (!orders) {
          const heard: unknown[] = []
          new BroadcastChannel('hanxing-output-extras-v1').onmessage = ({ data }) => heard.push(data)
          const sync = part.mountPrompterControls(document.querySelector('#host')!)
          Object.assign(window, { orders: heard, sync })
        }
        ;(window as unknown as { sync: ReturnType<typeof part.mountPrompterControls> }).sync(live, stageVisible)
      },
      { live, stageVisible },
    )
  const panel = consolePage.getByRole('region', { name: '演讲提词' })
  await sync(deck(1))
  // Page 1 has no notes, and here page 3 has them but no stage display is visible. The panel needs
  // both.
  await sync(deck(3), false)
  expect(await panel.isVisible()).toBe(false)
  await sync(deck(3))
  await panel.waitFor()
  // The same page under a new frame id. The orders that follow have to carry this id, since a
  // display ignores those for another frame.
  await sync(deck(3, { frameId: 'step 2' }))
  await panel.getByRole('combobox').selectOption('1.5')
  await panel.getByRole('button', { name: '开始滚动' }).click()
  await sync(passage)
  expect(await panel.isVisible()).toBe(false)
  const order = { key: 'hanxing-prompter-control-v1', page: '["deck","r",3]', frameId: 'step 2', rate: 1.5 }
  // The list has to match as a whole: nothing was sent while the panel was hidden or merely
  // followed a new frame. The final `pause` comes from the change to the passage and still names
  // the slide that is left. Messages arrive later than the clicks, hence the polling.
  await expect
    .poll(() => consolePage.evaluate(() => (window as unknown as { orders: unknown[] }).orders))
    .toEqual(['speed', 'play', 'pause'].map(action => ({ ...order, action })))
  await close()
})

/** The numbers of the verses that stand whole in the display's text; a font's boxes are larger than its lines. */
const readVerses = (page: Page) =>
  page.evaluate(() => {
    const place = document.querySelector('.role-current')!
    const { top, bottom } = place.getBoundingClientRect()
    // Takes the first text node only, so the verses have to stand together in one, a line for
    // each. The offsets of the matches are then offsets in that node and can be given to the range
    // as they are.
    const text = document.createTreeWalker(place, NodeFilter.SHOW_TEXT).nextNode() as Text
    const range = document.createRange()
    return [...text.data.matchAll(/^(\d+) .*$/gm)].flatMap(({ 0: line, 1: number, index }) => {
      range.setStart(text, index)
      range.setEnd(text, index + line.length)
      const box = range.getBoundingClientRect()
      // A verse counts only with both its edges inside, so one that is cut at the top or bottom is
      // left out. A verse that wraps is measured over all its rows.
      return box.top > top - 5 && box.bottom < bottom + 5 ? [Number(number)] : []
    })
  })

test('captions of any length that fits keep their last verse', async () => {
  const { page: live, close } = await open()
  await live.evaluate(() => {
    Object.assign(window, { draw: part.createRoleDisplay(document.querySelector('#output')!, 'broadcast') })
  })
  for (const height of [720, 800, 900]) {
    await live.setViewportSize({ width: 1280, height })
    // Pairs of how many verses there are and how often their text is repeated, so few long verses
    // are tried as well as many short ones, each at three window heights.
    for (const [verses, repeat] of [
      [2, 6],
      [3, 3],
      [3, 5],
      [4, 2],
      [4, 4],
      [5, 1],
      [5, 2],
    ] as const) {
      const groups = [makeVerses(1, verses, { repeat })]
      await live.evaluate(frame => draw(frame), { kind: 'scripture' as const, frameId: 'x', groups })
      expect((await readVerses(live)).at(-1), `${verses} verses, ${height} px`).toBe(verses)
    }
  }
  await close()
})

test.each(['stage', 'broadcast'] as const)(
  'a long passage on a %s display is scrolled like the screens',
  async role => {
    const { page: live, close } = await open()
    await live.evaluate(role => {
      Object.assign(window, { draw: part.createRoleDisplay(document.querySelector('#output')!, role) })
    }, role)
    const groups = [makeVerses(1, 30, { repeat: 3 })]
    const seen: number[][] = []
    // Start, middle and end of the way that the text can be scrolled.
    for (const scroll of [0, 0.5, 1]) {
      await live.evaluate(frame => draw(frame), { kind: 'scripture' as const, frameId: 'x', groups, scroll })
      seen.push(await readVerses(live))
    }
    const [first, middle, last] = seen
    expect([first![0], last!.at(-1)]).toEqual([1, 30])
    // Halfway through 30 verses, the ones in view must lie around the fifteenth: the first five
    // have left at the top, and the last five are still to come.
    expect([middle![0]! > 5, middle!.at(-1)! < 26]).toEqual([true, true])

    // The congregation sees several passages whole, so nobody could scroll to their end.
    const passages = [makeVerses(1, 5, { repeat: 2 }), makeVerses(6, 9, { repeat: 3 })]
    await live.evaluate(frame => draw(frame), { kind: 'scripture' as const, frameId: 'y', groups: passages })
    // Five verses in one passage and four in the other, all visible at once without a `scroll`.
    expect(await readVerses(live)).toHaveLength(9)
    expect(await live.locator('h1').isVisible()).toBe(true)
    await close()
  },
)

test('broadcast captions keep every line and stay readable on any background', async () => {
  const { page: live, close } = await open()
  await live.evaluate(() => {
    // Saved before the display is made, which therefore has to start with it.
    part.save('hanxing-broadcast-background-v1', { mode: 'green', color: '#000000' })
    Object.assign(window, { draw: part.createRoleDisplay(document.querySelector('#output')!, 'broadcast') })
  })
  // One short title and one of 42 characters: even a long title must not push any of the twelve
  // lines out of view.
  for (const title of ['晨光颂', '晨光照耀这地，直到永远的颂歌'.repeat(3)]) {
    const lines = Array.from('一二三四五六七八九十甲乙')
    await live.evaluate(frame => draw(frame), hymn({ title, sections: [{ lines }] }))
    const hidden = await live.locator('.role-current').evaluate(place => place.scrollHeight - place.clientHeight)
    expect(hidden, title).toBeLessThan(5)
  }
  const look = () =>
    live.evaluate(() => {
      const section = document.querySelector<HTMLElement>('.role-output')!
      const { backgroundColor } = getComputedStyle(section)
      const { color } = getComputedStyle(section.querySelector('h1')!)
      return { color, backgroundColor, body: getComputedStyle(document.body).backgroundColor }
    })
  expect(await look()).toEqual({ color: 'rgb(0, 0, 0)', backgroundColor: 'rgb(0, 255, 0)', body: 'rgb(0, 255, 0)' })
  const room = await live.evaluate(() => {
    const section = document.querySelector<HTMLElement>('.role-output')!
    return { share: section.offsetHeight / innerHeight, cut: section.scrollHeight - section.clientHeight }
  })
  expect(room.cut).toBe(0)
  // In a window 720 px high, the captions may take up 259 px.
  expect(room.share).toBeLessThanOrEqual(0.36)

  // The stored colour is black again, but the words have to turn white on a transparent
  // background. No frame is drawn after the change, so the open display must take it up by itself.
  await live.evaluate(() => part.save('hanxing-broadcast-background-v1', { mode: 'transparent', color: '#000000' }))
  const clear = 'rgba(0, 0, 0, 0)'
  await expect.poll(look).toEqual({ color: 'rgb(255, 255, 255)', backgroundColor: clear, body: clear })
  await close()
})

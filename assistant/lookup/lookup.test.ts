// Looking up a passage while a service runs. The test knows a few verses.
import { beforeEach, expect, test } from 'vitest'
import type * as assistantPart from '../../testing/assistant-part.ts'
import { type AssistantPage, openLists, passageCue } from '../../testing/flows.ts'
import { inputMethod } from '../../testing/input-method.ts'

/**
 * Has no value here: the functions given to `evaluate` run in the page, where this name is a
 * global. They can't reach the variables of the test either, so the verses are handed over as an
 * argument.
 */
declare const part: typeof assistantPart

let opened: AssistantPage
// Each test starts on newly opened lists, with the lookup open and one recent passage, whatever
// another test has typed.
beforeEach(async () => {
  opened = await openLists()
  await opened.page.evaluate(
    verses => {
      const { operations, scene } = part
      scene.recent = [verses[0]!]
      // Finds by plain containment in the title and the first text: 神 is in verses 16 and 17, 永生
      // in 36 alone. One query throws, to show how a failed search is told.
      scene.search = query => {
        if (query === '约 99') throw new Error('找不到这一章。')
        return verses.filter(({ title, state }) => `${title} ${state.groups?.[0]?.[0]?.text}`.includes(query))
      }
      // Answers by depth, whichever book is given: the books at first, then chapter 3, then verses
      // 16 and 17.
      scene.directory = (book, chapter) => {
        if (!book) {
          return {
            choices: [
              { value: 'GEN', label: '创', name: '创世记', testament: 'old' },
              { value: 'JOH', label: '约', name: '约翰福音', testament: 'new' },
            ],
          }
        }
        const numbers = chapter ? [16, 17] : [3]
        return { book: '约翰福音', choices: numbers.map(value => ({ value, label: String(value) })) }
      }
      operations.openScripture()
    },
    [passageCue('a', 16, '神爱世人'), passageCue('b', 17, '神差他的儿子降世'), passageCue('c', 36, '信子的人有永生')],
  )
})

const press = (key: string) => opened.page.keyboard.press(key)
const type = (text: string) => opened.page.keyboard.type(text)
/**
 * Read in one go, so that count, preview and status belong to the same moment. A hidden preview
 * counts as empty, whatever title it still holds.
 */
const look = () =>
  opened.page.evaluate(() => {
    const text = (selector: string) => document.querySelector<HTMLElement>(selector)!
    const preview = text('#assistant-cue-preview')
    return {
      found: part.state.results.length,
      preview: preview.hidden ? '' : text('#assistant-preview-title').textContent,
      status: text('#assistant-status').textContent,
    }
  })

test('one passage shows by itself, of several the one that is chosen', async () => {
  // The recent passage is listed but, unlike a single search result, waits for Enter to be shown.
  expect(await look()).toEqual({ found: 1, preview: '', status: '本场最近投影的经文' })
  await press('Enter')
  await expect.poll(look).toMatchObject({ preview: '约翰福音 3:16' })

  await type('永生')
  await expect.poll(look).toEqual({ found: 1, preview: '约翰福音 3:36', status: '' })

  await press('Control+A')
  await type('神')
  await expect.poll(look).toEqual({ found: 2, preview: '', status: '显示 2 条经文。' })
  const shown: unknown[] = []
  // With nothing chosen, up goes to the last row, 3:17, and then to 3:16. Down leads to 3:17 and
  // stays there, as no row follows.
  for (const key of ['ArrowUp', 'ArrowUp', 'ArrowDown', 'ArrowDown']) {
    await press(key)
    // Not polled: the preview has to follow the key at once.
    shown.push((await look()).preview)
  }
  expect(shown).toEqual(['约翰福音 3:17', '约翰福音 3:16', '约翰福音 3:17', '约翰福音 3:17'])

  await press('Control+A')
  await type('约 99')
  await expect.poll(() => opened.page.textContent('#assistant-empty')).toBe('找不到这一章。')
})

test('the preview of a passage says whether the screens show just that', async () => {
  const { page } = opened
  const frame = (state: string) => page.waitForSelector(`#assistant-preview-frame[data-state="${state}"]`)
  await type('永生')
  await frame('ready')
  await page.click('#assistant-execute')
  await frame('live')
  // Finds 3:16 alone, which shows by itself while 3:36 is still on the screens, so the state must
  // go back.
  await page.fill('#assistant-search', '世人')
  await frame('ready')
})

test('nothing is searched while a word is being composed', async () => {
  const cdp = await opened.page.context().newCDPSession(opened.page)
  // Sets letters that are still being composed, with the caret after the ninth and last. Typed
  // keys would enter them as finished text.
  await cdp.send('Input.imeSetComposition', { text: 'yongsheng', selectionStart: 9, selectionEnd: 9 })
  await expect.poll(look).toMatchObject({ found: 0 })
  await expect.poll(() => opened.page.textContent('#assistant-empty')).toBe('正在查找…')
  await cdp.send('Input.insertText', { text: '永生' })
  await expect.poll(look).toMatchObject({ preview: '约翰福音 3:36' })
})

test('a composed Korean syllable is searched, and what it found is still there for the press that ends it', async () => {
  const { page } = opened
  await page.evaluate(() => {
    const verses = part.scene.search('神')
    // Just the whole word finds something, so two results prove that 랑, still being composed, was
    // searched together with 사.
    part.scene.search = query => (query === '사랑' ? verses : [])
  })
  const { compose, decide } = await inputMethod(page)
  await compose('사')
  await decide('사')
  await compose('라')
  await compose('랑')
  await expect.poll(look).toMatchObject({ found: 2, preview: '' })
  await page.hover('#assistant-list >> text=约翰福音 3:17')
  await page.mouse.down()
  // The press ends the composition. This gives the page a frame to redraw before the release; if
  // the row were replaced in it, the click would be lost.
  await page.evaluate(() => new Promise(requestAnimationFrame))
  await page.mouse.up()
  await expect.poll(look).toMatchObject({ found: 2, preview: '约翰福音 3:17' })
})

test('book, chapter and verse lead to the passage; Escape closes the picker, then the lookup', async () => {
  const { page } = opened
  const picker = page.locator('#assistant-scripture-choices')
  await page.press('#assistant-scripture-picker > summary', 'Enter')
  await picker.getByRole('button', { name: '旧约' }).press('Enter')
  expect(await picker.locator('.choice-grid').textContent()).toBe('创')
  await picker.getByRole('button', { name: '新约' }).press('Enter')
  for (const name of ['约翰福音', '3', '16']) await picker.getByRole('button', { name, exact: true }).press('Enter')
  await expect.poll(look).toMatchObject({ preview: '约翰福音 3:16' })
  expect(await page.inputValue('#assistant-search')).toBe('约翰福音 3:16')

  await page.press('#assistant-scripture-picker > summary', 'Enter')
  // The first Escape closes the picker alone and leaves the focus on its summary. The second goes
  // back to the queue and its view button, as `leaveBrowse` does for a lookup opened from there.
  await press('Escape')
  expect(await page.evaluate(() => [part.state.tab, document.activeElement?.tagName])).toEqual(['scripture', 'SUMMARY'])
  await press('Escape')
  expect(await page.evaluate(() => [part.state.tab, document.activeElement?.id])).toEqual([
    'queue',
    'assistant-flow-view',
  ])
})

test('the part of a verse is shown that has the words which were looked for, and they are marked', async () => {
  const verse = '神爱世人，甚至将他的独生子赐给他们，叫一切信他的，不至灭亡，反得永生。'
  // Each case has a name, the text, the words and the expected line, with marks in brackets. 永生
  // starts at index 32, so its line begins 12 before, at 切; 世人 at index 2 is too near the
  // beginning for a cut. In the overlapping case bcd wins over bc, and cde, which runs into it,
  // gets no mark.
  const cases: [string, string, string[] | undefined, string][] = [
    ['no words', verse, undefined, verse],
    ['near the beginning', verse, ['世人'], '神爱[世人]，甚至将他的独生子赐给他们，叫一切信他的，不至灭亡，反得永生。'],
    ['far in, from 12 characters before', verse, ['永生'], '…切信他的，不至灭亡，反得[永生]。'],
    ['over punctuation', verse, ['灭亡反得'], '…他们，叫一切信他的，不至[灭亡，反得]永生。'],
    ['overlapping, the longer first', 'abcdef', ['bc', 'bcd', 'cde', 'x'], 'a[bcd]ef'],
    ['wide letters', 'ＡＢＣ１２', ['bc1'], 'Ａ[ＢＣ１]２'],
  ]
  const found = cases.map(([id, text, highlights], index) => ({ ...passageCue(id, index + 1, text), highlights }))
  await opened.page.evaluate(found => {
    part.scene.search = () => found
  }, found)
  await type('神')
  const excerpts = () =>
    opened.page.evaluate(() =>
      [...document.querySelectorAll('.cue-row .row-text small')].map(line =>
        [...line.childNodes].map(({ nodeName, textContent }) =>
          nodeName === 'MARK' ? `[${textContent}]` : textContent,
        ),
      ),
    )
  // The recent passage has a row too, so the count tells when the rows of this search have come.
  await expect.poll(async () => (await excerpts()).length).toBe(cases.length)
  const shown = await excerpts()
  // The name goes along as the message, so a failure tells which case it was.
  for (const [index, [name, , , expected]] of cases.entries()) expect(shown[index]?.join(''), name).toBe(expected)
})

// A service from the first verse to the film, as one operator runs it on three screens, and a sermon that is corrected
// while it goes on.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { savedFlowPrefix } from '../common/flow-records.ts'
import type { LibraryHandle } from '../common/storage-types.ts'
import { type ConsoleParts, dockWorkbench, openExposed } from '../testing/console-parts.ts'
import { makePages, storeDocument } from '../testing/documents.ts'
import { pageCue, storeFlow } from '../testing/flows.ts'
import { type Samples, samples } from '../testing/media.ts'
import { type Program, startProgram } from '../testing/program.ts'

/**
 * These two live in the console page, not in the test process. Only functions that are run in the
 * page, as by `evaluate`, can use them.
 */
declare const parts: ConsoleParts
declare const sample: Samples['sample']

let program: Program
let page: Page

beforeAll(async () => {
  // The screens stand side by side: each starts where the one before ends, at 1440, at 1440 + 1280
  // = 2720 and at 2720 + 1024 = 3744. The booth has no entry in `outputs`, which leaves three
  // outputs.
  program = await startProgram({
    screens:
      '{0,0 1440x950 label=Booth}{1440,0 1280x720 label=Hall}{2720,0 1024x768 label=Stream}{3744,0 1280x720 label=Stage}',
    outputs: { Hall: 'audience', Stream: 'broadcast', Stage: 'stage' },
    exposed: true,
  })
  page = await openExposed(program)
  await dockWorkbench(program)
  await page.evaluate(samples)
})
afterAll(() => program.close())

/** What would be stored, for a library that is in use. */
function recordChanges(store: (library: LibraryHandle) => void): unknown[] {
  const changes: unknown[] = []
  const commit = (more: unknown[]) => void changes.push(...more)
  store({ commit, get: () => undefined } as unknown as LibraryHandle)
  return changes
}

/** The hall paints slides as pictures; stream and stage always have the words. */
async function expectOnScreens(text: string, isPicture = false): Promise<void> {
  const [hall, ...others] = await program.outputs(3)
  // For a picture the hall is left out, as it has no text to find. The console's own count of
  // three screens is then what speaks for it.
  for (const output of isPicture ? others : [hall!, ...others]) await output.getByText(text).first().waitFor()
  await page.getByText('已上屏 · 3 块屏幕').waitFor()
}

test('scripture, a song screen by screen, slides and a film follow each other on every screen', async () => {
  // The first start shows the documents, where the box rests.
  await page.click('#search-form .search-box')
  expect(await page.isDisabled('#search')).toBe(true)
  await page.click('#mode-bible')
  // The box is enabled only once the verses are there, so `:enabled` waits for them before typing
  // starts.
  await page.focus('#search:enabled')
  await page.keyboard.type('约 3:16')
  await page.keyboard.press('Enter')
  await page.click('#push')
  await expectOnScreens('约翰福音 3:16')
  // What the preview shows is sent, not what is being typed.
  await page.click('#reading-content .verse:has(.row-number:text-is("19"))')
  await page.fill('#search', '诗 23')
  await page.click('#push')
  // The text 诗 23 was never submitted, so the screens get the verse that was clicked.
  await expectOnScreens('约翰福音 3:19')

  await page.click('#mode-hymns')
  await page.fill('#search', '坚固堡垒')
  await page.click('.hymn-result > .row:has-text("坚固堡垒") >> nth=0')
  await page.click('.hymn-formats > :text("歌词")')
  // `force` skips Playwright's checks on whether the element can be acted on, such as its being
  // visible.
  await page.selectOption('#hymn-lyric-mode', 'sections', { force: true })
  await page.click('#hymn-section-send')
  await expectOnScreens('我们的神是座坚城')
  // The selector takes the button only while it offers the next screen without speaking of a
  // preview; the second screen of the song has to follow this one press.
  await page.click('#hymn-section-next:has-text("下一屏"):not(:has-text("预览"))')
  await expectOnScreens('权势狡诈为甲')

  await page.click('#mode-presentation')
  // Either kind of entry will do; the first match on the page is taken.
  await page.click('.card:has-text("会议议程") .card-cover, .imported-file-pick >> nth=0')
  // The song is on the screens: the list doesn't change by itself.
  await page.click('#booth-document-switch')
  await page.waitForSelector('#booth-document-switch', { state: 'hidden' })
  await page.click('button:has-text("上屏第 1 页")')
  // `true`, because the hall has this page as a picture.
  await expectOnScreens('把事情谈清楚', true)

  await page.click('#mode-media')
  await page.click('#media-video')
  await page.waitForSelector('#media-empty-import:enabled')
  // A file input takes its files from a `DataTransfer` here, as the sample is made in the page.
  // Setting `files` fires no event, so `change` is sent by hand, and it bubbles for listeners
  // higher up.
  await page.evaluate(() => {
    const files = new DataTransfer()
    files.items.add(sample('film.mp4'))
    const input = document.querySelector<HTMLInputElement>('#media-files')!
    input.files = files.files
    input.dispatchEvent(new Event('change', { bubbles: true }))
  })
  await page.click('#media-items li >> nth=0')
  await page.click('#push')
  const [hall] = await program.outputs(3)
  // A position beyond 0.2 seconds shows that the film runs, not just that it is loaded. Until
  // there is a video element the value is 0 and the poll goes on.
  await expect.poll(() => hall!.evaluate(() => document.querySelector('video')?.currentTime ?? 0)).toBeGreaterThan(0.2)
})

test('what can be pressed answers while the scripture is still being read', async () => {
  // Holds back the text files until `resolve`, so the console can be tried in a state that
  // otherwise passes quickly.
  const reading = Promise.withResolvers<void>()
  await page.route('**/*.txt', async route => {
    await reading.promise
    await route.continue()
  })
  // `commit` returns as soon as the new page begins to arrive, so the test gets to press something
  // during the start.
  await page.reload({ waitUntil: 'commit' })
  await page.locator('body:not([data-starting]) #output-tools-button').click()
  await page.locator('#output-tools-title').waitFor()
  // Released only after the output tools have opened, which proves that they didn't wait for the
  // scripture. The route is taken away once the workbench is enabled.
  reading.resolve()
  await page.locator('#workbench-toggle:enabled').waitFor({ state: 'attached' })
  await page.unroute('**/*.txt')
  await page.keyboard.press('Escape')
})

describe('a sermon', () => {
  let hall: Page
  let stream: Page

  /** Its documents come into the library while the service is on. */
  beforeAll(async () => {
    const slides = makePages(4, page => (page === 2 ? { body: '山成\n永在', reveal: true } : {}))
    // The documents and the flow are recorded here in the test process and then written by the
    // page, through the storage module it uses itself.
    const changes = recordChanges(library => {
      const sermon = storeDocument(library, { slides })
      storeDocument(library, { deckId: 'youth', title: '青年团契', slides: makePages(3) })
      const liveQueue = [1, 2, 3, 4].map(page => pageCue(sermon, page))
      storeFlow(library, liveQueue, { id: `${savedFlowPrefix}sunday`, name: '主日崇拜' })
    })
    // The code goes as a string, because the import path belongs to the page's server and not to
    // this project. The changes are embedded as JSON, and each is applied as a `put`: its `type`
    // isn't looked at.
    await page.evaluate(`import('/storage.js').then(({ storage }) => storage.write(access => {
      for (const { space, key, value } of ${JSON.stringify(changes)}) access.put(space, key, value)
    }))`)
    // The write went past the presentation mode, so it is told to read the library again before a
    // test looks for the cards.
    await page.evaluate(() => parts.consoleState.presentation!.refreshLibrary())
    await sendVerse()
    ;[hall, stream] = (await program.outputs(3)) as [Page, Page]
  })

  async function sendVerse(): Promise<void> {
    await page.click('#mode-bible')
    await page.fill('#search', '约 3:16')
    await page.press('#search', 'Enter')
    await page.click('#push')
    await page.getByText('已上屏 · 3 块屏幕').waitFor()
  }
  const shown = () => hall.locator('#output canvas').first().getAttribute('aria-label')
  const focused = () => page.evaluate(() => document.activeElement?.id)

  // Names what the list is playing. The tests compare it to see whether a press has replaced the
  // list.
  const source = () => page.textContent('#assistant-source-label')

  test('a page of another document leaves the list alone, until a second press below the refusal', async () => {
    await page.click('#mode-presentation')
    await page.click('#booth-exit')
    await page.click('.card:has-text("青年团契") .card-cover')
    // Kept to prove later that neither refused press has changed the list.
    const before = await source()
    await page.click('#booth-send:text("上屏第 1 页")')
    await page.getByText('请先切换播放文档。').waitFor()
    // Beside another page the button would bring one that nobody sees any more.
    await page.click('#booth-next')
    await page.waitForSelector('#booth-send-retry', { state: 'hidden' })
    // The shortcut is refused like the button was, now for page 2. Focus stays on the title, away
    // from the retry button.
    await page.press('#booth-title', 'Alt+Enter')
    await page.waitForSelector('#booth-send-retry:visible')
    // List and screens are checked together: after two refusals the source is as before and the
    // hall still has the verse.
    expect([await source(), await hall.locator('#output').innerText()]).toEqual([
      before,
      expect.stringContaining('3:16'),
    ])

    await page.press('#booth-send-retry:text("切换播放文档并上屏")', 'Enter')
    // The retry sends the page chosen now, page 2, and not page 1 of the first refusal.
    await expect.poll(shown).toBe('青年团契 · 第 2 页')
    await expect.poll(focused).toBe('booth-title')
    expect([await source(), await page.textContent('#assistant-next-target')]).toEqual(['文档 · 青年团契', '第 3 页'])
  })

  test('so it is from the document library, with the key', async () => {
    await page.click('#booth-exit')
    await page.click('.card:has-text("活水的江河") .card-cover')
    await page.click('#booth-exit')
    await page.waitForSelector('#push:enabled:text("上屏")')
    await page.locator('#workbench-toggle').focus()
    // Pressing the shortcut again is no consent: the second press is refused like the first, and
    // only the retry button switches.
    for (let press = 0; press < 2; press++) {
      await page.keyboard.press('Alt+Enter')
      await page.waitForSelector('#push-retry:text("切换播放文档并上屏")')
    }
    expect([await source(), await shown()]).toEqual(['文档 · 青年团契', '青年团契 · 第 2 页'])
    await page.click('#push-retry')
    await expect.poll(shown).toBe('活水的江河 · 第 1 页')
    // The booth opens, and another Enter doesn't send the page again.
    await expect.poll(focused).toBe('booth-title')
  })

  /** A step rests until the one before it is over. Its button says so only when there is time to draw. */
  async function waitForStep(): Promise<void> {
    // The check runs again and again in the page. `drawNow` comes first each time, or the button
    // could still show an older state.
    await page.waitForFunction(() => {
      parts.drawNow()
      return document.querySelector('#assistant-next:enabled') !== null
    })
  }
  // A key press doesn't wait for a button as a click on `:enabled` does, so the wait is made here.
  // Without it the step could come while the last one is still under way.
  async function goBack(): Promise<void> {
    await waitForStep()
    await page.keyboard.press('Alt+Shift+ArrowLeft')
  }

  /** The stream has the words of the page, which the hall paints as a picture. */
  const words = async () => (await stream.locator('body').innerText()).split(/\s*\n\s*/).filter(Boolean)

  // Stops before saving, so that the last test can choose the moment of the save itself.
  async function write(title: string): Promise<void> {
    await page.click('#booth-edit-page')
    await page.waitForSelector('#slide-editor-save:visible')
    await page.evaluate(() => document.querySelector('.slide-page-text-fallback')!.toggleAttribute('open', true))
    await page.fill('#slide-title', title)
  }

  // The booth showing the new title is the sign that the save is through; steps taken after this
  // meet the corrected page.
  async function correct(title: string): Promise<void> {
    await write(title)
    await page.click('#slide-editor-save')
    await page.locator('#booth-selected-page', { hasText: title }).waitFor()
  }

  // After the test before, page 1 is on the stream already and nothing is pressed; sending it
  // again would only repeat it.
  async function openSermon(): Promise<void> {
    if ((await words())[0] === '第 1 页') return
    await page.click('#mode-presentation')
    await page.click('#booth-exit')
    await page.click('.card:has-text("活水的江河") .card-cover')
    await page.click('#booth-send:enabled')
    await expect.poll(words).toEqual(['第 1 页'])
  }

  test('after a correction the sermon goes on with the corrected words, by clicker, key and button', async () => {
    await openSermon()
    await hall.keyboard.press('ArrowRight')
    await expect.poll(words).toEqual(['第 2 页', '山成'])
    // Page 2 has shown one of its two lines. The correction must neither start it over nor change
    // the title on the screens while it is on.
    await correct('改正')
    // Nobody sees a line twice: the page on the screens stays as it is.
    await hall.keyboard.press('ArrowRight')
    await expect.poll(words).toEqual(['第 2 页', '山成', '永在'])
    await hall.keyboard.press('ArrowRight')
    await expect.poll(words).toEqual(['第 3 页'])
    await page.locator('#booth-selected-page', { hasText: '第 3 页' }).waitFor()
    // The arrow key is tried from the booth's title, while the steps before came from the hall's
    // own window.
    await page.locator('#booth-title').focus()
    await page.keyboard.press('ArrowLeft')
    // Entered from behind, page 2 shows both lines at once, so a single step forward leads to page
    // 3.
    await expect.poll(words).toEqual(['改正', '山成', '永在'])
    await page.click('#booth-play-next:enabled')
    await expect.poll(words).toEqual(['第 3 页'])
  })

  test('a page that was corrected under a verse comes back as corrected', async () => {
    // Starts from page 3, where the test before has ended.
    await goBack()
    await expect.poll(words).toEqual(['改正', '山成', '永在'])
    await page.click('#workbench-toggle')
    await page.click('#assistant-find-scripture')
    await page.fill('#assistant-search', '约 3:16')
    await page.click('#assistant-execute:enabled')
    await expect.poll(async () => (await words())[0]).toBe('约翰福音 3:16')
    await page.click('#workbench-toggle')
    await correct('山城')
    await page.click('#workbench-toggle')
    // The verse was only put in between. The return goes to page 2, which has been given a new
    // title in the meantime.
    await page.click('#assistant-return:enabled')
    await expect.poll(words).toEqual(['山城', '山成', '永在'])
  })

  test('the buttons of the document library lead on as well', async () => {
    await page.click('#workbench-toggle')
    await correct('石城')
    await page.click('#booth-exit')
    await page.click('#presentation-prev')
    await expect.poll(words).toEqual(['第 1 页'])
    await page.click('#presentation-next')
    // Entered from page 1, so it begins with the first line again, under the newest title.
    await expect.poll(words).toEqual(['石城', '山成'])
  })

  test('a saved flow plays pages as they have been corrected since', async () => {
    // Puts a verse on the screens, so that page 1 below has to come from the flow.
    await sendVerse()
    if (!(await page.isVisible('#assistant-playback-source'))) await page.click('#workbench-toggle')
    await page.click('#assistant-playback-source:enabled')
    await page.click('#assistant-manage-flows')
    await page.click('#flow-manager-list >> text=主日崇拜')
    await page.click('#flow-manager-detail >> text=打开流程')
    await page.click('#assistant-next:enabled')
    await expect.poll(words).toEqual(['第 1 页'])
    // Right after a step the button may still look enabled from before, so `:enabled` alone
    // wouldn't do for this second press.
    await waitForStep()
    await page.click('#assistant-next')
    await expect.poll(words).toEqual(['石城', '山成'])

    // So does one that is corrected while the flow is played.
    await page.click('#workbench-toggle')
    await page.click('#mode-presentation')
    // Only the first line of page 2 is out. The screens keep 石城 while the second line comes, and
    // 坚城 appears when the page is entered again.
    await correct('坚城')
    await hall.keyboard.press('ArrowRight')
    await expect.poll(words).toEqual(['石城', '山成', '永在'])
    await hall.keyboard.press('ArrowRight')
    await expect.poll(words).toEqual(['第 3 页'])
    await goBack()
    await expect.poll(words).toEqual(['坚城', '山成', '永在'])
  })

  test('a step that is taken just when a correction is stored is not refused', async () => {
    // Starts on page 2 with both lines out. The steps lead to page 3, to page 4 and back to page
    // 3, so the next targets are page 4, the end of the flow and page 4 again.
    for (const [index, [key, next]] of [
      ['ArrowRight', '第 4 页'],
      ['ArrowRight', '流程已结束'],
      ['ArrowLeft', '第 4 页'],
    ].entries()) {
      await write(`第 ${index} 稿`)
      // The save is clicked from within the page, without Playwright's waiting, so that the step
      // meets it while it is being stored.
      await Promise.all([
        page.evaluate(() => document.querySelector<HTMLElement>('#slide-editor-save')!.click()),
        hall.keyboard.press(key!),
      ])
      await expect.poll(() => page.textContent('#assistant-next-target')).toBe(next)
      // The editor has closed when this button is visible, and `write` can open it again in the
      // next round.
      await page.waitForSelector('#booth-edit-page:visible')
    }
  })
})

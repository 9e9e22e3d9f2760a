// A service in a hall with one projector: rehearsed to its end, begun anew on Sunday, gone on with after a reload, and
// held up by a loose cable.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page, Route } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Shortcut } from '../common/flow-records.ts'
import { dockWorkbench } from '../testing/console-parts.ts'
import { makePages, storeDocument, storeFile, storeInProgram } from '../testing/documents.ts'
import { hymnCue, mediaCue, pageCue, passageCue, passDays, storeFlow, storeShortcuts } from '../testing/flows.ts'
import { storedLive } from '../testing/output-page.ts'
import { type Program, startProgram } from '../testing/program.ts'

/**
 * The stored flow, the list of flows and `activeId` all use this one id, and so refer to the same
 * record.
 */
const sunday = 'hanxing-assistant-flow:00000000-0000-4000-8000-000000000001'

/**
 * The tests share one program and build on each other: each begins with the list, the session and
 * the screens as the one before left them. They can't be reordered or run singly. Both variables
 * are assigned again after a new start, so helpers read them at each call and keep no page of
 * their own.
 */
let program: Program
let page: Page

beforeAll(async () => {
  // The projector begins at 1600, where the laptop's width ends. `unplug` repeats its position,
  // size and label to bring the same screen back, so the two places have to agree.
  program = await startProgram({
    screens: '{0,0 1600x1000 label=Laptop}{1600,0 1920x1080 label=Projector}',
    prepare: folders =>
      storeInProgram(folders, library => {
        const deck = storeDocument(library, { slides: makePages(2) })
        // Only `film` is stored as a media file below. The cue `gone` therefore has nothing to
        // play, and the rehearsal has to get past it.
        const cues = [
          passageCue('p', 16, '神爱世人'),
          mediaCue('gone', 'video', '见证短片'),
          pageCue(deck, 2),
          hymnCue('s', '晨光颂'),
        ]
        storeFlow(library, cues, { id: sunday, name: '主日崇拜' })
        storeShortcuts(library, [mediaCue('film', 'video', '晨光') as Shortcut])
        const bytes = readFileSync(join(import.meta.dirname, '../testing/media/film.mp4'))
        const film = storeFile(library, bytes, 'video/mp4', 'film.mp4')
        library.commit([
          { space: 'mediaFiles', key: 'film', type: 'put', value: film },
          {
            space: 'preferences',
            key: 'hanxing-assistant-flows-v1',
            type: 'put',
            value: { flows: [{ id: sunday, name: '主日崇拜' }], activeId: sunday },
          },
        ])
      }),
  })
  page = await program.console()
  await dockWorkbench(program)
})
afterAll(() => program.close())

/** The step rests until the one before it is over. */
async function next(): Promise<void> {
  // `attached` asks only that the enabled button exists, not that it can be seen, because the step
  // is made by key.
  await page.waitForSelector('#assistant-next:enabled', { state: 'attached' })
  await page.keyboard.press('Alt+Shift+ArrowRight')
}
const expectNext = (title: string) => expect.poll(() => page.textContent('#assistant-next-target')).toBe(title)

/** All that was done was on the day before. */
async function startAnotherDay(): Promise<void> {
  // The live copy must hold the frame on air before the program is killed. Otherwise the next
  // start could bring back an earlier picture than the one that the test expects.
  const { frameId } = await storedLive(page)
  const kept = "import('/storage.js').then(({ localState }) => localState.getItem('hanxing-live-copy-v1'))"
  // The browser's own copy may die with it.
  await expect.poll(() => page.evaluate(kept)).toContain(frameId)
  // The program is killed without ending the output, so its session stays on record. The library
  // is changed while the program is down, and `start` then reads the altered records.
  await program.kill()
  storeInProgram(program, library => {
    passDays(library, 1)
    const key = 'hanxing-scene-session-v1'
    // The session is stored as JSON text. Only its day is replaced, and all its other fields stay
    // as the program wrote them.
    const value = JSON.stringify({ ...JSON.parse(library.get('preferences', key) as string), day: 'Sat Dec 26 2026' })
    library.commit([{ space: 'preferences', key, type: 'put', value }])
  })
  program.start()
  // The old page went with the killed program, so the shared variable needs the new one.
  page = await program.console()
  await dockWorkbench(program)
}

/** Answers what plugs the projector in again. */
async function unplug(): Promise<() => Promise<unknown>> {
  const browser = await page.context().browser()!.newBrowserCDPSession()
  const { screenInfos } = (await browser.send('Emulation.getScreenInfos' as never)) as { screenInfos: { id: string }[] }
  // Takes the last screen of the list, which is the projector, as it was declared after the
  // laptop. The casts are needed because these commands are missing from the library's types.
  await browser.send('Emulation.removeScreen' as never, { screenId: screenInfos.at(-1)!.id } as never)
  const display = { left: 1600, top: 0, width: 1920, height: 1080, label: 'Projector' }
  return () => browser.send('Emulation.addScreen' as never, display as never)
}

test('a rehearsal passes over a lost film, and after its end the service begins anew, but not in its middle', async () => {
  await page.click('button:text("继续「主日崇拜」 · 4 项")')
  await expectNext('约翰福音 3:16')
  await next()
  await expectNext('见证短片')
  await next()
  // Skipping puts nothing new on the screens: the hall still shows the verse of the first cue,
  // while the list moves on to the page cue.
  await page.click('#assistant-recovery button:text("跳过本项")')
  const [hall] = await program.outputs(1)
  await hall!.getByText('神爱世人').first().waitFor()
  await expectNext('第 2 页')
  await next()
  await expectNext('晨光颂')

  // A reload in the middle keeps the place: the same hymn is next before and after it.
  await page.reload()
  await page.waitForSelector('#mode-hymns:enabled')
  await expectNext('晨光颂')
  await next()
  await expectNext('流程已结束')

  // It stands for Sunday as well.
  await page.click('#output-tools-button')
  await page.getByLabel('通知内容').fill('请将手机调至静音')
  await page.getByRole('button', { name: '显示通知' }).click()
  await page.click('#end-scene')
  await page.click('#end-scene-dialog button[value="end"]')
  // The list had run out before the output was ended, so it stands at its first cue again. The
  // next test ends the output after one cue of four, and there the place is kept.
  await expectNext('约翰福音 3:16')
  expect(await page.textContent('#assistant-status')).toBe('')
  await next()
  const [again] = await program.outputs(1)
  await again!.getByText('神爱世人').first().waitFor()
  await again!.getByText('请将手机调至静音').first().waitFor()
  await expectNext('见证短片')

  // On Saturday somebody closes the program without ending the output.
  await startAnotherDay()
  // The program was killed with the film as the next cue. On another day the list doesn't go on
  // there but starts from the first.
  await expectNext('约翰福音 3:16')
  // Saturday's last picture is back, and its document is open: the list stays where it is.
  await page.click('#open-projector')
  const [former] = await program.outputs(1)
  await former!.getByText('神爱世人').first().waitFor()
  await page.waitForSelector('#end-scene')
  await page.waitForSelector('#presentation-booth')
  await page.reload()
  await dockWorkbench(program)
  await page.waitForSelector('#end-scene')
  // The picture brought back must not make its open document the source of the list, nor move the
  // list past its first cue, even after a reload.
  await expect.poll(() => page.textContent('#assistant-source-label')).toBe('流程 · 主日崇拜')
  await expectNext('约翰福音 3:16')
})

test('a service that was ended in its middle goes on there on the same day, and begins anew after its end', async () => {
  await next()
  await expectNext('见证短片')
  await page.click('#end-scene')
  await page.click('#end-scene-dialog button[value="end"]')
  // The end has to be through before the restart, or the program could come back with the session
  // still open.
  await page.waitForSelector('#end-scene', { state: 'hidden' })
  await program.restart()
  page = await program.console()
  await dockWorkbench(program)
  await expectNext('见证短片')
  // Starting the last cue from its row ends the list without the cues between. The output isn't
  // ended this time, so the restart alone makes the list begin anew.
  await page.click('.cue-row:has-text("晨光颂") [data-acts]')
  await expectNext('流程已结束')
  await page.waitForSelector('#assistant-previous:enabled')
  await program.restart()
  page = await program.console()
  await dockWorkbench(program)
  await expectNext('约翰福音 3:16')
})

test('the list waits for the unplugged projector, and the reading goes on where it was', async () => {
  await dockWorkbench(program)
  await page.click('#assistant-find-scripture')
  // 24 verses are more than one screen holds, which gives the test something to scroll to and a
  // place to find again.
  await page.fill('#assistant-search', '诗 119:1-24')
  await page.click('#assistant-scripture-next')
  await page.click('#assistant-flow-view')
  /** The first verse that begins in sight. */
  const firstVerse = async () => {
    // The window is fetched at each call, because the one from before the unplugging is gone
    // afterwards.
    const [hall] = await program.outputs(1)
    return hall!.evaluate(() => {
      const top = document.querySelector('.stage-scroll-viewport')?.getBoundingClientRect().top ?? 0
      const numbers = [...document.querySelectorAll('.stage-scroll-viewport .stage-number')]
      // Five pixels of tolerance: with the viewport's top at 100, a number at 96 still counts as
      // in sight and one at 95 doesn't. Without numbers, as on a black screen, the answer is
      // undefined.
      return numbers.find(number => number.getBoundingClientRect().top > top - 5)?.textContent
    })
  }
  const target = page.locator('#assistant-next-target')
  const more = page.locator('#assistant-more-below')
  await target.getByText('诗篇 119:1–24').waitFor()
  await page.locator('#assistant-next').click()
  await more.click()
  await expect.poll(firstVerse).not.toBe('1')
  // Kept for the last comparison, after the projector has gone and come back.
  const read = await firstVerse()

  const plug = await unplug()
  await target.getByText('已断开：Projector').waitFor()
  await page.keyboard.press('Alt+Shift+ArrowRight')
  await page.locator('#assistant-status', { hasText: '已断开：Projector' }).waitFor()
  // The console's own display is left, where the operator works.
  await page.click('#mode-bible')
  await page.fill('#search', '约 3:17')
  await page.press('#search', 'Enter')
  // Four ways to the screens, each with the line in which its refusal has to appear: the push
  // button, the temporary push, a cue's own button and the opening of the windows.
  for (const [button, line] of [
    ['#push:enabled', '#projection-display-feedback'],
    ['#scripture-push-temporary:enabled', '#assistant-status'],
    ['#assistant-list .cue-row [data-acts]', '#assistant-status'],
    ['#open-projector', '#projection-window-feedback'],
  ] as const) {
    await page.click('#assistant-flow-view')
    // The status has to be empty before each press. Otherwise the message of the previous round
    // could pass for the answer to this one.
    await expect.poll(() => page.textContent('#assistant-status')).toBe('')
    await page.click(button)
    await expect.poll(() => page.textContent(line)).toBe('已断开：Projector')
  }
  const addresses = (await program.windows()).map(({ url }) => url)
  // None of the attempts may have opened an output window on the display that is left.
  expect(addresses.filter(url => url.includes('projection'))).toEqual([])
  await page.keyboard.press('Alt+b')
  await page.waitForSelector('#blackout.primary:enabled')
  await plug()
  await page.getByText('已恢复：Projector').first().waitFor()
  await expect.poll(() => page.textContent('#projection-window-feedback')).toBe('')
  // Black was switched on while the projector was away and still holds when it is back, so no
  // verse number is found. Only the second press of the key uncovers the reading.
  await expect.poll(firstVerse).toBeUndefined()
  await page.keyboard.press('Alt+b')
  await more.waitFor()
  await expect.poll(firstVerse).toBe(read)
  expect(await page.isVisible('#assistant-recovery')).toBe(false)
}, 120_000)

test('the console stays free without its projector also after a reload, and when the windows were put away before', async () => {
  const label = page.locator('#connection-label')
  // With the output open, this button puts the windows away, so the projector is unplugged while
  // nothing is shown on it.
  await page.click('#open-projector')
  await label.getByText('投影已收起').waitFor()
  const plug = await unplug()
  await label.getByText('已断开：Projector').waitFor()
  await page.reload()
  await page.click('#push:enabled')
  await page.locator('#projection-display-feedback', { hasText: '已断开：Projector' }).waitFor()
  await page.waitForSelector('#end-scene')
  await dockWorkbench(program)
  // The test picture is refused with the same message as a push, in the dialog that offers it.
  await page.click('#assistant-readiness')
  await page.click('#assistant-readiness-test:enabled')
  await page.locator('#assistant-dialog', { hasText: '已断开：Projector' }).waitFor()
  await page.keyboard.press('Escape')
  await plug()
  await expect.poll(() => page.textContent('#projection-display-feedback')).toBe('')
  await page.click('#push:enabled')
  await label.getByText('已恢复：Projector').waitFor()
})

test('the console stays free also when its projector goes while it loads', async () => {
  const held = Promise.withResolvers<Route>()
  // The handler only hands over the route, so the script hangs until `continue` is called. With
  // `times` at 1, later loads pass freely.
  await page.route('**/app.js', held.resolve, { times: 1 })
  // Waits only for the answer to begin. The page can't finish loading while its script is held, so
  // waiting for the load would never end.
  await page.reload({ waitUntil: 'commit' })
  const route = await held.promise
  const plug = await unplug()
  // The output windows must be gone before the script runs, so that the console starts up without
  // its projector.
  await program.outputs(0)
  await route.continue()
  await page.click('#push:enabled')
  await page.locator('#projection-display-feedback', { hasText: '已断开：Projector' }).waitFor()
  await plug()
  await page.locator('#connection-label', { hasText: '已恢复：Projector' }).waitFor()
})

test('without its projector neither the way back to black nor a film that was covered meanwhile runs on', async () => {
  const toggleBlack = async (kind: string) => {
    await page.keyboard.press('Alt+b')
    await expect.poll(async () => (await storedLive(page))?.kind).toBe(kind)
  }
  // Black goes on air before the film is started, so it is the picture that the way back would
  // lead to at the end.
  await toggleBlack('black')
  await page.click('#assistant-shortcuts-view')
  await page.click('.shortcut-start:enabled')
  await page.waitForSelector('.shortcut-row[data-state="live"]')
  const plug = await unplug()
  await page.locator('#connection-label', { hasText: '已断开：Projector' }).waitFor()
  await toggleBlack('black')
  // The film's position while it lies under black. It has to be the same once the film is
  // uncovered, which shows that no time has passed for it.
  const { time } = (await storedLive(page)).covered
  await toggleBlack('video')
  expect(await storedLive(page)).toMatchObject({ playing: true, time })
  // The film is still marked as playing, but has no moment from which its time would be counted,
  // so it stands still until a screen is there.
  expect(await storedLive(page)).not.toHaveProperty('startedAt')

  await page.click('#assistant-return-panel button:text("返回原画面")')
  await page.locator('#assistant-status', { hasText: '已断开：Projector' }).waitFor()
  // The way back to black was refused, so the film is still the live frame.
  expect((await storedLive(page)).kind).toBe('video')
  await plug()
  await page.getByText('已恢复：Projector').first().waitFor()
  await page.click('#assistant-flow-view')
})

test('without a session nothing waits for the projector that had the test picture', async () => {
  // Ending the output first leaves no session that could hold on to the projector; the test
  // picture alone is shown on it.
  await page.click('#end-scene')
  await page.click('#end-scene-dialog button[value="end"]')
  await page.click('#assistant-readiness')
  await page.click('#assistant-readiness-test:enabled')
  await page.locator('#assistant-readiness-test', { hasText: '结束测试' }).waitFor()
  // Nobody plugs the projector in again here, so this test has to stay the last.
  await unplug()
  await page.locator('#connection-label', { hasText: '已断开：Projector' }).waitFor()
  await page.keyboard.press('Escape')
  await page.click('#push:enabled')
  // Within a session the same push was refused. Now it goes through, although the projector is
  // still away.
  await page.locator('#projection-display-feedback', { hasText: '已上屏' }).waitFor()
})

// A saved service on a real screen: rehearsed to its end, begun anew on Sunday, and gone on with after a reload.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { PresentationState } from '../common/frames/presentation.ts'
import { makePages, storeDocument, storeInProgram } from '../testing/documents.ts'
import { hymnCue, mediaCue, pageCue, passageCue, storeFlow } from '../testing/flows.ts'
import { type Program, startProgram } from '../testing/program.ts'

/**
 * The same id goes into the stored flow, into its entry in the index and into `activeId`. A
 * mismatch would leave the index pointing at a flow that isn't there.
 */
const sunday = 'hanxing-assistant-flow:00000000-0000-4000-8000-000000000001'

let program: Program
let page: Page

beforeAll(async () => {
  program = await startProgram({
    prepare: folders =>
      storeInProgram(folders, library => {
        const deck: PresentationState = storeDocument(library, { slides: makePages(2) })
        // The test walks these four in order. No film is stored here under `gone`, so the second
        // cue can't be played.
        const cues = [
          passageCue('p', 16, '神爱世人'),
          mediaCue('gone', 'video', '见证短片'),
          pageCue(deck, 2),
          hymnCue('s', '晨光颂'),
        ]
        storeFlow(library, cues, { id: sunday, name: '主日崇拜' })
        library.commit([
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
  await page.waitForSelector('#mode-hymns:enabled')
})
afterAll(() => program.close())

const next = () => page.keyboard.press('Alt+Shift+ArrowRight')
/**
 * Polls, since the next title changes only once a step is through. Both helpers read `page` at the
 * call, so they go on working after the restart has put a new page there.
 */
const expectNext = (title: string) => expect.poll(() => page.textContent('#assistant-next-target')).toBe(title)

test('a rehearsal passes over a lost film, and after its end the service begins anew', async () => {
  await page.waitForSelector('#operator-monitor-shell #live-assistant', { state: 'attached' })
  await page.click('button:text("继续「主日崇拜」 · 4 项")')
  await expectNext('约翰福音 3:16')
  // The second press comes while the first one is still on its way.
  await next()
  // The first press sends the verse, the second runs into the lost film. After the skip the verse
  // is still in the hall and page 2 is next.
  await next()
  await page.click('#assistant-recovery button:text("跳过本项")')
  const [hall] = await program.outputs(1)
  await hall!.getByText('神爱世人').first().waitFor()
  await expectNext('第 2 页')
  await next()
  await expectNext('晨光颂')

  await page.reload()
  await page.waitForSelector('#mode-hymns:enabled')
  // Nothing has been pressed since the reload: the place in the flow was kept.
  await expectNext('晨光颂')
  await next()
  await expectNext('流程已结束')

  await page.click('#end-scene')
  await page.click('#end-scene-dialog button[value="end"]')
  // Ending the output takes the flow from behind its last cue back to its first.
  await expectNext('约翰福音 3:16')
  expect(await page.textContent('#assistant-status')).toBe('')
  await next()
  const [again] = await program.outputs(1)
  await again!.getByText('神爱世人').first().waitFor()
  await expectNext('见证短片')

  // On Saturday somebody closes the program without ending the output.
  await page.evaluate(`import('/storage.js').then(({ localState }) => {
    const key = 'hanxing-scene-session-v1'
    localState.setItem(key, JSON.stringify({ ...JSON.parse(localState.getItem(key)), day: 'Sat Dec 26 2026' }))
  })`)
  await program.restart()
  page = await program.console()
  // The flow stood before the film when the program stopped. With another day in the stored
  // session it starts at the verse again, yet the same flow stays open.
  await expectNext('约翰福音 3:16')
  expect(await page.textContent('#assistant-source-label')).toBe('流程 · 主日崇拜')
})

/*
 * Pushes a film from the preview and checks where it begins on the screens. Each test starts with
 * a sample film in storage and a stub workspace that has it selected, and waits until the preview
 * has loaded it. Both tests expect a start at 0: after a push that no display confirmed, and after
 * the preview has run to its end.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { type Samples, samples } from '../../testing/media.ts'
import { eachOutput, storedLive } from '../../testing/output-page.ts'
import type * as Part from '../../testing/output-part.ts'
import { passTime } from '../../testing/page-clock.ts'

declare const part: typeof Part
declare const sample: Samples['sample']

let page: Page
eachOutput(async opened => {
  page = opened
  await page.evaluate(samples)
  await page.evaluate(async () => {
    await part.storage.write(access => access.put('mediaFiles', 'film', sample('film.mp4')))
    const nothing = () => {}
    const workspace = {
      current: () => ({ kind: 'video', mediaId: 'film', title: '见证' }),
      selection: () => ({ type: 'video', item: { id: 'film', title: '见证' } }),
      sync: nothing,
      pauseAudio: nothing,
      refreshProgress: nothing,
    }
    Object.assign(part.consoleState, { mode: 'media', mediaWorkspace: workspace })
    part.drawNow()
  })
  // A readyState above 0 means that the length is known, which seeking and the check for the end
  // depend on.
  await page.waitForFunction(() => document.querySelector<HTMLVideoElement>('#preview video')?.readyState)
  await passTime(page, 1000)
})

test('a film that no screen has confirmed begins at its beginning when it is pushed again', async () => {
  const setSilent = (silent: boolean) =>
    page.evaluate(silent => {
      for (const display of part.host.displays) display.silent = silent
    }, silent)
  await setSilent(true)
  await page.click('#push')
  await passTime(page, 8000)
  await page.locator('#push-retry').waitFor()
  // An unconfirmed push leaves nothing live, so the eight seconds of waiting must not count as
  // playing time.
  expect(await storedLive(page)).toBeNull()
  await setSilent(false)
  await page.click('#push')
  await passTime(page, 1500)
  expect(await storedLive(page)).toMatchObject({
    mediaId: 'film',
    playing: true,
    time: 0,
    startedAt: expect.any(Number),
  })
})

test('a film that was watched to its end in the preview goes to the screens from its beginning', async () => {
  // The seek is cut to the film's length, so 99 puts the preview at its end.
  await page.evaluate(() => part.controlVideo('seek', 99))
  await expect
    .poll(() => page.evaluate(() => document.querySelector<HTMLVideoElement>('#preview video')!.ended))
    .toBe(true)
  await page.click('#push')
  await passTime(page, 1500)
  // A position at the end is sent as 0; otherwise the screens would get a film that is already
  // over.
  expect(await storedLive(page)).toMatchObject({ mediaId: 'film', playing: true, time: 0 })
})

/*
 * Pushes a song through the console's buttons and checks the preview's state against what
 * storedLive reads back. showHymn puts a song into a stub workspace and passes it through hymnLive
 * unchanged, so each test decides the format and sections alone. One test covers lyrics, which are
 * ready at once, the other a score, whose page has to be read from storage first.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { HymnFrame } from '../../common/frames/hymn.ts'
import { eachOutput, storedLive } from '../../testing/output-page.ts'
import type * as Part from '../../testing/output-part.ts'
import { passTime } from '../../testing/page-clock.ts'

declare const part: typeof Part

let page: Page
eachOutput(opened => {
  page = opened
})

async function push(): Promise<void> {
  await page.click('#push')
  await passTime(page, 300)
}

const showHymn = (hymn: Partial<HymnFrame>) =>
  page.evaluate(hymn => {
    const song: HymnFrame = {
      kind: 'hymn',
      songId: 's:1',
      songRevision: 'r',
      title: '晨光颂',
      format: 'lyrics',
      ...hymn,
    }
    part.consoleState.mode = 'hymns'
    part.consoleState.hymnLive = {
      decorate: song => song,
      complete: song => song,
      reset() {},
      openAppearance() {},
    }
    Object.assign(part.consoleState, { hymnWorkspace: { current: () => song } })
    part.drawNow()
  }, hymn)

test('a song is pushed with its size, and a changed style is no longer what the screens show', async () => {
  const sections = [{ lines: ['清晨的光照亮山岗'] }]
  await showHymn({ sections })
  expect(await page.locator('#preview-status').innerText()).toBe('待上屏 · 歌词')
  await page.click('#score-zoom-in')
  await push()
  // One step of the zoom before the push travels with the song as 110.
  expect(await storedLive(page)).toMatchObject({ songId: 's:1', textZoom: 110, scroll: 0 })
  expect(await page.evaluate(() => part.matchesLive())).toBe(true)
  // The same song with another alignment no longer matches the live one, so the preview goes back
  // to waiting for a push.
  await showHymn({ sections, lyricStyle: { align: 'left' } })
  expect(await page.locator('#preview-frame').getAttribute('data-state')).toBe('ready')
})

test('a score that cannot be read is not pushed until a retry has read it', async () => {
  // Nothing is stored under page-1 yet, so the reading fails and the push stays disabled.
  await showHymn({ format: 'numbered', sections: [{ image: 'page-1' }] })
  await expect.poll(() => page.locator('#preview-page').innerText()).toBe('歌谱读取失败')
  expect(await page.locator('#push').isDisabled()).toBe(true)
  await page.evaluate(async () => {
    const canvas = new OffscreenCanvas(8, 8)
    canvas.getContext('2d')
    const picture = await canvas.convertToBlob()
    // Stored under the name that the section refers to; the failed page is read again through the
    // retry button.
    await part.storage.write(access => access.put('hymnScores', 'page-1', picture))
  })
  await page.click('#retry-score')
  await expect.poll(() => page.locator('#push').isEnabled()).toBe(true)
  await push()
  await page.click('#score-zoom-in')
  // The song is live now, so the click changes the screens' width itself; 90 is the widest, and
  // the button then rests.
  expect((await storedLive(page)).scoreWidth).toBe(90)
  await expect.poll(() => page.locator('#score-zoom-in').isDisabled()).toBe(true)
})

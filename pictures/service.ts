// Takes the pictures that open the README in the running program: the console in the middle of a service, and what the
// congregation sees then. Run by `npm run pictures`.
import { join } from 'node:path'
import { flowIndexKey, savedFlowPrefix } from '../common/flow-records.ts'
import { makePages, storeDocument, storeInProgram } from '../testing/documents.ts'
import { countdownCue, hymnCue, pageCue, storeFlow } from '../testing/flows.ts'
import { setClock } from '../testing/page-clock.ts'
import { startProgram } from '../testing/program.ts'

const folder = join(import.meta.dirname, '../assets/readme')
/** Wide enough for the workbench to stand beside the preview. */
const width = 1600
const height = 900
const pages = 6
const sundayMorning = new Date(2026, 2, 1, 10, 20).getTime()

const program = await startProgram({
  // On a computer in another language, the console offers that one.
  env: { LC_ALL: 'zh_CN.UTF-8' },
  screens: `{0,0 ${width}x${height} label=Booth}{${width},0 1280x720 label=Hall}`,
  prepare: folders =>
    storeInProgram(folders, library => {
      const sermon = storeDocument(library, { title: '活水的江河', slides: makePages(pages) })
      const song = hymnCue('song', '坚固堡垒')
      Object.assign(song.state, { songId: 'new:12', book: '赞美诗（新编）' })
      const list = [
        countdownCue('countdown', '会前倒计时', 600),
        song,
        ...Array.from({ length: pages }, (_, index) => pageCue(sermon, index + 1)),
        hymnCue('last', '荣耀归于真神'),
      ]
      const id = `${savedFlowPrefix}sunday`
      storeFlow(library, list, { id, name: '主日崇拜' })
      const index = library.get('preferences', flowIndexKey) as object
      library.commit([{ space: 'preferences', key: flowIndexKey, type: 'put', value: { ...index, activeId: id } }])
    }),
})
try {
  const page = await program.console()
  await program.act('move', 'hanxing://app/', { x: 0, y: 0, width, height })
  const step = async (title: string) => {
    await page.click('#assistant-next:enabled')
    await page.locator('#assistant-on-air', { hasText: title }).waitFor()
  }
  await page.getByRole('button', { name: '继续「主日崇拜」' }).click()
  await step('会前倒计时')
  await page.click('#assistant-find-scripture')
  await page.fill('#assistant-search', '诗 100')
  await page.press('#assistant-search', 'Enter')
  await page.click('#assistant-scripture-next')
  await page.click('#assistant-flow-view')
  await step('诗篇 100')
  await step('坚固堡垒')
  await page.click('#mode-hymns')
  await page.fill('#search', '坚固堡垒')
  // Until then another song may come under the pointer.
  await page.getByText('3 首', { exact: true }).waitFor()
  await page.click('.hymn-result > .row:has-text("坚固堡垒") >> nth=0')
  await page.selectOption('#hymn-lyric-mode', 'sections', { force: true })
  await page.click('#hymn-section-send')
  const [hall] = await program.outputs(1)
  await hall!.getByText('我们的神是座坚城').waitFor()
  await page.getByText('已上屏 · 1 块屏幕').first().waitFor()
  await page.screenshot({ path: join(folder, 'console.png') })
  await setClock(hall!, sundayMorning)
  // Its clock otherwise looks at the time once a minute.
  await hall!.evaluate(() => dispatchEvent(new Event('focus')))
  await hall!.getByText('10:20').waitFor()
  await hall!.screenshot({ path: join(folder, 'screen.png'), animations: 'disabled' })
} finally {
  await program.close()
}

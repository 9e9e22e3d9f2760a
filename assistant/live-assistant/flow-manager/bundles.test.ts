/*
 * Carries a flow from one running program to a second one through a bundle file in a temporary
 * folder. The first program shows a refused export, a cancelled one and a successful one; the
 * second starts without the documents and media, imports the file and opens the flow. The steps
 * build on each other, so their order matters.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { savedFlowPrefix } from '../../../common/flow-records.ts'
import { makePages, storeDocument, storeFile, storeInProgram } from '../../../testing/documents.ts'
import { hymnCue, mediaCue, pageCue, storeFlow } from '../../../testing/flows.ts'
import { type Program, type ProgramOptions, startProgram } from '../../../testing/program.ts'

/**
 * Waits for the heading of the details, which is drawn only after the stored flows have been read,
 * so the callers can use the menu at once.
 */
async function openFlows(options: ProgramOptions): Promise<{ program: Program; page: Page }> {
  const program = await startProgram(options)
  onTestFinished(() => program.close())
  const page = await program.console()
  await page.click('#assistant-playback-source:enabled')
  await page.click('#assistant-manage-flows')
  await page.waitForSelector('#flow-manager-detail h3')
  return { program, page }
}

async function chooseMore(page: Page, entry: string): Promise<void> {
  await page.click('#flow-manager-more-button')
  await page.click(`#flow-manager-more-menu >> text="${entry}"`)
}

/**
 * Returns a polling expectation, because the status line changes only when the host has finished
 * its work.
 */
const status = (page: Page) => expect.poll(() => page.textContent('#flow-manager-status'), { timeout: 15_000 })

test('a service goes to another computer and is played there', { timeout: 120_000 }, async () => {
  const folder = mkdtempSync(join(tmpdir(), 'stick-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const bundle = join(folder, '主日.lgflow')

  const home = await openFlows({
    prepare: folders =>
      storeInProgram(folders, library => {
        const deck = storeDocument(library, { slides: makePages(2) })
        const film = storeFile(library, Buffer.alloc(2_000_000, 'film'), 'video/mp4', 'film.mp4')
        library.commit([{ space: 'mediaFiles', key: 'film', type: 'put', value: film }])
        // This flow is meant to be refused: it holds two hymns, and the media key `gone` is never
        // stored, while `film` is.
        storeFlow(library, [hymnCue('a', '晨光颂'), mediaCue('gone', 'video', '短片'), hymnCue('b', '三一颂')])
        const list = [pageCue(deck, 1), mediaCue('film', 'video', '见证'), pageCue(deck, 2)]
        storeFlow(library, list, { id: `${savedFlowPrefix}sunday`, name: '主日' })
      }),
  })
  await chooseMore(home.page, '导出整场')
  await status(home.page).toBe('晨光颂、三一颂：此项目不能在当前版本离线备播。\n短片：找不到本机素材。')
  await home.page.click('#flow-manager-list >> text=主日')
  // No file is chosen here, so the status goes back to what stood there before the export: an
  // empty line.
  await home.program.answer(null)
  await chooseMore(home.page, '导出整场')
  await status(home.page).toBe('')

  // The answer is held back this time, which keeps the export running while the menu is examined.
  await chooseMore(home.page, '导出整场')
  await status(home.page).toBe('正在导出整场…')
  await home.page.click('#flow-manager-more-button')
  // Import and export rest on the same progress line, so a running export disables the import as
  // well.
  expect(await home.page.isDisabled('#flow-manager-more-menu >> text="导入整场"')).toBe(true)
  await home.page.keyboard.press('Escape')
  await home.program.answer(bundle)
  await status(home.page).toBe('整场备播包已保存。')

  const hall = await openFlows({})
  await hall.program.answer([bundle])
  await chooseMore(hall.page, '导入整场')
  await status(hall.page).toBe('已导入「主日」。点「打开流程」即可备播。')
  await hall.page.click('.flow-cues .section-toggle')
  // Shows that the page, the film and the second page arrive in their old order.
  expect(await hall.page.locator('.flow-cue .row-title').allInnerTexts()).toEqual(['第 1 页', '见证', '第 2 页'])
  await hall.page.click('#flow-manager-detail >> text=打开流程')
  await expect.poll(() => hall.page.textContent('#assistant-queue-count')).toBe('3 项')
})

// What is prepared on one computer and used on another: a service on a stick, and a document in the cloud.
import { randomBytes } from 'node:crypto'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test } from 'vitest'
import { savedFlowPrefix } from '../common/flow-records.ts'
import type { LibraryHandle } from '../common/storage-types.ts'
import { media } from '../testing/account-client.ts'
import { type AccountService, startAccountService } from '../testing/account-service.ts'
import { type ConsoleParts, dockWorkbench, openExposed } from '../testing/console-parts.ts'
import { makePages, storeDocument, storeFile, storeInProgram } from '../testing/documents.ts'
import { hymnCue, mediaCue, pageCue, storeFlow } from '../testing/flows.ts'
import { type Program, startProgram } from '../testing/program.ts'

/**
 * Lives in the page, not in the test process, so it may be named only inside callbacks that
 * evaluate runs there.
 */
declare const parts: ConsoleParts

/**
 * The first test compares the downloaded picture's size with this number, so a picture that is cut
 * short on the way shows up.
 */
const pictureBytes = 9_000_000

let service: AccountService
let office: Program
let hall: Program
/** The consoles of office and hall. */
let here: Page
let there: Page

/**
 * Puts the sermon into the library with its picture on the second of three pages. The title is
 * what the menu, the change and the size check look it up by, so it has to stay the same in all of
 * them.
 */
function storeSermon(library: LibraryHandle): void {
  const image = storeFile(library, randomBytes(pictureBytes), 'image/png', '江河.png')
  const slides = makePages(3, page => (page === 2 ? { image } : {}))
  storeDocument(library, { deckId: '6c84fb90-12c4-41e1-840d-7b25c5ee775a', title: '主日讲道', slides })
}

/**
 * Stores two flows. The first has no name and holds what an export refuses: two hymns, and a video
 * whose key "gone" is never stored. The second, "主日", holds only pages and a film that exist.
 */
function storeService(library: LibraryHandle): void {
  const deck = storeDocument(library, { slides: makePages(2) })
  const film = storeFile(library, Buffer.alloc(2_000_000, 'film'), 'video/mp4', 'film.mp4')
  library.commit([{ space: 'mediaFiles', key: 'film', type: 'put', value: film }])
  storeFlow(library, [hymnCue('a', '晨光颂'), mediaCue('gone', 'video', '短片'), hymnCue('b', '三一颂')])
  const list = [pageCue(deck, 1), mediaCue('film', 'video', '见证'), pageCue(deck, 2)]
  storeFlow(library, list, { id: `${savedFlowPrefix}sunday`, name: '主日' })
}

// The service starts first because both programs need its origin in their environment. Only the
// office is given content, so whatever the hall shows later has come over the cloud or in the
// bundle.
beforeAll(async () => {
  service = await startAccountService()
  const env = { HANXING_SERVICE_ORIGIN: service.origin }
  const prepare = (folders: { data: string }) =>
    storeInProgram(folders, library => {
      storeSermon(library)
      storeService(library)
    })
  office = await startProgram({ env, prepare, exposed: true })
  hall = await startProgram({ env, exposed: true })
  here = await openExposed(office)
  there = await openExposed(hall)
})
beforeEach(async () => {
  // A test that has failed may have left one open.
  for (const page of [here, there]) {
    // Both tests use the same two pages, and a modal dialog left open would block the clicks of
    // the next one.
    await page.evaluate(() => {
      for (const dialog of document.querySelectorAll<HTMLDialogElement>('dialog[open]')) dialog.close()
    })
  }
})
// The programs close before the service they talk to. They may be undefined when the start itself
// has failed.
afterAll(async () => {
  await Promise.all([office?.close(), hall?.close()])
  await service.close()
})

/** Saves another speaker, as the editor would, and has the copies compared again. */
async function change(page: Page, speaker: string): Promise<void> {
  // Goes as a string, so the import is resolved by the page. The document and its details record
  // get the same new revision within one write, so that the two still belong together.
  await page.evaluate(`import('/storage.js').then(({ storage }) => storage.write(async access => {
    const sermon = (await access.all('presentations', { files: false })).find(({ slides, title }) => slides && title === '主日讲道')
    const details = await access.get('presentations', 'details:' + sermon.deckId)
    const revision = crypto.randomUUID()
    access.put('presentations', sermon.deckId, { ...sermon, speaker: '${speaker}', revision })
    access.put('presentations', 'details:' + sermon.deckId, { ...details, revision })
  }))`)
  // The write went straight to the storage, so the library is refreshed before the copies are
  // compared.
  await page.evaluate(() => parts.consoleState.presentation!.refreshLibrary())
  await compare(page)
}

/**
 * Opening the cloud dialog makes the comparison happen. The wait needs at least one copy in the
 * cloud; with none it would time out.
 */
async function compare(page: Page): Promise<void> {
  await page.click('#slide-cloud-open')
  await page.waitForSelector('.slide-cloud-copy')
  await page.keyboard.press('Escape')
}

const openMenu = (page: Page) => page.getByRole('button', { name: '更多 · 主日讲道' }).click()

/** A document's menu is open when the editor arrives, as after a slow start. */
async function openMenuEarly(page: Page): Promise<void> {
  // Holds back the editor's script until the menu is open. The reload comes after the route is
  // set, so that the script is requested again and caught, and the mode has to be chosen anew.
  const arrival = Promise.withResolvers<void>()
  await page.route('**/slide-editor.js', async route => {
    await arrival.promise
    await route.continue()
  })
  await page.reload()
  await page.click('#mode-presentation')
  await openMenu(page)
  arrival.resolve()
  // Attached is enough here: the placeholder need not be visible to prove that the editor has
  // arrived.
  await page.waitForSelector('.slide-canvas-placeholder', { state: 'attached' })
  await page.unroute('**/slide-editor.js')
}

/**
 * Each command used here asks for confirmation, so the accept button is part of the choice. The
 * way of opening the menu can be swapped for the early one.
 */
async function choose(page: Page, command: string, open = openMenu): Promise<void> {
  await open(page)
  await page.getByRole('button', { name: command }).click()
  await page.click('#slide-cloud-accept')
}

/**
 * Returns the poll itself, so a caller awaits the matcher. The locator must match one visible
 * label; with two documents in the list it would throw, which is why the end of the test reads all
 * the texts instead.
 */
const label = (page: Page) => expect.poll(() => page.locator('.presentation-sync:visible').innerText())
const feedback = (page: Page) => expect.poll(() => page.innerText('#presentation-feedback'))

test('a document with pictures goes from one computer to the other, and a conflict is told', async () => {
  for (const page of [here, there]) {
    await page.evaluate(values => window.subscriptionControl.login(values), media)
    await page.click('#mode-presentation')
  }

  // The upload is chosen from a menu that was opened before the editor arrived, so the menu has to
  // survive that arrival.
  await choose(here, '上传到云端', openMenuEarly)
  await feedback(here).toBe('文档已保存到云端，可在同账号的另一台电脑下载。')
  await label(here).toBe('本机与云端一致')
  await there.click('#slide-cloud-open')
  await there.getByRole('button', { name: '下载到本机' }).click()
  await feedback(there).toBe('“主日讲道”已下载到本机。')
  await there.keyboard.press('Escape')
  await label(there).toBe('本机与云端一致')
  // Index 1 is the second page, the one that storeSermon gave the picture.
  const size = await there.evaluate<number>(`import('/storage.js').then(async ({ storage }) => {
    const documents = await storage.all('presentations')
    return documents.find(({ title, slides }) => title === '主日讲道' && slides).slides[1].image.size
  })`)
  expect(size).toBe(pictureBytes)

  // The office changes and uploads, then the hall changes its older copy. The hall's update must
  // be refused, or it would overwrite the office's speaker; saving another cloud document keeps
  // both.
  await change(here, '王牧师')
  await label(here).toBe('本机有新修改')
  await choose(here, '更新云端')
  await label(here).toBe('本机与云端一致')
  await compare(there)
  await label(there).toBe('云端有新版本')
  await change(there, '李牧师')
  await label(there).toBe('两端均有修改')
  await choose(there, '更新云端')
  await feedback(there).toBe('云端文档已有更新的版本。 请打开“我的云端”下载副本，或选择“另存一份云端文档”。')
  await choose(there, '另存一份云端文档')
  await label(there).toBe('本机与云端一致')

  // The click fails on more than one match, so just one copy may offer a download: the office's
  // version, which arrives beside the hall's own under a new title.
  await there.click('#slide-cloud-open')
  await there.getByRole('button', { name: '下载到本机' }).click()
  await feedback(there).toBe('“主日讲道（新版导入）”已下载到本机。')
  await there.keyboard.press('Escape')
  expect(await there.locator('.presentation-sync:visible').allInnerTexts()).toEqual(Array(2).fill('本机与云端一致'))
}, 120_000)

/**
 * Waits for the button to be enabled and then for a flow's heading, so the menu that follows has a
 * flow to act on.
 */
async function openFlows(page: Page): Promise<void> {
  await page.click('#assistant-playback-source:enabled')
  await page.click('#assistant-manage-flows')
  await page.waitForSelector('#flow-manager-detail h3')
}

async function chooseMore(page: Page, entry: string): Promise<void> {
  await page.click('#flow-manager-more-button')
  await page.click(`#flow-manager-more-menu >> text="${entry}"`)
}

/**
 * The timeout is longer than the default of a poll because an export or import has files to write
 * or read.
 */
const status = (page: Page) => expect.poll(() => page.textContent('#flow-manager-status'), { timeout: 15_000 })

test('a service goes to another computer and is played there', { timeout: 120_000 }, async () => {
  const folder = mkdtempSync(join(tmpdir(), 'stick-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const bundle = join(folder, '主日.lgflow')
  await Promise.all([office, hall].map(dockWorkbench))

  await openFlows(here)
  await chooseMore(here, '导出整场')
  const wayOn = '请点「复制流程」，在副本中移除诗歌和经文后导出，然后重新打开原流程。诗歌和经文请到另一台电脑上添加。'
  // The unnamed flow comes up first. Items with the same reason share a line, so the two hymns
  // stand together and the missing video apart.
  await status(here).toBe(`晨光颂、三一颂：此项目不能在当前版本离线备播。${wayOn}\n短片：找不到本机素材。`)
  await here.click('#flow-manager-list >> text=主日')
  // The answer to the file dialog is laid ready beforehand. Null stands for no file chosen, which
  // leaves neither an error nor a success message.
  await office.answer(null)
  await chooseMore(here, '导出整场')
  await status(here).toBe('')

  // This time no answer is ready, so the export stays under way long enough to see that an import
  // is barred meanwhile. The answer then lets it finish.
  await chooseMore(here, '导出整场')
  await status(here).toBe('正在导出整场…')
  await here.click('#flow-manager-more-button')
  expect(await here.isDisabled('#flow-manager-more-menu >> text="导入整场"')).toBe(true)
  await here.keyboard.press('Escape')
  await office.answer(bundle)
  await status(here).toBe('整场备播包已保存。')

  await openFlows(there)
  await hall.answer([bundle])
  await chooseMore(there, '导入整场')
  await status(there).toBe('已导入「主日」。点「打开流程」即可备播。')
  await there.click('.flow-cues .section-toggle')
  const titles = () => there.locator('.flow-cue .row-title').allInnerTexts()
  // The order page, film, page is that of the list in storeService, so the bundle has kept it.
  await expect.poll(titles).toEqual(['第 1 页', '见证', '第 2 页'])
  await there.click('#flow-manager-detail >> text=打开流程')
  await expect.poll(() => there.textContent('#assistant-queue-count')).toBe('3 项')
})

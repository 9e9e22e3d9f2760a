// The way of a document between two computers of one account, and what each says once both have changed it.
import { randomBytes } from 'node:crypto'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import type { LibraryHandle } from '../../common/storage-types.ts'
import { media } from '../../testing/account-client.ts'
import { startAccountService } from '../../testing/account-service.ts'
import { makePages, storeDocument, storeFile, storeInProgram } from '../../testing/documents.ts'
import { startProgram } from '../../testing/program.ts'

const deckId = '6c84fb90-12c4-41e1-840d-7b25c5ee775a'
/**
 * The picture is random bytes under an image type. It needn't be displayable, because only its
 * size is compared.
 */
const pictureBytes = 9_000_000

/**
 * The picture lies on the second page alone, which is `slides[1]` when the other computer is
 * checked.
 */
function storeSermon(library: LibraryHandle): void {
  const image = storeFile(library, randomBytes(pictureBytes), 'image/png', '江河.png')
  storeDocument(library, { deckId, title: '主日讲道', slides: makePages(3, page => (page === 2 ? { image } : {})) })
}

/** Saves another speaker, as the editor would, and has the copies compared again. */
async function change(page: Page, speaker: string): Promise<void> {
  // The code goes to the page as text with `speaker` pasted in, so a name must not contain a
  // single quote. Both records of the document get the same new revision; it is what tells the
  // card of a save.
  await page.evaluate(`import('/storage.js').then(({ storage }) => storage.write(async access => {
    const sermon = (await access.all('presentations', { files: false })).find(({ slides, title }) => slides && title === '主日讲道')
    const details = await access.get('presentations', 'details:' + sermon.deckId)
    const revision = crypto.randomUUID()
    access.put('presentations', sermon.deckId, { ...sermon, speaker: '${speaker}', revision })
    access.put('presentations', 'details:' + sermon.deckId, { ...details, revision })
  }))`)
  // The page has to read the changed records anew, and the reload also leaves the mode for
  // documents.
  await page.reload()
  await page.click('#mode-presentation')
  await compare(page)
}

/**
 * Opening the dialog reads the list, from which the cards take their state. The first row shows
 * that it has arrived, and Escape then uncovers the cards.
 */
async function compare(page: Page): Promise<void> {
  await page.click('#slide-cloud-open')
  await page.waitForSelector('.slide-cloud-copy')
  await page.keyboard.press('Escape')
}

const openMenu = (page: Page) => page.getByRole('button', { name: '更多 · 主日讲道' }).click()

/** A document's menu is open when the editor arrives, as after a slow start. */
async function openMenuEarly(page: Page): Promise<void> {
  // Holds back the editor's script until the menu is open, then lets it in. The menu must survive
  // that, because `choose` clicks a command in it right afterwards. Later loads pass the route at
  // once, as the promise stays resolved.
  const arrival = Promise.withResolvers<void>()
  await page.route('**/slide-editor.js', async route => {
    await arrival.promise
    await route.continue()
  })
  await page.reload()
  await page.click('#mode-presentation')
  await openMenu(page)
  arrival.resolve()
  await page.waitForSelector('#presentation-create')
}

/**
 * Includes the consent, so it suits commands that ask first.
 */
async function choose(page: Page, command: string, open = openMenu): Promise<void> {
  await open(page)
  await page.getByRole('button', { name: command }).click()
  await page.click('#slide-cloud-accept')
}

/**
 * Returns the polling expectation: callers add the matcher and have to await it.
 */
const label = (page: Page) => expect.poll(() => page.locator('.presentation-sync').first().innerText())
const feedback = (page: Page) => expect.poll(() => page.innerText('#presentation-feedback'))

test('a document with pictures goes from one computer to the other, and a conflict is told', async () => {
  const service = await startAccountService()
  const env = { HANXING_SERVICE_ORIGIN: service.origin }
  // Only the office starts with the document; the hall can get it from the cloud alone.
  const office = await startProgram({ env, prepare: folders => storeInProgram(folders, storeSermon) })
  const hall = await startProgram({ env })
  // Both programs close before the service they use.
  onTestFinished(async () => {
    await Promise.all([office.close(), hall.close()])
    await service.close()
  })
  const [here, there] = [await office.console(), await hall.console()]
  for (const page of [here, there]) {
    await page.evaluate(values => window.subscriptionControl.login(values), media)
    await page.click('#mode-presentation')
  }

  await choose(here, '上传到云端', openMenuEarly)
  await feedback(here).toBe('文档已保存到云端，可在同账号的另一台电脑下载。')
  await label(here).toBe('本机与云端一致')
  await there.click('#slide-cloud-open')
  await there.getByRole('button', { name: '下载到本机' }).click()
  await feedback(there).toBe('“主日讲道”已下载到本机。')
  await there.keyboard.press('Escape')
  await label(there).toBe('本机与云端一致')
  // Looks the document up by title in the hall's own storage; the full 9,000,000 bytes show that
  // the picture came along whole.
  const size = await there.evaluate<number>(`import('/storage.js').then(async ({ storage }) => {
    const documents = await storage.all('presentations')
    return documents.find(({ title, slides }) => title === '主日讲道' && slides).slides[1].image.size
  })`)
  expect(size).toBe(pictureBytes)

  await change(here, '王牧师')
  await label(here).toBe('本机有新修改')
  await choose(here, '更新云端')
  await label(here).toBe('本机与云端一致')
  // The hall learns of the office's upload only by reading the list again.
  await compare(there)
  await label(there).toBe('云端有新版本')
  // The hall's copy was behind already, so its own save turns "云端有新版本" into a conflict.
  await change(there, '李牧师')
  await label(there).toBe('两端均有修改')
  // The update is refused because the cloud has moved on. A separate copy is accepted, and the
  // card is in step with that one.
  await choose(there, '更新云端')
  await feedback(there).toBe('云端文档已有更新的版本。 请打开“我的云端”下载副本，或选择“另存一份云端文档”。')
  await choose(there, '另存一份云端文档')
  await label(there).toBe('本机与云端一致')
}, 120_000)

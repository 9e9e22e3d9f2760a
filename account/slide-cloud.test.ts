/*
 * Runs the cloud part of the document list in a browser page, against a host and a document
 * library made of plain objects. `start` loads the part, puts seven cards on the page and returns
 * it; each call of the part is recorded in `host.asked` and answered from `host.answers`, by the
 * name of the action. Tests exchange answers with `answerWith`, or hold one with 'wait' and let it
 * go through `host.release`. What they check is the text on the cards, the state of the dialog,
 * the notices and the order of the calls.
 */
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import type { SlideCloudLinkView, SlideCloudList, SlideCloudState } from '../common/account-records.ts'
import { openPart } from '../testing/browser.ts'
import { consoleMarkup } from '../testing/console-page.ts'
import { speakInPage } from '../testing/language.ts'
import { pageStyles } from '../testing/page-styles.ts'
import type * as slideCloud from './slide-cloud.ts'

/** Host and document library as the test makes them. `wait` is an answer that is held; a failure has a message. */
declare const host: {
  /**
   * A call without data is recorded as the action alone.
   */
  asked: [action: string, data?: object][]
  answers: Record<string, unknown>
  notices: string[]
  /**
   * Read anew at each question, so a test can switch it while the page is running.
   */
  canTransfer: boolean
  /**
   * Replaced whenever an answer is held, so it lets go the one held last.
   */
  release(value: unknown): void
  tell(progress: string): void
  changeAccount(): void
}

/**
 * "news" is drawn without a revision and so has neither label text nor commands.
 */
const decks = ['sermon', 'songs', 'notes', 'news', 'prayer', 'school', 'youth']
/**
 * Date.UTC counts months from zero, so 9 is October.
 */
const updated = Date.UTC(2026, 9, 4, 12)

/**
 * The cards are drawn with the revision 'first'. A link with the same `localRevision` therefore
 * keeps its state, while 'older' stands for a save since the list was read. Version 0 makes the
 * card offer an upload instead of an update.
 */
const linkOf = (deckId: string, state: SlideCloudState, more: Partial<SlideCloudLinkView> = {}): SlideCloudLinkView => {
  const version = state === 'local-only' ? 0 : 2
  // `more` comes last, so it wins over the defaults.
  return { deckId, cloudId: `cloud-${deckId}`, version, fingerprint: '', localRevision: 'first', state, ...more }
}

/**
 * Ids are built as in `linkOf`: a title that is also linked counts as present on this computer.
 * The numbers are chosen for their text: 1572864 / 1024² is "1.5 MB", and a quota of 1024 is "1
 * GB".
 */
const listOf = (titles: string[], links: SlideCloudLinkView[] = []): SlideCloudList => ({
  accountId: 1,
  accountLabel: 'media@example.org',
  documents: titles.map(title => ({ id: `cloud-${title}`, title, pages: 12, bytes: 1572864, version: 3, updated })),
  links,
  cloudStorage: { usedBytes: 0, quotaMiB: 1024 },
})

/**
 * The revision told here has to come back as `expectedRevision` with the upload, and 2 ** 20 bytes
 * read as "1.0 MB" in the question.
 */
const inspection = {
  accountId: 1,
  accountLabel: 'media@example.org',
  revision: 'first',
  title: 'sermon',
  pages: 3,
  bytes: 2 ** 20,
  linked: false,
}
/**
 * The made-up `call` passes on a value whose `ok` is false as it is, and wraps others as a
 * success.
 */
const failure = (status: number, message: string) => ({ ok: false, status, message })

/**
 * `window.slideCloudControl` has to exist before the part is set up, as `setupPresentationCloud`
 * returns nothing without it. An `inspect` among the given answers replaces the default one.
 */
async function start(answers: Record<string, unknown>, language = 'zh-CN'): Promise<Page> {
  const { page, errors, close } = await openPart('account/slide-cloud.ts', {
    html: consoleMarkup(),
    css: pageStyles,
    init: `
      ${speakInPage(language)}
      window.host = {
        asked: [], answers: ${JSON.stringify({ inspect: inspection, ...answers })}, notices: [], canTransfer: true,
        release() {}, tell() {}, changeAccount() {},
      }
      window.subscriptionControl = {
        onAccountChange(callback) { host.changeAccount = callback },
        onExpired() {},
      }
      window.slideCloudControl = {
        onProgress(callback) { host.tell = callback },
        async call(action, data) {
          host.asked.push(data ? [action, data] : [action])
          let value = host.answers[action]
          if (value === 'wait') value = await new Promise(resolve => { host.release = resolve })
          return value.ok === false ? value : { ok: true, value }
        },
      }`,
  })
  // Errors gathered from the page fail a test even if its own checks have passed.
  onTestFinished(async () => {
    expect(errors).toEqual([])
    await close()
  })
  // The function runs in the page, so the names of the decks have to be handed in.
  await page.evaluate(decks => {
    const { setupPresentationCloud } = Reflect.get(window, 'part') as typeof slideCloud
    const files = document.querySelector('#presentation-files')!
    // The library starts hidden, and hidden cards can't be clicked.
    document.querySelector('#presentation-library')!.removeAttribute('hidden')
    // Serves the first drawing and each `changed` of the part. The old cards are forgotten first,
    // since the elements they point to are replaced.
    const draw = () => {
      cloud.beginCards()
      files.replaceChildren(
        ...decks.map(deckId => {
          const card = document.createElement('li')
          const meta = document.createElement('small')
          const menu = document.createElement('div')
          card.id = deckId
          // `meta` needs its parent before `cloud.card` runs: the label is inserted after it,
          // which does nothing for an element without a parent.
          card.append(meta, menu)
          cloud.card({ deckId, ...(deckId !== 'news' && { revision: 'first' }) }, meta, menu)
          return card
        }),
      )
    }
    const cloud = setupPresentationCloud({
      host: document.querySelector<HTMLElement>('#presentation-list-header')!,
      // The state goes in front, as in "error: …". A notice that is cleared shows up as an empty
      // string.
      notice: (message, state) => void host.notices.push(state ? `${state}: ${message}` : message),
      canTransfer: () => host.canTransfer,
      changed: draw,
    })!
    draw()
  }, decks)
  return page
}

/**
 * Answers that aren't named stay as they were.
 */
const answerWith = (page: Page, answers: Record<string, unknown>) =>
  page.evaluate(answers => void Object.assign(host.answers, answers), answers)
const asked = (page: Page) => page.evaluate(() => host.asked.map(([action]) => action))
const notices = (page: Page) => page.evaluate(() => host.notices)
/**
 * `aria-busy` becomes "false" when the list has been dealt with, whether it came or failed.
 */
const open = async (page: Page) => {
  await page.click('#slide-cloud-open')
  await page.waitForSelector('#slide-cloud[aria-busy="false"]')
}
/**
 * One array for each card: the label's text, empty while it is hidden, and then the texts of the
 * buttons. "news" gives [''].
 */
const labels = (page: Page) =>
  page.evaluate(() =>
    [...document.querySelectorAll('#presentation-files > li')].map(card => {
      const label = card.querySelector<HTMLElement>('.presentation-sync')!
      return [label.hidden ? '' : label.textContent, ...[...card.querySelectorAll('button')].map(b => b.textContent)]
    }),
  )
const state = (page: Page) => page.innerText('#slide-cloud-state')

test('cards tell how documents and their copies stand, also after a save since then', async () => {
  const links = [
    linkOf('sermon', 'same'),
    linkOf('songs', 'same', { localRevision: 'older' }),
    linkOf('notes', 'remote', { localRevision: 'older' }),
    linkOf('prayer', 'local-only'),
    linkOf('school', 'missing'),
  ]
  const page = await start({ list: listOf(['sermon', 'camp'], links) })
  // Before a list has been read no card has a link, so all but "news" offer an upload.
  const fork = '另存一份云端文档'
  expect(await labels(page)).toEqual(decks.map(deck => (deck === 'news' ? [''] : ['', '上传到云端', fork])))
  await open(page)
  // In the order of `decks`. "songs" was 'same' but has been saved since, which makes it a local
  // change; "notes" was 'remote', so the save makes it a conflict. "prayer" has version 0 and
  // therefore no "更新云端".
  expect(await labels(page)).toEqual([
    ['本机与云端一致', '更新云端', fork],
    ['本机有新修改', '更新云端', fork],
    ['两端均有修改', '更新云端', fork],
    [''],
    ['', '上传到云端', fork],
    ['云端副本不可用', '更新云端', fork],
    ['', '上传到云端', fork],
  ])
  // "sermon" is linked and carries the mark for a local copy. `[^有]*` makes sure that "camp" has
  // none between its name and its button.
  expect(await page.innerText('#slide-cloud')).toMatch(
    /共享空间已用 0.0 MB \/ 1 GB\s+2 份文档\s+sermon\s+12 页 · 1.5 MB · 版本 3\s+2026.*本机有副本\s+下载为本机副本\s+camp[^有]*下载到本机$/,
  )
  await answerWith(page, { list: failure(0, '无法连接账号服务，请检查网络后重试。') })
  await page.click('#slide-cloud-refresh')
  await expect.poll(() => state(page)).toMatch(/无法读取云端文档\s+无法连接账号服务，请检查网络后重试。\s+重试/)
  // A failed reading also takes back what the cards said of the earlier list.
  expect((await labels(page))[0]).toEqual(['', '上传到云端', fork])
})

test('an upload asks first, tells how far it is in the language of the console, and refreshes the cards', async () => {
  const page = await start({ list: listOf([], [linkOf('sermon', 'same')]), upload: 'wait' }, 'en')
  // The first button of a card uploads, the last one makes a separate copy.
  const command = page.locator('#sermon button').first()
  await page.evaluate(() => {
    host.canTransfer = false
  })
  await command.click()
  // While transfers aren't allowed, not even the inspection is asked for.
  expect(await asked(page)).toEqual([])
  await page.evaluate(() => {
    host.canTransfer = true
  })

  await command.click()
  await page.waitForSelector('#slide-cloud-confirm[open]')
  expect(await page.innerText('#slide-cloud-confirm-text')).toMatch(/“sermon”.* 3 .* 1.0 MB.*media@example.org/)
  // Escape counts as a no. The next attempt inspects the document again, hence two 'inspect'
  // before the one 'upload'.
  await page.keyboard.press('Escape')
  await expect.poll(() => command.isEnabled()).toBe(true)
  await command.click()
  await page.click('#slide-cloud-accept')
  await expect.poll(() => asked(page)).toEqual(['inspect', 'inspect', 'upload'])
  // The upload is still held: its command and the button for the dialog are both locked.
  expect([await command.isEnabled(), await page.isEnabled('#slide-cloud-open')]).toEqual([false, false])
  await page.evaluate(() => {
    // The host reports in Chinese, and the notice has to appear in the console's language.
    host.tell('正在上传附件 3 / 10…')
    host.release({ id: 'cloud-sermon', version: 1, updated: 0 })
  })
  // No list was read before the upload, so this label can only come from the refresh after it.
  await expect.poll(() => labels(page).then(([card]) => card?.[0])).toBe('Same as in the cloud')
  expect((await notices(page)).slice(1)).toEqual([
    'working: Uploading attachments: 3 / 10…',
    'success: The document is in the cloud. Download it on another computer with the same account.',
  ])
  expect(await page.evaluate(() => host.asked[2])).toEqual([
    'upload',
    { deckId: 'sermon', fork: false, expectedRevision: 'first' },
  ])
})

// A conflict names the two ways out and a full cloud says that the document is kept, while a
// missing sign-in adds nothing.
test.each([
  {
    given: failure(409, '云端文稿已有更新的版本。'),
    told: 'error: 云端文档已有更新的版本。 请打开“我的云端”下载副本，或选择“另存一份云端文档”。',
  },
  { given: failure(413, '云端空间已满。'), told: 'error: 云端空间已满。 本机文档已保留，可重试。' },
  // The dialog, which would show it, is closed.
  { given: failure(401, '请先登录账号。'), told: 'error: 请先登录账号。' },
])('a refused upload says what to do: $told', async ({ given, told }) => {
  const page = await start({ upload: given })
  await page.locator('#sermon button').last().click()
  await page.click('#slide-cloud-accept')
  await expect.poll(async () => (await notices(page)).at(-1)).toBe(told)
  // After a refusal the command can be tried again.
  expect(await page.locator('#sermon button').last().isEnabled()).toBe(true)
})

test('a request to sign in goes once somebody has', async () => {
  // The refusal comes with the inspection, before any question is asked.
  const page = await start({ inspect: failure(401, '请先登录账号。') })
  await page.locator('#sermon button').first().click()
  await expect.poll(() => notices(page)).toEqual(['error: 请先登录账号。'])
  await page.evaluate(() => host.changeAccount())
  // The change of account clears the notice instead of leaving the old request.
  expect((await notices(page)).at(-1)).toBe('')
})

test('copies come to this computer and are deleted in the cloud, from the keyboard too', async () => {
  const page = await start({ list: listOf(['camp', 'songs']), download: { deckId: 'new', title: 'camp' }, delete: {} })
  const line = page.locator('#slide-cloud-feedback')
  await open(page)
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  await expect.poll(() => line.innerText()).toBe('“camp”已下载到本机。')
  // A download is followed by a new reading of the list, which rebuilds the rows.
  expect(await asked(page)).toEqual(['list', 'download', 'list'])
  const focused = () => page.evaluate(() => document.activeElement?.id)
  // The button is a new element with the same id, and the focus is back on it.
  expect(await focused()).toBe('slide-cloud-download-cloud-camp')

  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  const confirmation = page.locator('#slide-cloud-confirm[open]')
  await confirmation.waitFor()
  // The program hears of the answer a moment after the dialog has gone.
  await confirmation.evaluate(dialog => {
    dialog.addEventListener('close', () => dialog.classList.add('is-answered'), { once: true })
  })
  // Enter right after the question has opened means no: only one 'delete' is counted below.
  await page.keyboard.press('Enter')
  await page.waitForSelector('#slide-cloud-confirm.is-answered', { state: 'attached' })
  // The focus has returned to the delete button, so Enter asks once more.
  await page.keyboard.press('Enter')
  // Exchanged before the consent, so that the reading after the deletion finds the copy gone.
  await answerWith(page, { list: listOf(['songs']) })
  await page.click('#slide-cloud-accept')
  await expect.poll(() => page.locator('.slide-cloud-copy').count()).toBe(1)
  expect((await asked(page)).slice(3)).toEqual(['delete', 'list'])
  // The row that had the focus no longer exists; the dialog's close button takes it.
  await expect.poll(focused).toBe('slide-cloud-close')

  // The button that opened the dialog is still disabled when that closes.
  await answerWith(page, { list: 'wait' })
  await page.click('#slide-cloud-refresh')
  await page.keyboard.press('Escape')
  // The answer arrives after the dialog has closed, and the button that opened it gets the focus
  // once it is enabled.
  await page.evaluate(list => host.release(list), listOf([]))
  await expect.poll(focused).toBe('slide-cloud-open')
})

test('after a download the reader is where the long list was left, and sees what has happened', async () => {
  const titles = Array.from({ length: 40 }, (_, index) => `copy-${index}`)
  const page = await start({ list: listOf(titles), download: { deckId: 'new', title: 'copy-30' } })
  await open(page)
  await page.click('#slide-cloud-download-cloud-copy-30')
  await expect.poll(() => page.innerText('#slide-cloud-feedback')).toBe('“copy-30”已下载到本机。')
  // Tests the centre of the element. `elementFromPoint` gives null outside the window and another
  // element where something covers it; both count as not seen.
  const isSeen = (selector: string) =>
    page.locator(selector).evaluate(element => {
      const { left, top, width, height } = element.getBoundingClientRect()
      return element.contains(document.elementFromPoint(left + width / 2, top + height / 2))
    })
  expect(await isSeen('#slide-cloud-feedback')).toBe(true)
  expect(await isSeen('#slide-cloud-download-cloud-copy-30')).toBe(true)
})

test('nothing of an account stays after it has gone, and its late answers count no more', async () => {
  const page = await start({ list: listOf(['camp'], [linkOf('sermon', 'same')]), download: 'wait' })
  await open(page)
  await page.click('.slide-cloud-copy .action-icon')
  await expect.poll(async () => (await asked(page)).at(-1)).toBe('download')
  // The new reading after the change of account is to find nobody signed in. It isn't held, so
  // `release` still belongs to the download.
  await answerWith(page, { list: failure(401, '请先登录账号。') })
  await page.evaluate(() => host.changeAccount())
  // Already before the download is answered, the list and the label on the card are gone.
  expect([await state(page), (await labels(page))[0]?.[0]]).toEqual(['正在读取云端文档…', ''])
  await page.evaluate(() => {
    host.tell('正在下载附件 1 / 2…')
    host.release({ deckId: 'new', title: 'camp' })
  })
  await expect.poll(() => state(page)).toMatch(/登录后查看云端文档\s+登录账号/)
  // Neither the late progress nor the finished download is told; the empty notice clears the first
  // one.
  expect(await notices(page)).toEqual(['working: 正在下载文档…', ''])
})

/*
 * Runs the cloud file page in a real browser against a host made of script, and checks what the
 * operator sees, where the focus goes and which actions the host was asked for. Each browser test
 * sets the host's answers first, opens the page, and may change the answers on the way to play a
 * lost network, another account or a slow transfer. An answer that is held lets a test act in the
 * middle of a transfer and release the result later. Finding files and fitting them to an input
 * are also tested directly, without a browser.
 */
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import type { CloudFile, FileLibraryProgress } from '../common/account-records.ts'
import { openPart, type PartPage } from '../testing/browser.ts'
import { consoleMarkup, openConsole } from '../testing/console-page.ts'
import { samples } from '../testing/media.ts'
import { pageStyles } from '../testing/page-styles.ts'
import { findFiles, fitsInput } from './file-library/files.ts'
import type * as fileLibrary from './file-library.ts'

/** The host as the test makes it: what each action answers. A text is a failure, `wait` an answer that is held. */
declare const host: {
  /**
   * Calls in the order they came, also those that fail or are held, so tests can check the order
   * as well as the number.
   */
  asked: [action: string, id?: string][]
  answers: Record<string, unknown>
  release(value: unknown): void
  tell(progress: FileLibraryProgress): void
  changeAccount(): void
  expire(): void
}

/**
 * Looked up by the last three letters of a name in lower case. An ending that isn't here counts as
 * a PDF.
 */
const mimes: Record<string, string> = { png: 'image/png', gif: 'image/gif', mp4: 'video/mp4', mp3: 'audio/mpeg' }

/**
 * Makes a library whose values follow from the position in the list: the first file has id 000…0
 * and 1536 bytes, the second 000…1 and 3072 bytes. Tests rely on this to tell which file was asked
 * for and what size is shown.
 */
const listOf = (...names: string[]) => ({
  files: names.map((name, index): CloudFile => {
    const mime = mimes[name.slice(-3).toLowerCase()] ?? 'application/pdf'
    // Months count from 0 in `Date.UTC`, so 9 is October. Each file has the same time, so the time
    // can't tell them apart.
    return { id: `${index}`.padStart(36, '0'), name, mime, size: 1536 * (index + 1), uploaded: Date.UTC(2026, 9, 4) }
  }),
  quotaMiB: 1,
  usedBytes: 1024 * 512,
  pendingBytes: 0,
})

/**
 * Gives the script that puts the host into the page, and has to run before the page's own code
 * looks for the controls. An answer is read at the moment of the call, so a later change counts
 * from the next call on. Without a status of its own, a test gets a library that is available and
 * configured.
 */
const hostScript = (answers: Record<string, unknown>) => `
  const listeners = []
  window.host = {
    asked: [],
    answers: ${JSON.stringify({ status: { available: true, configured: true }, ...answers })},
    release() {},
    tell: progress => listeners.forEach(listener => listener(progress)),
    changeAccount() {},
    expire() {},
  }
  window.subscriptionControl = {
    account: async () => ({ account: null, offline: false }),
    onAccountChange(callback) { host.changeAccount = callback },
    onExpired(callback) { host.expire = callback },
  }
  window.fileLibraryControl = {
    platform: 'linux',
    onProgress: listener => listeners.push(listener),
    async call(action, id) {
      host.asked.push(id === undefined ? [action] : [action, id])
      let value = host.answers[action]
      if (value === 'wait') value = await new Promise(resolve => { host.release = resolve })
      return typeof value === 'string' ? { ok: false, status: 0, message: value } : { ok: true, value }
    },
  }`

/**
 * The errors of the page are checked after the test's last step, so a test whose own expectations
 * all held still fails if the page has thrown.
 */
function closeAfterTest(opened: PartPage): Page {
  onTestFinished(async () => {
    expect(opened.errors).toEqual([])
    await opened.close()
  })
  return opened.page
}

/** The console's page with the cloud files alone at work in it. */
async function start(answers: Record<string, unknown>): Promise<Page> {
  // The host's script goes in as `init`, since setupFileLibrary reads the controls as soon as it
  // is called and returns at once if there are none.
  const page = closeAfterTest(
    await openPart('account/file-library.ts', { html: consoleMarkup(), css: pageStyles, init: hostScript(answers) }),
  )
  await page.evaluate(() => (Reflect.get(window, 'part') as typeof fileLibrary).setupFileLibrary())
  return page
}

/**
 * Also returns when the list has failed, since it waits for the end of the loading and not for
 * files.
 */
async function browse(answers: Record<string, unknown>): Promise<Page> {
  const page = await start(answers)
  await page.click('#cloud-file-library-open')
  await page.waitForSelector('#file-library-content [aria-busy="false"]', { state: 'attached' })
  return page
}

/**
 * Replaces only the answers named here; the others stay. A call that is already held isn't touched
 * and still needs `release`.
 */
const answerWith = (page: Page, answers: Record<string, unknown>) =>
  page.evaluate(answers => void Object.assign(host.answers, answers), answers)
/**
 * Joins an action and its id with a space, and gives the bare action where there is no id.
 */
const asked = (page: Page) => page.evaluate(() => host.asked.map(call => call.join(' ')))
/**
 * Reads the rows that are drawn, which is one page of the list at most, not the whole library.
 */
const names = (page: Page) => page.locator('.cloud-file > .row-text').allInnerTexts()
/**
 * Falls back to the text for an element that has no id.
 */
const focused = (page: Page) => page.evaluate(() => document.activeElement?.id || document.activeElement?.textContent)
const status = (page: Page) => page.innerText('#file-library-status')
const row = (page: Page, name: string) => page.getByRole('option', { name })

test('the library shows for whoever has one, and nothing of it stays after the account has changed', async () => {
  // A status that is a text is a failure, so nobody knows yet whether there is a library and the
  // entry stays hidden.
  const page = await start({ status: '请先登录账号。', list: listOf('a.png') })
  const entry = page.locator('#cloud-file-library-open')
  await expect.poll(() => asked(page)).toEqual(['status'])
  expect(await entry.isVisible()).toBe(false)
  await answerWith(page, { status: { available: true } })
  // The status is asked again on this event only because the first question went unanswered.
  await page.evaluate(() => window.dispatchEvent(new Event('online')))
  await entry.click()
  await row(page, 'a.png').waitFor()

  // The held download keeps the page busy while the account changes underneath it.
  await answerWith(page, { status: { available: false }, download: 'wait' })
  await row(page, 'a.png').dblclick()
  await page.evaluate(() => host.changeAccount())
  await page.waitForSelector('#cloud-file-library', { state: 'hidden' })
  expect([await entry.isVisible(), await names(page)]).toEqual([false, []])
  // The transfer of the old account is cancelled before the new account's status is asked.
  expect((await asked(page)).slice(-2)).toEqual(['cancel-transfer', 'status'])
  // The old download ends after the change. Its result belongs to the account before and must not
  // write a status.
  await page.evaluate(() => host.release({ saved: true, revealId: 'r' }))
  expect(await status(page)).toBe('')
})

test('files are found by their kind, name, order and page', async () => {
  // With the four files below these make 41, which at 20 a page gives three pages, the last with a
  // single file.
  const many = Array.from({ length: 37 }, (_, index) => `photo ${index}.png`)
  const page = await browse({ list: listOf('hymn-10.mp3', 'hymn-2.mp3', 'psalm-23.pdf', 'PSALM.MP3', ...many) })
  const field = page.locator('#file-library-page')
  const turnTo = async (text: string) => {
    await field.fill(text)
    await field.press('Enter')
    return [await field.inputValue(), (await names(page)).length]
  }
  expect(await page.innerText('#file-library-pages')).toMatch(/共 41 个文件[\s\S]*\/ 3/)
  expect(await page.innerText('#file-library-selection')).toBe('')
  // 99 is brought down to the last page, 3. 2.5 is no whole number and leaves the page as it is. 0
  // is brought up to 1.
  expect(await turnTo('99')).toEqual(['3', 1])
  expect(await turnTo('2.5')).toEqual(['3', 1])
  expect(await turnTo('0')).toEqual(['1', 20])
  // Two steps from page 1 reach the last page, where the next button has lost its use, so the
  // focus has to move to the page field.
  await page.click('#file-library-next')
  await page.click('#file-library-next')
  expect(await focused(page)).toBe('file-library-page')

  // Neither the spaces around the word nor its capitals count.
  await page.fill('#file-library-search', ' Psalm ')
  expect(await names(page)).toEqual(['psalm-23.pdf', 'PSALM.MP3'])
  expect(await page.innerText('#file-library-selection')).toBe('2 个文件')
  await page.getByRole('button', { name: '幻灯片', exact: true }).and(page.locator('.row')).click()
  expect(await names(page)).toEqual(['psalm-23.pdf'])
  // The kind chosen above is still in force and no hymn is a PDF, so nothing is found and the
  // button that clears the filters appears. It clears the kind and the search together.
  await page.fill('#file-library-search', 'hymn')
  await page.getByRole('button', { name: '清除筛选' }).click()
  await page.selectOption('#file-library-sort', 'name')
  // Numbers in names are compared as numbers; letter by letter, hymn-10 would come before hymn-2.
  expect((await names(page)).slice(0, 2)).toEqual(['hymn-2.mp3', 'hymn-10.mp3'])
  // The second file of the list: 2 × 1536 = 3072 bytes, shown as 3 KB.
  expect(await row(page, 'hymn-2.mp3').innerText()).toMatch(/3 KB\s+2026年10月4日/)

  // A low window makes the list longer than its place, without which it couldn't scroll and the
  // last check would prove nothing.
  await page.setViewportSize({ width: 1000, height: 500 })
  const scrolled = () => page.locator('#file-library-list').evaluate(list => list.scrollTop)
  await page.locator('.cloud-file').last().scrollIntoViewIfNeeded()
  expect(await scrolled()).toBeGreaterThan(0)
  await page.click('#file-library-back')
  await page.click('#cloud-file-library-open')
  await row(page, 'hymn-10.mp3').waitFor()
  expect(await scrolled()).toBe(0)
})

test('names that look the same are found alike, as a Mac writes them, a message and others', () => {
  // The same name in two forms: NFC has a whole character for each Korean syllable, NFD has its
  // letters one by one. They look alike but differ as strings.
  const names = ['NFC', 'NFD'].map(form => '설교.pdf'.normalize(form))
  const { files } = listOf(...names)
  // The third search has an invisible direction mark before the word and a zero-width space after
  // it, as copied text may have. Each of the three has to find both files.
  const typed = [...names, '\u200e설교\u200b']
  expect(typed.map(search => findFiles(files, { type: '', search, page: 1 }).count)).toEqual([2, 2, 2])
})

test('an input that comes later gets its button, and loses it when it goes', async () => {
  const page = await start({})
  const button = page.locator('#later .cloud-library-import')
  await page.evaluate(() => {
    const place = document.createElement('div')
    place.id = 'later'
    // The input arrives after the setup has run, so its button can't come from a single look at
    // the page at the start.
    place.innerHTML = '<button type="button" disabled>Import</button><input id="assistant-media-files" type="file">'
    document.querySelector('main')!.prepend(place)
  })
  await button.waitFor()
  expect(await button.isDisabled()).toBe(true)
  // The library's button follows the one beside it: disabled while that is, and enabled as soon as
  // it is.
  await page.evaluate(() => document.querySelector('#later > button')!.removeAttribute('disabled'))
  await expect.poll(() => button.isEnabled()).toBe(true)
  await page.evaluate(() => document.querySelector('#assistant-media-files')!.remove())
  await button.waitFor({ state: 'detached' })
})

test('a list that cannot be read can be tried again, and an empty one says what to do', async () => {
  // A text as the list is a failure, and its message has to be shown with a button to try again.
  const page = await browse({ list: '无法连接账号服务，请检查网络后重试。' })
  const place = page.locator('#file-library-state')
  expect(await place.innerText()).toMatch(/无法打开资料库\s+无法连接账号服务，请检查网络后重试。\s+重试/)
  await answerWith(page, { list: listOf() })
  await place.getByRole('button').click()
  await expect.poll(() => place.innerText()).toMatch(/^还没有上传文件。\s+上传文件后，可在其他设备取用。$/)
  // The button that was pressed has gone with the failure, so the focus has to land on something
  // that is still there.
  expect(await focused(page)).toBe('file-library-title')
})

test('the keyboard chooses a file, saves it here and shows it in its folder', async () => {
  const page = await browse({ list: listOf('a.png', 'b.png', 'c.png'), download: { saved: true, revealId: 'r' } })
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key)
  }
  await row(page, 'a.png').focus()
  // From a.png, End goes to c.png, the arrow back to b.png, and Enter downloads it.
  await press('End', 'ArrowUp', 'Enter')
  await page.waitForSelector('#file-library-reveal:not([hidden])')
  expect([await status(page), await focused(page)]).toEqual(['已下载到本机', 'file-library-use'])
  // This search leaves c.png alone, so the chosen b.png is out of sight and can't be shown in its
  // folder.
  await page.fill('#file-library-search', 'c')
  expect(await page.isDisabled('#file-library-reveal')).toBe(true)
  await page.click('#file-library-search-clear')
  // Choosing the downloaded file again keeps the download, so its button works. Choosing another
  // forgets it, as the c.png step further down shows.
  await row(page, 'b.png').click()
  await page.click('#file-library-reveal')
  await answerWith(page, { 'reveal-download': '无法定位已下载的文件。' })
  await page.click('#file-library-reveal')
  await expect.poll(() => status(page)).toBe('无法定位已下载的文件。')
  // A file that can't be found any more takes its button with it.
  expect(await page.isVisible('#file-library-reveal')).toBe(false)
  // The first two calls, the status and the list, are left out. The id ending in 1 is that of
  // b.png, the second file.
  expect((await asked(page)).slice(2)).toEqual([
    `download ${'1'.padStart(36, '0')}`,
    'reveal-download r',
    'reveal-download r',
  ])

  // A new download brings the button back, so that the next step can show it going away.
  await page.click('#file-library-use')
  await page.waitForSelector('#file-library-reveal:not([hidden])')
  await row(page, 'c.png').click()
  expect([await status(page), await page.isVisible('#file-library-reveal')]).toEqual(['', false])

  await press('Control+f')
  await page.keyboard.type('b')
  // The first Escape only empties the search; the second, with nothing left to empty, closes the
  // page.
  await press('Escape')
  expect(await names(page)).toHaveLength(3)
  await press('Escape')
  await page.waitForSelector('#cloud-file-library', { state: 'hidden' })
  expect(await focused(page)).toBe('cloud-file-library-open')
})

test('an upload shows how far it is, can be cancelled, and names what has failed', async () => {
  const page = await browse({ list: listOf('a.png'), upload: 'wait' })
  // The total is fixed at 1000, so bytes divided by ten are the percentage.
  const tell = (bytes: number, stage: FileLibraryProgress['stage']) =>
    page.evaluate(progress => host.tell(progress), { bytes, stage, total: 1000, name: 'b.mp4' })
  await page.click('#file-library-upload')
  await tell(0, 'upload')
  expect(await focused(page)).toBe('file-library-cancel')
  await tell(299, 'upload')
  // 299 of 1000 is 29.9%, shown as 29%: it is rounded down.
  expect(await page.innerText('#file-library-transfer')).toMatch(/正在上传「b.mp4」…\s+29%\s+取消传输/)
  // Escape must not close the page in a transfer; the steps after it still read the progress
  // there.
  await page.keyboard.press('Escape')
  // While the file is being saved there is no percentage, though all 1000 bytes are through.
  await tell(1000, 'saving')
  expect(await page.innerText('#file-library-transfer')).not.toContain('%')
  await page.click('#file-library-cancel')
  // The button is closed after one press, while the host still holds its answer.
  expect(await page.isDisabled('#file-library-cancel')).toBe(true)
  await answerWith(page, { list: listOf('a.png', 'b.png') })
  const failures = [{ name: 'c.mp4', message: '云端空间已满。' }]
  // A cancelled upload still reports what was done before: one file stored and one failed. The
  // status has to tell all three.
  await page.evaluate(uploads => host.release(uploads), { count: 1, failures, canceled: true })
  await expect.poll(() => status(page)).toBe('已上传 1 个文件。 c.mp4 · 云端空间已满。 已取消传输。')
  expect(await names(page)).toEqual(['a.png', 'b.png'])
  // The last call is the list being read again after the upload, so the cancelling is the one
  // before it.
  expect([await focused(page), (await asked(page)).at(-2)]).toEqual(['file-library-upload', 'cancel-transfer'])

  failures.push({ name: 'd.mp4', message: '云端空间已满。' })
  // This time the upload is answered at once and the list fails. The message about the list is
  // added to the result and doesn't replace it.
  await answerWith(page, { upload: { count: 2, failures }, list: '无法连接账号服务，请检查网络后重试。' })
  await page.click('#file-library-upload')
  const told = '已上传 2 个文件。 c.mp4 · 云端空间已满。 d.mp4 · 云端空间已满。 无法连接账号服务，请检查网络后重试。'
  await expect.poll(() => status(page)).toBe(told)
})

test('when the sign-in expires in an upload, the page stays to tell what has become of the files', async () => {
  const page = await browse({ list: listOf('a.png'), upload: 'wait' })
  await page.click('#file-library-upload')
  const message = '请先登录账号。'
  // From here on the host refuses the list and the status too, as it would without a sign-in.
  await answerWith(page, { list: message, status: message })
  await page.evaluate(message => {
    // The expiry comes before the upload's result. It hides the entry but leaves the page open, so
    // the result can still be told.
    host.expire()
    host.release({ count: 1, failures: [{ name: 'c.mp4', message }] })
  }, message)
  // The list fails with the same text as the file, and the text appears only once.
  await expect.poll(() => status(page)).toBe('已上传 1 个文件。 c.mp4 · 请先登录账号。')
  await page.click('#file-library-back')
  expect(await page.isVisible('#cloud-file-library-open')).toBe(false)
})

test('a file is deleted after a question, and the page before takes the place of an emptied one', async () => {
  // 21 files at 20 a page leave just 20.png on the second page.
  const all = Array.from({ length: 21 }, (_, index) => `${index}.png`)
  const page = await browse({ list: listOf(...all), delete: {} })
  await page.click('#file-library-next')
  await row(page, '20.png').click()
  await page.click('#file-library-delete')
  expect(await focused(page)).toBe('file-library-keep')
  // Escape belongs to the question while that is open, and the page behind it stays.
  await page.keyboard.press('Escape')
  expect(await page.isVisible('#cloud-file-library')).toBe(true)
  await page.click('#file-library-delete')
  await answerWith(page, { list: listOf(...all.slice(0, 20)) })
  await page.click('#file-library-remove')
  await expect.poll(() => status(page)).toBe('已删除云端文件。')
  // Page 2 no longer exists, so page 1 appears with its 20 files. The deleted row can't hold the
  // focus, which goes to the search.
  expect([(await names(page)).length, await focused(page)]).toEqual([20, 'file-library-search'])
  expect((await asked(page)).slice(-2)).toEqual([`delete ${'20'.padStart(36, '0')}`, 'list'])
})

test('a place that takes films gets one from the cloud as if it came from the disk', async () => {
  // Takes the film's bytes out of the samples' text, where they stand in base64 after the file's
  // name.
  const film = Buffer.from(samples.match(/"film.mp4":"([^"]+)"/)![1]!, 'base64')
  const list = listOf('picture.png', 'film.mp4')
  // listOf makes its sizes up, so the film gets its real length here.
  const file = { ...list.files[1]!, size: film.length }
  const page = closeAfterTest(
    await openConsole({
      init: hostScript({ list, import: { ...file, url: '/cloud-library-file/1' } }),
      // Answers the address that the import gives with the film's bytes; other requests are left
      // to the console page.
      handle: request => (request.url.endsWith('/cloud-library-file/1') ? new Response(film) : undefined),
    }),
  )
  await page.click('#mode-media')
  await page.click('#media-video')
  const pick = page.locator('.cloud-library-import:visible')
  await pick.click()
  await row(page, 'film.mp4').waitFor()
  // The place accepts films, so the picture in the same library isn't offered.
  expect(await names(page)).toEqual(['film.mp4'])

  // The place has changed behind the page.
  const accept = (types: string) =>
    page.evaluate(types => document.querySelector('#media-files')!.setAttribute('accept', types), types)
  // The page remembered what the place accepted when it was opened. A difference at the time of
  // use stops the import and asks the operator to choose again.
  await accept('audio/*')
  await row(page, 'film.mp4').dblclick()
  await expect.poll(() => status(page)).toBe('导入位置已变化，请重新选择文件。')
  await accept('video/*')
  // The place is read anew at each opening, so closing and opening again is enough for the import
  // to work.
  await page.click('#file-library-back')
  await pick.click()
  await row(page, 'film.mp4').dblclick()
  await page.waitForSelector('#cloud-file-library', { state: 'hidden' })
  await expect.poll(() => page.innerText('#media-items')).toContain('film')
  // The list has its own button now, beside the one that is made anew with its input.
  expect(await pick.allInnerTexts()).toEqual(['资料库'])
})

test.each([
  { accept: '', fitting: 'a.png a.gif a.mp4 a.pdf' },
  { accept: 'image/png, image/jpeg,image/webp', fitting: 'a.png' },
  { accept: 'video/*,.PDF', fitting: 'a.mp4 a.pdf' },
])('an input that accepts "$accept" is offered $fitting', ({ accept, fitting }) => {
  const { files } = listOf('a.png', 'a.gif', 'a.mp4', 'a.pdf')
  const offered = files.filter(file => fitsInput(accept, file)).map(({ name }) => name)
  expect(offered.join(' ')).toBe(fitting)
})

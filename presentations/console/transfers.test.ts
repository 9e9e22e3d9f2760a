/*
 * Drives the document library in a real browser page and compares what the operator sees with what
 * is stored. Each test gets a fresh library that holds one document, `a`, with two pages. Files
 * come in through the visible chooser or through `importForFlow`, and the checks read the cards,
 * the feedback line, the selection and the stored records. Imports run on after the call that
 * starts them, so most checks poll until the result is there. The naming rules are tested by
 * calling `newTitle` directly.
 */
import { createHash } from 'node:crypto'
import { readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { deckDetailsKey, deckSourceKey } from '../../common/deck-records.ts'
import type { DeckDetails } from '../../common/frames/presentation.ts'
import type { LibraryHandle } from '../../common/storage-types.ts'
import type { PresentationDocument } from '../../slides/types.ts'
import { openDocumentLibrary } from '../../testing/document-library.ts'
import type * as Part from '../../testing/document-library-part.ts'
import { makePages, storeDocument, storeFile } from '../../testing/documents.ts'
import { temporaryFolder } from '../../testing/fake-host.ts'
import { createTestLibrary } from '../../testing/library.ts'
import { makePdf } from '../../testing/pdf.ts'
import { makePptx, shape } from '../../testing/pptx.ts'
import { newTitle } from './library/names.ts'

/**
 * Only a type on this side: the value lives in the browser page, so `part` may be used only inside
 * functions that are passed to `evaluate`.
 */
declare const part: typeof Part

let library: LibraryHandle
let page: Page

beforeEach(async () => {
  const own = createTestLibrary()
  library = own.library
  const picture = storeFile(library, new Uint8Array(1000), 'image/png')
  // The title holds characters that cannot all stand in a file name; the first test checks what
  // becomes of them.
  storeDocument(library, { deckId: 'a', title: 'A/B: 活水？?.', slides: makePages(2, () => ({ image: picture })) })
  const opened = await openDocumentLibrary(library)
  page = opened.page
  // Vitest runs the returned function after each test. The page closes before the library that it
  // uses is removed.
  return async () => {
    await opened.close()
    own.remove()
  }
})

interface ChosenFile {
  name: string
  buffer: Buffer
}

/**
 * The type is left empty, so the import has to go by the name and the content.
 */
const choose = (...files: ChosenFile[]) =>
  page.setInputFiles(
    '[data-upload-for="presentation-file"] input',
    files.map(file => ({ ...file, mimeType: '' })),
  )
const cards = () => page.locator('#presentation-files .imported-file-name').allTextContents()
const report = () => page.locator('#presentation-feedback')
const isBoothOpen = () => page.evaluate(() => part.scene.isBoothOpen)
const selected = () => page.evaluate(() => part.selection.current()?.deckId)
/**
 * Every key of the space, including those of details and sources, not just the documents.
 * Comparing the list before and after thus also finds a stray record.
 */
const documents = () => library.execute({ action: 'keys', space: 'presentations' }) as string[]

async function exportPackage(): Promise<ChosenFile> {
  // The wait starts together with the click; begun afterwards, it could miss the download.
  const [download] = await Promise.all([page.waitForEvent('download'), page.click('#presentation-export')])
  return { name: download.suggestedFilename(), buffer: readFileSync(await download.path()) }
}

test('a document leaves as a package and comes back as another document, once', async () => {
  const file = await exportPackage()
  // The slash, the colon and the plain question mark become underscores, the full-width one stays,
  // and the final full stop is dropped.
  expect(file.name).toBe('A_B_ 活水？_.hxslides')
  await expect.poll(() => report().textContent()).toContain('文件在下载文件夹中。')
  await choose(file)
  await expect.poll(isBoothOpen).toBe(true)
  expect((await cards()).toSorted()).toEqual(['A/B: 活水？?.', 'A/B: 活水？?.（新版导入）'])
  const deckId = (await page.evaluate(() => part.selection.current()?.deckId))!
  const hash = createHash('sha256').update(file.buffer).digest('hex')
  // A package is known by the bare hash of its bytes, whereas the key for a PowerPoint file has a
  // prefix such as `pptx-v17:`.
  expect(library.get('presentations', deckSourceKey(hash))).toBe(deckId)
  expect(library.get('presentations', deckDetailsKey(deckId))).toMatchObject({
    sourceHash: hash,
    imported: false,
    pages: 2,
  })
  const { slides } = library.get('presentations', deckId) as PresentationDocument
  expect(slides).toMatchObject((library.get('presentations', 'a') as PresentationDocument).slides)

  const before = documents()
  await choose(file)
  await expect.poll(() => report().innerText()).toContain(`${file.name}：文件已导入，已跳过重复导入。`)
  expect(documents()).toEqual(before)

  // The assistant gets the document that is there, and the selection stays.
  const found = await page.evaluate(
    async ([name, bytes]) => {
      // Clears the selection first, so that an import that selected its document would be noticed
      // below.
      part.selection.select()
      const details = await part.library.importForFlow(new File([Uint8Array.from(bytes)], name), () => {})
      return [details.deckId, part.selection.current()]
    },
    [file.name, [...file.buffer]] as const,
  )
  expect(found[0]).toBe(deckId)
  // An undefined value may come out of the page as null; both count as no selection.
  expect(found[1] ?? undefined).toBeUndefined()
})

test('several files come in with one report that names what failed', async () => {
  const file = await exportPackage()
  // These bytes are no real presentation. The message about a repeated import can therefore only
  // come from the hash that is recorded below.
  const known = Buffer.from('pptx')
  const hash = createHash('sha256').update(known).digest('hex')
  library.commit([{ space: 'presentations', key: deckSourceKey(`pptx-v17:${hash}`), type: 'put', value: 'a' }])
  // The good package stands between files that fail, which shows that a failure stops neither the
  // files before it nor those after it.
  await choose(
    { name: '歌词.txt', buffer: Buffer.from('x') },
    { name: '空白.PDF', buffer: Buffer.alloc(0) },
    file,
    { name: '损坏.hxslides', buffer: Buffer.from('x') },
    { name: '本周报告.pptx', buffer: known },
  )
  await expect
    .poll(() => report().locator('li').allTextContents())
    .toEqual([
      '歌词.txt：请选择 PPT、PPTX 或 PDF 文件。',
      '空白.PDF：请选择不超过 80 MB 的文件。',
      '损坏.hxslides：无法打开文档包：文件损坏，请重新导出。',
      '本周报告.pptx：文件已导入，已跳过重复导入。',
    ])
  expect(await report().locator('strong').textContent()).toBe('已导入 1 份文档。')
  expect(await cards()).toHaveLength(2)
  // The booth opens only when a single file was chosen, even if just one of several came in.
  expect(await isBoothOpen()).toBe(false)
  // The chooser was disabled during the import; the focus ends on the card of the current
  // document.
  expect(await page.evaluate(() => document.activeElement?.ariaCurrent)).toBe('true')
  expect(await page.isEnabled('[data-upload-for="presentation-file"] button')).toBe(true)
  const details = documents().filter(key => key.startsWith('details:'))
  expect(details.map(key => (library.get('presentations', key) as DeckDetails).pages)).toEqual([2, 2])
})

test('what comes in while the operator is in the booth waits in the list', async () => {
  const { name, buffer } = await exportPackage()
  await page.evaluate(
    ([name, bytes]) => {
      // All of this happens in one call on purpose. The change event runs the import up to its
      // first wait, where it notes that the booth is closed; only then is the booth marked as
      // open, as if the operator had gone there meanwhile.
      const chooser = document.querySelector<HTMLInputElement>('#presentation-file')!
      const files = new DataTransfer()
      files.items.add(new File([Uint8Array.from(bytes)], name))
      chooser.files = files.files
      chooser.dispatchEvent(new Event('change'))
      part.scene.isBoothOpen = true
    },
    [name, [...buffer]] as const,
  )
  await expect.poll(cards).toHaveLength(2)
  // The button is enabled again once the transfer has ended, so a late selection would be seen by
  // the check that follows.
  await expect.poll(() => page.isEnabled('#presentation-import')).toBe(true)
  expect(await selected()).toBe('a')
})

test('a file that has gone since it was chosen is named in plain words', async () => {
  const path = join(temporaryFolder(), '主日.pptx')
  writeFileSync(path, 'x')
  // The test needs a file input of its own, because the file must be a real one on disk that
  // disappears between the choice and the reading.
  await page.evaluate(() => {
    const chooser = Object.assign(document.createElement('input'), { id: 'chooser', type: 'file' })
    document.body.append(chooser)
  })
  const chosen = page.locator('#chooser')
  await chosen.setInputFiles(path)
  // Makes sure that the page already holds the file, with its one byte, before it is deleted.
  expect(await chosen.evaluate((input: HTMLInputElement) => input.files![0]!.size)).toBe(1)
  rmSync(path)
  const importing = chosen.evaluate((input: HTMLInputElement) => part.library.importForFlow(input.files![0]!, () => {}))
  await expect(importing).rejects.toThrow('主日.pptx：无法读取这个文件，它可能已被移动、更改或锁定，请重新选择。')
})

const hashOf = (bytes: Uint8Array) => createHash('sha256').update(bytes).digest('hex')

test('a file that an earlier version took becomes a document of its own beside the old one', async () => {
  const buffer = Buffer.from(await makePptx({ slides: [shape('own', { text: '活水' }), shape('own')] }))
  const hash = hashOf(buffer)
  // The hash is recorded under the prefix `pptx-v16:`, while the import looks under `pptx-v17:`.
  // The file thus counts as new, but its title gets the mark although no other card bears that
  // name.
  library.commit([{ space: 'presentations', key: deckSourceKey(`pptx-v16:${hash}`), type: 'put', value: 'a' }])
  await choose({ name: '主日.pptx', buffer })
  await expect.poll(isBoothOpen).toBe(true)
  expect((await cards()).toSorted()).toEqual(['A/B: 活水？?.', '主日.pptx（新版导入）'])
  const deckId = (await selected())!
  expect(library.get('presentations', deckSourceKey(`pptx-v17:${hash}`))).toBe(deckId)
  expect(library.get('presentations', deckSourceKey(`pptx-v16:${hash}`))).toBe('a')
  const { slides } = library.get('presentations', deckId) as PresentationDocument
  expect(slides.map(({ elements }) => elements![0]!.text ?? '')).toEqual(['活水', ''])
})

test('a corrected file is told from the one before it by its title', async () => {
  for (const text of ['山成', '山城', '山诚']) {
    const buffer = Buffer.from(await makePptx({ slides: [shape('own', { text })] }))
    const before = await selected()
    await choose({ name: '主日.pptx', buffer })
    // Each import selects its document, so a changed selection tells that this file has come in
    // before the next one is chosen.
    await expect.poll(selected).not.toBe(before)
  }
  const titles = ['主日.pptx', '主日.pptx（新版导入）', '主日.pptx（新版导入）2']
  expect((await cards()).toSorted()).toEqual(['A/B: 活水？?.', ...titles])
})

test('a new document is the one that is called new, also when the first of its name has gone', () => {
  // Each given title serves as the id too; only the titles matter here.
  const nameBeside = (title: string, ...titles: string[]) =>
    newTitle(
      title,
      titles.map(title => ({ kind: 'presentation', deckId: title, title, page: 1, pages: 1 })),
    )
  const long = '长'.repeat(80)
  expect(nameBeside('主日', '诗篇', '主日敬拜（新版导入）')).toBe('主日')
  expect(nameBeside('主日', '主日')).toBe('主日（新版导入）')
  expect(nameBeside('主日', '主日（新版导入）')).toBe('主日（新版导入）2')
  // The highest number counts, not the number of documents: 9 leads to 10.
  expect(nameBeside('主日', '主日（新版导入）9', '主日')).toBe('主日（新版导入）10')
  // Two marks in a row count as the second version, so the next is 3.
  expect(nameBeside('主日', '主日（新版导入）（新版导入）')).toBe('主日（新版导入）3')
  // The limit is 80 characters. The older title has 74 and a mark of 6; the added digit costs one
  // more, which leaves 73 + 6 + 1.
  expect(nameBeside(long, long, `${long.slice(6)}（新版导入）`)).toBe(`${long.slice(7)}（新版导入）2`)
  // As a Mac has it.
  expect(nameBeside('설교'.normalize('NFD'), '설교')).toBe('설교（新版导入）')
  // Packages bring marks of their own.
  expect(nameBeside('主日（新版导入）2', '主日')).toBe('主日（新版导入）2')
  expect(nameBeside('主日（新版导入）2', '主日（新版导入）2')).toBe('主日（新版导入）3')
  expect(nameBeside('主日（新版导入）（副本）', '主日（新版导入）')).toBe('主日（新版导入）（副本）')
  // 2027 is read as part of the name and not as a version, so a new mark is added instead of
  // counting on to 2028.
  expect(nameBeside('主日（新版导入）2027', '主日（新版导入）2027')).toBe('主日（新版导入）2027（新版导入）')
})

test('a document that was kept as a PDF becomes pages with its first edit, and its file comes in beside it', async () => {
  const buffer = Buffer.from(makePdf([{}, {}]))
  const old: DeckDetails = { kind: 'presentation', deckId: 'old', title: '诗篇.pdf', page: 2, pages: 2 }
  // The old form: the record under the document's id is the PDF file itself, and its details have
  // no revision.
  library.commit([
    { space: 'presentations', key: 'old', type: 'put', value: storeFile(library, buffer, 'application/pdf') },
    { space: 'presentations', key: deckDetailsKey('old'), type: 'put', value: old },
  ])
  // The records were written behind the page's back, so the list must be read again before the
  // card can be found.
  await page.evaluate(() => part.library.refresh())

  await choose({ name: '诗篇.pdf', buffer })
  await expect.poll(isBoothOpen).toBe(true)
  expect(await cards()).toContain('诗篇.pdf（新版导入）')
  // Importing the same PDF again makes a second document and leaves the old details untouched.
  expect(library.get('presentations', deckDetailsKey('old'))).toEqual(old)

  await page.getByRole('button', { name: '编辑 诗篇.pdf', exact: true }).click()
  // Opening the editor turns the PDF into slides; saving has to wait until both are there.
  await expect.poll(() => page.evaluate(() => part.scene.edited?.document.slides.length)).toBe(2)
  await page.evaluate(() => part.save(part.scene.edited!.document, 2))
  const saved = library.get('presentations', 'old') as PresentationDocument
  expect(saved).toMatchObject({
    title: '诗篇.pdf',
    revision: expect.any(String),
    slides: [{ sourcePage: 1 }, { sourcePage: 2 }],
    importSource: {
      filename: '诗篇.pdf',
      extension: '.pdf',
      notes: ['历史导入文档已提取可编辑文字与图片，请对照原稿核对。'],
    },
  })
  // The details must carry the same revision as the document, together with the page that was
  // given to the save.
  expect(library.get('presentations', deckDetailsKey('old'))).toMatchObject({ page: 2, revision: saved.revision })
})

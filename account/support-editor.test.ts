/*
 * Drives the support editor in a browser page with real keys, clicks, pastes and file choosers,
 * and compares the draft it writes with the expected blocks and files. The tests share one page;
 * each test that uses it starts by putting a fresh draft on the window and building a new editor
 * over it. Blocks are compared in a short notation, and file names are read from the same draft.
 * The table of file limits needs no page and calls the check directly.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { SupportBlock } from '../common/account-records.ts'
import { openPart, type PartPage } from '../testing/browser.ts'
import { pageStyles } from '../testing/page-styles.ts'
import { findProblem } from './support-editor/files.ts'
import type * as supportEditor from './support-editor.ts'

/** What the test page offers besides the module. */
declare const part: typeof supportEditor
declare const draft: supportEditor.SupportDraft
declare function build(): void

/**
 * Runs in the page, where `part` is the module. Building again replaces the editor but keeps the
 * draft, which is how a test can look at a form that is opened a second time. This `t` fills in
 * `{0}` only.
 */
const editorScript = `
  window.build = () => {
    const t = (text, [value] = []) => text.replace('{0}', value)
    const editor = part.createSupportEditor({ label: '', placeholder: '', t, draft, enabled: true, onChange() {} })
    document.body.replaceChildren(editor.container)
  }`

interface Pasted {
  name: string
  size: number
  type?: string
}

let opened: PartPage
beforeAll(async () => {
  opened = await openPart('account/support-editor.ts', { css: pageStyles, init: editorScript })
})
// Errors gathered from the page are looked at once, after all tests, so a failure here may stem
// from any of them.
afterAll(() => expect(opened.errors).toEqual([]))

/** On a draft in which nothing is written yet. */
async function openEditor() {
  const { page } = opened
  await page.evaluate(() => {
    Object.assign(window, { draft: { title: '', category: '', operation: '', blocks: [], files: [] } })
    build()
  })
  await page.click('.support-field')
  return page
}

/**
 * An event made by a script has no default action in the browser, so whatever arrives in the field
 * was put there by the editor's own paste handler.
 */
const paste = (page: Page, text: string, files: Pasted[] = []) =>
  page.evaluate(
    ({ text, files }) => {
      const clipboardData = new DataTransfer()
      if (text) clipboardData.setData('text/plain', text)
      for (const { name, size, type = 'image/png' } of files) {
        clipboardData.items.add(new File([new Uint8Array(size)], name, { type }))
      }
      const event = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true })
      document.querySelector('.support-field')!.dispatchEvent(event)
    },
    { text, files },
  )

async function choose(page: Page, command: string, files: Pasted[]): Promise<void> {
  // The wait begins before the click; otherwise the chooser could open before anyone listens for
  // it.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: command }).click()
  const mimeType = 'application/octet-stream'
  await (await chooser).setFiles(files.map(({ name, size }) => ({ name, mimeType, buffer: Buffer.alloc(size) })))
}

const marks = (block: SupportBlock) =>
  block.type === 'image'
    ? 'picture'
    : block.runs.map(({ text, bold, italic }) => `${bold ? '*' : ''}${italic ? '/' : ''}${text}`).join('|')
const written = async (page: Page) => (await page.evaluate(() => draft.blocks)).map(marks)
const files = (page: Page) => page.evaluate(() => draft.files.map(({ file }) => file.name))
const press = async (page: Page, ...keys: string[]) => {
  for (const key of keys) await page.keyboard.press(key)
}

test('lines, bold and italic words become blocks, and stand there again in the next form', async () => {
  const page = await openEditor()
  await page.keyboard.type('one')
  await press(page, 'Shift+Enter')
  await page.keyboard.type('two')
  // The second Enter leaves an empty paragraph, which is read as a block with a single line feed.
  // Shift+Enter above stays within its paragraph and becomes a run of its own.
  await press(page, 'Enter', 'Enter')
  await page.keyboard.type('three')
  await press(page, 'Shift+Home')
  await page.click('.support-bold')
  // ArrowRight drops the selection at the end of "three"; the two steps back then select "ee", so
  // that italic is added to a part of the bold word.
  await press(page, 'ArrowRight', 'Shift+ArrowLeft', 'Shift+ArrowLeft')
  // With the keyboard the button takes the focus, but not the selection.
  await page.focus('.support-italic')
  await press(page, 'Enter')
  const blocks = ['one|\n|two', '\n', '*thr|*/ee']
  expect(await written(page)).toEqual(blocks)
  expect(await page.getAttribute('.support-italic', 'aria-pressed')).toBe('true')

  await page.evaluate(() => build())
  expect(await page.innerText('.support-field b i')).toBe('ee')
  await page.click('.support-field')
  await press(page, 'Control+End')
  await page.keyboard.type('!')
  expect(await written(page)).toEqual([...blocks.slice(0, 2), '*thr|*/ee!'])
})

test('words keep their formats when plain ones follow them', async () => {
  const page = await openEditor()
  await page.click('.support-bold')
  await page.keyboard.type('one two')
  await press(page, 'Control+Shift+ArrowLeft')
  await page.click('.support-italic')
  await press(page, 'End')
  // With nothing selected, the two buttons switch the formats off for what is typed next, and
  // "two" must keep both of its own.
  await page.click('.support-bold')
  await page.click('.support-italic')
  await page.keyboard.type('!')
  expect(await written(page)).toEqual(['*one |*/two|!'])
})

test('a format goes to the words that were selected last, wherever the focus has gone since', async () => {
  const page = await openEditor()
  await page.keyboard.type('one two')
  await press(page, 'Control+Shift+ArrowLeft')
  await page.evaluate(() => {
    const title = document.createElement('input')
    document.body.prepend(title)
  })
  await page.click('input')
  await page.click('.support-bold')
  expect(await written(page)).toEqual(['one |*two'])
})

test('pasted text comes without its formats, and ends with a whole character', async () => {
  const page = await openEditor()
  // The emoji takes two UTF-16 units, the 6000th and the 6001st. A plain cut at 6000 would leave
  // half of it, so the text must end after the 5999 letters.
  await paste(page, `${'a'.repeat(5999)}😀b`)
  expect(await written(page)).toEqual(['a'.repeat(5999)])
  await press(page, 'Control+a')
  await paste(page, '<b>x</b>\vy')
  expect(await written(page)).toEqual(['<b>x</b>', 'y'])
})

test('a text of very many lines is pasted at once, where typing each would take minutes', async () => {
  const page = await openEditor()
  // 5990 line feeds make 5991 lines: the first, 5989 empty ones and the last. That is beyond
  // `manyLines`, so the text goes in as HTML, and `<b>` must still come out as text. The "!" shows
  // that the caret ends up behind the last line.
  await paste(page, `<b>${'\n'.repeat(5990)}last`)
  await page.keyboard.type('!')
  expect(await written(page)).toEqual(['<b>', ...Array(5989).fill('\n'), 'last!'])
})

const mebibyte = 1024 * 1024
const small = (name: string) => ({ name, size: 1 })
const large = (name: string) => ({ name, size: 3 * mebibyte })
const limits = '上传最多 3 个附件，每个不超过 3 MB，合计不超过 6 MB。'
const pictures = '图片仅支持 PNG 和 JPEG。'

// A file of one byte is already there, and counts. Three more make four, beyond the limit of
// three; two of 3 MiB make 6 MiB and one byte. A single one of exactly 3 MiB still passes.
test.each([
  { given: [small('report.PDF')], problem: '' },
  { given: [small('report.PDF')], inline: true, problem: pictures },
  { given: [small('a.JPEG'), small('photo.webp')], inline: true, problem: pictures },
  { given: [small('a.txt'), small('run.exe')], problem: '仅支持 PNG、JPEG、PDF、TXT 和 LOG 附件。' },
  { given: [{ name: 'a.txt', size: 0 }], problem: limits },
  { given: [small('a.txt'), small('b.txt'), small('c.txt')], problem: limits },
  { given: [large('a.log')], problem: '' },
  { given: [{ name: 'a.log', size: 3 * mebibyte + 1 }], problem: limits },
  { given: [large('a.log'), large('b.log')], problem: limits },
])('beside another file $given get the answer "$problem"', ({ given, inline = false, problem }) => {
  // The files are made without a type, so the answers rest on name and size.
  const toFile = ({ name, size }: Pasted) => new File([new Uint8Array(size)], name)
  expect(findProblem([toFile(small('x.png'))], given.map(toFile), inline)).toBe(problem)
})

test('a picture that comes back with undone text brings its file, unless others have taken its room', async () => {
  const page = await openEditor()
  await page.keyboard.type('before')
  await paste(page, 'ignored', [
    small('x'),
    { ...small('y'), type: 'image/jpeg' },
    { ...small('z'), type: 'text/plain' },
  ])
  await page.keyboard.type('after')
  // Each picture is followed by an empty paragraph. The one between the pictures stays as a line
  // feed, and "after" is typed into the last. The pasted text is left out because the paste has
  // pictures, and the plain text file is left out too.
  const all = ['before', 'picture', '\n', 'picture', 'after']
  expect(await written(page)).toEqual(all)
  const names = await files(page)
  // `\1` demands the same time in both names; only the number and the ending differ.
  expect(names.join()).toMatch(/^screenshot-(\d{4}(?:-\d\d){5})-1\.png,screenshot-\1-2\.jpg$/)

  await press(page, 'Control+a', 'Delete')
  expect([await written(page), await files(page)]).toEqual([['\n'], []])
  await press(page, 'Control+z')
  expect([await written(page), await files(page)]).toEqual([all, names])

  await press(page, 'Control+a', 'Delete')
  await choose(page, '添加附件', [small('a.txt'), small('b.txt')])
  await expect.poll(() => files(page)).toEqual(['a.txt', 'b.txt'])
  // Two and two would be four files, so neither is added, not even the one that had room.
  await choose(page, '添加附件', [small('c.txt'), small('d.txt')])
  await expect.poll(() => page.textContent('.support-editor [role=status]')).toBe(limits)
  await page.focus('.support-field')
  await press(page, 'Control+z')
  // Undo brings back both pictures, but beside two attachments there is room for one file. The
  // first in the text gets it, and the second is taken out of the field again.
  await expect.poll(() => files(page)).toEqual(['a.txt', 'b.txt', names[0]])
  expect(await written(page)).toEqual(['before', 'picture', '\n', 'after'])
  await page.getByRole('button', { name: '移除附件 a.txt' }).click()
  expect(await files(page)).toEqual(['b.txt', names[0]])
})

test('an encoded picture names the place of its file', async () => {
  const page = await openEditor()
  await choose(page, '添加附件', [small('a.txt')])
  await expect.poll(() => files(page)).toHaveLength(1)
  // Four zero bytes encode as "AAAAAA==", the single byte of a.txt as "AA==". The picture is the
  // second file in the draft, so its block must name place 1 instead of the file's id.
  await choose(page, '插入图片', [{ name: 'b.png', size: 4 }])
  await expect.poll(() => files(page)).toHaveLength(2)
  expect(await page.evaluate(() => part.encodeSupportDraft(draft.blocks, draft.files))).toEqual({
    attachments: [
      { name: 'a.txt', content: 'AA==' },
      { name: 'b.png', content: 'AAAAAA==' },
    ],
    blocks: [
      { type: 'image', attachment: 1 },
      { type: 'paragraph', runs: [{ text: '\n', bold: false, italic: false }] },
    ],
  })
})

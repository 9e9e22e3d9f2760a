/*
 * Drives the panels that turn scripture, songs, files and notes into pages, and checks the model,
 * the status texts and undo. Before a test starts, the editor gets a document of one page and a
 * small library made up here, through `part` inside the page. The tests then act partly with
 * clicks that wait for their target and partly with calls run in the page. What follows
 * asynchronous work is polled; what a handler does at once is read directly.
 */
import { beforeEach, expect, test } from 'vitest'
import type { EditorParts } from '../testing/editor-page.ts'
import { page, shareEditor } from '../testing/shared-editor.ts'
import type { ContentMatch, EditorOptions } from './types.ts'

/**
 * Exists in the page and not in the test process: functions passed to `page.evaluate` can use it,
 * but they see no variables of this module unless these are passed as arguments.
 */
declare const part: EditorParts

shareEditor()

/** A new document, with one passage and one song to insert. */
beforeEach(() =>
  page.evaluate(() => {
    // Verses 1 to 20, so that 3:16, which the found passage is titled after, lies within the
    // library.
    const verses = Array.from({ length: 20 }, (_, index) => ({
      number: index + 1,
      label: `${index + 1}`,
      text: '神爱世人',
    }))
    const chapters = [{ number: 3, verses }]
    const scripture = {
      books: [{ id: 'JOH', title: '约翰福音', bibleVersion: 'cuv', testament: 'new' as const, chapters }],
    }
    const songs = {
      books: [{ id: 'new', title: '新诗集' }],
      songs: [{ id: 'river', bookId: 'new', title: '活水的江河', pages: 2 }],
    }
    // Both pages carry the title of the song, so one inserted song shows up twice in `titles()`.
    const lyrics = ['活水的江河', '从殿中流出'].map(body => ({ title: '活水的江河', body, layout: 'quote' }))
    const passage = [{ title: '约翰福音 3:16', body: '16  神爱世人', layout: 'quote' }]
    // The passage comes with a ready list of pages, the song with a function that loads them.
    // Confirming has to cope with both forms.
    const options: Pick<EditorOptions, 'contentLibrary' | 'findContent'> = {
      contentLibrary: async kind => (kind === 'scripture' ? scripture : songs) as never,
      findContent: async (kind): Promise<ContentMatch[]> => [
        kind === 'scripture' ? { title: '', pages: passage } : { title: '', pages: async () => lyrics },
      ],
    }
    // Some tests replace one of these two members. Assigning them again here undoes that for the
    // next test.
    Object.assign(part.options, options)
    // The numbered body is also what the outline test expects to be suggested as points.
    part.edit([{ title: '人若渴了', body: '1. 渴了\n2. 来喝' }])
  }),
)

/**
 * Clicks through the DOM, without waiting for the element to be visible or uncovered. A selector
 * that matches nothing is passed over, so a mistake shows only in a later expectation.
 */
const press = (selector: string) =>
  page.evaluate(selector => document.querySelector<HTMLElement>(selector)?.click(), selector)

const titles = () => page.evaluate(() => part.session.model!.slides.map(({ title }) => title))

async function chooseContent(kind: string): Promise<void> {
  await press('#slide-deck-add')
  await page.click(`[data-insert-kind="${kind}"]`)
  // The library arrives asynchronously, and confirming does nothing while the button is disabled.
  await page.waitForSelector('#slide-insert-confirm:enabled')
}

test('a passage and a song become pages, each in one step', async () => {
  await chooseContent('scripture')
  expect(await page.textContent('#slide-insert-confirm')).toBe('插入经文页（1 页 · 1 节）')
  await page.click('#slide-insert-confirm')
  await expect.poll(titles).toEqual(['人若渴了', '约翰福音 3:16'])
  // The panel has to be gone before the next choice opens it again.
  await page.waitForSelector('#slide-deck-add-panel', { state: 'hidden' })

  await chooseContent('lyrics')
  await page.click('#slide-insert-confirm')
  await expect.poll(titles).toEqual(['人若渴了', '约翰福音 3:16', '活水的江河', '活水的江河'])
  // One undo takes away both pages of the song, from four titles back to two.
  await page.click('#slide-edit-undo')
  expect(await titles()).toEqual(['人若渴了', '约翰福音 3:16'])
  await page.click('#slide-edit-undo')
  expect(await titles()).toEqual(['人若渴了'])
})

test('what comes in one after the other stays in that order, until another page is chosen', async () => {
  const context = () => page.textContent('#slide-deck-add-context')
  await chooseContent('lyrics')
  await page.click('#slide-insert-confirm')
  await expect.poll(titles).toEqual(['人若渴了', '活水的江河', '活水的江河'])
  await chooseContent('scripture')
  // The song went in as pages 2 and 3, so the passage follows page 3, though page 2 is the current
  // one.
  expect(await context()).toBe('选择内容来源，新页面将插入第 3 页之后。')
  expect(await page.textContent('#slide-insert-selection')).toBe('约翰福音 3:16 · 将插入第 3 页之后')
  await page.click('#slide-insert-confirm')
  const inOrder = ['人若渴了', '活水的江河', '活水的江河', '约翰福音 3:16']
  await expect.poll(titles).toEqual(inOrder)
  await press('#slide-add')
  await expect.poll(titles).toEqual([...inOrder, ''])

  // The index counts from zero, so this is page 2. Choosing it ends the run, and the next page
  // goes in after it instead of after the last one inserted.
  await page.evaluate(() => part.selectPage(1))
  await press('#slide-deck-add')
  expect(await context()).toBe('选择内容来源，新页面将插入第 2 页之后。')
  await press('#slide-add')
  await expect.poll(titles).toEqual(['人若渴了', '活水的江河', '', '活水的江河', '约翰福音 3:16', ''])
})

// After the song has come in, its first page is current. The empty page therefore lands between
// pages 2 and 3, where further content would have followed page 3.
test('an empty page follows the current one, also in the middle of a song that has just come in', async () => {
  await chooseContent('lyrics')
  await page.click('#slide-insert-confirm')
  await expect.poll(titles).toEqual(['人若渴了', '活水的江河', '活水的江河'])
  await press('#slide-add')
  expect(await titles()).toEqual(['人若渴了', '活水的江河', '', '活水的江河'])
})

test('content that is gone adds nothing, and the panel stays as it was', async () => {
  await chooseContent('lyrics')
  // The choice was made while the song could still be found; now the lookup on confirming gets an
  // empty list.
  await page.evaluate(() => Object.assign(part.options, { findContent: async () => [] }))
  await page.click('#slide-insert-confirm')
  await expect.poll(() => page.textContent('#slide-insert-status')).toBe('所选内容已发生变化，请重新选择。')
  expect(await titles()).toEqual(['人若渴了'])
  expect(await page.isVisible('#slide-insert-confirm:enabled')).toBe(true)
})

test('a library that comes late gives way to the one asked for last', async () => {
  await page.evaluate(() => {
    const load = part.options.contentLibrary!
    // Holds the scripture library back until the test releases it, so that lyrics, asked for
    // second, are answered first.
    const slow = Promise.withResolvers<void>()
    // A function can't be handed out of the page, so it is kept on `window` for the later call to
    // find.
    Object.assign(window, { answerLate: slow.resolve })
    part.options.contentLibrary = async kind => {
      if (kind === 'scripture') await slow.promise
      return load(kind)
    }
  })
  await press('#slide-deck-add')
  await page.click('[data-insert-kind="scripture"]')
  await page.click('[data-insert-kind="lyrics"]')
  await page.waitForSelector('#slide-insert-confirm:enabled')
  await page.evaluate(() => {
    Reflect.get(window, 'answerLate')()
    // Gives the late answer a frame to do its harm. Without the wait, the label could be read
    // before that answer was handled, and the test would prove nothing.
    return new Promise(requestAnimationFrame)
  })
  expect(await page.textContent('#slide-insert-confirm')).toBe('插入歌词页（2 页）')
})

/** A tenth of a second of silence. */
function silence(): Buffer {
  // 800 samples of one byte at 8000 a second make 0.1 seconds. Unsigned 8-bit sound rests at 128,
  // not at 0.
  const samples = Buffer.alloc(800, 128)
  // The dots hold the places of the numbers written below. In latin1 a character is one byte, so
  // the header is 44 bytes long and the offsets fit.
  const header = Buffer.from('RIFF....WAVEfmt ....................data....', 'latin1')
  // The size leaves out the first 8 bytes: 44 + 800 - 8 = 836.
  header.writeUInt32LE(36 + samples.length, 4)
  // A format block of 16 bytes: uncompressed samples, one channel, 8000 samples and as many bytes
  // a second, one byte a sample, 8 bits.
  header.writeUInt32LE(16, 16)
  header.writeUInt16LE(1, 20)
  header.writeUInt16LE(1, 22)
  header.writeUInt32LE(8000, 24)
  header.writeUInt32LE(8000, 28)
  header.writeUInt16LE(1, 32)
  header.writeUInt16LE(8, 34)
  header.writeUInt32LE(samples.length, 40)
  return Buffer.concat([header, samples])
}

test('files become a page each, or none does', async () => {
  // An untouched canvas still encodes to a valid PNG. What follows the comma of the data URL is
  // its base64 text.
  const picture = await page.evaluate(() => document.createElement('canvas').toDataURL().split(',')[1]!)
  const file = (name: string, mimeType: string, buffer: Buffer) => ({ name, mimeType, buffer })
  const photo = file('a.png', 'image/png', Buffer.from(picture, 'base64'))
  const sound = file('平安.wav', 'audio/wav', silence())
  // Sent under a fitting name and type, so it can be refused only for its content.
  const damaged = Buffer.from('not a film')
  const choose = async (input: string, files: (typeof photo)[], outcome: string) => {
    await press('#slide-deck-add')
    await page.setInputFiles(input, files)
    await expect.poll(() => page.textContent('#slide-rich-status')).toBe(outcome)
  }

  // The good file comes first in these pairs: no page may be left from it when the second one
  // fails.
  await choose('#slide-insert-picture', [photo, { ...photo, buffer: damaged }], '无法处理这张图片。')
  await choose(
    '#slide-insert-audio',
    [sound, { ...sound, mimeType: 'text/plain' }],
    '请选取不超过 100 MB 的音频或视频。',
  )
  await choose('#slide-insert-media', [file('坏.mp4', 'video/mp4', damaged)], '无法播放 坏.mp4')
  expect(await titles()).toEqual(['人若渴了'])

  // Until the operator goes on.
  const status = () => page.textContent('#slide-rich-status')
  for (const next of ['[data-page-source="audio"]', '#slide-deck-add-close']) {
    await page.setInputFiles('#slide-insert-picture', [{ ...photo, buffer: damaged }])
    await expect.poll(status).toBe('无法处理这张图片。')
    // Choosing another source and closing the panel both clear the message within the click, so it
    // is read without polling.
    await press(next)
    expect(await status()).toBe('')
  }

  const done = '内容已插入当前页之后，可在画布中继续编辑。'
  await choose('#slide-insert-audio', [sound], done)
  // A sound gives its page the file name as title; the pages of pictures below have none.
  expect(await titles()).toEqual(['人若渴了', '平安.wav'])
  expect(await page.textContent('#slide-insert-status')).toBe('内容已插入当前页之后。')
  await choose('#slide-insert-picture', [photo, photo], done)
  await expect.poll(titles).toEqual(['人若渴了', '平安.wav', '', ''])
})

test('notes become an outline, and what nobody wrote is no work that could be lost', async () => {
  const isUnsaved = () =>
    page.evaluate(() => {
      const { session } = part
      return session.snapshot().document !== session.initialSnapshot?.document
    })
  await press('#slide-deck-add')
  await page.click('#slide-outline-open')
  // The points are suggested from the body of the current page. As nobody typed them, the document
  // still counts as unchanged.
  expect(await page.inputValue('#slide-outline-points')).toBe('1. 渴了\n2. 来喝')
  expect(await isUnsaved()).toBe(false)
  // Closing the outline drops the suggestion, so the field is empty until it is opened again.
  await page.press('#slide-outline-points', 'Escape')
  expect(await page.inputValue('#slide-outline-points')).toBe('')

  await page.click('#slide-outline-open')
  await page.fill('#slide-outline-points', '信靠\n顺服\n等候')
  expect(await isUnsaved()).toBe(true)
  expect(await page.textContent('#slide-outline-status')).toBe('3 个要点 · 同一页逐条显示 · 添加在第 1 页之后')
  await page.click('#slide-outline-confirm')
  const made = await page.evaluate(() => part.session.slide())
  // Three plain lines come back numbered, under the title of the page they were added after.
  expect(made).toMatchObject({ title: '人若渴了', body: '1. 信靠\n2. 顺服\n3. 等候', reveal: true })
  expect(await page.inputValue('#slide-outline-points')).toBe('')
  // Undo removes the page and also puts the typed points back into the field, which confirming had
  // emptied.
  await page.click('#slide-edit-undo')
  expect(await titles()).toEqual(['人若渴了'])
  // The points are there again, but stand in no save's way.
  expect(await page.inputValue('#slide-outline-points')).toBe('信靠\n顺服\n等候')
  const draft = await page.evaluate(() => part.session.editorState().outline.text)
  expect(draft).toBe('信靠\n顺服\n等候')
  // Saving closes the editor even though the outline still holds text.
  await page.keyboard.press('Control+s')
  await expect.poll(() => page.isVisible('#slide-editor')).toBe(false)
})

test('a song becomes text on the page, and the panel goes back to where pages are added', async () => {
  await page.evaluate(() => part.openResource('lyrics'))
  expect(await page.isVisible('#slide-inspector #slide-insert-panel')).toBe(true)
  await page.waitForSelector('#slide-insert-confirm:enabled')
  await page.click('#slide-insert-confirm')
  const texts = () => page.evaluate(() => part.session.slide()?.overlays?.map(({ text }) => text))
  // On the canvas the song becomes two texts: its title, and the bodies of both pages joined by an
  // empty line.
  await expect.poll(texts).toEqual(['活水的江河', '活水的江河\n\n从殿中流出'])
  // The panel was moved into the inspector and must be a direct child of its old place again. It
  // is hidden there, so the wait is for `attached`, not for visible.
  await page.waitForSelector('#slide-deck-add-panel > #slide-insert-panel', { state: 'attached' })
  await expect.poll(() => page.evaluate(() => document.activeElement?.id)).toBe('slide-editor-preview')
  await page.click('#slide-edit-undo')
  // Undo may leave either no list of overlays or an empty one; both count as no texts.
  expect((await texts()) ?? []).toEqual([])
  expect(await page.textContent('#slide-editor-status')).toBe('')
})

test('Escape leaves what is open one after the other, never the editor', async () => {
  await page.evaluate(() => {
    // There the key closes the editor itself.
    part.session.quickMode = true
    part.openResource('lyrics')
  })
  // The heading has the focus, outside of what was opened.
  await expect.poll(() => page.evaluate(() => document.activeElement?.id)).toBe('slide-inspector-title')
  await page.keyboard.press('Escape')
  await page.waitForSelector('#slide-insert-panel', { state: 'hidden' })

  await chooseContent('lyrics')
  await page.keyboard.press('Escape')
  await page.waitForSelector('#slide-insert-panel', { state: 'hidden' })
  // The first Escape closes just the inner panel, and the one around it needs a second.
  expect(await page.isVisible('#slide-deck-add-panel')).toBe(true)
  await page.keyboard.press('Escape')
  await page.waitForSelector('#slide-deck-add-panel', { state: 'hidden' })
  expect(await page.isVisible('#slide-editor')).toBe(true)
})

test('a text that is added beside the panel for new pages can be seen, whatever the inspector showed', async () => {
  // Opening the notes first puts the inspector into a mode that would otherwise hide the new
  // text's controls from view.
  await press('#slide-speaker-notes-open')
  await press('#slide-deck-add')
  await page.waitForSelector('#slide-deck-add-panel')
  await press('[data-command="text"]')
  await page.waitForSelector('.slide-canvas-text-editor')
  expect(await page.isVisible('#slide-deck-add-panel')).toBe(false)
})

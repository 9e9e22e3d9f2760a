/*
 * Drives the background picker of the slide editor in a browser page that the tests share. The
 * script in `init` stands in for the service of moving backgrounds and puts a gate before `fetch`,
 * so a test can choose a picture, do something else while it is on its way, and then let it
 * arrive. `open` starts a test with fresh pages, `choose` and `press` act as the user does, and
 * `background` reads the result from the session's model. The first test must stay first, since it
 * counts how often the catalogue is asked for.
 */
import { expect, test } from 'vitest'
import type { Slide } from '../slides/types.ts'
import type { EditorParts } from '../testing/editor-page.ts'
import { page, press, shareEditor } from '../testing/shared-editor.ts'

declare const part: EditorParts
/** Requests wait from `hold` on until `release`. Each picture is asked for only once, so every test chooses others. */
declare const network: { hold(): void; release(): void }
/** What the account service has, and how often it was asked. */
declare const service: { fails: boolean; lists: number; downloads: string[] }

/**
 * `hold` puts a pending promise in the gate and makes its resolver `release`; requests wait for
 * the gate that stands when they are made. Of the three backgrounds only `m0` counts as
 * downloaded. Downloading `m2` reports success but stores nothing, while `m1` leaves a film and a
 * poster among the preferences.
 */
const init = `
  const answer = window.fetch
  let gate = Promise.resolve()
  window.network = {
    hold() { gate = new Promise(open => { this.release = open }) },
    release() {},
  }
  window.fetch = async (...request) => {
    await gate
    return answer(...request)
  }
  window.service = { fails: false, lists: 0, downloads: [] }
  window.motionBackgroundControl = {
    async list() {
      service.lists += 1
      if (service.fails) throw new Error("Error invoking remote method 'motion': Error: 无法读取在线背景。请联网后重试。")
      return ['nature', 'general', 'nature'].map((category, index) =>
        ({ id: 'm' + index, title: '海浪' + index, category, cached: index === 0, poster: 'data:,' }))
    },
    async download(id) {
      service.downloads.push(id)
      if (id === 'm2') return
      const value = { video: new Blob(['film'], { type: 'video/mp4' }), poster: new Blob(['poster'], { type: 'image/jpeg' }) }
      await part.storage.write(access => access.put('preferences', 'motion-background:' + id, value))
    },
  }`

shareEditor({ init })

/** Opens pages, the look of the first one beside the canvas. */
async function open(...pages: Partial<Slide>[]): Promise<void> {
  await page.evaluate(pages => {
    part.edit(pages)
    part.setInspectorVisible(true)
    part.showTools('page')
  }, pages as object[])
  await page.locator('#slide-background-picker > summary').click()
}
const backgroundOf = (position: number) =>
  page.evaluate(position => {
    const slide = part.session.model!.slides[position]!
    // Only the theme and what begins with `background` is compared, so `toEqual` also shows that
    // nothing of an earlier choice is left.
    const names = Object.keys(slide).filter(
      name => name === 'theme' || name.startsWith('background'),
    ) as (keyof Slide)[]
    // A Blob can't come back through `evaluate` as itself, so a word takes its place.
    return Object.fromEntries(names.map(name => [name, slide[name] instanceof Blob ? 'file' : slide[name]]))
  }, position)
const background = () => backgroundOf(0)
const choose = (tab: string, name: string) =>
  page
    .getByRole('tab', { name: tab })
    .click()
    .then(() => press(name))
const status = (id: string) => page.locator(`#slide-${id}-status`).textContent()
const turnTo = (index: number) =>
  page.evaluate(index => {
    // Setting the index alone doesn't draw the page; `renderPage` has to follow.
    part.session.index = index
    part.renderPage()
  }, index)
const undo = () => page.evaluate(() => part.session.travelHistory(-1))

const shading = {
  direction: 'up' as const,
  stops: [0, 100].map(position => ({ position, color: '#000000', opacity: 9 })),
}

// Before all others: the catalogue is read once.
test('the catalogue of moving backgrounds is asked for when it shows, and again after a failure', async () => {
  await open({})
  await page.evaluate(() => {
    service.fails = true
  })
  // The picker is open by now, but on another tab, and that must not ask the service.
  expect(await page.evaluate(() => service.lists)).toBe(0)
  await page.getByRole('tab', { name: '动态背景' }).click()
  // The exact match shows that the technical beginning of the error, `Error invoking remote
  // method`, has been taken off.
  await page.getByText('无法读取在线背景。请联网后重试。', { exact: true }).waitFor()
  await page.evaluate(() => {
    service.fails = false
  })
  await press('重新加载背景')
  await press('自然风景')
  // Two of the three entries are of the kind `nature`. A kind without entries, as in the next
  // line, gets no button.
  await expect.poll(() => page.locator('#slide-motion-grid > button:visible').count()).toBe(2)
  expect(await page.getByRole('button', { name: '节日' }).count()).toBe(0)
  // The download ends without an error but leaves no file, so the page must keep its background.
  await press('海浪2 选用时下载')
  await page.getByText('找不到下载的背景文件。').waitFor()
  expect(await background()).toEqual({ theme: 'night' })
  await open({})
  await page.getByRole('tab', { name: '动态背景' }).click()
  // One failed reading and one repeated one; opening the picker anew takes the catalogue that is
  // already there.
  expect(await page.evaluate(() => service.lists)).toBe(2)
  // The next test chooses 海浪1, which is of the kind `general` and wouldn't show among 自然风景.
  await press('全部')
})

test('each choice takes the place of the one before, and leaves theme and shading alone', async () => {
  await open({ theme: 'green', backgroundGradient: shading })
  const kept = { theme: 'green', backgroundGradient: shading }
  await choose('图片', '竹林听雨')
  // Polled, because the picture has to be fetched before the page changes.
  await expect.poll(background).toEqual({ ...kept, backgroundImage: 'file', backgroundName: '竹林听雨' })
  expect(await page.getByRole('button', { name: '竹林听雨' }).getAttribute('aria-pressed')).toBe('true')
  await choose('动态背景', '海浪1 选用时下载')
  const motion = { backgroundImage: 'file', backgroundVideo: 'file', backgroundMotionId: 'm1', backgroundName: '海浪1' }
  await expect.poll(background).toEqual({ ...kept, ...motion })
  await page.getByText('动态背景已应用，可离线使用。').waitFor()
  // The button's name changes with the download, from 选用时下载 to 已下载.
  await page.getByRole('button', { name: '海浪1 已下载', pressed: true }).waitFor()
  await page.evaluate(() => {
    // A value set by script sends no event, so `input` is sent by hand. A colour field turns its
    // value into small letters, which is why the model holds `#ab12cd` while the label shows
    // capitals.
    const color = document.querySelector<HTMLInputElement>('#slide-background-custom-color')!
    color.value = '#AB12CD'
    color.dispatchEvent(new Event('input', { bubbles: true }))
  })
  // Picture, film, id and name of the moving background must all be gone.
  expect(await background()).toEqual({ ...kept, backgroundColor: '#ab12cd' })
  expect(await page.locator('#slide-background-file-name').textContent()).toBe('自定义颜色 · #AB12CD')
  expect(await status('motion')).toBe('')
  await press('还原内置背景')
  await expect.poll(background).toEqual(kept)
  expect(await page.locator('#slide-background-file-name').textContent()).toBe('墨绿')
  // One step back brings the colour again, so restoring is a single entry in the history.
  await undo()
  expect(await background()).toEqual({ ...kept, backgroundColor: '#ab12cd' })
  await page.locator('#slide-background-picker > summary').click()
  await choose('纯色', '暖白')
  // 暖白 is a theme and not a colour of its own: it replaces `green` and removes `backgroundColor`.
  await expect.poll(background).toEqual({ ...kept, theme: 'warm' })
})

test('a picture that comes late lands nowhere but on its own page, and leaves no message behind', async () => {
  await open({ title: '一' }, { title: '二' })
  const plain = { theme: 'night' }
  // Waits until the picture is really being read, so that what follows happens during the loading.
  const reading = () => page.getByText('正在读取背景图片…').waitFor()
  const release = () => page.evaluate(() => network.release())
  // No picture is disabled once the loading has ended. Without this wait, a check that nothing has
  // changed could pass before the picture arrives.
  const isIdle = () => expect.poll(() => page.locator('.slide-picture[aria-disabled]').count()).toBe(0)
  const hold = () => page.evaluate(() => network.hold())

  // First case: the operator turns to another page. The picture then lands on neither page, and
  // its message goes as well.
  await hold()
  await choose('图片', '蓝调时分')
  await reading()
  await turnTo(1)
  await release()
  await isIdle()
  expect([await backgroundOf(0), await backgroundOf(1)]).toEqual([plain, plain])
  expect(await status('image-background')).toBe('')

  // Second case: a step back while the picture loads. The title is changed first so that there is
  // something to take back.
  await turnTo(0)
  await page.evaluate(() => {
    const { session } = part
    session.change(() => Object.assign(session.slide()!, { title: '三' }))
  })
  await hold()
  await press('远谷霞光')
  await reading()
  await undo()
  await release()
  await isIdle()
  expect(await background()).toEqual(plain)
  expect(await status('image-background')).toBe('')

  // Third case: two choices in a row. Both pictures are let through together, and the later choice
  // must win.
  await hold()
  await press('潮声暮色')
  await press('琥珀烛光')
  await release()
  await page.getByText('图片背景已应用。').waitFor()
  await isIdle()
  expect(await background()).toMatchObject({ backgroundName: '琥珀烛光' })

  // A style that is pasted meanwhile brings a background of its own.
  const pressStyle = (id: string) =>
    page.evaluate(id => document.querySelector<HTMLElement>(`#slide-style-${id}`)!.click(), id)
  // The style is copied from the second page, which still has its plain background.
  await turnTo(1)
  expect(await status('image-background')).toBe('')
  await pressStyle('copy')
  await turnTo(0)
  await hold()
  await press('静谧深蓝')
  await pressStyle('paste')
  await release()
  await isIdle()
  // The pasted style has removed 琥珀烛光, and 静谧深蓝, which was still loading, must not come over it.
  expect(await background()).toEqual(plain)

  // So does a look that is taken back from all pages.
  await choose('纯色', '墨绿')
  // Gives 墨绿 to the second page too. Taking that back while 群山初晓 loads must leave the page as it
  // was before both.
  await pressStyle('all')
  await turnTo(1)
  await hold()
  await choose('图片', '群山初晓')
  await pressStyle('undo')
  await release()
  await isIdle()
  expect(await backgroundOf(1)).toEqual(plain)
  expect(await status('image-background')).toBe('')
})

test('a picture that comes while something runs waits, and ends no text that is being written', async () => {
  await open({})
  await page.evaluate(() => network.hold())
  await choose('图片', '香槟流纱')
  await page.evaluate(() => {
    const text = document.createElement('textarea')
    // Carries the class of the canvas's text field, so to the editor it looks like a text being
    // written.
    text.className = 'slide-canvas-text-editor'
    document.querySelector('#slide-editor-preview')!.after(text)
    const running = Promise.withResolvers<void>()
    Object.assign(window, { end: running.resolve })
    // Keeps the session busy until `end` is called, and puts the cursor into the text only then.
    void part.session.whileBusy(() => running.promise).then(() => text.focus())
    network.release()
  })
  // The picture's request has to be complete first; otherwise the unchanged background below could
  // simply mean that it is still on its way.
  await page.waitForFunction(() =>
    performance.getEntriesByType('resource').some(({ name }) => name.endsWith('silk.jpg')),
  )
  expect(await background()).toEqual({ theme: 'night' })
  await page.evaluate(() => Reflect.get(window, 'end')())
  await expect.poll(background).toMatchObject({ backgroundName: '香槟流纱' })
  // Applying the picture late must not take the cursor out of the text.
  expect(await page.evaluate(() => document.activeElement?.className)).toBe('slide-canvas-text-editor')
})

test('pictures are found by name and kind, and reached with the arrows as they are laid out', async () => {
  await open({})
  await page.getByRole('tab', { name: '图片' }).click()
  const search = page.getByRole('searchbox', { name: '搜索背景图片' })
  const shown = () => page.locator('#slide-background-grid > button:visible').count()
  const focused = () => page.evaluate(() => (document.activeElement as HTMLElement).title)
  expect(await shown()).toBe(17)
  await search.press('Enter')
  expect(await focused()).toBe('蓝调时分')
  // The computed style lists one width for each column, so the test holds at whatever width the
  // grid is laid out.
  const columns = await page
    .locator('#slide-background-grid')
    .evaluate(grid => getComputedStyle(grid).gridTemplateColumns.split(' ').length)
  await page.keyboard.press('ArrowDown')
  // From the first picture, one row down is the one whose index equals the number of columns.
  expect(await focused()).toBe(await page.locator('#slide-background-grid > button').nth(columns).getAttribute('title'))
  await page.keyboard.press('End')
  // Going right after End must not come round to the first picture, 蓝调时分.
  await page.keyboard.press('ArrowRight')
  expect(await focused()).toBe('暮紫微光')

  await search.fill('竹林')
  expect(await shown()).toBe(1)
  await search.fill('没有')
  await page.getByText('没有匹配的背景图片。').waitFor()
  // Escape works in steps: the first empties the search, the second closes the picker, and the
  // editor itself stays open.
  await search.press('Escape')
  expect(await shown()).toBe(17)
  await search.press('Escape')
  expect(await page.locator('#slide-background-picker').getAttribute('open')).toBeNull()
  expect(await page.locator('#slide-editor').isVisible()).toBe(true)
})

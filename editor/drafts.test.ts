/*
 * Drives the editor in a real browser page and checks that unsaved work outlives reloads, closed
 * windows and storage that fails. A test changes the document through the page's own fields or
 * through `part`, then reads the `editorDrafts` records, the recovery notice or the state shown
 * beside them. `restart` stands for the crash: it throws away what the page had in memory, so what
 * comes back must have been stored. Functions given to `page.evaluate` run in the browser and
 * can't see the variables of the test around them.
 */
import { beforeEach, expect, test } from 'vitest'
import type { EditorParts } from '../testing/editor-page.ts'
import { closeEditor, openPages, page, shareEditor } from '../testing/shared-editor.ts'

declare const part: EditorParts

shareEditor()
beforeEach(async () => {
  await closeEditor()
  await openPages([{ title: '人若渴了', body: '渴，是一份邀请' }])
})

const drafts = () =>
  page.evaluate(async () => (await part.storage.all('editorDrafts')) as { key: string; title: string }[])
/**
 * `dispatchEvent` returns false once a listener has called `preventDefault`, so false means that
 * the editor holds the window. The event is made by hand and closes nothing.
 */
const mayClose = () => page.evaluate(() => window.dispatchEvent(new Event('beforeunload', { cancelable: true })))
const offer = () => page.locator('.presentation-recovery-notice')

/** Until a draft has the new name. */
async function rename(title: string): Promise<void> {
  await page.locator('#slide-deck-title').fill(title)
  await expect.poll(async () => (await drafts()).some(draft => draft.title === title)).toBe(true)
}

async function restart(): Promise<void> {
  await page.reload()
  // The reload has thrown away `window.part`. As a string, the import reaches the browser as it is
  // written here, whatever the test runner does to imports in its own code.
  await page.evaluate("import('/part.js').then(part => { window.part = part })")
}

test('after a crash the newest draft comes back with its files and the outline, and goes on under its own key', async () => {
  await page.evaluate(async () => {
    const picture = new File(['picture'], 'lake.png', { type: 'image/png' })
    // An older draft that must lose to the one made below. It can be offered, since
    // `readDraftHead` asks only for key and time, but not opened: `readDraft` refuses a model
    // without pages.
    const draft = { key: 'editor:older', title: '旧的', updated: 5, model: { title: '旧的', slides: [] } }
    await part.storage.write(access => access.put('editorDrafts', draft.key, draft))
    part.edit([{ title: '一' }, { title: '二', backgroundImage: picture }])
    document.querySelector<HTMLTextAreaElement>('#slide-outline-points')!.value = '先读经'
  })
  await rename('主日')
  // The key is noted before the restart, to be compared with `recoveryKey` afterwards.
  const [stored] = (await drafts()).filter(({ title }) => title === '主日')

  await restart()
  await expect.poll(() => offer().textContent()).toContain('主日')
  await page.locator('.presentation-recovery').click()
  await expect.poll(() => page.locator('#slide-deck-title').inputValue()).toBe('主日')
  const found = await page.evaluate(async () => ({
    titles: part.session.model!.slides.map(({ title }) => title),
    picture: await part.session.model!.slides[1]!.backgroundImage!.text(),
    points: document.querySelector<HTMLTextAreaElement>('#slide-outline-points')!.value,
    key: part.session.recoveryKey,
  }))
  // The picture is compared by its contents, not only by its presence. The same key means that
  // further drafts replace this record instead of adding a second one.
  expect(found).toEqual({ titles: ['一', '二'], picture: 'picture', points: '先读经', key: stored?.key })

  // It counts as unsaved although nothing was touched since.
  await page.locator('#slide-editor-cancel').click()
  // This button can be clicked only if cancelling has asked first, which it does because `recover`
  // clears `initialSnapshot`.
  await page.locator('#slide-discard-editing').click()
  await expect.poll(() => offer().textContent()).toContain('旧的')
  expect((await drafts()).map(({ key }) => key)).toEqual(['editor:older'])
})

test('a text that is still being written on the canvas survives a crash', async () => {
  await openPages([{ title: '一' }])
  await page.getByRole('button', { name: '单击添加正文' }).click()
  await page.locator('.slide-canvas-text-editor').waitFor()
  await page.keyboard.type('渴，是一份邀请')
  // The text editor is still open here, so the draft must have taken the text from it without the
  // field being left.
  await expect.poll(drafts).toHaveLength(1)
  await restart()
  await page.locator('.presentation-recovery').click()
  await expect.poll(() => page.evaluate(() => part.session.slide()?.body)).toBe('渴，是一份邀请')
})

test('what was typed last survives a window that is closed at once', async () => {
  await page.evaluate(async () => {
    const picture = new File(['picture'], 'lake.png', { type: 'image/png' })
    part.edit([{ title: '一', backgroundImage: picture }])
    // The picture gets its hash first: a draft whose file is still on its way can't be kept while
    // the window closes.
    await part.storage.assetHash(picture)
  })
  await page.getByRole('button', { name: '单击添加正文' }).click()
  await page.locator('.slide-canvas-text-editor').fill('渴，是一份邀请')
  // As the shell asks a page whether it may be left.
  await page.evaluate(() => window.dispatchEvent(new Event('beforeunload')))
  // At the next start `takeLateDraft` moves what `keepLateDraft` has put aside to the other
  // drafts, and only then can it be offered.
  await restart()
  await page.locator('.presentation-recovery').click()
  await expect.poll(() => page.evaluate(() => part.session.slide()?.body)).toBe('渴，是一份邀请')
  expect(await page.evaluate(() => part.session.slide()!.backgroundImage!.text())).toBe('picture')
})

test('what was typed before the console held the window is not offered once the document is saved', async () => {
  await page.evaluate(async () => {
    const draft = { key: 'editor:older', title: '旧的', updated: 5, model: { title: '旧的', slides: [] } }
    await part.storage.write(access => access.put('editorDrafts', draft.key, draft))
  })
  await page.locator('#slide-deck-title').fill('主日')
  await page.evaluate(() => {
    // Cancelled before it is dispatched, as if the console had answered first. The listener in
    // `setupDrafts` sees `defaultPrevented` and keeps no late draft.
    const event = new Event('beforeunload', { cancelable: true })
    event.preventDefault()
    window.dispatchEvent(event)
  })
  await page.locator('#slide-editor-save').click()
  await expect.poll(() => page.locator('#slide-editor').isHidden()).toBe(true)
  await restart()
  // A late draft of the saved document would be newer than `updated: 5` and would be offered in
  // place of this one.
  await expect.poll(() => offer().textContent()).toContain('发现未保存的草稿：旧的')
})

test('a window stays open as long as closing it would lose what was typed', async () => {
  expect(await mayClose()).toBe(true)
  // From here on the late draft finds no room either, so the listener has to cancel the event.
  await page.route('**/storage', route => route.fulfill({ status: 500, json: { error: '磁盘已满。' } }))
  await page.locator('#slide-deck-title').fill('主日')
  expect(await mayClose()).toBe(false)
  // The question is already open, because the listener calls `requestClose` after it has cancelled
  // the event.
  await page.locator('#slide-discard-editing').click()
  expect(await mayClose()).toBe(true)
})

test('a window stays open also when its draft has found no room', async () => {
  await page.route('**/storage', route => route.fulfill({ status: 500, json: { error: '磁盘已满。' } }))
  await page.locator('#slide-deck-title').fill('主日')
  // Unlike in the test before, the usual save has already failed here. The draft must still count
  // as unsaved.
  await expect.poll(() => page.locator('#slide-draft-state').textContent()).toBe('草稿保存失败，请手动保存')
  expect(await mayClose()).toBe(false)
})

test('a draft that waits is put off by the next letter alone', async () => {
  const times = await page.evaluate(async () => {
    const { drafts } = part.session
    const { schedule } = drafts
    let times = 0
    // Counts the calls and passes them on, so that the draft waits as it would without the test.
    drafts.schedule = draft => {
      times += 1
      schedule(draft)
    }
    const field = document.querySelector<HTMLInputElement>('#slide-deck-title')!
    field.value = '主日'
    field.dispatchEvent(new InputEvent('input', { bubbles: true }))
    // What was typed becomes a step meanwhile.
    await new Promise(resolve => setTimeout(resolve, 1600))
    drafts.schedule = schedule
    return times
  })
  // A second call would come from the step, and would start the wait again although nothing more
  // was typed.
  expect(times).toBe(1)
})

test('somebody who types without a pause has a draft all the same', async () => {
  const isKept = await page.evaluate(async () => {
    const field = document.querySelector<HTMLInputElement>('#slide-deck-title')!
    const now = performance.now.bind(performance)
    for (let second = 0; second < 100; second += 1) {
      // The clock runs ahead by one more second in each round, while about 200 ms really pass: in
      // round 10 it reads some 12 s after the start. A long stretch of typing so fits into a short
      // test.
      performance.now = () => now() + second * 1000
      field.value += '字'
      part.session.captureCheckpoint()
      await new Promise(resolve => setTimeout(resolve, 200))
      if ((await part.storage.keys('editorDrafts')).length) return true
    }
    return false
  })
  // The replaced `now` is a property of the object itself; deleting it uncovers the browser's own
  // method again.
  await page.evaluate(() => Reflect.deleteProperty(performance, 'now'))
  expect(isKept).toBe(true)
})

test('a draft of a document that was saved since becomes a document of its own', async () => {
  await page.evaluate(async () => {
    // The stored revision is `second`, the open document's is `first`: `isOvertaken` finds them
    // different, and `recover` opens a copy.
    await part.storage.write(access => access.put('presentations', 'details:deck', { revision: 'second' }))
    part.edit([{ title: '一' }], { deckId: 'deck', revision: 'first', sourceHash: 'file' })
  })
  await rename('主日')
  await restart()
  await page.locator('.presentation-recovery').click()
  await expect.poll(() => page.locator('#slide-editor-heading').textContent()).toBe('复制文档')
  await page.locator('#slide-editor-save').click()
  await expect.poll(() => page.evaluate(() => part.scene.saved.length)).toBe(1)
  const saved = await page.evaluate(() => part.scene.saved[0]!.document)
  expect(saved).toMatchObject({ title: '主日' })
  // With any of these the saved document would still be tied to the one that has moved on.
  for (const name of ['deckId', 'revision', 'sourceHash']) expect(saved).not.toHaveProperty(name)
})

test('an editor that closes unchanged leaves no draft of what was taken back', async () => {
  // In one turn: a draft that had its second to be written would stay.
  await page.evaluate(() => {
    const field = document.querySelector<HTMLInputElement>('#slide-deck-title')!
    // The list is made before the loop starts, so its second entry is the original title and the
    // document ends as it began.
    for (const title of ['别的', field.value]) {
      field.value = title
      field.dispatchEvent(new Event('input', { bubbles: true }))
      part.session.captureCheckpoint()
    }
    document.querySelector<HTMLElement>('#slide-editor-cancel')!.click()
  })
  await expect.poll(() => page.locator('#slide-editor').isHidden()).toBe(true)
  // Longer than a draft waits.
  await page.waitForTimeout(1200)
  expect(await drafts()).toEqual([])
})

test('a draft that could not be kept is told of its own document alone', async () => {
  const state = page.locator('#slide-draft-state')
  // The requests fail without any answer, not with an error status as above.
  await page.route('**/storage', route => route.abort())
  await page.evaluate(() => {
    const { session } = part
    session.change(() => Object.assign(session.slide()!, { title: '别的' }))
    session.travelHistory(-1)
  })
  await expect.poll(() => state.textContent()).toBe('草稿保存失败，请手动保存')
  await page.evaluate(() => part.edit([{ title: '一' }]))
  expect(await state.textContent()).toBe('')
  // The failure had taken its place.
  expect(await page.locator('#slide-editor-heading').isVisible()).toBe(true)
})

test('a draft that an undo stores is told, also after one that found no room', async () => {
  const state = page.locator('#slide-draft-state')
  await page.route('**/storage', route => route.abort())
  await page.locator('#slide-deck-title').fill('主日')
  await expect.poll(() => state.textContent()).toBe('草稿保存失败，请手动保存')
  await page.unroute('**/storage')
  await page.locator('#slide-edit-undo').click()
  await expect.poll(() => state.textContent()).toBe('草稿已自动保存')
})

test('a change of language waits for the draft, and is refused while something runs', async () => {
  await page.locator('#slide-deck-title').fill('主日')
  const refusal = await page.evaluate(async () => {
    const [save] = globalThis.__languangLocale!.beforeReload
    let refusal = ''
    await part.session.whileBusy(async () => {
      // If `save` were not refused, `String` would turn its result into `undefined`, and the
      // comparison below would show it.
      refusal = await Promise.resolve(save!()).then(String, error => error.message)
    })
    await save!()
    return refusal
  })
  expect(refusal).toBe('请等待当前操作完成后再切换语言。')
  // Read at once, without polling: `save` may resolve only when the draft is stored.
  expect(await drafts()).toMatchObject([{ title: '主日' }])
})

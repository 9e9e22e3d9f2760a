// What the operator does with a chosen passage: theme passage, translations, edited copy and appearance.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { ScriptureFrame, ScriptureTranslation } from '../common/frames/scripture.ts'
import type { PartPage } from '../testing/browser.ts'
import type * as consoleEntry from '../testing/console-entry.ts'
import { openConsole } from '../testing/console-page.ts'
import { serveTexts } from '../testing/texts.ts'

/**
 * These two names exist as globals of the browser page, not in the test process. They may be used
 * just inside callbacks given to `page.evaluate`, which run over there; the declarations satisfy
 * the type checker and create nothing.
 */
declare const part: typeof consoleEntry
declare const sent: { frame: ScriptureFrame; onPublished(): void }[]

/**
 * Answers the page's requests for edition texts, unless `broken` holds the request back.
 */
const texts = serveTexts()
/** Editions whose text cannot be read at the moment. */
const broken = new Set<string>()
let opened: PartPage
let page: Page

beforeAll(async () => {
  opened = await openConsole({
    preferences: { 'hanxing-console-mode-v1': '"bible"' },
    // The set is read anew at each request, so a test can break an edition and mend it again while
    // the page stays open. Matching is by substring of the URL: with 'nkrv' in the set, every
    // request whose URL contains those letters gets undefined in place of a text.
    handle: request => ([...broken].some(id => request.url.includes(id)) ? undefined : texts(request)),
  })
  page = opened.page
  // In place of screens: every frame is published and confirmed at once.
  await page.evaluate(() => {
    // Placed on the window so that later callbacks can reach the list by its bare name. It is
    // never emptied, so counts run on from test to test.
    Object.assign(window, { sent: [] })
    part.screens.send = async (frame, onPublished = () => {}) => {
      sent.push({ frame: frame as ScriptureFrame, onPublished })
      part.screens.publish(frame)
      onPublished()
      return { confirmed: 1, expected: 1, message: '', missing: [], frameId: '' }
    }
  })
})
// One page serves all tests, so preferences, sent frames and the live state carry over. This
// lookup resets the passage alone, which is why tests undo their other changes at the end.
beforeEach(() => follow('约 3:16-17'))
// Page errors gather over the whole run and are checked once, so a failure here may stem from any
// test above.
afterAll(() => expect(opened.errors).toEqual([]))

async function follow(text: string): Promise<void> {
  await page.fill('#search', text)
  await page.press('#search', 'Enter')
}

const caption = () => page.textContent('#preview-caption')
/**
 * A key that was never stored reads as null, because the text 'null' is parsed in its place.
 */
const preference = (key: string) => page.evaluate(key => JSON.parse(part.localState.getItem(key) ?? 'null'), key)
const previewed = () => page.evaluate(() => part.scripturePreviewState()!)
const lastSent = () => page.evaluate(() => ({ count: sent.length, frame: sent.at(-1)?.frame }))

/** Lets the next save of the preference fail as a full disk would. */
const refuseSave = (refused: string) =>
  page.evaluate(refused => {
    const { save } = window.localPreferences
    // The wrapper takes itself off before it reports the failure, so exactly one save of the
    // refused key fails. Saves of other keys pass through and do not use it up.
    window.localPreferences.save = (key, value) => {
      if (key !== refused) return save(key, value)
      window.localPreferences.save = save
      return { ok: false, name: 'StorageError', error: '磁盘已满。' }
    }
  }, refused)

test('the preview stays as it is when the live passage is looked up again', async () => {
  await page.evaluate(() => {
    // The scroll of 0.4 serves as a marker: a preview built afresh by the lookup would show up as
    // a difference from `before`.
    part.screens.publish({ ...part.scripturePreviewState()!, scroll: 0.4 })
    part.outputState.sceneRecord = { active: true, ppt: null }
  })
  const before = await previewed()
  expect(before.scroll).toBe(0.4)
  await follow('约 3:16-17')
  expect(await previewed()).toEqual(before)
  // Ends the active scene again, since the next test expects Alt+T to send the passage.
  await page.evaluate(() => {
    part.outputState.sceneRecord = { active: false, ppt: null }
  })
})

test('Alt+T brings the theme passage back where the screens left it, but never out of a field', async () => {
  await page.keyboard.press('Alt+t')
  await page.getByText('设为主题经文').click()
  await follow('诗 23')
  // The theme is John 3:16–17 by now. Refusing the save for Psalm 23 must leave that earlier theme
  // in place, which the title of the first sent frame confirms below.
  await refuseSave('hanxing-sermon-topic-v1')
  await page.getByText('设为主题经文').click()
  expect(await page.textContent('#search-feedback')).toBe('主题经文保存失败，请重试。')

  // With the focus in the search field the shortcut must send nothing. The count can be 0 here
  // because the test before published its frame directly and did not go through `send`.
  await page.focus('#search')
  await page.keyboard.press('Alt+t')
  expect(await lastSent()).toMatchObject({ count: 0 })
  await page.focus('#push')
  await page.keyboard.press('Alt+t')
  expect((await lastSent()).frame).toMatchObject({ title: '约翰福音 3:16–17', scroll: 0, groups: [[{}, {}]] })

  await page.evaluate(() => {
    // Inside this callback `sent` is the frame held by the output state and hides the global list
    // of the same name. It is read before the black frame is published, then stored with a scroll
    // of 0.4, which the next Alt+T has to bring back.
    const { sent } = part.outputState
    part.localState.setItem('hanxing-live-v1', JSON.stringify({ ...sent, scroll: 0.4 }))
    part.screens.publish({ kind: 'black' })
  })
  await page.keyboard.press('Alt+t')
  expect(await lastSent()).toMatchObject({ count: 2, frame: { scroll: 0.4 } })
  await page.evaluate(() => {
    // With the scene active and the theme on the screens, another press adds nothing, so the count
    // stays at 2. Once the record says `ended`, the same stored frame no longer counts as being
    // on, and the press sends a third time.
    part.outputState.sceneRecord = { active: true, ppt: null }
  })
  await page.keyboard.press('Alt+t')
  expect((await lastSent()).count, 'it is on already').toBe(2)
  // A session that has ended leaves its last frame stored.
  await page.evaluate(() => {
    part.outputState.sceneRecord = { active: false, ppt: null, ended: true }
  })
  await page.keyboard.press('Alt+t')
  expect((await lastSent()).count).toBe(3)
})

test('the theme passage’s button has the focus again once the screens have followed', async () => {
  await page.evaluate(() => {
    const { send } = part.screens
    // Replaces `send` for one call: it puts the earlier function back first, waits, notes which
    // element has the focus, and then passes the content on. Holding the send open gives the test
    // time to look at the button while it is disabled.
    part.screens.send = async (...content) => {
      part.screens.send = send
      // Only a painted page takes the focus from a disabled button.
      const button = document.querySelector<HTMLButtonElement>('#sermon-topic-show')!
      // The timeout set within the animation frame runs after that frame's work, so awaiting this
      // lets the browser paint in between.
      const painted = () => new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)))
      while (!button.disabled) await painted()
      await painted()
      document.body.dataset.focused = document.activeElement?.id
      return send(...content)
    }
    part.screens.publish({ kind: 'black' })
    part.setMonitorCollapsed(false)
  })
  await page.press('#sermon-topic-show', 'Enter')
  // An empty id means the focus has fallen back to the body, so the button really lost it. Until
  // the wrapper has written the attribute the poll reads null, which does not pass for the empty
  // string.
  await expect.poll(() => page.getAttribute('body', 'data-focused')).toBe('')
  await expect.poll(() => page.evaluate(() => document.activeElement?.id)).toBe('sermon-topic-show')
  await page.evaluate(() => part.setMonitorCollapsed(true))
})

const openTranslations = () => page.click('#scripture-versions')
const apply = () => page.click('#scripture-version-apply')
const choice = 'hanxing-scripture-comparison-v1'

test('a translation stands beside every passage from now on, and after none is left alone again', async () => {
  await openTranslations()
  await page.getByLabel('英文 · WEB').check()
  await page.getByText('左右并排').click()
  await apply()
  await page.getByText('译本（2 种）').waitFor()
  expect(await preference(choice)).toEqual({ ids: ['niv'], layout: 'columns' })
  // Revelation 12:18 lies at 12018 on the common numbering. The WEB edition's 13:1 covers 12018 to
  // 13001 there, so that verse is the one found beside it, although its chapter differs.
  await follow('启 12:18')
  expect((await previewed()).scriptureTranslations).toMatchObject([
    { version: 'niv', groups: [[{ id: 'REV', chapter: 13, number: 1 }]] },
  ])
  // Where a passage itself is in that language, the console's own stands beside it.
  await page.evaluate(() => {
    // Turns the comparison round: the translation's own verse becomes the previewed passage. Its
    // span from 12018 to 13001 now meets two verses of the Chinese edition, 12:18 and 13:1, hence
    // the two cells expected below.
    const [{ version, groups }] = part.scripturePreviewState()!.scriptureTranslations as [ScriptureTranslation]
    part.panelState.preview.snapshot = { bibleVersion: version, groups }
  })
  expect((await previewed()).scriptureTranslations).toMatchObject([
    { version: 'cuvs', groups: [[{ chapter: 12 }, { chapter: 13 }]] },
  ])
  await follow('约 3:16-17')

  await openTranslations()
  await page.getByLabel('英文 · WEB').uncheck()
  await apply()
  // Removing the last translation empties the ids but keeps the chosen layout. The saving is
  // polled for, as the click can return before it is done.
  await expect.poll(() => preference(choice)).toEqual({ ids: [], layout: 'columns' })
  expect((await previewed()).scriptureTranslations).toEqual([])
})

test('an edition that cannot be read is named, and nothing is applied', async () => {
  broken.add('nkrv')
  await openTranslations()
  await page.getByLabel('韩文 · KRV').check()
  await apply()
  const status = page.locator('#scripture-version-status[data-feedback="error"]')
  await expect.poll(() => status.textContent()).toBe('无法读取译本「韩文 · KRV」，请重试。')
  expect((await previewed()).scriptureTranslations).toEqual([])
  // The box is still ticked after the failure, so once the text can be read again a second press
  // of apply is enough.
  broken.clear()
  await apply()
  await page.getByText('译本（2 种）').waitFor()
  await openTranslations()
  await page.getByLabel('韩文 · KRV').uncheck()
  await apply()
  await page.locator('#scripture-versions[aria-pressed="false"]').waitFor()
})

test('a translation counts once it is applied, also when the passage is sent before its text has been read', async () => {
  await openTranslations()
  await page.getByLabel('英文 · WEB').check()
  // All three steps run in one synchronous callback, so no awaited load can finish between them.
  // The push therefore meets a choice that is applied but not yet settled, and the sent frame must
  // still carry the translation.
  await page.evaluate(() => {
    document.querySelector<HTMLElement>('#scripture-version-apply')!.click()
    // A press beside the panel closes it.
    document.querySelector<HTMLElement>('#scripture-version-panel')!.hidePopover()
    document.querySelector<HTMLElement>('#push')!.click()
  })
  await expect.poll(async () => (await lastSent()).frame?.scriptureTranslations).toMatchObject([{ version: 'niv' }])
  await page.getByText('译本（2 种）').waitFor()
  await openTranslations()
  await page.getByLabel('英文 · WEB').uncheck()
  await apply()
  await page.locator('#scripture-versions[aria-pressed="false"]').waitFor()
})

test('passages that are added while a push still loads its translations stay', async () => {
  await openTranslations()
  await page.getByLabel('英文 · WEB').check()
  const { count } = await lastSent()
  const added = await page.evaluate(() => {
    const { start } = part.panelState.selection!
    // Two separate ranges of one verse each: the start of the passage and the verse three places
    // further on.
    const draft = [start.index, start.index + 3].map(index => ({ from: index, to: index }))
    part.saveSameScreenDraft(draft)
    part.updatePreview(draft)
    part.drawNow()
    document.querySelector<HTMLElement>('#scripture-version-apply')!.click()
    document.querySelector<HTMLElement>('#push')!.click()
    // Added after the push has begun. If the finished push cleared or restored the draft, this
    // range would be missing from the comparison with `added` below.
    part.saveSameScreenDraft([...draft, { from: 1, to: 1 }])
    return part.panelState.sameScreenDraft
  })
  await expect
    .poll(lastSent)
    .toMatchObject({ count: count + 1, frame: { scriptureTranslations: [{ version: 'niv' }] } })
  expect(await page.evaluate(() => part.panelState.sameScreenDraft)).toEqual(added)
  await page.evaluate(() => part.saveSameScreenDraft([]))
  await openTranslations()
  await page.getByLabel('英文 · WEB').uncheck()
  await apply()
  await page.locator('#scripture-versions[aria-pressed="false"]').waitFor()
})

test('for a passage of another edition the choice changes this preview alone', async () => {
  const before = await preference(choice)
  await page.evaluate(async () => {
    const { resolveScriptureSnapshot, drawNow } = part
    part.panelState.preview.snapshot = await resolveScriptureSnapshot({
      groups: [
        [{ ...part.panelState.selection!.start, bibleVersion: 'niv', text: 'For God so loved', language: 'en' }],
      ],
      bibleVersion: 'niv',
      scriptureRevision: 'niv:0',
    })
    drawNow()
  })
  await openTranslations()
  expect(await page.textContent('#scripture-version-note')).toBe('更改译本仅用于当前预览。')
  expect(await page.textContent('#scripture-version-primary')).toBe('英文 · WEB')
  await page.getByLabel('简体中文 · 和合本').check()
  await apply()
  await page.getByText('译本（2 种）').waitFor()
  // The tick was for this preview, so the stored choice must equal the one read at the start, and
  // the next lookup shows no translation.
  expect(await preference(choice)).toEqual(before)
  await follow('约 3:16-17')
  expect((await previewed()).scriptureTranslations).toEqual([])
})

test('other words for this one time: kept as typed, never blank, and the edition stays as it is', async () => {
  const text = await page.evaluate(() => part.panelState.selection!.start.text)
  await page.click('#scripture-edit')
  const fields = page.locator('#scripture-edit-dialog textarea')
  expect(await fields.first().inputValue()).toBe(text)
  await page.keyboard.press('Escape')
  await expect.poll(() => page.isVisible('#scripture-edit-dialog')).toBe(false)
  await page.click('#scripture-edit')
  await fields.first().fill('\n 神爱世人 \n')
  // After a change Escape must not throw the typed words away, however often it is pressed; the
  // fields are used again right below.
  for (let press = 0; press < 3; press++) await page.keyboard.press('Escape')
  await fields.last().fill('  ')
  await page.getByText('应用到预览').last().click()
  expect(await page.isVisible('#scripture-edit-dialog')).toBe(true)
  await fields.last().fill('第二节')
  await page.getByText('应用到预览').last().click()
  // Line breaks at the ends are dropped while the typed spaces stay: '\n 神爱世人 \n' becomes ' 神爱世人
  // '.
  expect(await previewed()).toMatchObject({
    groups: [[{ text: ' 神爱世人 ' }, { text: '第二节' }]],
    manualEditId: expect.any(String),
  })
  expect(await caption()).toContain('约翰福音 3:16–17')
  await page.evaluate(() => {
    part.openScreen()
    part.screens.publish(part.scripturePreviewState()!)
  })
  expect(await page.evaluate(() => part.matchesLive())).toBe(true)
  // Looking the passage up again discards the edited copy: the text is the edition's once more, so
  // the preview no longer matches what is live.
  await follow('约 3:16-17')
  expect(await page.evaluate(() => [part.matchesLive(), part.panelState.selection!.start.text])).toEqual([false, text])
})

const appearance = 'hanxing-scripture-appearance-v1'

test('the appearance is saved for every passage to come; the default leaves no style behind', async () => {
  const save = () => page.getByText('保存到预览').click()
  await page.click('#text-appearance')
  await save()
  expect(await preference(appearance)).toEqual({ scriptureStyle: null, scriptureVerseLayout: 'per-verse' })

  await page.click('#text-appearance')
  await page.getByText('连续排版', { exact: true }).click()
  expect(await page.locator('.text-appearance-sample .scripture-continuous').count()).toBe(1)
  await page.getByText('深海蓝').click()
  // The first save fails and its message appears in the dialog. The second succeeds without
  // choosing anew, so the choices have survived the failure.
  await refuseSave(appearance)
  await save()
  expect(await page.textContent('#scripture-appearance-status')).toBe('磁盘已满。')
  await save()
  const chosen = { scriptureStyle: { background: '#13243a' }, scriptureVerseLayout: 'continuous' }
  expect([await preference(appearance), await previewed()]).toMatchObject([chosen, chosen])

  await page.click('#text-appearance')
  // No save follows: restoring acts on the preview at once, and the style returns to null rather
  // than to an empty object.
  await page.getByText('恢复原有外观').click()
  expect(await previewed()).toMatchObject({ scriptureStyle: null, scriptureVerseLayout: 'per-verse' })
})

/*
 * Runs the translation runtime in a real browser page, since it works on the document, the storage
 * and the languages of the browser; only the joining of lists is tested without one. The early
 * tests switch the language in place and compare texts and markup. The later ones go through the
 * console's control, where a change ends in a reload: that wipes the module, the registered saves
 * and the log, so the test has to import and set up everything again.
 */
import { expect, test } from 'vitest'
import { openPart } from '../testing/browser.ts'
import { speak, speakInPage } from '../testing/language.ts'
import { joinList } from './i18n.ts'

type Runtime = typeof import('./i18n.ts')
/**
 * Exists only in the browser page. The declaration gives types to the functions that are sent
 * there; used in the test itself it would be undefined.
 */
declare const part: Runtime

test('texts are looked up, keep their outer white space and take their values once', async () => {
  const { page, close } = await openPart('common/i18n.ts')
  const read = (language: string, key: unknown, values?: unknown[]) =>
    page.evaluate(
      ({ language, key, values }) => {
        // The language is set directly on the shared state, so one page serves all rows without a
        // reload.
        globalThis.__languangLocale!.language = language as 'en'
        return part.t(key as string, values)
      },
      { language, key, values },
    )
  await page.evaluate(speakInPage('zh-CN'))
  // The cases cover the edges of the lookup: a missing value leaves {1} standing, an unknown key
  // comes back unchanged, and undefined gives an empty text. 'constructor' would find an inherited
  // function if the table were read without an own-property check.
  for (const [language, key, values, expected] of [
    ['zh-CN', '共 {0} 个文件', [3], '共 3 个文件'],
    ['en', '共 {0} 个文件', [3], '3 files total'],
    ['en', '  取消\n', undefined, '  Cancel\n'],
    ['en', ' · 第 {0} 步', [2], ' · Step 2'],
    ['en', '溢出 · ', undefined, 'Overflow · '],
    ['ko', '显示 {0} / {1} 项', [5, 80], '80개 중 5개 표시'],
    ['en', '显示 {0} / {1} 项', [5], 'Showing 5 of {1} items'],
    // A value is content: nothing in it is interpreted or filled.
    ['en', '将从「{0}」移除《{1}》。', ['{1} $&', '取消'], '“取消” will be removed from “{1} $&”.'],
    ['ko', '没有这一行', undefined, '没有这一行'],
    ['en', 'constructor', undefined, 'constructor'],
    ['en', undefined, undefined, ''],
  ] as const) {
    expect(await read(language, key, values && [...values])).toBe(expected)
  }
  await close()
})

test('a page starts in the saved language; marked and unknown texts stay', async () => {
  const html = `
    <h1 title="取消"> 保存 <b>关闭</b></h1><img alt="取消"><input placeholder="界面语言" value="取消">
    <select><option label="英文">韩文</option></select>
    <p translate="no" title="取消">取消<i>取消</i></p><script>/* 取消 */</script><q>我的文件</q>`
  const start = async (saved: string | null) => {
    const { page, close } = await openPart('common/i18n.ts', { html })
    const started = await page.evaluate(async saved => {
      await part.initializeI18n({ getItem: key => (key === 'hanxing-ui-language-v1' ? saved : null) })
      const { lang, style } = document.documentElement
      // The hint is a CSS string, so the quotation marks are part of the value that is expected
      // below.
      return { lang, body: document.body.innerHTML.trim(), hint: style.getPropertyValue('--ui-body-placeholder') }
    }, saved)
    await close()
    return started
  }
  const english = await start('en')
  expect(english.lang).toBe('en')
  expect(english.hint).toBe('"Type the text, then select words to format them"')
  // The placeholder changes but the value of the input does not, as that is content. 我的文件 has no
  // row and stays too.
  expect(
    english.body,
  ).toBe(`<h1 title="Cancel"> Save <b>Close</b></h1><img alt="Cancel"><input placeholder="Interface language" value="取消">
    <select><option label="English">Korean</option></select>
    <p translate="no" title="取消">取消<i>取消</i></p><script>/* 取消 */</script><q>我的文件</q>`)
  // An unknown saved language falls back to simplified Chinese, which leaves the markup as it was.
  expect(await start('fr')).toEqual({ lang: 'zh-CN', body: html.trim(), hint: '"输入正文，选中文字后可设置格式"' })
})

test('a template is translated before its values go in', async () => {
  const { page, close } = await openPart('common/i18n.ts', { init: speakInPage('en') })
  // The text around the two values is looked up as one row, 显示 {0} / {1} 项. The values go in
  // afterwards, so 取消 inside one stays Chinese and <b> stays markup; null adds nothing.
  expect(
    await page.evaluate(
      () =>
        part.uiHTML`<p title="取消">显示 ${'$& 取消'} / ${'<b>9</b>'} 项</p><button ${'disabled'} ${''} class="${'a b'}">取消</button>${null}`,
    ),
  ).toBe('<p title="Cancel">Showing $& 取消 of <b>9</b> items</p><button disabled  class="a b">Cancel</button>')
  // Called with a plain string, the function still respects translate="no".
  expect(await page.evaluate(() => part.uiHTML('<i translate="no">取消</i>取消<i>取消</i>'))).toBe(
    '<i translate="no">取消</i>取消<i>Cancel</i>',
  )
  await close()
})

test('the entries of a list are parted by the signs of the language', () => {
  const lists = (['zh-TW', 'en'] as const).map(language => {
    speak(language)
    // An entry that reads {0} survives, because the placeholders are removed from the sign before
    // the entries are joined.
    return [joinList(['大厅', 'Stage', '{0}']), joinList(['a', 'b'], { sign: '；' })]
  })
  expect(lists).toEqual([
    ['大厅、Stage、{0}', 'a；b'],
    ['大厅, Stage, {0}', 'a; b'],
  ])
})

test('a failure shows a text that the user can read', async () => {
  const { page, close } = await openPart('common/i18n.ts')
  // Electron wraps the error of a failed call to the main process in this form; the user should
  // see only the text behind it.
  const remote = (text: string) => `Error invoking remote method 'presentation:control': Error: ${text}`
  // Chinese without a row is useless to an English reader and gives way to the general text, while
  // a traditional Chinese reader gets it as it is. A message in another script, such as 'disk I/O
  // error', is kept in any case.
  for (const [language, message, expected] of [
    ['zh-CN', remote('原生放映需要 Windows 版。'), '原生放映需要 Windows 版。'],
    ['zh-TW', '没有这一行', '没有这一行'],
    ['en', remote('没有这一行'), 'Something went wrong. Please try again.'],
    ['en', remote('操作失败，请重试。'), 'Something went wrong. Please try again.'],
    ['en', remote('取消').replace('Error: ', 'StorageError: '), 'Cancel'],
    ['ko', 'disk I/O error', 'disk I/O error'],
    // Nothing that a user could do anything about.
    ['zh-CN', remote('无效的备播请求。'), '操作失败，请重试。'],
    ['ko', '', '작업하지 못했습니다. 다시 시도하세요.'],
  ]) {
    await page.evaluate(speakInPage(language!))
    expect(await page.evaluate(text => part.interfaceErrorMessage(new Error(text)), message)).toBe(expected)
  }
  expect(await page.evaluate(() => part.interfaceErrorMessage(undefined, 'x'))).toBe('x')
  await page.evaluate(speakInPage('en'))
  // The sentence is English and only the name in it is Chinese, so it must not be taken for an
  // untranslated text.
  const named = '晨光颂 has no lyrics.'
  expect(await page.evaluate(text => part.namedErrorMessage(new Error(text)), named)).toBe(named)
  await close()
})

test('a fault of the program is reported beside its text, and a failure that its user has words for is not', async () => {
  const { page, close } = await openPart('common/i18n.ts')
  const told: string[] = []
  // Listens before the errors are made, or their reports would be missed.
  page.on('console', message => told.push(message.text()))
  await page.evaluate(() => {
    for (const error of [
      new Error('无法读取文件。'),
      new DOMException('', 'NotReadableError'),
      new TypeError('a fault'),
    ]) {
      part.interfaceErrorMessage(error)
    }
    // Console messages reach the test later but in order. Once this one has arrived, any earlier
    // report has too, and the exact comparison proves that there was just one.
    console.error('the last')
  })
  await expect.poll(() => told.at(-1)).toBe('the last')
  expect(told).toEqual([expect.stringContaining('TypeError: a fault'), 'the last'])
  await close()
})

/**
 * The two places where the switcher puts its elements: the offer before the details, the button
 * before the fieldset.
 */
const settings = '<details id="console-settings"><fieldset id="console-appearance"></fieldset></details>'

// The first language of the system that the program has decides: for fr, zh-HK it is traditional
// Chinese. With zh-CN first it equals the language in use, and with fr alone there is none, so
// neither gets an offer.
test.each([
  [['ko-KR', 'en-US'], '한국어'],
  [['fr', 'zh-HK'], '繁體中文'],
  [['en-GB', 'ko'], 'English'],
  [['zh-CN', 'en'], undefined],
  [['fr'], undefined],
])('a first start on a system that speaks %s offers %s, until a language was chosen', async (languages, name) => {
  const { page, close } = await openPart('common/i18n.ts', {
    html: settings,
    init: `Object.defineProperty(navigator, 'languages', { value: ${JSON.stringify(languages)} })`,
  })
  const start = () =>
    page.evaluate(`import('/part.js').then(async part => {
      await part.initializeI18n(localStorage)
      part.setupLanguageSwitcher(localStorage)
    })`)
  await start()
  const offer = page.locator('#ui-language-offer')
  expect(await offer.allInnerTexts()).toEqual(name ? [name] : [])
  if (name) {
    // The wait for the load begins before the click; begun afterwards, it could miss a quick
    // reload.
    await Promise.all([page.waitForEvent('load'), offer.click()])
    await start()
    expect(await offer.count()).toBe(0)
    expect(await page.evaluate(() => document.documentElement.lang)).not.toBe('zh-CN')
  }
  await close()
})

test('the language changes only after all work is saved', async () => {
  // The details are open here because the button inside must be visible to be clicked.
  const { page, close } = await openPart('common/i18n.ts', {
    html: settings.replace('<details', '<details open'),
  })
  const setUp = () =>
    page.evaluate(async () => {
      const log: string[] = []
      Object.assign(window, { log })
      await part.initializeI18n(localStorage)
      part.setupLanguageSwitcher(localStorage)
      // The first save takes 20 ms and the second none, so the order in the log shows that they
      // are awaited one after the other.
      part.registerLanguageSave(async () => {
        await new Promise(resolve => setTimeout(resolve, 20))
        log.push('first')
      })
      part.registerLanguageSave(() => {
        log.push('second')
        if (document.body.dataset.refuse) throw new Error(document.body.dataset.refuse)
      })
      // Registering returns the function that takes the save back. It is called at once, so
      // 'removed' must never appear in the log.
      part.registerLanguageSave(() => void log.push('removed'))()
    })
  const choose = async (language: string) => {
    await page.click('#ui-language-button')
    await page.selectOption('#ui-language-select', language)
    await page.click('#ui-language-apply')
  }
  const log = () => page.evaluate(() => Reflect.get(window, 'log'))
  const feedback = page.locator('#ui-language-feedback')
  await setUp()
  expect(await page.locator('#ui-language-select option').allInnerTexts()).toEqual([
    '简体中文',
    '繁體中文',
    'English',
    '한국어',
  ])

  // Choosing the language in use closes the dialog and removes the offer, without a reload.
  await choose('zh-CN')
  await expect.poll(() => page.locator('#ui-language-dialog').isVisible()).toBe(false)
  expect(await page.locator('#ui-language-offer').count()).toBe(0)

  await page.evaluate(() => document.body.classList.add('scene-active'))
  await choose('en')
  expect(await feedback.innerText()).toBe('请先结束现场或暂停播放，再切换语言。')
  // The refusal comes before any save has run.
  expect(await log()).toEqual([])
  // The modal dialog stays open after a refusal and would block the button that `choose` clicks
  // next.
  await page.click('#ui-language-cancel')

  await page.evaluate(() => {
    document.body.classList.remove('scene-active')
    document.body.dataset.refuse = '请先保存修改。'
  })
  await choose('en')
  await expect.poll(() => feedback.innerText()).toBe('请先保存修改。')
  expect(await log()).toEqual(['first', 'second'])
  // A save that fails stops the change before the new language is stored.
  expect(await page.evaluate(() => localStorage.getItem('hanxing-ui-language-v1'))).toBe('zh-CN')

  // The film counts as playing as soon as play() is called, even without a source. Being hidden
  // from assistive technology, it must not hold up the change. The dialog is still open from the
  // refused attempt, so applying again is enough.
  await page.evaluate(() => {
    delete document.body.dataset.refuse
    const wallpaper = document.createElement('video')
    wallpaper.ariaHidden = 'true'
    document.body.append(wallpaper)
    void wallpaper.play()
  })
  await Promise.all([page.waitForEvent('load'), page.click('#ui-language-apply')])
  // The reload took `part` with it, and the functions of `setUp` need it.
  await page.evaluate("import('/part.js').then(part => { window.part = part })")
  await setUp()
  expect(await page.locator('#ui-language-button').innerText()).toBe('Interface language')
  await page.click('#ui-language-button')
  expect(await page.inputValue('#ui-language-select')).toBe('en')
  expect(await page.locator('#ui-language-select option').last().innerText()).toBe('Korean · 한국어')
  await close()
})

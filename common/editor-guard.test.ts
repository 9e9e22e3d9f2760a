/*
 * Drives the editor guard with key presses and clicks in a browser page. The module is opened
 * once; before each test the page gets a new form and a new guard, whose callbacks only append to
 * `data-done` on the body. That text grows until the next test empties it, so an expected value
 * lists everything since the test began.
 */
import type { Page } from 'playwright-core'
import { beforeAll, beforeEach, expect, test } from 'vitest'
import { openPart } from '../testing/browser.ts'
import type * as editorGuard from './editor-guard.ts'

/**
 * Globals of the browser page: only the functions handed to `page.evaluate` can reach them.
 */
declare const part: typeof editorGuard
declare let isBusy: boolean
declare let guard: editorGuard.EditorGuard

let page: Page

beforeAll(async () => {
  page = (await openPart('common/editor-guard.ts')).page
})

beforeEach(() =>
  page.evaluate(() => {
    document.body.dataset.done = ''
    document.body.innerHTML = `<section id="panel"><form><input id="task-name" value="Five minutes" required>
      <input id="task-sound" type="checkbox"><input id="task-file" type="file"><input id="other">
      <span data-stand-in><input id="task-time-picker"></span>
      <button id="task-list" type="button" aria-expanded="true">List</button>
      <button id="task-cancel" type="button">Cancel</button></form></section>`
    const form = document.querySelector('form')!
    const log = (entry: string) => {
      document.body.dataset.done += `${entry};`
    }
    form.addEventListener('submit', event => {
      event.preventDefault()
      log('save')
    })
    // Stands on the window, so that a later `isBusy = true` reaches the guard through its `busy`
    // callback.
    Object.assign(window, { isBusy: false })
    const made = part.createEditorGuard({
      panel: document.querySelector('#panel')!,
      form,
      prefix: 'task',
      close: () => log('close'),
      busy: () => isBusy,
    })
    Object.assign(window, { guard: made })
  }),
)

const done = () => page.getAttribute('body', 'data-done')
const asks = () => page.isVisible('#task-keep-editing')

test('Escape closes an unchanged editor at once, and asks when something changed', async () => {
  const file = { name: 'a.mp3', mimeType: 'audio/mpeg', buffer: Buffer.from('a') }
  await page.fill('#task-name', 'Ten')
  await page.fill('#task-name', 'Five minutes')
  await page.fill('#other', 'not the editor’s')
  await page.fill('#task-time-picker', 'filled by a widget')
  await page.press('#task-name', 'Escape')
  expect([await done(), await asks()]).toEqual(['close;', false])

  await page.setInputFiles('#task-file', file)
  // It ends the work of an input method first.
  await page.dispatchEvent('#task-name', 'keydown', { key: 'Escape', isComposing: true })
  // While the list is expanded, Escape is left to it, so the chosen file raises no question yet.
  await page.press('#task-list', 'Escape')
  expect(await asks()).toBe(false)
  await page.press('#task-name', 'Escape')
  expect(await asks()).toBe(true)
  await page.click('#task-keep-editing')
  expect(await page.evaluate(() => document.activeElement?.id)).toBe('task-cancel')

  // Makes the chosen file part of the unchanged state, so only the checkbox counts from here.
  await page.evaluate(() => guard.reset())
  await page.check('#task-sound')
  await page.press('#task-name', 'Escape')
  await page.evaluate(() => {
    isBusy = true
  })
  await page.click('#task-discard-editing')
  expect([await done(), await asks()]).toEqual(['close;', true])
  await page.evaluate(() => {
    isBusy = false
  })
  await page.click('#task-discard-editing')
  expect([await done(), await asks()]).toEqual(['close;close;', false])
})

test('Control+S saves with the form’s own validation, but not during another save', async () => {
  await page.press('#task-name', 'Control+s')
  // The field is required, so `requestSubmit` stops at validation and no submit event follows.
  await page.fill('#task-name', '')
  await page.press('#task-name', 'Control+s')
  await page.fill('#task-name', 'Ten')
  await page.evaluate(() => {
    isBusy = true
  })
  await page.press('#task-name', 'Meta+S')
  expect(await done()).toBe('save;')
})

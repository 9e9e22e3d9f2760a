/*
 * Changes the saved language between calls of one translator; an unknown language or a failing
 * read gives the source text.
 */
import { expect, test } from 'vitest'
import { createNativeText } from './native-text.ts'

test('a host text follows the language of the library at every call', () => {
  let language: unknown
  const text = createNativeText({ 提醒: ['提醒!', 'Reminder', '알림'] }, () => {
    if (language === 'broken') throw new Error('unreadable')
    return language
  })
  const shown = [undefined, 'zh-CN', 'zh-TW', 'en', 'ko', 'fr', 'broken'].map(next => {
    language = next
    return text('提醒')
  })
  expect(shown).toEqual(['提醒', '提醒', '提醒!', 'Reminder', '알림', '提醒', '提醒'])
  language = 'en'
  // The lookup is exact, and a name that every object inherits must not pass for a message.
  expect([text(' 提醒'), text('没有'), text('constructor')]).toEqual([' 提醒', '没有', 'constructor'])
})

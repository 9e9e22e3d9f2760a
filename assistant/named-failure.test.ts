/*
 * Checks on an English page that namedFailure splits at the last full-width colon, keeps the name
 * before it and translates the reason, with a general sentence for an unknown one.
 */
import { afterEach, beforeAll, expect, test } from 'vitest'
import { loadMessages, pageLocale } from '../common/i18n/translate.ts'
import { namedFailure } from './named-failure.ts'

beforeAll(() => loadMessages('en'))
afterEach(() => {
  pageLocale().language = 'zh-CN'
})

test.each([
  ['讲道.pptx：The file is damaged.', '讲道.pptx: The file is damaged.'],
  ['见证：找不到媒体文件。', '见证: The media file cannot be found. Import it again.'],
  ['讲道：上.pptx：没有这一行', '讲道：上.pptx: Something went wrong. Please try again.'],
])('an English page keeps the name in "%s"', (message, expected) => {
  pageLocale().language = 'en'
  expect(namedFailure(new Error(message))).toBe(expected)
})

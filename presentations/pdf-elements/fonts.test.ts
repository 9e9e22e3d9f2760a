/*
 * Checks that readFont turns the names in PDF files into a readable family and two style flags, so
 * that `Arial,Bold` gives `Arial bold`.
 */
import { expect, test } from 'vitest'
import { readFont } from './fonts.ts'

// SemiBold counts as bold because the word is in it; Medium is dropped without a trace.
test.each([
  ['BAAAAA+LiberationSans-BoldItalic', 'Liberation Sans bold italic'],
  ['TimesNewRomanPS-BoldMT', 'Times New Roman bold'],
  ['TimesNewRomanPSMT', 'Times New Roman'],
  ['ArialMT', 'Arial'],
  ['Arial,Bold', 'Arial bold'],
  ['MS-Gothic', 'MS-Gothic'],
  ['OpenSans-SemiBold', 'Open Sans bold'],
  ['AAAAAB+MicrosoftYaHei-Bold', 'Microsoft YaHei bold'],
  ['SimSun', 'SimSun'],
  ['PingFangSC-Medium', 'PingFang SC'],
  ['NotoSansCJKsc-Regular', 'Noto Sans CJK SC'],
])('%s is %s', (name, expected) => {
  const { family, isBold, isItalic } = readFont(name)
  expect([family, isBold && 'bold', isItalic && 'italic'].filter(Boolean).join(' ')).toBe(expected)
})

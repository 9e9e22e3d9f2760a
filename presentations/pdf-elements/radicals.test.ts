/*
 * Checks radicals replaced by table and by NFKC, while ① escapes normalizing to 1.
 */
import { expect, test } from 'vitest'
import { withoutRadicals } from './radicals.ts'

test('radicals that stand for characters become these, and nothing else changes', () => {
  expect(withoutRadicals('⻘草、⽔边，⼈⻅⻓⽉①')).toBe('青草、水边，人见长月①')
})

/*
 * Checks the registration rules with tables of inputs at their limits and just beyond, such as
 * passwords of 128 and 129 characters.
 */
import { expect, test } from 'vitest'
import { normalizeUsername, normalizeVerificationCode, registrationPasswordProblem } from './rules.ts'

test.each([
  ['abcdefgh', 'types'],
  ['Ab1!xyz', 'minimum'],
  ['abcdefg1', undefined],
  // Chinese letters and spaces belong to no kind.
  ['平安夜平安夜平安1', 'types'],
  ['abcd efg h', 'types'],
  // Eight characters, though some take two units.
  ['🎵a🎵a🎵a🎵a', undefined],
  ['🎵a🎵a🎵a', 'minimum'],
  [`A1${'a'.repeat(126)}`, undefined],
  [`A1${'a'.repeat(127)}`, 'maximum'],
  [undefined, 'minimum'],
])('the password %j has the problem %s', (password, problem) => {
  expect(registrationPasswordProblem(password)).toBe(problem)
})

// The length is checked before trimming, so 32 letters with a space in front count as 33 and are
// refused.
test.each([
  [' Media_Team-1 ', 'media_team-1'],
  ['Ｍｅｄｉａ', 'media'],
  ['诗班', '诗班'],
  ['a', undefined],
  ['a b', undefined],
  ['a.b', undefined],
  ['a'.repeat(32), 'a'.repeat(32)],
  [` ${'a'.repeat(32)}`, undefined],
  [undefined, undefined],
])('the user name %j is known as %s', (name, normalized) => {
  expect(normalizeUsername(name)).toBe(normalized)
})

test('a code keeps its first six digits, whatever was pasted', () => {
  expect(normalizeVerificationCode('１２ 3-４5678')).toBe('123456')
  // NFKC turns full-width digits into ASCII ones but leaves Arabic-Indic digits, which the filter
  // then drops.
  expect(normalizeVerificationCode('٣ab')).toBe('')
})

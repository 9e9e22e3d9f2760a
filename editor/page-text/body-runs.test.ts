/*
 * Checks in which of the two interface themes a slide colour is shown as it is, and where the ink
 * of the interface replaces it.
 */
import { expect, test } from 'vitest'
import { editorColor } from './body-runs.ts'

const ink = 'var(--ink)'

test('slide colours show in the interface only where they can be read', () => {
  // The second grey lies between the two limits, so neither theme shows it.
  const cases: [color: string, light: string, dark: string][] = [
    ['#767676', '#767676', ink],
    ['#808080', ink, ink],
    ['#8a8a8a', ink, '#8a8a8a'],
    ['#fff', ink, '#ffffff'],
  ]
  for (const [color, light, dark] of cases) expect(editorColor(color)).toBe(`light-dark(${light}, ${dark})`)
  expect(editorColor('red')).toBe(ink)
})

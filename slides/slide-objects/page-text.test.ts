/*
 * Checks that wrapping splits a long paragraph, keeps an empty line and drops spaces at the end.
 */
import { expect, test } from 'vitest'
import { createTextContext } from '../../testing/text-context.ts'
import { wrapText } from '../slide-objects.ts'

test('text is wrapped in the font that is set, and keeps its own lines', () => {
  expect(wrapText(createTextContext(), '活水的江河流过\r\n\nAmen ', 100)).toEqual(['活水的江河', '流过', '', 'Amen'])
})

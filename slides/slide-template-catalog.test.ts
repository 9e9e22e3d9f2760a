/*
 * Holds each template to a known theme, a shipped picture, the fixed order of layouts and texts
 * that aren't empty.
 */
import { expect, test } from 'vitest'
import { shippedFiles } from '../desktop/app-files.ts'
import { layoutNames, themes } from './slide-style.ts'
import { meetingTemplate, publicTemplates, templateCategories } from './slide-template-catalog.ts'

test('every template is whole', () => {
  expect(publicTemplates[0]).toBe(meetingTemplate)
  // Six in each category, with the meeting template counted among the gatherings.
  expect(templateCategories.map(([id]) => publicTemplates.filter(({ category }) => category === id).length)).toEqual([
    6, 6,
  ])
  // The title goes along as the message, so a failure names its template.
  for (const { title, theme, image, pages } of publicTemplates) {
    expect(Object.keys(themes), title).toContain(theme)
    expect(shippedFiles, title).toContain(`assets/${image}`)
    expect(pages.map(([layout]) => layout).join(' '), title).toBe('cover feature notice notice quote')
    for (const [layout, heading, body] of pages) {
      expect(Object.keys(layoutNames)).toContain(layout)
      expect(heading && body, title).toBeTruthy()
    }
  }
})

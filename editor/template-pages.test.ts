/*
 * Checks the pages that templateSlides makes from a template and the translated example document.
 */
import { afterEach, expect, test } from 'vitest'
import { meetingTemplate } from '../slides/slide-template-catalog.ts'
import { speak } from '../testing/language.ts'
import { createExamplePresentation, templateSlides } from './template-pages.ts'

afterEach(() => {
  // A language set for one test must not reach the next.
  globalThis.__languangLocale = undefined
})

test('a template has its picture on the first, the pictured and the last page, and stays as it is', () => {
  const artwork = new Blob(['picture'], { type: 'image/jpeg' })
  const slides = templateSlides(meetingTemplate, artwork)
  // The second page has the picture for its feature layout, the first and the last for their
  // place.
  expect(slides.map(slide => slide.backgroundImage === artwork)).toEqual([true, true, false, false, true])
  expect(slides[0]).toMatchObject({ backgroundName: '会议议程', titleStyle: { size: 92 }, theme: 'night' })
  // Pages are edited in place, so a change to one set must reach neither the template nor the next
  // set.
  slides[0]!.titleStyle!.size = 10
  expect(templateSlides(meetingTemplate, artwork)[0]?.titleStyle?.size).toBe(92)
  expect(templateSlides(meetingTemplate)[0]).not.toHaveProperty('backgroundImage')
})

test('the example speaks the language of the operator, and does without a picture that is not there', async () => {
  speak('en')
  const { title, slides } = await createExamplePresentation()
  expect(title).toBe('Meeting agenda (example)')
  expect(JSON.stringify(slides)).not.toMatch(/\p{Script=Han}/u)
  expect(slides).toHaveLength(5)
})

/*
 * Reads the colour variables of the appearance sheet in a browser and works out the contrast of
 * each listed pair of text and surface. This is done for light and dark, with and without the wish
 * for more contrast. Weak pairs are gathered with their ratio, so a failure names every one of
 * them.
 */
import { resolve } from 'node:path'
import { expect, test } from 'vitest'
import { projectionTextContrast } from '../../common/projection-text-style/appearance.ts'
import { assemble } from '../../scripts/assemble.ts'
import { launchBrowser } from '../../testing/browser.ts'

/**
 * Each of the three general text colours is paired with all six, which gives 18 pairs; a surface
 * added here is checked against all three.
 */
const surfaces = ['paper', 'surface', 'canvas', 'elevated', 'toolbar', 'control-hover']
/** What carries words, and what it stands on. */
const pairs = [
  ...['ink', 'muted', 'accent-ink'].flatMap(text => surfaces.map(surface => [text, surface])),
  ...['danger', 'attention', 'success'].flatMap(text => [
    [text, 'paper'],
    [text, `${text}-bg`],
  ]),
  ...['action-fill', 'action-hover', 'action-active'].map(fill => ['on-action', fill]),
  ['accent-ink', 'tint'],
  ['ink', 'tint'],
  ['success-bg', 'success'],
  ['on-danger', 'danger'],
] as [string, string][]

test.each([
  ['light', 'no-preference'],
  ['dark', 'no-preference'],
  ['light', 'more'],
  ['dark', 'more'],
] as const)('words can be read in the %s appearance, contrast: %s', async (appearance, contrast) => {
  const page = await (await launchBrowser()).newPage()
  await page.emulateMedia({ contrast })
  await page.setContent(
    `<html data-appearance="${appearance}"><style>${assemble(resolve(import.meta.dirname, '../appearance.css'))}</style></html>`,
  )
  const colours = await page.evaluate(
    names => names.map(name => getComputedStyle(document.documentElement).getPropertyValue(`--${name}`).trim()),
    pairs.flat(),
  )
  await page.close()
  // Short colours are doubled digit by digit, "#abc" to "#aabbcc"; longer ones stay as they are.
  const full = (colour: string) => (colour.length === 4 ? colour.replace(/[^#]/g, '$&$&') : colour)
  // The names were flattened, so text and surface alternate: pair 3 has its colours at 6 and 7.
  const weak = pairs.flatMap(([text, surface], n) => {
    const color = full(colours[2 * n]!)
    const background = full(colours[2 * n + 1]!)
    // Title and section get the text's colour too, so no other colour can influence the ratio.
    const ratio = projectionTextContrast({ background, color, titleColor: color, sectionColor: color })
    // 4.5 is the WCAG AA minimum for text of normal size.
    return ratio >= 4.5 ? [] : [`${text} on ${surface}: ${ratio.toFixed(2)}`]
  })
  expect(weak).toEqual([])
})

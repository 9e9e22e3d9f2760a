import { afterAll, beforeAll, expect, test } from 'vitest'
import type { HymnFrame } from '../common/frames/hymn.ts'
import type { ScripturePassage, Verse } from '../common/frames/scripture.ts'
import { closeBrowser, type PartPage } from '../testing/browser.ts'
import { makeVerses, openStage, type StagePage } from '../testing/stage.ts'

let opened: PartPage

beforeAll(async () => {
  opened = await openStage()
})
afterAll(closeBrowser)

/** Verses of one to four lines. */
const passage = (last: number, fields: Partial<Verse> = {}): Verse[] =>
  Array.from({ length: last }, (_, index) =>
    makeVerses(index + 1, index + 1, { repeat: 1 + ((index * 3) % 7), ...fields }),
  ).flat()
const english: Partial<Verse> = { bibleVersion: 'niv', language: 'en', text: 'In the beginning was the Word. ' }
const scriptureTranslations = [{ version: 'niv', language: 'en' as const, groups: [passage(8, english)] }]
const song: HymnFrame = {
  kind: 'hymn',
  songId: 'custom:1',
  songRevision: 'a',
  title: '晨光颂',
  format: 'lyrics',
  sections: [5, 7, 6, 4].map(lines => ({ lines: Array.from({ length: lines }, () => '清晨的光照亮山岗') })),
}

interface Scene {
  name: string
  groups?: Verse[][]
  options?: ScripturePassage
  hymn?: HymnFrame
  /** What is read in one go; nothing where a verse is higher than the screen. */
  whole?: string
}

const row = '.scripture-comparison-verse'
const columns = { scriptureTranslations, scriptureComparisonLayout: 'columns' } as const
const paragraph = { scriptureVerseLayout: 'continuous' } as const
const several = [passage(40), passage(40), passage(40)]
const scenes: Scene[] = [
  { name: 'verses', groups: [passage(24)], whole: '.stage-text' },
  { name: 'verses in one paragraph', groups: [passage(24)], options: paragraph, whole: '.stage-text' },
  { name: 'verses higher than the screen', groups: [passage(9, english)], options: { textZoom: 160 } },
  { name: 'two editions', groups: [passage(8)], options: { scriptureTranslations }, whole: row },
  { name: 'two columns', groups: [passage(8)], options: columns, whole: row },
  { name: 'several passages', groups: several, whole: '.stage-group-ref, .stage-text' },
  { name: 'a song', hymn: song, whole: '.hymn-stanza' },
  { name: 'stanzas higher than the screen', hymn: { ...song, textZoom: 160 }, whole: '.hymn-line-group' },
]

test.each(scenes)('$name: each screen goes on with what was not whole, and back the same way', async scene => {
  const { screens, back, unseen, offsets } = await opened.page.evaluate(async ({ groups, options, hymn, whole }) => {
    const { part, stage } = window as unknown as StagePage
    if (hymn) await part.renderHymnStage(stage, hymn)
    else part.renderStage(stage, groups, options)
    const viewport = part.stageViewport(stage)!
    const fontSize = Number.parseFloat(getComputedStyle(viewport.firstElementChild!).fontSize)
    const range = document.createRange()
    const boxes = () =>
      whole
        ? Array.from(viewport.querySelectorAll(whole), block => block.getBoundingClientRect())
        : Array.from(viewport.querySelectorAll('.stage-text'), text => {
            range.selectNodeContents(text)
            return [...range.getClientRects()]
          }).flat()
    const unseen = new Set(boxes().keys())
    const screens: number[] = []
    /** How far from the upper edge the nearest verse or line begins. */
    const offsets: number[] = []
    do {
      screens.push(viewport.scrollTop)
      const { top, bottom } = viewport.getBoundingClientRect()
      for (const [index, box] of boxes().entries()) {
        // The room round the characters may lie beyond the edge.
        if (box.top > top - fontSize / 4 && box.bottom < bottom + fontSize / 4) unseen.delete(index)
      }
      offsets.push(Math.min(...boxes().map(box => Math.abs(box.top - top) / fontSize)))
      part.turnText(stage, 1)
    } while (viewport.scrollTop > screens.at(-1)! && screens.length < 30)
    const back = screens.map(() => {
      const { scrollTop } = viewport
      part.turnText(stage, -1)
      return scrollTop
    })
    return { screens, back, unseen: unseen.size, offsets }
  }, scene)
  expect(screens.length).toBeGreaterThan(1)
  expect(unseen).toBe(0)
  // The last screen ends with the text.
  expect(Math.max(...offsets.slice(0, -1))).toBeLessThan(0.4)
  for (const [index, place] of back.toReversed().entries()) expect(Math.abs(place - screens[index]!)).toBeLessThan(2)
})

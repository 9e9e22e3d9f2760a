/*
 * Draws verses and hymns in a real page and checks where their turns stop. One page is opened for
 * the whole run, and `lead` gives each case its own stages in it, then turns them until no text is
 * left below. It reports where the first stage stood, how far a block was from its upper edge, and
 * which blocks were never wholly in sight. The last test skips `lead`, resizing the shared stage
 * between `holdText` and the function it answers.
 */
import { beforeAll, expect, test } from 'vitest'
import type { HymnFrame } from '../common/frames/hymn.ts'
import type { ScripturePassage, Verse } from '../common/frames/scripture.ts'
import type { PartPage } from '../testing/browser.ts'
import { makeVerses, openStage, type StagePage } from '../testing/stage.ts'

let opened: PartPage

beforeAll(async () => {
  opened = await openStage()
})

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

/**
 * One case for `lead`. When `hymn` is set, it is drawn and `groups` and `options` are ignored.
 */
interface Scene {
  name: string
  groups?: Verse[][]
  options?: ScripturePassage
  hymn?: HymnFrame
  /** What is read in one go; nothing where a verse is higher than the screen. */
  whole?: string
}

/**
 * Both editions of a verse lie in one row, so they have to be readable together. `verse-turn.ts`
 * stops at the same selector.
 */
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

/** Leads through the text, with one stage of each size that follow each other, and back on the first of them. */
const lead = (scene: Omit<Scene, 'name'>, sizes: [width: number, height: number][]) =>
  opened.page.evaluate(
    async ([{ groups, options, hymn, whole }, sizes]) => {
      const { part, stage } = window as unknown as StagePage
      // A range over the contents gives rectangles for the single lines, where the element itself
      // would give one box for the whole verse.
      const linesOf = (text: Element) => {
        const range = document.createRange()
        range.selectNodeContents(text)
        return [...range.getClientRects()]
      }
      // A shallow clone keeps the stage's attributes but none of its content. It has to be in the
      // document before drawing, since everything after this is measured from the layout.
      const draw = async ([width, height]: [number, number]) => {
        const screen = stage.cloneNode() as HTMLElement
        Object.assign(screen.style, { width: `${width}px`, height: `${height}px` })
        document.body.append(screen)
        if (hymn) await part.renderHymnStage(screen, hymn)
        else part.renderStage(screen, groups, options)
        const viewport = part.stageViewport(screen)!
        const boxes = () =>
          whole
            ? Array.from(viewport.querySelectorAll(whole), block => block.getBoundingClientRect())
            : [...viewport.querySelectorAll('.stage-text')].flatMap(linesOf)
        const fontSize = Number.parseFloat(getComputedStyle(viewport.firstElementChild!).fontSize)
        // Blocks are known by their index, because their boxes move with every scroll and have to
        // be measured again. A block leaves `unseen` once it was wholly in sight.
        return { screen, viewport, boxes, fontSize, unseen: new Set(boxes().keys()) }
      }
      const screens = await Promise.all(sizes.map(draw))
      const [first] = screens as [(typeof screens)[0]]
      const places: number[] = []
      /** How far from the upper edge the nearest verse or line begins. */
      const offsets: number[] = []
      // Ends when even the screen with the most turns left has none, so by then all of them are at
      // their end.
      for (;;) {
        for (const { viewport, boxes, fontSize, unseen } of screens) {
          const { top, bottom } = viewport.getBoundingClientRect()
          for (const [index, box] of boxes().entries()) {
            // The room round the characters may lie beyond the edge.
            if (box.top > top - fontSize / 4 && box.bottom < bottom + fontSize / 4) unseen.delete(index)
          }
        }
        const { top } = first.viewport.getBoundingClientRect()
        places.push(first.viewport.scrollTop)
        offsets.push(Math.min(...first.boxes().map(box => Math.abs(box.top - top) / first.fontSize)))
        // The screen with the most turns left leads, as the others then move by no more than they
        // have shown. The leader can change from turn to turn.
        const [leader] = screens.toSorted((one, other) => part.turnsLeft(other.screen) - part.turnsLeft(one.screen))
        if (!part.turnsLeft(leader!.screen)) break
        part.turnText(leader!.screen, 1)
        const range = ({ scrollHeight, clientHeight }: Element) => scrollHeight - clientHeight
        // Screens share a fraction, not pixels: a leader at 600 of 1200 gives 0.5, which puts a
        // screen with a range of 800 at 400. The range isn't zero here, since the leader still had
        // turns left.
        const progress = leader!.viewport.scrollTop / range(leader!.viewport)
        for (const { viewport } of screens) {
          if (viewport !== leader!.viewport) viewport.scrollTop = progress * range(viewport)
        }
      }
      // Each place is read before turning, so the walk starts at the end. Places 0, 500, 900 are
      // read as 900, 500, 0 and reversed below to compare index by index; the last turn, from the
      // beginning, stays at 0.
      const back = places.map(() => {
        const { scrollTop } = first.viewport
        part.turnText(first.screen, -1)
        return scrollTop
      })
      for (const { screen } of screens) screen.remove()
      return { places, offsets, back: back.toReversed(), unseen: screens.map(({ unseen }) => unseen.size) }
    },
    [scene, sizes] as const,
  )

test.each(scenes)('$name: each screen goes on with what was not whole, and back the same way', async scene => {
  const { places, offsets, back, unseen } = await lead(scene, [[1280, 720]])
  // A text that fits on one screen would meet the other expectations without a single turn.
  expect(places.length).toBeGreaterThan(1)
  expect(unseen).toEqual([0])
  // In font sizes, so that the same limit holds for zoomed text. It covers the last screen too,
  // which begins with a whole block only through the room that `beginLastScreen` leaves.
  expect(Math.max(...offsets)).toBeLessThan(0.4)
  for (const [index, place] of back.entries()) expect(Math.abs(place - places[index]!)).toBeLessThan(2)
})

test('of screens of different shapes none loses a line', async () => {
  // Lines that end at the edge break on one screen and not on the other.
  const groups = [passage(40).map((verse, index) => ({ ...verse, text: '太初有道。'.repeat(4 + ((index * 3) % 13)) }))]
  // The verses have 4 to 16 sentences, so their heights differ with the width of each screen, and
  // the same fraction shows different lines.
  const { unseen } = await lead({ groups }, [
    [1920, 1080],
    [1280, 800],
    [1024, 768],
  ])
  expect(unseen).toEqual([0, 0, 0])
})

test('a verse stays at the top when a notice takes room from the text, and gives it back', async () => {
  const places = await opened.page.evaluate(
    groups => {
      const { part, stage } = window as unknown as StagePage
      part.renderStage(stage, groups)
      const viewport = part.stageViewport(stage)!
      /** The verse that begins nearest to the upper edge, and how far from it. */
      const place = () => {
        const { top } = viewport.getBoundingClientRect()
        const offsets = Array.from(
          viewport.querySelectorAll('.stage-text'),
          text => text.getBoundingClientRect().top - top,
        )
        const offset = Math.min(...offsets.map(Math.abs))
        // The smallest distance comes from the same numbers, so an exact comparison finds its
        // verse.
        return [offsets.findIndex(each => Math.abs(each) === offset), offset] as const
      }
      for (let turn = 0; turn < 3; turn++) part.turnText(stage, 1)
      const places = [place()]
      // First a lower stage, then the empty value drops the inline height and the stage has its
      // former size again.
      for (const height of ['600px', '']) {
        // The order matters: the verse is measured in the old layout, and its place is restored
        // only after the text was fitted to the new height.
        const giveBack = part.holdText(stage)
        stage.style.height = height
        part.fitStage(stage)
        giveBack()
        places.push(place())
      }
      return places
    },
    [passage(24)],
  )
  const [[verse]] = places as [[number, number]]
  // At the beginning of a text `holdVerse` holds nothing, so the three turns must have led well
  // past it for the test to mean anything.
  expect(verse).toBeGreaterThan(2)
  expect(places.map(([each]) => each)).toEqual([verse, verse, verse])
  expect(Math.max(...places.map(([, offset]) => offset))).toBeLessThan(12)
})

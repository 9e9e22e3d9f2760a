/*
 * Checks how a presentation is drawn after import against the PDF that stands for the same deck.
 * Both formats of every deck are made first, then served by number to a browser page, which
 * compares them page by page. The figures come back to the test, which sets limits on wrong
 * pixels, missing words and moved words. Without an office program the test is skipped.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { openPart } from '../../testing/browser.ts'
import { type DeckFormat, type DeckName, deckNames, hasOffice, makeDecks } from '../../testing/decks.ts'
import type { PageLikeness } from '../../testing/page-likeness.ts'
import { servePdfRenderer } from '../../testing/pdf-renderer.ts'

/** Drawing so many pages takes its time on a busy machine, and the office program too. */
const timeoutMs = 600_000

/** A page that another program draws in another way for a reason of its own may go here, with the reason. */
const exceptions: Partial<Record<DeckName, Record<number, string>>> = {}

/**
 * A name's place in `names` is also its number in the addresses the browser asks for, so both
 * lists of files must keep this order.
 */
interface ComparedDecks {
  names: readonly DeckName[]
  pptx: DeckFormat
  pdf: DeckFormat
}

async function compareDecks({ names, ...formats }: ComparedDecks): Promise<(PageLikeness & { deck: DeckName })[]> {
  const files = { pptx: await makeDecks(names, formats.pptx), pdf: await makeDecks(names, formats.pdf) }
  const { page, close } = await openPart('testing/page-likeness.ts', {
    handle(request) {
      // `/pptx/3` gives the fourth file of that format; a path with any other folder goes on to
      // the PDF renderer.
      const [, folder, name = ''] = /^\/(\w+)\/(.+)$/.exec(new URL(request.url).pathname) ?? []
      if (folder === 'pptx' || folder === 'pdf')
        return new Response(new Uint8Array(readFileSync(files[folder][Number(name)]!)))
      return servePdfRenderer(request)
    },
  })
  const pages: (PageLikeness & { deck: DeckName })[] = []
  for (const [index, deck] of names.entries()) {
    const compared = await page.evaluate(async index => {
      const { comparePages } = Reflect.get(window, 'part') as typeof import('../../testing/page-likeness.ts')
      const load = async (format: string) => (await fetch(`/${format}/${index}`)).blob()
      return comparePages(await load('pptx'), await load('pdf'))
    }, index)
    pages.push(...compared.filter(({ page }) => !exceptions[deck]?.[page]).map(page => ({ deck, ...page })))
  }
  await close()
  return pages
}

/** What the given share of the pages stays within. */
const within = (values: readonly number[], share: number) =>
  values.toSorted((a, b) => a - b)[Math.ceil(values.length * share) - 1]

const compared: [name: string, decks: ComparedDecks][] = [
  ['PPTX', { names: deckNames, pptx: 'pptx', pdf: 'pdf' }],
  // The office program turns it into a PPTX before it is read.
  ['PPT', { names: ['Focus', 'Freshes', 'Grey_Elegant', 'Yellow_Idea'], pptx: 'ppt.pptx', pdf: 'ppt.pdf' }],
]
test.skipIf(!hasOffice).each(compared)(
  'pages of real decks look as an office program draws them: %s',
  async (_, decks) => {
    const pages = await compareDecks(decks)
    const originals = pages.filter(({ isOriginal }) => isOriginal)
    // Old files may all be editable.
    if (decks.pptx === 'pptx') expect(originals).not.toEqual([])
    // These pages are held to their limit one by one, while the editable ones below are judged by
    // shares.
    expect(originals.filter(({ wrongPixels }) => wrongPixels > 0.005)).toEqual([])
    const editable = pages.filter(({ isOriginal }) => !isOriginal)
    const wrong = editable.map(({ wrongPixels }) => wrongPixels)
    const worst = editable.toSorted((a, b) => b.wrongPixels - a.wrongPixels).slice(0, 3)
    const names = worst.map(({ deck, page, wrongPixels }) => `${deck} ${page}: ${wrongPixels.toFixed(3)}`).join(', ')
    // With 20 editable pages, a share of 0.5 picks the 10th smallest value, 0.9 the 18th and 1 the
    // worst. With no editable pages the value is undefined and the check fails.
    expect(within(wrong, 0.5), names).toBeLessThan(0.015)
    expect(within(wrong, 0.9), names).toBeLessThan(0.05)
    expect(within(wrong, 1), names).toBeLessThan(0.1)

    expect(pages.flatMap(({ deck, page, missingWords }) => missingWords.map(word => [deck, page, word]))).toEqual([])
    // Pages without words are left out, so they can't count towards the 90% that must stay below
    // 20.
    const shifts = editable.filter(({ words }) => words > 0).map(({ wordShift }) => wordShift)
    expect(within(shifts, 0.9)).toBeLessThan(20)
  },
  timeoutMs,
)

// How long an edition takes to be read with its search keys, and a search through all its verses.

import { sampleText } from '../scripts/texts/sample.ts'
import { findScriptureRanges } from '../scripture/range-search.ts'
import { parseBible } from '../scripture/scripture.ts'
import { type Measure, median } from './measure.ts'

/**
 * Times the parsing and the searching of one sample text without a browser, each as the median of
 * nine rounds, and sets the parsing against a bare clean-up of the same rows.
 */
const rounds = 9

function time(work: () => unknown): number {
  return median(
    Array.from({ length: rounds }, () => {
      const start = performance.now()
      work()
      return performance.now() - start
    }),
  )
}

export async function measureScripture(): Promise<Measure[]> {
  const text = sampleText('cuvs')
  const { verses } = parseBible(text)
  // The yardstick folds compatible characters, lowers the case and drops everything but letters:
  // "Gen 1:1 Light" becomes "genlight".
  const bare = () =>
    text.split('\n').map(row =>
      row
        .normalize('NFKC')
        .toLowerCase()
        .replace(/\P{L}+/gu, ''),
    )
  return [
    { name: 'An edition with its search keys', ms: time(() => parseBible(text)), bareMs: time(bare), limit: 8 },
    { name: 'A search through its verses', ms: time(() => findScriptureRanges('没有 这样的话', verses)), limit: 30 },
  ]
}

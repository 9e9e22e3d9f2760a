// Pages of slide documents.

import { deckDetailsKey } from '../../common/deck-records.ts'
import type { PresentationContent } from '../../common/flow-records.ts'
import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { t } from '../../common/i18n.ts'
import { checkPresentation, releasePresentation, renderPresentation } from '../../presentations/pages.ts'
import { pageWords } from '../page-words.ts'
import type { CueKind, FrameKind } from './kind.ts'

/**
 * As `drawsOver` is set, drawFrame doesn't release the other kinds beforehand. The old content
 * stays until renderPresentation calls the `takeStage` that it gets with the options.
 */
export const presentation: FrameKind<PresentationFrame> & CueKind<PresentationContent> = {
  draw: renderPresentation,
  drawsOver: true,
  release: stage => releasePresentation(stage),
  label({ title, page, step = 1 }) {
    const label = `${title || t('幻灯片')} · ${t('第 {0} 页', [page])}`
    // A missing step counts as 1 and adds nothing to the label; step 3 is added after the page.
    return step > 1 ? `${label} · ${t('第 {0} 步', [step])}` : label
  },
  words: pageWords,
  check({ state: { deckId, page, revision, mediaIndex } }, signal) {
    return checkPresentation(deckId, page, signal, { revision, checkMedia: true, mediaIndex })
  },
  // A deck has two records here, one under its id and one under its details key, and a change to
  // either concerns the cue.
  standsOn: ({ state: { deckId } }, space, key) =>
    space === 'presentations' && (key === deckId || key === deckDetailsKey(deckId)),
}

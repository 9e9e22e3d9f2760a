// Finds pages again after a correction: lists, saved flows and screens may each hold another version of a document.

import { deckDetailsKey, type PageKeys, pageKeyOf, sameRevision, versionName } from '../../common/deck-records.ts'
import type { DeckDetails, PresentationFrame } from '../../common/frames/presentation.ts'
import { t } from '../../common/i18n.ts'
import { followed } from '../../common/signals.ts'
import { storage } from '../../common/storage.ts'
import type { PresentationOutline } from '../../common/storage-types.ts'
import { presentationStep } from '../../slides/sermon-outline.ts'
import { readDeckDetails, readDetails } from './records.ts'

type Version = Pick<DeckDetails, 'deckId' | 'revision'>

const learned = followed({ pageKeys: new Map() as PageKeys })
const outlines = new Map<string, Promise<PresentationOutline | null>>()
/** By the key of their record. */
const known = new Map<string, Promise<DeckDetails | undefined>>()

// Only this page changes a document that is there already.
storage.onChange((space, key, value) => {
  if (space === 'presentations' && known.has(key)) known.set(key, Promise.resolve(readDeckDetails(value)))
})

/** As the library has them by now. It is asked only once: a press that puts a page on the screens waits for nobody. */
export function newestDetails(deckId: string): Promise<DeckDetails | undefined> {
  const key = deckDetailsKey(deckId)
  const details = known.get(key) ?? readDetails(deckId)
  known.set(key, details)
  details.catch(() => known.delete(key))
  return details
}

/** Of the versions that were asked for. */
export const pageKeys = (): PageKeys => learned.pageKeys

async function readOutline(version: Version, name: string): Promise<PresentationOutline | null> {
  const { deckId, revision } = version
  const outline = revision ? await storage.presentationOutline(deckId, revision) : null
  const keys = outline?.slides.map(({ flowPageId }, index) => flowPageId ?? pageKeyOf(index + 1)) ?? []
  learned.pageKeys = new Map(learned.pageKeys).set(name, keys)
  return outline
}

/** Learns the keys of this version's pages. Answers nothing for one that is gone. */
export function learnPages(version: Version): Promise<PresentationOutline | null> {
  const name = versionName(version)
  const known = outlines.get(name)
  if (known) return known
  const reading = readOutline(version, name)
  outlines.set(name, reading)
  reading.catch(() => outlines.delete(name))
  return reading
}

export interface NewestPage {
  pageKey: string
  title: string
  state: PresentationFrame
}

/** The last line of a page stays its last. */
function keptStep(former: PresentationFrame, page: PresentationFrame): number {
  const { step, count } = presentationStep(former)
  const last = presentationStep(page).count
  return step > 1 && step === count ? last : Math.min(step, last)
}

/** A custom show goes on with the pages that are left of it. */
function keptShow(showPages: readonly (number | undefined)[] | undefined, page: number): Partial<PresentationFrame> {
  const pages = showPages?.filter(each => each !== undefined)
  const showPosition = pages?.indexOf(page) ?? -1
  return showPosition < 0
    ? { showId: undefined, showPages: undefined, showPosition: undefined }
    : { showPages: pages, showPosition }
}

/**
 * The page as the library has it now. Nothing when this is still its version, and when it is gone, hidden or can't be
 * known again. Without a key it is looked up in its own version, as long as that is stored.
 */
export async function findNewestPage(former: PresentationFrame, key?: string): Promise<NewestPage | undefined> {
  const details = former.quickUse ? undefined : await newestDetails(former.deckId)
  if (!details || sameRevision(details, former)) return undefined
  const [outline] = await Promise.all([learnPages(details), learnPages(former)])
  const [formerKeys, keys] = [former, details].map(version => pageKeys().get(versionName(version)))
  const hasFirstKeys = former.revision === outline?.flowPageOriginRevision
  const keyOf = (page: number) => formerKeys?.[page - 1] ?? (hasFirstKeys ? pageKeyOf(page) : undefined)
  const numberOf = (key = '') => (keys?.indexOf(key) ?? -1) + 1 || undefined

  const pageKey = key ?? keyOf(former.page)
  const page = numberOf(pageKey)
  if (pageKey === undefined || page === undefined || details.hiddenPages?.includes(page)) return undefined
  const { groups: _groups, revealCounts: _counts, hiddenPages: _hidden, showPages, ...kept } = former
  const show = keptShow(
    showPages?.map(each => numberOf(keyOf(each))),
    page,
  )
  const state = { ...kept, ...details, ...show, page }
  return {
    pageKey,
    title: outline?.slides[page - 1]?.title || t('第 {0} 页', [page]),
    state: { ...state, step: keptStep(former, state) },
  }
}

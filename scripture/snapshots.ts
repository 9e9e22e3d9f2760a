// Saved passages: which edition they belong to, and their verses, which they carry or the edition has.

import type { BibleEdition, ScriptureFrame, ScripturePassage, Verse, VerseRange } from '../common/frames/scripture.ts'
import { t } from '../common/i18n.ts'
import { bibleEditions } from './bible-editions.ts'
import { type LoadOptions, loadBibleEdition } from './edition-loader.ts'
import { bookById, references } from './scripture.ts'

/** The stamp of the first edition; passages saved before editions had stamps carry none. */
const firstRevision = 6

/** Two editions that are no longer installed; their passages are known by the form of the stamp. */
const retiredStamp = /^(kjv|krv):[0-9a-f]{16}$/

type EditionMarks = Pick<ScripturePassage, 'bibleVersion' | 'scriptureRevision'>

export function scriptureVersionOf({ bibleVersion, scriptureRevision }: EditionMarks): string | undefined {
  if (bibleVersion) return bibleVersion
  const revision = scriptureRevision ?? firstRevision
  if (revision === firstRevision) return 'cuvs'
  return retiredStamp.exec(String(revision))?.[1] ?? bibleEditions.find(edition => edition.revision === revision)?.id
}

export function sameScriptureEdition(state: EditionMarks, edition: Pick<BibleEdition, 'id' | 'revision'>): boolean {
  return scriptureVersionOf(state) === edition.id && (state.scriptureRevision ?? firstRevision) === edition.revision
}

const isVerse = (verse: Partial<Verse> | null | undefined): boolean =>
  typeof verse?.text === 'string' &&
  bookById.has(verse.id ?? '') &&
  Number.isInteger(verse.chapter) &&
  Number.isInteger(verse.number)

/** A passage with its verses can be shown whichever edition is installed. */
export function hasScriptureSnapshot<T extends ScripturePassage>(state: T): state is T & { groups: Verse[][] } {
  const { groups } = state
  return (
    Array.isArray(groups) &&
    groups.length > 0 &&
    groups.every(group => Array.isArray(group) && group.length > 0 && group.every(isVerse))
  )
}

const notFound = () => new Error(t('经文无法定位，请重新加入流程。'))

/** The verses of the ranges in the record's own edition, which must still be the one it was made with. */
async function findGroups(state: ScripturePassage, options: LoadOptions): Promise<Verse[][]> {
  const edition = bibleEditions.find(({ id }) => id === scriptureVersionOf(state))
  const { ranges } = state
  if (!edition || !sameScriptureEdition(state, edition) || !Array.isArray(ranges) || !ranges.length) throw notFound()
  const { verses } = await loadBibleEdition(edition.id, options)
  const exists = (range: VerseRange | null) =>
    Number.isSafeInteger(range?.from) &&
    Number.isSafeInteger(range?.to) &&
    range!.from >= 0 &&
    range!.from <= range!.to &&
    range!.to < verses.length
  if (!ranges.every(exists)) throw notFound()
  return ranges.map(({ from, to }) => verses.slice(from, to + 1))
}

/** A copy of the passage that carries its verses, whichever edition the page has installed. */
export async function resolveScriptureSnapshot(
  state: ScripturePassage,
  options: LoadOptions = {},
): Promise<ScriptureFrame & { groups: Verse[][] }> {
  options.signal?.throwIfAborted()
  const version = scriptureVersionOf(state)
  const found = hasScriptureSnapshot(state) ? state.groups : await findGroups(state, options)
  const copy = structuredClone({ ...state, groups: found })
  const installed = bibleEditions.find(({ id }) => id === version)
  return {
    ...copy,
    kind: 'scripture',
    ...(version && { bibleVersion: version }),
    scriptureRevision: copy.scriptureRevision ?? installed?.revision ?? firstRevision,
    title: copy.title || references(copy.groups),
  }
}

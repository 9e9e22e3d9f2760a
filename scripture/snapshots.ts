// Which edition a saved passage belongs to, and whether it carries its own verses.
import { bibleEditions } from './bible-editions.ts'
import { bookById } from './scripture.ts'
import type { BibleEdition, ScriptureFrame, Verse } from './types.ts'

/** The stamp of the first edition; passages saved before editions had stamps carry none. */
const firstRevision = 6

/** Two editions that are no longer installed; their passages are known by the form of the stamp. */
const retiredStamp = /^(kjv|krv):[0-9a-f]{16}$/

type EditionMarks = Pick<ScriptureFrame, 'bibleVersion' | 'scriptureRevision'>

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
export function hasScriptureSnapshot<T extends ScriptureFrame>(state: T): state is T & { groups: Verse[][] } {
  const { groups } = state
  return (
    Array.isArray(groups) &&
    groups.length > 0 &&
    groups.every(group => Array.isArray(group) && group.length > 0 && group.every(isVerse))
  )
}

// Preferences that hold positions in an edition's verse list are kept for each edition by itself.
import type { BibleEdition } from './types.ts'

/** The first edition keeps the plain key, which it had before there were others. */
export const scripturePreferenceKey = (key: string, edition: Pick<BibleEdition, 'id'> | undefined): string =>
  !edition || edition.id === 'cuvs' ? key : `${key}:${edition.id}`

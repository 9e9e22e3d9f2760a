// The check of the play order that a document carries.
import { isRecord } from '../../common/unchecked.ts'
import { isFile, isList, isNumber } from './value-checks.ts'

const isText = (value: unknown) => typeof value === 'string'

function validRange(range: unknown): boolean {
  if (!isRecord(range)) return false
  const { from, to } = range
  // Both ends belong to the range: 3 to 3 passes, 2 to 1 doesn't.
  return Number.isSafeInteger(from) && Number.isSafeInteger(to) && Number(from) >= 0 && Number(from) <= Number(to)
}

function validContent({ kind, mediaId, file, task, state }: Record<string, unknown>): boolean {
  switch (kind) {
    case 'video':
    case 'audio':
      // A cue may come without its file, as undefined or null, but anything else in that place
      // must be a real file.
      return isText(mediaId) && (file === undefined || file === null || isFile(file))
    case 'countdown':
      return isRecord(task) && isText(task.id) && isText(task.revision) && isNumber(0, Infinity)(task.seconds)
    case 'hymn':
      return isRecord(state) && isText(state.songId) && isList(state.sections, 1)
    case 'scripture':
      // The list checks come first, because `every` can't be called on a value that isn't a list.
      return isRecord(state) && isList(state.ranges, 1) && isList(state.groups) && state.ranges.every(validRange)
    default:
      return false
  }
}

/**
 * Stops at the first bad cue. An id is remembered once its cue has passed the basic checks, so a
 * second cue with the same id fails; an empty list passes.
 */
export function validCueList(cues: readonly unknown[]): boolean {
  const ids = new Set<unknown>()
  return cues.every(cue => {
    if (!isRecord(cue) || !isText(cue.id) || ids.has(cue.id) || !isText(cue.title)) return false
    ids.add(cue.id)
    return validContent(cue)
  })
}

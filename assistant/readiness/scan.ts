// Checks every cue of a list and every pinned item, and tells which problems belong together.

import type { Cue, Shortcut } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { failureReason } from '../named-failure.ts'
import { checkTimeoutMs, type OutputChecks } from '../options.ts'

/** What ends a problem. */
export type Repair = 'update' | 'download' | 'replace' | 'locate'

interface Entry {
  item: Cue
  /** A pinned item, not a cue of the list. */
  shortcut: boolean
}

export interface Issue extends Partial<Entry> {
  message: string
  repair?: Repair
}

export interface ScanResult extends Entry {
  /** Nothing when the item can be played. */
  issue?: Issue
}

const workerCount = 3

/** Ends with the first of both. */
export const deadline = (signal: AbortSignal, timeoutMs: number): AbortSignal =>
  AbortSignal.any([signal, AbortSignal.timeout(timeoutMs)])

function repairFor({ item, shortcut }: Entry, error: unknown): Repair | undefined {
  const cause = error instanceof Error ? error.cause : undefined
  if (cause === 'update') return 'update'
  if (cause === 'download-score') return 'download'
  if (item.kind === 'audio' || item.kind === 'video') return 'replace'
  return shortcut ? undefined : 'locate'
}

async function findIssue(
  entry: Entry,
  checkItem: OutputChecks['checkItem'],
  signal: AbortSignal,
): Promise<Issue | undefined> {
  const { item } = entry
  const issue = (reason: string, repair?: Repair): Issue => ({
    ...entry,
    message: t('{0}：{1}', [item.title, reason]),
    repair,
  })
  // The service would pass it over, however well it plays.
  if (item.missingPageAnchor !== undefined) return issue(t('需重新选择位置'), 'locate')
  try {
    await checkItem(item, deadline(signal, checkTimeoutMs))
    return undefined
  } catch (error) {
    return issue(failureReason(error), repairFor(entry, error))
  }
}

/** In the order of the lists. After an abort some results may be missing. */
export async function scanReadiness(
  cues: readonly Cue[],
  shortcuts: readonly Shortcut[],
  checkItem: OutputChecks['checkItem'],
  signal: AbortSignal,
): Promise<ScanResult[]> {
  const entries: Entry[] = [
    ...cues.map(item => ({ item, shortcut: false })),
    ...shortcuts.map(item => ({ item, shortcut: true })),
  ]
  const results: ScanResult[] = []
  // All workers take from the same iterator.
  const waiting = entries.entries()

  async function work(): Promise<void> {
    for (const [index, entry] of waiting) {
      if (signal.aborted) return
      results[index] = { ...entry, issue: await findIssue(entry, checkItem, signal) }
    }
  }

  await Promise.all(Array.from({ length: workerCount }, work))
  return results
}

/** Each lost file and score needs a repair of its own. The others are one problem when they read the same. */
export function groupIssues(issues: readonly Issue[]): Issue[][] {
  const isAlone = ({ repair }: Issue) => repair === 'replace' || repair === 'download'
  return [...Map.groupBy(issues, issue => (isAlone(issue) ? issue : issue.message)).values()]
}

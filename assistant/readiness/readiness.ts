// Says before a service whether everything can be played: on the button of the opening check, kept up to date
// while nothing is on the screens, and in its dialog.

import { deckDetailsKey } from '../../common/deck-records.ts'
import type { CueContent } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { followed, whenChanged } from '../../common/signals.ts'
import { type StorageSpace, storage } from '../../common/storage.ts'
import { $, writeHidden, writeText, writeTitle } from '../../common/ui-actions.ts'
import { readDeckDetails } from '../../presentations/pages.ts'
import { standsOn } from '../../stage/stage.ts'
import { given } from '../given.ts'
import type { OutputChecks } from '../options.ts'
import { drawnInPlace } from '../panel/kept-focus.ts'
import { state } from '../state.ts'
import { scanReadiness } from './scan.ts'

/** Several changes in a row are checked once. */
const settleMs = 450

const materialSpaces: ReadonlySet<StorageSpace> = new Set([
  'presentations',
  'mediaLists',
  'mediaFiles',
  'countdowns',
  'hymnSongs',
  'hymnScores',
  'hymnOverrides',
])

/**
 * Every click on a page is remembered in its document's details, and every countdown on the screens is copied.
 * Neither changes what can be played. But a document that is still on the screens is deleted by a mark in its details.
 */
function isMaterial(space: StorageSpace, key: string, value: unknown): boolean {
  if (space === 'presentations' && key.startsWith(deckDetailsKey(''))) return !readDeckDetails(value)
  return materialSpaces.has(space) && (space !== 'countdowns' || key.startsWith('task:'))
}

interface Check {
  /** How often what can be played has changed. */
  changes: number
  /** What was found last, and for what. A failed check has no count. */
  last?: { context: string; count?: number }
  /** Its dialog is open, and checks by itself. */
  isShown: boolean
}

const check = followed<Check>({ changes: 0, last: undefined, isShown: false })
const button = $('#assistant-readiness')
const badge = $('#assistant-readiness-badge')
let scanning = new AbortController()

type CheckItem = OutputChecks['checkItem']

/** A cache of the items that could be played, by their JSON text. A write to a record that they need removes them. */
const proven = new Map<string, CueContent>()

/** Something to play has been written or deleted. */
function forgetTouched(space: StorageSpace, key: string): void {
  for (const [name, item] of proven) if (standsOn(item, space, key)) proven.delete(name)
}

/** Whatever earlier checks have found: the library may have been changed from elsewhere. */
export const checkAnew: CheckItem = async (item, ...how) => {
  const name = JSON.stringify(item)
  const before = check.changes
  proven.delete(name)
  await given.outputChecks.checkItem(item, ...how)
  // What has changed meanwhile may be what was checked.
  if (check.changes === before) proven.set(name, item)
}

const checkOnce: CheckItem = async (item, ...how) => {
  if (!proven.has(JSON.stringify(item))) await checkAnew(item, ...how)
}

/** Changes with everything that a report depends on. */
export function context(): string {
  const { deckId, revision } = given.getPresentation() ?? {}
  const pinned = state.shortcuts.map(item => [
    item.id,
    'mediaId' in item ? item.mediaId : undefined,
    'task' in item ? item.task.id : undefined,
    item.title,
  ])
  const setup = given.outputChecks.revision()
  return JSON.stringify([state.owner.id, state.version, deckId, revision, setup, check.changes, ...pinned])
}

function drawBadge(): void {
  const count = check.last?.context === context() ? check.last.count : undefined
  const [text, mark, label] =
    count === undefined
      ? ['…', 'pending', t('待复查')]
      : count > 0
        ? [String(count), 'attention', t('有 {0} 项待处理', [count])]
        : ['✓', 'ready', t('开场检查已通过')]
  const name = `${t('开场检查')} · ${label}`
  writeText(badge, text)
  if (badge.dataset.state !== mark) badge.dataset.state = mark
  writeHidden(badge, !state.items.length)
  writeTitle(button, name)
  if (button.ariaLabel !== name) button.ariaLabel = name
}

/** Takes the number of problems, if the context still holds. */
export function keepReport(checked: string, count?: number): void {
  if (checked === context()) check.last = { context: checked, count }
}

export function forgetReport(): void {
  check.last = undefined
}

export function setShown(isShown: boolean): void {
  check.isShown = isShown
}

/** What is to be checked now: nothing while something is on the screens. */
function dueContext(): string | undefined {
  if (!state.queueLoaded || !state.items.length || check.isShown || given.screens.shown()) return undefined
  const current = context()
  return check.last?.context === current ? undefined : current
}

async function scan(due: string): Promise<void> {
  scanning = new AbortController()
  const { signal } = scanning
  await new Promise(resolve => setTimeout(resolve, settleMs))
  if (signal.aborted) return
  const { items, shortcuts } = state
  const { inspect } = given.outputChecks
  try {
    const [results, { blocking }] = await Promise.all([scanReadiness(items, shortcuts, checkOnce, signal), inspect()])
    if (!signal.aborted) keepReport(due, results.filter(({ issue }) => issue).length + blocking)
  } catch {
    // Tried again after the next change.
    if (!signal.aborted) keepReport(due)
  }
}

export function setupReadiness(): void {
  storage.onChange((space, key, value) => {
    if (!isMaterial(space, key, value)) return
    forgetTouched(space, key)
    check.changes += 1
  })
  whenChanged(dueContext, due => {
    scanning.abort()
    if (due !== undefined) void scan(due)
  })
  drawnInPlace(drawBadge)
}

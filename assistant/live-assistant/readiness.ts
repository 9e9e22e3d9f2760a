// Says before a service whether everything can be played: on the button of the opening check, kept up to date
// while nothing is on the screens, and in its dialog.

import { deckDetailsKey } from '../../common/deck-records.ts'
import { t } from '../../common/i18n.ts'
import { type StorageSpace, storage } from '../../common/storage.ts'
import { $, writeHidden, writeText, writeTitle } from '../../common/ui-actions.ts'
import { readDeckDetails } from '../../presentations/presentations.ts'
import type { Assistant } from './assistant.ts'
import type { ReadinessOperations } from './operations.ts'
import { openReadinessDialog } from './readiness/dialog.ts'
import { scanReadiness } from './readiness/scan.ts'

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

/** What was found for one context. A failed check has no count. */
interface Report {
  key: string
  count?: number
}

interface Job {
  key: string
  controller: AbortController
}

/** The report on the button, as the dialog sees it. */
export interface ReadinessBadge {
  /** Changes with everything that a report depends on. */
  context(): string
  /** The dialog checks by itself. */
  stopScan(): void
  /** Takes the number of problems, if the context still holds. */
  report(key: string, count: number): void
  forget(): void
}

export function createReadiness(assistant: Assistant): ReadinessOperations {
  const { options, state } = assistant
  const { outputChecks } = options
  const button = $('#assistant-readiness')
  const badge = $('#assistant-readiness-badge')
  const dialog = $('#assistant-dialog')
  let changes = 0
  let last: Report | undefined
  let job: Job | undefined

  storage.onChange((space, key, value) => {
    if (isMaterial(space, key, value)) changes += 1
  })

  function context(): string {
    const { deckId, revision } = options.getPresentation() ?? {}
    const pinned = state.shortcuts.map(item => [
      item.id,
      'mediaId' in item ? item.mediaId : undefined,
      'task' in item ? item.task.id : undefined,
      item.title,
    ])
    const list = [state.owner.id, state.version, deckId, revision, outputChecks.revision(), changes, ...pinned]
    return JSON.stringify(list)
  }

  function drawBadge(key: string): void {
    const count = last?.key === key ? last.count : undefined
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

  function stopScan(): void {
    job?.controller.abort()
    job = undefined
  }

  function report(key: string, count?: number): void {
    const current = context()
    if (key === current) last = { key, count }
    drawBadge(current)
  }

  function forget(): void {
    last = undefined
    drawBadge(context())
  }

  const isOnAir = () => options.getOnAir() !== undefined

  async function scan({ key, controller: { signal } }: Job): Promise<void> {
    const { items, shortcuts } = state
    try {
      const [results, { blocking }] = await Promise.all([
        scanReadiness(items, shortcuts, outputChecks.checkItem, signal),
        outputChecks.inspect(),
      ])
      if (!signal.aborted) report(key, results.filter(({ issue }) => issue).length + blocking)
    } catch {
      // Tried again after the next change, not twice a second.
      if (!signal.aborted) report(key)
    }
  }

  function startScan(key: string): void {
    const started = { key, controller: new AbortController() }
    job = started
    setTimeout(async () => {
      if (!started.controller.signal.aborted && !isOnAir()) await scan(started)
      if (job === started) job = undefined
    }, settleMs)
  }

  return {
    scheduleReadiness() {
      if (!state.queueLoaded) return
      const key = context()
      drawBadge(key)
      if (job && (job.key !== key || isOnAir())) stopScan()
      const isKnown = last?.key === key
      const isDialogOpen = dialog.matches('.assistant-readiness-dialog[open]')
      if (isKnown || job || !state.items.length || isOnAir() || isDialogOpen) return
      startScan(key)
    },
    showReadiness() {
      openReadinessDialog(assistant, { context, stopScan, report, forget })
    },
  }
}

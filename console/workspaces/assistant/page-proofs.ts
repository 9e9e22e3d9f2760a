// Proves that a page of a document can be shown. A large one takes its time, so the next page of the list is read and
// drawn while nobody waits for it, and each page only once.

import { checkTimeoutMs } from '../../../assistant/options.ts'
import { samePage } from '../../../common/deck-records.ts'
import type { CueOf } from '../../../common/flow-records.ts'
import type { PresentationFrame } from '../../../common/frames/presentation.ts'
import { t } from '../../../common/i18n.ts'
import { whenChanged } from '../../../common/signals.ts'
import { screens } from '../../../output/screens.ts'
import { checkPresentation, newestDetails } from '../../../presentations/pages.ts'
import { consoleState } from '../../state.ts'
import { currentCue } from './current-cue.ts'

type Page = Pick<PresentationFrame, 'deckId' | 'revision' | 'page'>

/** Timeout of the idle callback, for a console that is never idle. */
const latestMs = 500

/** By the document, its revision and the page. A proof may be under way; one that has failed is taken again. */
const proofs = new Map<string, Promise<void>>()

const keyOf = ({ deckId, revision, page }: Page): string => JSON.stringify([deckId, revision, page])

const isCurrent = async ({ deckId, revision }: Page): Promise<boolean> =>
  (await newestDetails(deckId))?.revision === revision

async function prove(page: Page, signal: AbortSignal): Promise<void> {
  await checkPresentation(page.deckId, page.page, signal)
  if (!(await isCurrent(page))) throw new Error(t('文档已更新，请重新打开后执行。'))
}

/** Fails with the reason why the page can't be shown. */
export async function provePage(page: Page, signal: AbortSignal): Promise<void> {
  const sent = screens.sent()
  // The next line of the page on the screens, which stays stored when it is corrected.
  if (sent?.kind === 'presentation' && samePage(sent, page)) return
  const key = keyOf(page)
  const known = proofs.get(key)
  await known
  // The document may have been changed or removed since.
  if (known && (await isCurrent(page))) return
  const proof = prove(page, signal)
  proofs.set(key, proof)
  await proof.catch(error => {
    proofs.delete(key)
    throw error
  })
}

function nextPage(): CueOf<'presentation'> | undefined {
  const next = screens.isBusy() ? undefined : consoleState.liveAssistant.next()
  return next?.kind === 'presentation' ? next : undefined
}

async function proveNext(): Promise<void> {
  const next = nextPage()
  const page = next && (await currentCue(next)).state
  if (page && !proofs.has(keyOf(page))) await provePage(page, AbortSignal.timeout(checkTimeoutMs))
}

export function provePagesAhead(): void {
  whenChanged(screens.shown, frame => {
    if (frame?.kind !== 'presentation') return
    proofs.set(keyOf(frame), Promise.resolve())
    // Its next page may come without the list.
    requestIdleCallback(() => newestDetails(frame.deckId).catch(() => {}), { timeout: latestMs })
  })
  whenChanged(
    () => {
      const next = nextPage()
      return next && keyOf(next.state)
    },
    key => {
      // Who plays the page is told what is wrong with it.
      if (key) requestIdleCallback(() => proveNext().catch(() => {}), { timeout: latestMs })
    },
  )
}

// Brings chosen content into the document: as pages after the current one, or as text on its canvas.

import { failureMessage, t } from '../../common/i18n.ts'
import { $, element } from '../../common/ui-actions.ts'
import { findCanvas } from '../canvas/find-canvas.ts'
import { session } from '../given.ts'
import { showTools } from '../inspector/modes.ts'
import { addObject } from '../object-editor.ts'
import { insertPages } from '../pages/insert-pages.ts'
import type { IncomingPage, IncomingPages } from '../types.ts'
import { hideDeckAdd, hideInsertPanel } from './hide-panels.ts'
import { completePages } from './incoming-pages.ts'
import { insertState } from './insert-state.ts'
import { canvasTextColor, canvasTexts } from './text-boxes.ts'

/** Fails with a message for the operator, and then nothing has changed. */
export const insertIncoming = (pages: readonly IncomingPage[]): void =>
  insertPages(completePages(pages, session.slide()))

function insertTexts(pages: readonly IncomingPage[]): void {
  const color = canvasTextColor(session.slide()!, findCanvas().editableRegions)
  const texts = canvasTexts(pages, color, element('canvas').getContext('2d')!)
  // Checked before the first text is added, so an empty result leaves the canvas as it was.
  if (!texts.length) throw new Error(t('这项内容暂无可插入的页面。'))
  for (const text of texts) addObject(text, true)
}

/**
 * Takes finished pages or a function that makes them and reports its progress. Failures inside the
 * work end as a message instead of a rejection, which is why callers can drop the promise.
 */
export async function insertContent(pages: IncomingPages): Promise<void> {
  if (!session.isReady()) return
  // Read once before any waiting, so the insertion and the messages after it agree on the target.
  const { insertToCanvas } = insertState
  const panelStatus = $('#slide-insert-status')
  const canvasStatus = $('#slide-rich-status')
  // Chosen while the panel still shows; progress and errors go where the operator is looking.
  const place = $('#slide-insert-panel').hidden ? canvasStatus : panelStatus
  const say = (message: string) => session.report(message, place)
  const working = t('正在插入…')
  // A single page shows no count; the second of three shows 2 / 3.
  const progress = (done: number, all: number) => say(all > 1 ? `${working} ${done} / ${all}` : working)
  try {
    await session.whileBusy(async () => {
      say(working)
      // All pages are made before the first is inserted, so a file that fails halfway adds
      // nothing.
      const incoming = typeof pages === 'function' ? await pages(progress) : pages
      if (insertToCanvas) insertTexts(incoming)
      else insertIncoming(incoming)
      // Reached after a successful insertion; on failure the panels aren't closed here.
      hideInsertPanel()
      hideDeckAdd()
      showTools('text')
    })
  } catch (error) {
    // It may name a file, in whatever language.
    say(t(failureMessage(error)) || t('无法插入内容。'))
    // Skips the success messages and the change of focus.
    return
  }
  session.report(insertToCanvas ? t('内容已插入当前页画布。') : t('内容已插入当前页之后。'), panelStatus)
  session.report(
    insertToCanvas ? t('内容已插入当前页画布，可继续编辑。') : t('内容已插入当前页之后，可在画布中继续编辑。'),
    canvasStatus,
  )
  session.focus($('#slide-tool-text'))
}

// Brings chosen content into the document: as pages after the current one, or as text on its canvas.

import { failureMessage, t } from '../../common/i18n.ts'
import { $, element } from '../../common/ui-actions.ts'
import type { SlideCanvas } from '../../slides/slide-objects.ts'
import { insertPages } from '../pages/insert-pages.ts'
import type { Editor, IncomingPage, IncomingPages, InsertState } from '../types.ts'
import { canvasTextColor, canvasTexts } from './canvas-text.ts'
import { completePages } from './incoming-pages.ts'

export interface ContentInsertion {
  insertContent(pages: IncomingPages): Promise<void>
  /** Fails with a message for the operator, and then nothing has changed. */
  insertIncoming(pages: readonly IncomingPage[]): void
}

export function createContentInsertion(editor: Editor, state: InsertState): ContentInsertion {
  const { session } = editor
  const canvas = $<SlideCanvas>('#slide-editor-preview')
  const panel = $('#slide-insert-panel')

  const insertIncoming = (pages: readonly IncomingPage[]) => insertPages(completePages(pages, session.slide()))

  function insertTexts(pages: readonly IncomingPage[]): void {
    const color = canvasTextColor(session.slide()!, canvas.editableRegions)
    const texts = canvasTexts(pages, color, element('canvas').getContext('2d')!)
    if (!texts.length) throw new Error(t('这项内容暂无可插入的页面。'))
    for (const text of texts) editor.operations.objectEditor.add(text, true)
  }

  async function insertContent(pages: IncomingPages): Promise<void> {
    if (!session.isReady()) return
    const { operations } = editor
    const { insertToCanvas } = state
    const place = panel.hidden ? undefined : $('#slide-insert-status')
    const say = (message: string) => session.report(message, place)
    const working = t('正在插入…')
    const progress = (done: number, all: number) => say(all > 1 ? `${working} ${done} / ${all}` : working)
    try {
      await session.whileBusy(async () => {
        say(working)
        const incoming = typeof pages === 'function' ? await pages(progress) : pages
        if (insertToCanvas) insertTexts(incoming)
        else insertIncoming(incoming)
        operations.closeInsertPanel(false)
        operations.closeDeckAdd(false)
        operations.showTools('text')
      })
    } catch (error) {
      // It may name a file, in whatever language.
      say(t(failureMessage(error)) || t('无法插入内容。'))
      return
    }
    session.report(
      insertToCanvas ? t('内容已插入当前页画布，可继续编辑。') : t('内容已插入当前页之后，可在画布中继续编辑。'),
    )
    session.focus($('#slide-tool-text'))
  }

  return { insertContent, insertIncoming }
}

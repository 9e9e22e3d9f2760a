// Gives the background or the whole look of the current page to others, and takes the last such batch back.

import { joinTexts, t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import type { Slide } from '../../slides/types.ts'
import { invalidateStyleThumbnail } from '../canvas/thumbnails.ts'
import { finishCanvasText } from '../canvas-text/writing.ts'
import { session } from '../given.ts'
import { renderPage } from '../pages/render-page.ts'
import { spreadBackground, spreadStyle, takeBackgroundsBack, takeStylesBack } from './batches.ts'
import { lastBatches, syncBatchUndo } from './last-batches.ts'
import { openScopeDialog } from './scope-dialog.ts'

/**
 * Backgrounds and styles each have a command, an undo button and a status line. lastBatches keeps
 * one batch of either kind, so taking one back leaves the other alone.
 */
export function setupBatchCommands(): void {
  const scope = $('#slide-background-scope')
  const backgroundStatus = $('#slide-background-batch-status')
  const styleAll = $('#slide-style-all')
  const styleStatus = $('#slide-style-status')

  /** One step, after which every page that it changed is drawn anew. */
  const changePages = (change: () => readonly Slide[]) =>
    session.change(() => {
      // change() is evaluated once, before the loop, so the pages already have their new look when
      // their thumbnails are invalidated.
      for (const slide of change()) invalidateStyleThumbnail(slide)
      // Reads lastBatches, which change() may just have filled or emptied, so it can't come
      // earlier.
      syncBatchUndo()
      renderPage()
    })

  scope.addEventListener('click', () => {
    if (!session.isReady()) return
    finishCanvasText()
    openScopeDialog(session, {
      apply(slides, background) {
        changePages(() => {
          const changes = spreadBackground(slides, background)
          // An empty batch leaves the previous one in place: after a run over 3 pages, a run that
          // changes none still lets those 3 be taken back.
          if (changes.length) lastBatches.backgrounds = changes
          backgroundStatus.textContent = slides.length
            ? t('已修改 {0} 页背景，可撤销。', [slides.length])
            : t('所选页面已使用此背景。')
          return slides
        })
      },
      focusElsewhere: () => session.focus(scope),
    })
  })

  $('#slide-background-batch-undo').addEventListener('click', () => {
    changePages(() => {
      const { restored, kept } = takeBackgroundsBack(lastBatches.backgrounds, session.model!.slides)
      // Emptied even if some pages were kept, so a batch can be taken back only once.
      lastBatches.backgrounds = []
      backgroundStatus.textContent = t('已恢复 {0} 页背景；{1} 页已有新修改，予以保留。', [restored.length, kept])
      return restored
    })
    // The undo button has just been hidden and can't hold the focus, so it goes to the button that
    // starts a new batch.
    session.focus(scope)
  })

  styleAll.addEventListener('click', () => {
    const source = session.slide()
    if (!source || source.sourceMode) return
    changePages(() => {
      const { slides } = session.model!
      // The source is among these pages too, but its style equals itself, so spreadStyle returns
      // no change for it and the message can speak of other pages.
      const changes = spreadStyle(slides, source)
      if (changes.length) lastBatches.styles = changes
      // Counted separately, since the list of changes doesn't tell imported pages from those that
      // already had the style.
      const skipped = slides.filter(({ sourceMode }) => sourceMode).length
      styleStatus.textContent = joinTexts(
        changes.length ? t('已将当前样式应用到另外 {0} 页，可撤销。', [changes.length]) : t('其他页面已使用此样式。'),
        skipped && t('已跳过 {0} 个导入页。', [skipped]),
      )
      return changes.map(({ slide }) => slide)
    })
  })

  $('#slide-style-undo').addEventListener('click', () => {
    changePages(() => {
      const { restored, kept } = takeStylesBack(lastBatches.styles, session.model!.slides)
      lastBatches.styles = []
      styleStatus.textContent = joinTexts(
        t('已恢复 {0} 页原来的样式。', [restored.length]),
        kept && t('另外 {0} 页已有新的样式修改，已保留。', [kept]),
      )
      return restored
    })
    session.focus(styleAll)
  })
}

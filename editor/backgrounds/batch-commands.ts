// Gives the background or the whole look of the current page to others, and takes the last such batch back.

import { joinTexts, t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import type { Slide } from '../../slides/types.ts'
import { renderPage } from '../pages/render-page.ts'
import type { BackgroundOperations, Editor } from '../types.ts'
import { spreadBackground, spreadStyle, takeBackgroundsBack, takeStylesBack } from './batches.ts'
import { openScopeDialog } from './scope-dialog.ts'

export function createBatchCommands(editor: Editor): Pick<BackgroundOperations, 'forgetBatches'> {
  const { session } = editor
  const scope = $('#slide-background-scope')
  const backgroundUndo = $('#slide-background-batch-undo')
  const backgroundStatus = $('#slide-background-batch-status')
  const styleAll = $('#slide-style-all')
  const styleUndo = $('#slide-style-undo')
  const styleStatus = $('#slide-style-status')

  /** One step, after which every page that it changed is drawn anew. */
  const changePages = (change: () => readonly Slide[]) =>
    session.change(() => {
      for (const slide of change()) editor.operations.invalidateStyleThumbnail(slide)
      backgroundUndo.hidden = !session.backgroundBatchUndo.length
      renderPage()
    })

  scope.addEventListener('click', () => {
    if (!session.isReady()) return
    editor.operations.finishCanvasText()
    openScopeDialog(session, {
      apply(slides, background) {
        changePages(() => {
          const changes = spreadBackground(slides, background)
          if (changes.length) session.backgroundBatchUndo = changes
          backgroundStatus.textContent = slides.length
            ? t('已修改 {0} 页背景，可撤销。', [slides.length])
            : t('所选页面已使用此背景。')
          return slides
        })
      },
      focusElsewhere: () => session.focus(scope),
    })
  })

  backgroundUndo.addEventListener('click', () => {
    changePages(() => {
      const { restored, kept } = takeBackgroundsBack(session.backgroundBatchUndo, session.model!.slides)
      session.backgroundBatchUndo = []
      backgroundStatus.textContent = t('已恢复 {0} 页背景；{1} 页已有新修改，予以保留。', [restored.length, kept])
      return restored
    })
    session.focus(scope)
  })

  styleAll.addEventListener('click', () => {
    const source = session.slide()
    if (!source || source.sourceMode) return
    changePages(() => {
      const { slides } = session.model!
      const changes = spreadStyle(slides, source)
      if (changes.length) session.styleUndo = changes
      const skipped = slides.filter(({ sourceMode }) => sourceMode).length
      styleStatus.textContent = joinTexts(
        changes.length ? t('已将当前样式应用到另外 {0} 页，可撤销。', [changes.length]) : t('其他页面已使用此样式。'),
        skipped && t('已跳过 {0} 个导入页。', [skipped]),
      )
      return changes.map(({ slide }) => slide)
    })
  })

  styleUndo.addEventListener('click', () => {
    changePages(() => {
      const { restored, kept } = takeStylesBack(session.styleUndo, session.model!.slides)
      session.styleUndo = []
      styleStatus.textContent = joinTexts(
        t('已恢复 {0} 页原来的样式。', [restored.length]),
        kept && t('另外 {0} 页已有新的样式修改，已保留。', [kept]),
      )
      return restored
    })
    session.focus(styleAll)
  })

  return {
    forgetBatches() {
      session.styleUndo = []
      session.backgroundBatchUndo = []
      backgroundUndo.hidden = styleUndo.hidden = true
      // What they offer to take back is gone.
      backgroundStatus.textContent = styleStatus.textContent = ''
    },
  }
}

// What the inspector does with the current page as a whole: pass on its style, show its text line by line, take its
// media and its picture away.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import { applySlideStyle, readSlideStyle } from '../../slides/slide-style.ts'
import type { Slide } from '../../slides/types.ts'
import { syncBatchUndo } from '../backgrounds/last-batches.ts'
import { supersedeBackground } from '../backgrounds/loading.ts'
import { refreshPreview } from '../canvas/preview.ts'
import { session } from '../given.ts'
import { renderPage } from '../pages/render-page.ts'

/** One step on the current page, after which every tool shows it anew. */
const changePage = (change: (slide: Slide) => void) =>
  session.change(() => {
    change(session.slide()!)
    renderPage()
  })

/** The switch for lines one by one, and the buttons for the page's style. */
export function syncPageCommands({ sourceMode, media, reveal: isRevealed = false }: Slide): void {
  const reveal = $<HTMLInputElement>('#slide-reveal')
  reveal.checked = isRevealed
  reveal.disabled = sourceMode !== undefined || !!media
  $('#slide-reveal-hint').textContent = media ? t('媒体页无法逐条显示正文。') : t('每行一项，上屏后按下一步展开。')
  $<HTMLButtonElement>('#slide-style-paste').disabled = !session.copiedStyle || sourceMode !== undefined
  syncBatchUndo()
}

export function setupPageOptions(): void {
  const reveal = $<HTMLInputElement>('#slide-reveal')
  const paste = $<HTMLButtonElement>('#slide-style-paste')
  const styleStatus = $('#slide-style-status')

  reveal.addEventListener('change', () => {
    session.change(() => {
      const slide = session.slide()!
      if (reveal.checked) slide.reveal = true
      else delete slide.reveal
      refreshPreview()
    })
  })

  $('#slide-style-copy').addEventListener('click', () => {
    const slide = session.slide()
    if (!slide || slide.sourceMode || !session.isReady()) return
    session.copiedStyle = readSlideStyle(slide)
    paste.disabled = false
    styleStatus.textContent = t('已复制当前页样式，可切到其他页或其他文档粘贴。')
  })

  paste.addEventListener('click', () => {
    const { copiedStyle } = session
    if (!copiedStyle || session.slide()?.sourceMode) return
    const isPasted = changePage(slide => {
      supersedeBackground()
      applySlideStyle(slide, copiedStyle)
    })
    if (!isPasted) return
    styleStatus.textContent = t('已粘贴背景、版式和整段文字格式，页面内容保留。')
  })

  $('#slide-remove-media').addEventListener('click', () => {
    changePage(slide => {
      delete slide.media
      delete slide.additionalMedia
    })
  })

  $('#slide-remove-image').addEventListener('click', () => {
    const isRemoved = changePage(slide => {
      slide.image = null
    })
    if (!isRemoved) return
    session.report(t('已移除图片。'))
    session.focus($('#slide-image-button'))
  })
}

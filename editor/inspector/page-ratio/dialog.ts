// Shows every page of the document as it is and as it would be in the other shape, before it changes.

import { t } from '../../../common/i18n.ts'
import { button, captionedField, createFormDialog, element, isFocusLost } from '../../../common/ui-actions.ts'
import { changeSlideRatio } from '../../../slides/slide-geometry.ts'
import { drawAuthoredSlide } from '../../../slides/slide-objects.ts'
import type { AspectRatio, PresentationDocument } from '../../../slides/types.ts'
import { forgetBatches } from '../../backgrounds/last-batches.ts'
import { session } from '../../given.ts'
import { renderPage } from '../../pages/render-page.ts'

/**
 * Shared by both canvases, so that sizes before and after can be compared by eye.
 */
const previewScale = 0.35

interface Preview {
  figure: HTMLElement
  canvas: HTMLCanvasElement
}

/**
 * The canvas stays empty until compare() draws on it.
 */
function preview(caption: string): Preview {
  const canvas = element('canvas')
  const figure = element('figure')
  figure.append(element('figcaption', undefined, caption), canvas)
  return { figure, canvas }
}

/**
 * The option's value is the index from 0, which compare() turns back into a number; its label
 * counts from 1.
 */
function pageList({ slides }: PresentationDocument, current: number): HTMLSelectElement {
  const list = element('select')
  list.ariaLabel = t('预览页面')
  list.append(
    ...slides.map(({ title }, index) => {
      const label = `${t('第 {0} 页', [index + 1])} · ${title || t('未命名页面')}`
      return new Option(label, String(index), false, index === current)
    }),
  )
  return list
}

/**
 * Everything happens within one session.change(), so that one step back restores the pages and the
 * ratio together. Removed pages are converted too, or one that is brought back would have the
 * former shape.
 */
function convert(model: PresentationDocument, ratio: AspectRatio): void {
  session.change(() => {
    model.slides = model.slides.map(slide => changeSlideRatio(slide, ratio))
    model.aspectRatio = ratio
    session.removedPages = session.removedPages.map(removed => ({
      ...removed,
      slide: changeSlideRatio(removed.slide, ratio),
    }))
    // They hold the pages that were replaced.
    forgetBatches()
    renderPage()
  })
}

export function openRatioDialog(from: AspectRatio, to: AspectRatio): void {
  const { model } = session
  if (!model) return
  // False once another document is open or the dialog has closed. It reads 'dialog', which is
  // declared further down, so it may only be called after createFormDialog() has returned.
  const isCurrent = () => session.model === model && dialog.open
  const pages = pageList(model, session.index)
  const before = preview(t('当前 {0}', [from]))
  const after = preview(t('切换后 {0}', [to]))
  const explanation = t(
    '应用到整份文档。内容居中保留尺寸；超出新画布的对象会整体等比缩小或移入画布，可切换页面逐页核对预览，确认后再应用。',
  )
  const note = element('p')
  note.role = 'status'
  const apply = button(
    t('应用到整份文档'),
    () => {
      // Has to be asked before the dialog closes, since a closed dialog no longer counts as
      // current.
      if (!isCurrent()) return
      dialog.close()
      convert(model, to)
    },
    'primary',
  )

  /** While the list was disabled it lost the focus. The widget in front of it takes a moment to be enabled again. */
  function giveFocusBack(): void {
    // Tries again with each frame and ends as soon as the focus holds or the dialog is no longer
    // current.
    if (!isCurrent() || !isFocusLost()) return
    pages.focus()
    requestAnimationFrame(giveFocusBack)
  }

  async function compare(): Promise<void> {
    // The list is locked so that a second page can't be drawn onto the same canvases meanwhile.
    // Applying waits for a finished preview and stays locked after a failed one, until another
    // page succeeds.
    apply.disabled = pages.disabled = true
    note.textContent = explanation
    const slide = model!.slides[Number(pages.value)]
    try {
      // A document without pages has an empty list, and Number('') is 0, where no slide stands.
      // Nothing is drawn then, but the change can still be applied.
      if (slide) {
        const changed = changeSlideRatio(slide, to)
        await Promise.all([
          drawAuthoredSlide(before.canvas, slide, previewScale),
          drawAuthoredSlide(after.canvas, changed, previewScale),
        ])
      }
      apply.disabled = !isCurrent()
    } catch {
      note.textContent = t('预览失败，请检查本页素材后重试。')
    }
    pages.disabled = false
    giveFocusBack()
  }
  pages.addEventListener('change', compare)

  const pair = element('div', 'slide-ratio-previews')
  pair.append(before.figure, after.figure)
  const { dialog, open } = createFormDialog({
    id: 'slide-ratio-dialog',
    className: 'slide-ratio-dialog',
    title: t('页面比例：{0} → {1}', [from, to]),
    name: t('预览页面比例切换'),
    content: [note, captionedField(t('预览页面'), pages), pair],
    confirm: apply,
    // The list that opened it lies in a panel that has closed.
    focusElsewhere: session.focus,
  })
  // Opened before the first comparison, because compare() unlocks the apply button only while the
  // dialog is open.
  open()
  void compare()
}

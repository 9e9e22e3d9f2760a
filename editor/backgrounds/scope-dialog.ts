// Asks which pages get the background of the current one, and tells beforehand how many will change.

import { t } from '../../common/i18n.ts'
import { button, captionedField, createFormDialog, element, namedGroup, selectOf } from '../../common/ui-actions.ts'
import { enhanceSelect } from '../../common/widgets/kit.ts'
import type { Slide } from '../../slides/types.ts'
import { backgroundSnapshot, sameBackground } from '../page-commands/page-background.ts'
import type { EditorSession, PageBackground } from '../types.ts'
import { countBackground } from './batches.ts'

interface ScopeAnswers {
  /** With the pages that have another background. */
  apply(slides: Slide[], background: PageBackground): void
  focusElsewhere(): void
}

interface PageChoice {
  slide: Slide
  box: HTMLInputElement
  row: HTMLElement
}

function pageChoice(slide: Slide, index: number): PageChoice {
  // Any `sourceMode` marks a page as imported. Its box cannot be ticked, and its caption says that
  // it will be skipped.
  const isImported = slide.sourceMode !== undefined
  const box = element('input')
  box.type = 'checkbox'
  box.disabled = isImported
  // The first page with the title "Intro" reads "第 1 页 · Intro"; a title of mere spaces falls back
  // to the words for an untitled page.
  const words = [
    t('第 {0} 页', [index + 1]),
    slide.title.trim() || t('无标题'),
    ...(isImported ? [t('导入页，跳过')] : []),
  ]
  const row = element('label', 'check')
  row.append(box, element('span', undefined, words.join(' · ')))
  return { slide, box, row }
}

export function openScopeDialog(session: EditorSession, { apply, focusElsewhere }: ScopeAnswers): void {
  // The caller must have a document and a current page. Both are held from here on, so that
  // confirming can tell whether they are still the same.
  const model = session.model!
  const source = session.slide()!
  const background = backgroundSnapshot(source)

  const scope = selectOf({ current: t('仅当前页'), selected: t('勾选目标页'), all: t('整篇文档') })
  scope.dataset.compactSelect = ''
  const choices = model.slides.map(pageChoice)
  const pages = namedGroup('slide-scope-pages', t('勾选目标页'), ...choices.map(({ row }) => row))
  const count = element('p')
  count.role = 'status'
  // The handler is a hoisted function, so it can be passed before its text. It uses `dialog`,
  // which exists by the time of a click.
  const confirm = button(t('确认应用'), applyBackground, 'primary')

  // Imported pages stay in the list for the whole document. Sorting them out is left to
  // countBackground, whose count of skipped pages goes into the message.
  function chosenPages(): Slide[] {
    if (scope.value === 'current') return [source]
    return choices.filter(({ box }) => scope.value === 'all' || box.checked).map(({ slide }) => slide)
  }

  function update(): void {
    pages.hidden = scope.value !== 'selected'
    const { changed, same, skipped } = countBackground(chosenPages(), background)
    count.textContent = t('将修改 {0} 页背景；另有 {1} 页已相同，{2} 页跳过。', [changed.length, same, skipped])
    // Pages that already match keep the button usable: 0 to change and 3 the same can be
    // confirmed, while no ticked page gives 0 + 0 and disables it.
    confirm.disabled = changed.length + same === 0
  }

  function applyBackground(): void {
    // A picture that was still loading may have arrived meanwhile.
    const isCurrent = session.model === model && model.slides.includes(source) && sameBackground(source, background)
    // The dialog stays open and nothing is applied. The message stands where the count was, until
    // the next change in the form counts anew.
    if (!isCurrent) {
      count.textContent = t('文档或来源背景已变化，请关闭后重新选择。')
      return
    }
    dialog.close()
    // Counted again at this moment, because the pages may have changed since the last update.
    // Pages that already match are not handed over.
    apply(countBackground(chosenPages(), background).changed, background)
  }

  const note = t('仅复制背景，保留文字、版式、图片及媒体。导入原稿页会跳过。保存文档后仍需确认上屏。')
  const content = [captionedField(t('应用范围'), scope), pages, count, element('small', undefined, note)]
  const { dialog, form, open } = createFormDialog({
    id: 'slide-background-scope-dialog',
    title: t('应用当前背景'),
    content,
    confirm,
    // `widget` is assigned further down; the arrow function reads it on closing, not now.
    closed: () => widget.dispose(),
    focusElsewhere,
  })
  // Change events of the select and of the checkboxes bubble up to the form, so one listener
  // serves them. The first count needs the direct call below, as no event has fired yet.
  form.addEventListener('change', update)
  const widget = enhanceSelect(scope)
  update()
  open(scope)
}

// The outline of a talk, made into pages: one that shows its points line by line, or one for each point.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import { createSermonPages, parseSermonPoints } from '../../slides/sermon-outline.ts'
import { pageLimit } from '../../slides/slide-geometry.ts'
import type { Slide } from '../../slides/types.ts'
import { session } from '../given.ts'
import { showTools } from '../inspector/modes.ts'
import { pageBeforeNext } from '../pages/insert-pages.ts'
import { readOutline, suggestOutline } from '../session.ts'
import { chooseSource, showDeckAdd } from './add-pages.ts'
import { hideInsertPanel, hideOutline } from './hide-panels.ts'
import { insertIncoming } from './insert-content.ts'

/**
 * Matches lines such as "1. ", "12、" or "三、". Three digits before the mark, as in "123.", don't
 * match.
 */
const numberedLine = /^\s*(?:\d{1,2}[.、．)]|[一二三四五六七八九十]+[、．.])/

/** A body whose every line is numbered is an outline already. */
function isNumberedList(body: string): boolean {
  // Blank lines are ignored, and a single numbered line isn't enough to count as a list.
  const lines = body.split('\n').filter(line => line.trim())
  return lines.length > 1 && lines.every(line => numberedLine.test(line))
}

/**
 * Makes the pages afresh from the form and the look of the current page, which must exist. Both
 * the preview and the final generation use it, so they agree.
 */
function outlinePages(): Slide[] {
  const { theme, backgroundImage, backgroundName, backgroundGradient, titleStyle, bodyStyle } = session.slide()!
  const look = { theme, backgroundImage, backgroundName, backgroundGradient, titleStyle, bodyStyle }
  const { text, ...outline } = readOutline()
  // The points come straight from the field instead of the text in readOutline, and the look is
  // spread last, so it wins over outline settings of the same name.
  return createSermonPages({ ...outline, text: $<HTMLTextAreaElement>('#slide-outline-points').value, ...look })
}

/**
 * Gives the status text and also sets the confirm button. It throws when the pages don't fit,
 * which updateOutline turns into a disabled button and a message.
 */
function describePages(): string {
  const confirm = $<HTMLButtonElement>('#slide-outline-confirm')
  const pages = outlinePages()
  const room = pageLimit - session.model!.slides.length
  // With room for 3 pages, an outline of 4 stops here, before the button is enabled.
  if (pages.length > room) throw new Error(t('还可添加 {0} 页，请减少要点或移除部分页面。', [room]))
  confirm.disabled = false
  confirm.textContent = t('生成 {0} 页', [pages.length])
  const mode = readOutline().mode === 'reveal' ? t('同一页逐条显示') : t('分点讲解')
  const count = parseSermonPoints($<HTMLTextAreaElement>('#slide-outline-points').value).length
  return t('{0} 个要点 · {1} · 添加在第 {2} 页之后', [count, mode, pageBeforeNext() + 1])
}

export function updateOutline(): void {
  const status = $('#slide-outline-status')
  const confirm = $<HTMLButtonElement>('#slide-outline-confirm')
  // While the panel is hidden nothing is computed, so show has to come before this call.
  if ($('#slide-outline-panel').hidden || !session.model) return
  $('#slide-outline-overview-setting').hidden = readOutline().mode === 'reveal'
  try {
    status.textContent = describePages()
  } catch (error) {
    // Undoes what an earlier valid input left on the button, such as its page count.
    confirm.disabled = true
    confirm.textContent = t('生成页面')
    status.textContent = (error as Error).message
  }
}

function leave(): void {
  hideOutline()
  chooseSource()
  session.focus($('#slide-outline-open'))
}

/**
 * Closes the other panel and reveals this one without filling it; callers run updateOutline
 * afterwards.
 */
function show(): void {
  const opener = $('#slide-outline-open')
  hideInsertPanel()
  showDeckAdd()
  chooseSource(opener)
  $('#slide-outline-panel').hidden = false
  opener.ariaExpanded = 'true'
}

function open(): void {
  const points = $<HTMLTextAreaElement>('#slide-outline-points')
  const slide = session.slide()
  if (!slide || !session.isReady()) return
  // A second press of the opener closes the panel again.
  if (!$('#slide-outline-panel').hidden) {
    leave()
    return
  }
  show()
  // A suggestion is made just for an empty field, so points already typed are kept.
  if (!points.value && isNumberedList(slide.body)) suggestOutline(slide.title || t('演示提纲'), slide.body)
  updateOutline()
  points.focus()
}

function generate(): void {
  try {
    // Made before the change begins, so a failure here shows its message with the document
    // untouched.
    const pages = outlinePages()
    const isDone = session.change(() => {
      // The field is cleared after the insertion, so when the pages are refused the points are
      // still there to correct.
      insertIncoming(pages)
      $<HTMLTextAreaElement>('#slide-outline-points').value = ''
      showTools('text')
    })
    // The change didn't go through, so no success is reported.
    if (!isDone) return
    const next = pages.some(({ reveal }) => reveal)
      ? t('上屏后点下一步逐条显示，上一步可撤回。')
      : t('按顺序翻页即可展示。')
    session.report(t('已生成 {0} 页演示提纲，{1}', [pages.length, next]), $('#slide-rich-status'))
  } catch (error) {
    $('#slide-outline-status').textContent = (error as Error).message
  }
}

/** Shows the outline with a message, the focus on its points. */
export function revealOutline(message: string): void {
  show()
  updateOutline()
  // Comes after updateOutline, which writes its own text to the same status and would replace the
  // message.
  $('#slide-outline-status').textContent = message
  $<HTMLTextAreaElement>('#slide-outline-points').focus()
}

export function setupOutline(): void {
  const panel = $('#slide-outline-panel')
  const opener = $('#slide-outline-open')
  const title = $('#slide-outline-title')
  const points = $<HTMLTextAreaElement>('#slide-outline-points')
  const confirm = $<HTMLButtonElement>('#slide-outline-confirm')

  opener.addEventListener('click', open)
  $('#slide-outline-close').addEventListener('click', leave)
  confirm.addEventListener('click', generate)
  // Input events bubble, so one listener on the panel refreshes the page count for every field in
  // it.
  panel.addEventListener('input', updateOutline)
  panel.addEventListener('keydown', event => {
    // An Enter or Escape that belongs to the input method must neither move the focus nor close
    // the panel.
    if (event.isComposing || event.defaultPrevented || session.busy) return
    if (event.key === 'Enter' && event.target === title) {
      event.preventDefault()
      points.focus()
    }
    if (event.key !== 'Escape') return
    event.preventDefault()
    event.stopPropagation()
    leave()
  })
}

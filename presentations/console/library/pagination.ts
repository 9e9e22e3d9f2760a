// The buttons under the preview that lead through the selected document, and the dialog that asks for a page.

import { sameDocument, sameRevision } from '../../../common/deck-records.ts'
import type { PresentationFrame } from '../../../common/frames/presentation.ts'
import { t } from '../../../common/i18n.ts'
import { $ } from '../../../common/ui-actions.ts'
import { nextPresentationStep, presentationStep } from '../../../slides/sermon-outline.ts'
import type { Selection } from '../selection.ts'

interface PaginationOptions {
  selection: Selection
  /**
   * Both are functions because the answer can change: the jump dialog asks for it each time it
   * opens.
   */
  liveDeck(): string | undefined
  lastProjection(): PresentationFrame | undefined
  report(message: string): void
}

/**
 * Returns the function that refills the list; `setupPagination` calls it only when another
 * document or revision is selected.
 */
function setupGroupJump(selection: Selection): (state: PresentationFrame | undefined) => void {
  const choice = $<HTMLSelectElement>('#presentation-group-jump')
  choice.addEventListener('change', () => {
    const page = Number(choice.value)
    // Back to the first entry, so that choosing the same group again still fires a change. Setting
    // the value from code fires none.
    choice.value = ''
    // The first entry has an empty value, which becomes 0 and is skipped. The screens do not
    // follow a jump to a group.
    if (page) selection.move(page, false)
  })
  return state => {
    const groups = state?.groups ?? []
    choice.hidden = !groups.length
    choice.replaceChildren(
      new Option(t('跳转到分组'), ''),
      ...groups.map(({ name, page }) => new Option(name, String(page))),
    )
  }
}

function setupJumpDialog({ selection, liveDeck, lastProjection, report }: PaginationOptions): void {
  const dialog = $<HTMLDialogElement>('#presentation-jump-dialog')
  const field = $<HTMLInputElement>('#presentation-jump-page')
  // Set when the dialog opens and read when it is submitted, so that the answer counts for the
  // document and the hint that the operator saw.
  let asked: PresentationFrame | undefined
  let followsScreens = false

  $('#presentation-jump').addEventListener('click', () => {
    asked = selection.current()
    if (!asked || asked.pages < 2) return
    followsScreens = liveDeck() === asked.deckId && sameDocument(lastProjection(), asked)
    const hint = followsScreens ? '可选第 1–{0} 页。当前文档已上屏，跳转也会切换大屏。' : '可选第 1–{0} 页。'
    $('#presentation-jump-hint').textContent = t(hint, [asked.pages])
    field.max = String(asked.pages)
    field.value = ''
    field.placeholder = String(asked.page)
    dialog.showModal()
  })
  $('#presentation-jump-form').addEventListener('submit', event => {
    event.preventDefault()
    // An empty field gives NaN, which `move` ignores, as it does a page outside 1 to `pages`.
    if (sameRevision(selection.current(), asked)) selection.move(field.valueAsNumber, followsScreens)
    else report(t('当前文档已切换，请重新选择页码。'))
    dialog.close()
  })
}

export function setupPagination(options: PaginationOptions): void {
  const { selection } = options
  const previous = $<HTMLButtonElement>('#presentation-prev')
  const next = $<HTMLButtonElement>('#presentation-next')
  const renderGroups = setupGroupJump(selection)
  setupJumpDialog(options)
  previous.addEventListener('click', () => selection.step(-1))
  next.addEventListener('click', () => selection.step(1))

  const label = (button: HTMLButtonElement, text: string) => {
    button.title = button.ariaLabel = t(text)
  }
  selection.follow(({ state, isOtherDocument }) => {
    $('#presentation-pagination').hidden = !state
    if (isOtherDocument) renderGroups(state)
    if (!state) return
    const { step, count } = presentationStep(state)
    const steps = count > 1 ? ` · ${t('{0} / {1} 项', [step, count])}` : ''
    $('#presentation-page-position').textContent = t('{0} / {1} 页', [state.page, state.pages]) + steps
    // The same function finds the target in `selection.step`, so a button is enabled just when its
    // click leads somewhere.
    previous.disabled = !nextPresentationStep(state, -1)
    next.disabled = !nextPresentationStep(state, 1)
    label(previous, step > 1 ? '上一项' : '上一页')
    // At step 2 of 3 both labels speak of items; at step 3 of 3 this one speaks of the next page.
    label(next, step < count ? '显示下一项' : '下一页')
    $<HTMLButtonElement>('#presentation-jump').disabled = state.pages < 2
  })
}

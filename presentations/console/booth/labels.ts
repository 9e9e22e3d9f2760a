// What the booth says of the chosen page, and what its buttons would do with it.

import type { PresentationFrame } from '../../../common/frames/presentation.ts'
import { t } from '../../../common/i18n.ts'
import { drawn } from '../../../common/signals.ts'
import { $, actionIcon, writeHidden, writeName, writeText, writeTitle } from '../../../common/ui-actions.ts'
import { nextPresentationStep, presentationStep } from '../../../slides/sermon-outline.ts'
import { samePlace } from '../selection.ts'
import type { Shown } from './shown.ts'

/**
 * Turns the shared state of the booth into texts, titles and enabled buttons. Four drawings
 * registered with `drawn` each read what they need from `shown`: the document, the chosen page,
 * the send button and the live state. Those that depend on a chosen page return early without one
 * and leave the earlier labels standing. `describe` words page and step in one way for the heading
 * and for the send button's title.
 */
export const countPages = (count: number): string => t(count === 1 ? '共 1 页' : '共 {0} 页', [count])

/** The page's number and title, and its step when it has several. */
function describe(state: PresentationFrame, title: string | undefined): { page: string; step: string } {
  // A page with a single step gets an empty step text, so callers can append it without a check.
  const { step, count } = presentationStep(state)
  return {
    page: [t('第 {0} 页', [state.page]), title].filter(Boolean).join(' · '),
    step: count > 1 ? ` · ${t('第 {0} / {1} 步', [step, count])}` : '',
  }
}

export function targetText(state: PresentationFrame, title: string | undefined): string {
  const { page, step } = describe(state, title)
  return page + step
}

/** `focusPage` takes the focus from an arrow that leads no farther. */
export function setupLabels(shown: Shown, focusPage: () => void): void {
  const { open, chosen, outlineOf, live, nextLine } = shown
  const booth = $('#presentation-booth')
  const sendButton = $('#booth-send')

  function nameArrow(arrow: HTMLButtonElement, isEnabled: boolean, label: string): void {
    // Read before the arrow is disabled, since a disabled button can lose the focus.
    const hadFocus = document.activeElement === arrow
    arrow.disabled = !isEnabled
    arrow.ariaLabel = arrow.title = label
    // Whoever pages on with Enter must not send the last page.
    if (hadFocus && !isEnabled) focusPage()
  }

  function drawDocument(): void {
    const { title = '', pages = 0 } = open.document ?? {}
    writeName($('#booth-title'), title)
    writeTitle($('#booth-title'), title)
    writeText($('#booth-page-count'), countPages(pages))
  }

  function drawPage(): void {
    const state = chosen()
    if (!state) return
    const { step, count } = presentationStep(state)
    nameArrow($('#booth-prev'), Boolean(nextPresentationStep(state, -1)), t(step > 1 ? '预览上一步' : '预览上一页'))
    // At step 2 of 3 the arrow promises the next step, at step 3 of 3 the next page. Whether it is
    // enabled is decided apart from that, by whether there is anywhere to go.
    nameArrow($('#booth-next'), Boolean(nextPresentationStep(state, 1)), t(step < count ? '预览下一步' : '预览下一页'))
    const { title, conversionWarnings = [] } = outlineOf(state.page) ?? {}
    const target = describe(state, title)
    writeText($('#booth-selected-page > strong'), target.page)
    writeText($('#booth-selected-page > span'), target.step)
    writeTitle($('#booth-selected-page'), target.page + target.step)
    writeText($('#booth-page-warning'), conversionWarnings.map(warning => t(warning)).join(' '))
    writeHidden($('#booth-page-warning'), !conversionWarnings.length)
  }

  function drawSendButton(): void {
    const state = chosen()
    if (!state) return
    const { step, count } = presentationStep(state)
    const next = nextLine()
    // Page 4 at step 1 is announced as page 4, even if it has three steps; at step 2 the label
    // names step 2. A waiting next line takes precedence over both.
    const page = count > 1 && step > 1 ? t('上屏第 {0} 步', [step]) : t('上屏第 {0} 页', [state.page])
    const label = next ? t('显示下一项') : page
    // Writing the text removes the button's children, the icon among them, so the icon is put
    // back, and only when the label has changed.
    if (sendButton.textContent !== label) {
      sendButton.textContent = label
      actionIcon(sendButton, 'send')
    }
    writeTitle(sendButton, next ? label : `${t('上屏')} · ${targetText(state, outlineOf(state.page)?.title)}`)
  }

  function drawState(): void {
    const state = chosen()
    if (!state) return
    const frame = live()
    $<HTMLButtonElement>('#booth-locate-live').disabled = !frame
    // Compares the place and not just the document: another page of the same document on the
    // screens still leaves this one ready to send.
    const isLive = frame !== undefined && samePlace(frame, state)
    const tone = isLive ? 'live' : 'ready'
    const pill = $('#booth-preview-state')
    writeText(pill, isLive ? t('正在上屏') : t('待上屏'))
    pill.dataset.state = tone
    pill.dataset.live = String(isLive)
    $('#booth-preview-frame').dataset.state = tone
    booth.toggleAttribute('data-live', isLive)
    booth.toggleAttribute('data-next-line', nextLine() !== undefined)
  }

  for (const draw of [drawDocument, drawPage, drawSendButton, drawState]) drawn(draw)
}

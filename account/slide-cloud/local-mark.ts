// Marks a cloud copy whose document is on this computer, too, and explains on demand what that means.
import { t } from '../../common/i18n.ts'
import { $, element, iconButton, placeCommandPopover } from '../../common/ui-actions.ts'

/** There is one explanation for all marks. */
function explainOn(info: HTMLButtonElement): void {
  const tip = $('#slide-cloud-tip')
  const hasFocus = () => info.matches(':focus-visible')

  function show(): void {
    tip.hidePopover()
    tip.showPopover({ source: info })
    placeCommandPopover(info, tip)
    // The pointer may go to the text and back.
    tip.onpointerleave = leaveTo(info)
  }
  const leaveTo = (other: HTMLElement) => (event: PointerEvent) => {
    if (!other.contains(event.relatedTarget as Node | null) && !hasFocus()) tip.hidePopover()
  }

  info.addEventListener('pointerenter', ({ pointerType }) => {
    if (pointerType !== 'touch') show()
  })
  info.addEventListener('pointerleave', leaveTo(tip))
  info.addEventListener('focus', () => {
    if (hasFocus()) show()
  })
  info.addEventListener('blur', () => tip.hidePopover())
}

export function createLocalMark(id: string): HTMLElement {
  const info = iconButton(t('本机副本说明'), 'info', () => {})
  // The explanation stands in its place.
  info.title = ''
  info.id = `slide-cloud-info-${id}`
  info.setAttribute('aria-describedby', 'slide-cloud-tip')
  explainOn(info)
  const mark = element('span', 'slide-cloud-here', t('本机有副本'))
  mark.append(info)
  return mark
}

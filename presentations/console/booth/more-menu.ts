// What is needed less often stands in a menu where the booth's head has no room for it.

import { $, anchorCommandPopover } from '../../../common/ui-actions.ts'

/** The head's width with the navigation and the preview beside it, in a window of 1440 px. */
const roomyPx = 780

export function setupMoreMenu(): void {
  const toggle = $<HTMLButtonElement>('#booth-more')
  const menu = $('#booth-more-menu')
  const entries = [$('#booth-edit'), $('#booth-recover')]
  anchorCommandPopover(toggle, menu, { align: 'end', menu: true, takesFocus: true })
  menu.addEventListener('click', () => menu.hidePopover())

  new ResizeObserver(([head]) => {
    const isRoomy = head!.contentRect.width >= roomyPx
    if (isRoomy === toggle.hidden) return
    menu.hidePopover()
    toggle.hidden = isRoomy
    for (const entry of entries) entry.role = isRoomy ? null : 'menuitem'
    if (isRoomy) toggle.before(...entries)
    else menu.append(...entries)
  }).observe($('.booth-header'))
}

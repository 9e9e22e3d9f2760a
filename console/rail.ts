// The rail's layout: at the left edge or in the top bar, with its words or compact.
import { t } from '../common/i18n.ts'
import { $ } from '../common/ui-actions.ts'

/** In interface pixels: from here on the rail stands at the left edge, and from here on it can be expanded. */
const verticalWidth = 1000
const expandableWidth = 1200
/** From here on its words have room beside a docked workbench too. */
const roomyWidth = 1552

/** The operator's choice on a wide window. It holds for this page only. */
let chosenCompact = false

export function drawRail(): void {
  const rail = $('#console-navigation')
  const toggle = $<HTMLButtonElement>('#console-navigation-toggle')
  const { classList } = document.body
  const vertical = window.innerWidth >= verticalWidth
  const expandable = window.innerWidth >= expandableWidth
  const makesRoom = classList.contains('workbench-docked') && window.innerWidth < roomyWidth
  const compact = !expandable || makesRoom || chosenCompact
  if ((!expandable || makesRoom) && document.activeElement === toggle) {
    rail.querySelector<HTMLElement>('[aria-pressed="true"]')?.focus({ preventScroll: true })
  }

  classList.toggle('desktop-navigation', vertical)
  // For the page's own widths: a rule that looked into the rail would style the page anew with each change in it.
  classList.toggle('compact-navigation', compact)
  const brand = $('#console-brand')
  const place = vertical ? rail : $('.top-bar')
  if (brand.parentElement !== place) place.prepend(brand)

  rail.dataset.compact = String(compact)
  toggle.hidden = !expandable
  toggle.disabled = makesRoom
  toggle.ariaExpanded = String(!compact)
  toggle.ariaLabel = toggle.title = compact ? t('展开侧边栏') : t('收起侧边栏')
}

export function toggleRail(): void {
  chosenCompact = !chosenCompact
  drawRail()
}

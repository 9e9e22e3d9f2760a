// The navigation rail: at the left edge or in the top bar, with its words or compact, and its keys.
import { t } from '../common/i18n.ts'
import { $, moveInList } from '../common/ui-actions.ts'
import { modeButton, setMode } from './mode-switch.ts'
import { consoleModes } from './state.ts'
import { syncWorkbenchPlacement } from './workbench.ts'

/** In interface pixels: from here on the rail stands at the left edge, and from here on it can be expanded. */
const verticalWidth = 1000
const expandableWidth = 1200

/** The operator's choice on a wide window. It holds for this page only. */
let chosenCompact = false

function drawRail(): void {
  const rail = $('#console-navigation')
  const toggle = $('#console-navigation-toggle')
  const { classList } = document.body
  const vertical = window.innerWidth >= verticalWidth
  const expandable = window.innerWidth >= expandableWidth
  const compact = !expandable || chosenCompact
  if (!expandable && document.activeElement === toggle) {
    rail.querySelector<HTMLElement>('[aria-pressed="true"]')?.focus({ preventScroll: true })
  }

  classList.toggle('desktop-navigation', vertical)
  // A class on the page: a `:has()` rule for the rail would restyle the whole page with each change in it.
  classList.toggle('compact-navigation', compact)
  const brand = $('#console-brand')
  const place = vertical ? rail : $('.top-bar')
  if (brand.parentElement !== place) place.prepend(brand)

  rail.dataset.compact = String(compact)
  toggle.hidden = !expandable
  toggle.ariaExpanded = String(!compact)
  toggle.ariaLabel = toggle.title = compact ? t('展开侧边栏') : t('收起侧边栏')
}

/** The drawer follows: the wider the rail, the less room there is beside it. */
export function syncConsoleNavigation(): void {
  drawRail()
  syncWorkbenchPlacement()
}

function moveAlongRail(event: KeyboardEvent): void {
  if (!document.body.classList.contains('desktop-navigation')) return
  if (event.altKey || event.ctrlKey || event.metaKey) return
  const entries = [...$('#console-navigation-items').querySelectorAll('button')].filter(
    entry => !entry.disabled && !entry.hidden,
  )
  moveInList(event, entries)
}

export function setupNavigation(): void {
  $('#console-navigation-toggle').addEventListener('click', () => {
    chosenCompact = !chosenCompact
    syncConsoleNavigation()
  })
  window.addEventListener('resize', syncConsoleNavigation)
  $('#console-navigation-items').addEventListener('keydown', moveAlongRail)
}

export function wireModeButtons(): void {
  for (const mode of consoleModes) modeButton(mode).addEventListener('click', () => setMode(mode))
}

// The views of the panel, and the ways between them. List and preview are the same elements in all of them.

import { t } from '../../common/i18n.ts'
import { drawNow } from '../../common/signals.ts'
import {
  $,
  actionIcon,
  focusFirst,
  moveAlong,
  scrollKeys,
  writeHidden,
  writeText,
  writeTitle,
} from '../../common/ui-actions.ts'
import { controlsBusy } from '../busy.ts'
import { given } from '../given.ts'
import { addsPassage, insertionPlace, setQuery, switchTab } from '../list/choice.ts'
import { type Origin, state, type View } from '../state.ts'
import { drawnInPlace } from './kept-focus.ts'
import { keepScrolled } from './list-view.ts'
import { revealPlace } from './panel.ts'

const panel = $('#live-assistant')
const viewSwitch = $('#assistant-views')
const flowView = $('#assistant-flow-view')
const lookupView = $<HTMLButtonElement>('#assistant-find-scripture')
const pinnedView = $('#assistant-shortcuts-view')
const addPanel = $('#assistant-add-panel')
const back = $('#assistant-back')
const searchBox = $('#assistant-search-box')
const search = $<HTMLInputElement>('#assistant-search')
const area = $('#assistant-viewport')
const lookup = $('#assistant-scripture-results')
const lookupPreview = $('#assistant-scripture-preview')
const preview = $('#assistant-cue-preview')
const actions = $('#assistant-preview-actions')
const execute = $('#assistant-execute')
const putIn = $('#assistant-scripture-next')
const hint = $('#assistant-scripture-hint')

const regionNames: Record<View, string> = { queue: '现场流程', shortcuts: '常用', scripture: '快速查经', add: '素材库' }

const viewButton = (origin: Origin) => (origin === 'shortcuts' ? pinnedView : flowView)

/** Moves the parts that the views share to where the view has them. */
function arrange(view: View): void {
  const isLookup = view === 'scripture'
  writeHidden(lookup, !isLookup)
  if (isLookup) {
    lookupPreview.before(area)
    lookupPreview.append(preview)
    lookup.scrollTop = 0
  } else if (area.parentElement === lookup) {
    lookup.before(area)
    lookup.after(preview)
  }
  if (view === 'queue') $('#assistant-preview-heading').append(actions)
  else $('#assistant-preview-frame').after(actions)
  if (view === 'shortcuts') $('#assistant-shortcut-actions').prepend(searchBox)
  else addPanel.after(searchBox)
  writeHidden($('#assistant-scripture-picker'), !isLookup)
}

function label(view: View): void {
  const isLookup = view === 'scripture'
  const origin = view === 'add' ? state.libraryOrigin : view
  flowView.ariaPressed = String(origin === 'queue')
  pinnedView.ariaPressed = String(origin === 'shortcuts')
  lookupView.ariaPressed = String(isLookup)
  writeText(back, state.libraryOrigin === 'shortcuts' ? t('返回常用') : t('返回流程'))
  area.ariaLabel = t(regionNames[view])
  $('#assistant-list').ariaLabel = view === 'queue' ? t('待播清单') : area.ariaLabel
  search.placeholder = isLookup ? t('如 约 3 16 18，或经文关键词') : t('搜索常用素材')
  search.ariaLabel = isLookup ? t('查找经文') : search.placeholder
  execute.ariaKeyShortcuts = isLookup ? 'Alt+Enter' : null
  for (const control of [execute, putIn]) {
    if (isLookup) control.setAttribute('aria-describedby', hint.id)
    else control.removeAttribute('aria-describedby')
  }
}

function labelLookup(): void {
  const adds = addsPassage()
  writeText(putIn, adds ? t('加入流程') : t('设为下一项'))
  writeTitle(putIn, adds ? '' : t('加入本场流程，排在当前项之后'))
  actionIcon(putIn, adds ? 'plus' : 'insertNext')
  writeText(hint, adds ? insertionPlace() : t('临时上屏后可返回原画面。设为下一项会更新本场流程。'))
}

function showParts(view: View): void {
  writeHidden(viewSwitch, view === 'add')
  writeHidden($('#assistant-queue-heading'), view !== 'queue')
  writeHidden($('#assistant-browse-heading'), view !== 'add')
  writeHidden(addPanel, view !== 'add')
  writeHidden(hint, view !== 'scripture')
}

/** The parts that the views share only move when another view has opened. */
let arranged: View | undefined
/** Where the service was when the list was left. */
let formerPlace: string | undefined

function drawView(): void {
  const { tab } = state
  keepScrolled()
  panel.dataset.view = tab
  if (tab !== arranged) {
    if (arranged === 'queue') formerPlace = state.lastPlayed
    arrange(tab)
  }
  arranged = tab
  label(tab)
  showParts(tab)
}

/** Leaves the typing alone: only a text from elsewhere is written. */
function drawQuery(): void {
  if (search.value !== state.query) search.value = state.query
}

/** After the service, who prepares the next one stays where the list was scrolled to. */
function showPlace(): void {
  if (!given.hasEnded()) revealPlace()
}

export function leaveBrowse(): void {
  const { tab, scriptureOrigin, libraryOrigin } = state
  if (tab !== 'scripture' && tab !== 'add') return
  const origin = tab === 'scripture' ? scriptureOrigin : libraryOrigin
  switchTab(origin)
  drawNow()
  // Whoever fills the list goes on where it was scrolled to, unless the service has moved on.
  if (tab === 'scripture' || state.lastPlayed !== formerPlace) showPlace()
  // The library takes the focus as it opens.
  if (origin === 'add') return
  focusFirst(
    tab === 'add' && $(origin === 'shortcuts' ? '#assistant-add-shortcut' : '#assistant-add'),
    viewButton(origin),
  )
}

export function setupViews(): void {
  if (state.isLegacy) writeText(flowView, t('本场流程'))
  flowView.addEventListener('click', () => {
    switchTab('queue')
    showPlace()
  })
  pinnedView.addEventListener('click', () => switchTab('shortcuts'))
  back.addEventListener('click', leaveBrowse)
  moveAlong(viewSwitch, {
    onlySideways: true,
    choose(target) {
      // By its click the lookup takes the focus into its field, and the next key would not lead on.
      if (target !== lookupView) target.click()
      else if (state.tab !== 'scripture') switchTab('scripture')
      drawNow()
      target.focus({ preventScroll: true })
    },
  })
  panel.addEventListener('keydown', event => {
    const { key, altKey, ctrlKey, metaKey } = event
    if (state.tab !== 'add' || event.defaultPrevented || event.isComposing) return
    if (key === 'Escape') {
      event.preventDefault()
      leaveBrowse()
    } else if (scrollKeys.includes(key) && !altKey && !ctrlKey && !metaKey && addPanel.contains(event.target as Node)) {
      event.stopPropagation()
    }
  })
  search.addEventListener('input', () => setQuery(search.value))
  drawnInPlace(drawView)
  drawnInPlace(drawQuery)
  drawnInPlace(labelLookup)
  drawnInPlace(() => {
    lookupView.disabled = controlsBusy()
  })
}

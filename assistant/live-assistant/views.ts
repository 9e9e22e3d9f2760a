// The views of the section, and the ways between them. List and preview are the same elements in all of them.

import { t } from '../../common/i18n.ts'
import { $, writeHidden, writeText } from '../../common/ui-actions.ts'
import type { Assistant } from './assistant.ts'
import { moveAlong, scrollKeys } from './moving-keys.ts'
import type { ViewOperations } from './operations.ts'
import type { Origin, View } from './state.ts'

/**
 * Holds on to elements that are moved and hidden, not made anew. The buttons, the keys and
 * `setFlow` lead to `switchTab`, which closes the former view, resets the choice, rearranges the
 * parts and redraws.
 */
export function createViews({ state, operations }: Assistant): ViewOperations {
  const section = $('#live-assistant')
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
  const hint = $('#assistant-scripture-hint')

  const regionNames: Record<View, string> = {
    queue: t('现场流程'),
    shortcuts: t('常用'),
    scripture: t('快速查经'),
    add: t('素材库'),
  }

  /** How far each list was scrolled when its view was left. */
  const offsets = new Map<string, number>()
  // Each flow or document has an offset of its own in the queue; the other views have one each.
  const listKey = () => (state.tab === 'queue' ? state.owner.id : state.tab)
  // The key of the list on show. It can't be worked out on leaving: `setFlow` has already changed
  // the owner when it calls `switchTab`.
  let shownList = ''

  if (state.isLegacy) writeText(flowView, t('本场流程'))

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
      // Back from the lookup, the order is list, lookup, preview. In other changes the list does
      // not stand inside the lookup, and nothing has to move.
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
    // The library keeps the button pressed of the view it was opened from. In the lookup neither
    // of these two is.
    const origin = view === 'add' ? state.libraryOrigin : view
    flowView.ariaPressed = String(origin === 'queue')
    pinnedView.ariaPressed = String(origin === 'shortcuts')
    lookupView.ariaPressed = String(isLookup)
    writeText(back, state.libraryOrigin === 'shortcuts' ? t('返回常用') : t('返回流程'))
    area.ariaLabel = regionNames[view]
    $('#assistant-list').ariaLabel = view === 'queue' ? t('待播清单') : regionNames[view]
    search.placeholder = isLookup ? t('如 约 3 16 18，或经文关键词') : t('搜索常用素材')
    search.ariaLabel = isLookup ? t('查找经文') : search.placeholder
    execute.ariaKeyShortcuts = isLookup ? 'Alt+Enter' : null
    for (const control of [execute, $('#assistant-scripture-next')]) {
      if (isLookup) control.setAttribute('aria-describedby', hint.id)
      else control.removeAttribute('aria-describedby')
    }
  }

  function showParts(view: View): void {
    writeHidden(viewSwitch, view === 'add')
    writeHidden($('#assistant-queue-heading'), view !== 'queue')
    writeHidden($('#assistant-browse-heading'), view !== 'add')
    writeHidden(addPanel, view !== 'add')
    writeHidden(hint, view !== 'scripture')
  }

  function switchTab(view: View): void {
    const former = state.tab
    if (view === 'scripture' && former !== 'scripture') {
      // From the library the way back leads to the queue. Entering the lookup from itself keeps
      // the origin, which would otherwise turn into the queue.
      state.scriptureOrigin = former === 'shortcuts' ? 'shortcuts' : 'queue'
    }
    // Read first, since moving, hiding or redrawing the list can change how far it is scrolled.
    offsets.set(shownList, area.scrollTop)
    // The former view is closed while `state.tab` still names it and its results are still there.
    if (former === 'scripture') operations.leaveLookup()
    if (former === 'add') operations.closeLibrary()
    operations.closeCuePreview()
    Object.assign(state, {
      tab: view,
      managingShortcuts: false,
      selected: undefined,
      results: [],
    } satisfies Partial<typeof state>)
    section.dataset.view = view
    // The field serves both the pinned items and the lookup, so words typed for one must not
    // filter the other.
    search.value = ''
    arrange(view)
    label(view)
    showParts(view)
    operations.feedback()
    if (view === 'scripture') operations.enterLookup()
    // Has to come before the offset is set: a list can't be scrolled further than its present rows
    // reach, and a larger value would be cut.
    operations.renderNow()
    shownList = listKey()
    area.scrollTop = offsets.get(shownList) ?? 0
  }

  function leaveBrowse(): void {
    // Taken before the switch, which changes `state.tab`; below, `tab` still tells which view was
    // left.
    const { tab, scriptureOrigin, libraryOrigin } = state
    if (tab !== 'scripture' && tab !== 'add') return
    const origin = tab === 'scripture' ? scriptureOrigin : libraryOrigin
    switchTab(origin)
    // From the library the focus goes back to the button for adding, if that can be seen. From the
    // lookup it goes to the button of the view.
    const opener = $(origin === 'shortcuts' ? '#assistant-add-shortcut' : '#assistant-add')
    const isOpener = tab === 'add' && opener.checkVisibility()
    ;(isOpener ? opener : viewButton(origin)).focus({ preventScroll: true })
  }

  /** The list of the pinned items changes under the choice. */
  function clearPinnedChoice(): void {
    state.selected = undefined
    operations.closeCuePreview()
    operations.renderNow()
  }

  flowView.addEventListener('click', () => switchTab('queue'))
  pinnedView.addEventListener('click', () => switchTab('shortcuts'))
  lookupView.addEventListener('click', () => operations.openScripture())
  back.addEventListener('click', leaveBrowse)
  moveAlong(viewSwitch, target => {
    // By its click the lookup takes the focus into its field, and the next key would not lead on.
    if (target !== lookupView) target.click()
    else if (state.tab !== 'scripture') switchTab('scripture')
    target.focus({ preventScroll: true })
  })
  section.addEventListener('keydown', event => {
    const { key, altKey, ctrlKey, metaKey } = event
    // An Escape that belongs to a composition, or that another handler has used, must not close
    // the library.
    if (state.tab !== 'add' || event.defaultPrevented || event.isComposing) return
    if (key === 'Escape') {
      event.preventDefault()
      leaveBrowse()
    } else if (scrollKeys.includes(key) && !altKey && !ctrlKey && !metaKey && addPanel.contains(event.target as Node)) {
      // The key keeps its usual effect in the panel, but handlers further up don't get it.
      // Together with Alt, Ctrl or Meta it passes.
      event.stopPropagation()
    }
  })

  return {
    switchTab,
    leaveBrowse,
    setShortcutManagement(on) {
      state.managingShortcuts = on
      clearPinnedChoice()
      // With nothing pinned there is nothing to manage, so the add button takes the focus instead.
      const rest = state.shortcuts.length ? '#assistant-manage-shortcuts' : '#assistant-add-shortcut'
      $(on ? '#assistant-done-shortcuts' : rest).focus({ preventScroll: true })
    },
    filterShortcuts(filter) {
      // Choosing the same filter again keeps the chosen item and the scroll offset.
      if (filter === state.shortcutFilter) return
      state.shortcutFilter = filter
      clearPinnedChoice()
      // The offset of the former selection of rows means nothing in the new one.
      area.scrollTop = 0
    },
  }
}

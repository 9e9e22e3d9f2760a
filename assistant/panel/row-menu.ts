// The menu of a cue's row: what can be done with the cue besides playing it.

import type { Cue, RunMode } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { actionIcon, anchorCommandPopover, button, element } from '../../common/ui-actions.ts'
import { guarded, written } from '../busy.ts'
import { openLibrary } from '../list/choice.ts'
import { isPageOf, runMode } from '../list/cues.ts'
import { state } from '../state.ts'
import { moveBy, moveToEnd, remove, rename, setRunMode } from './cue-edits.ts'
import { pickItem } from './preview.ts'
import { joined, rowAction } from './row-parts.ts'

const modes: readonly [RunMode, string, string][] = [
  ['background', '后台播放 · 大屏保持原画面', 'audio'],
  ['screen', '投屏播放 · 切换大屏画面', 'screen'],
]

/** Adding starts from an open document. */
const canAdd = () => state.owner.deckId !== undefined

function fillMenu(menu: HTMLElement, more: HTMLButtonElement, cue: Cue, index: number): void {
  const entry = (label: string, icon: string, action: () => unknown) => {
    const choose = () => {
      menu.hidePopover()
      more.focus({ preventScroll: true })
      void guarded(async () => {
        await written()
        await action()
      })
    }
    const item = actionIcon(button(label, choose), icon)
    item.role = 'menuitem'
    item.tabIndex = -1
    menu.append(item)
    return item
  }
  const line = () => menu.append(element('hr'))

  // A page of the document whose play order the list is keeps its place and its name.
  const isOwn = isPageOf(cue, state.owner.deckId)
  if (canAdd()) {
    entry(`${isOwn ? t('在此页后添加') : t('在此项后添加')}…`, 'plus', () => {
      pickItem(cue)
      openLibrary('queue')
    })
  }
  if (cue.missingPageAnchor !== undefined) entry(t('移到播放末尾'), 'toBottom', () => moveToEnd(cue))
  if (isOwn) return
  entry(t('上移'), 'moveUp', () => moveBy(cue, -1)).disabled = index === 0
  entry(t('下移'), 'moveDown', () => moveBy(cue, 1)).disabled = index === state.items.length - 1
  entry(t('重命名'), 'edit', () => rename(cue))
  if (cue.kind === 'video' || cue.kind === 'audio') {
    const current = runMode(cue)
    line()
    for (const [mode, label, icon] of modes) {
      const isChosen = mode === current
      const item = entry(t(label), isChosen ? 'check' : icon, () => isChosen || setRunMode(cue, mode))
      item.role = 'menuitemradio'
      item.ariaChecked = String(isChosen)
    }
  }
  line()
  entry(t('移除'), 'trash', () => remove(cue, index)).classList.add('danger')
}

/** Puts the button into the row's line of actions. Its menu is made when it is first wanted: few ever are. */
export function mountRowMenu(row: HTMLElement, line: HTMLElement, cue: Cue, index: number): void {
  const label = t('更多操作')
  const more = rowAction(label, 'more', joined(label, cue.title), () => makeMenu())
  more.ariaHasPopup = 'menu'
  more.ariaExpanded = 'false'
  line.append(more)

  let menu: HTMLElement | undefined
  function makeMenu(): HTMLElement {
    if (menu) return menu
    menu = element('div', 'row-menu')
    menu.role = 'menu'
    menu.ariaLabel = more.ariaLabel
    fillMenu(menu, more, cue, index)
    row.append(menu)
    // From here on the browser itself opens it with the button, also with the press that has led here.
    anchorCommandPopover(more, menu, { align: 'end', menu: true, takesFocus: true })
    return menu
  }

  row.addEventListener('contextmenu', event => {
    if (menu?.contains(event.target as Node)) return
    event.preventDefault()
    if (!more.disabled) makeMenu().showPopover({ source: more })
  })
}

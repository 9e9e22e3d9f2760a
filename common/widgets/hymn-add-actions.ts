// The button that hands the shown song to the playback assistant.
import { t } from '../i18n.ts'
import { anchorCommandPopover, button, element, renderIcon } from '../ui-actions.ts'

export interface HymnAddProps {
  /** The shown format's label, already translated. */
  format: string
  add(destination: 'flow' | 'session'): Promise<void>
  onError(error: unknown): void
}

/** Called again on the same host, the button follows the new format. */
export function renderHymnAddActions(host: HTMLElement, { format, add, onError }: HymnAddProps): void {
  const label = t('加入{0}', [format])
  const shown = host.querySelector('#hymn-add-destination > span')
  if (shown) {
    shown.textContent = label
    return
  }
  const isAdding = () => opener.ariaBusy === 'true'
  const opener = button('', event => isAdding() && event.preventDefault(), 'primary')
  opener.id = 'hymn-add-destination'
  opener.ariaHasPopup = 'menu'
  const icon = element('span', 'hymn-add-icon')
  icon.dataset.icon = 'down'
  renderIcon(icon, 'down')
  opener.append(element('span', '', label), icon)

  const menu = element('div')
  menu.role = 'menu'
  menu.ariaLabel = t('加入')
  const choose = async (destination: 'flow' | 'session') => {
    menu.hidePopover()
    // Disabled, it would lose the focus, which then never reached the workbench that opens.
    opener.ariaDisabled = opener.ariaBusy = 'true'
    try {
      await add(destination)
    } catch (error) {
      onError(error)
    }
    opener.ariaDisabled = opener.ariaBusy = null
  }
  const entry = (text: string, destination: 'flow' | 'session') => {
    const item = button(text, () => void choose(destination))
    item.role = 'menuitem'
    return item
  }
  menu.append(entry(t('加入本场流程'), 'flow'), entry(t('固定到常用'), 'session'))
  host.append(opener, menu)
  anchorCommandPopover(opener, menu, { align: 'end', menu: true, takesFocus: true })
}

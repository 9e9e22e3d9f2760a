// Builds the drawer's elements; what stands in them comes from the assistant, the recent list and the
// theme passage.
import { t } from '../../common/i18n.ts'
import { actionIcon, button, element, renderIcon } from '../../common/ui-actions.ts'

export interface DrawerElements {
  /** Covers the window below the top bar, clips the sliding drawer and dims what lies under it. */
  boundary: HTMLElement
  shell: HTMLElement
  content: HTMLElement
  summary: HTMLElement
  close: HTMLButtonElement
  handle: HTMLButtonElement
  resetWidth: HTMLButtonElement
}

function part(id: string, tag: 'div' | 'aside' = 'div'): HTMLElement {
  const made = element(tag)
  made.id = id
  return made
}

/** The panels follow the drawer's head in the given order. */
export function buildDrawer(panels: HTMLElement[]): DrawerElements {
  const boundary = part('monitor-drawer-boundary')
  const shell = part('operator-monitor-shell', 'aside')
  shell.ariaLabel = t('现场工作台')
  const content = part('monitor-drawer-content')

  const monitor = element('details', 'plain')
  monitor.id = 'operator-monitor'
  monitor.open = true
  const summary = element('summary')
  const icon = element('span', 'title-icon')
  icon.dataset.icon = 'panel'
  renderIcon(icon, 'panel')
  const close = button(t('收起'), () => {})
  close.id = 'monitor-close'
  close.ariaLabel = close.title = t('收起现场工作台')
  actionIcon(close, 'close', { compact: true })
  const resetWidth = button(t('恢复默认大小'), () => {})
  resetWidth.id = 'monitor-reset-width'
  actionIcon(resetWidth, 'reset', { compact: true })
  summary.append(icon, element('h2', '', t('现场工作台')), resetWidth, close)
  monitor.append(summary, ...panels)

  const handle = button('', () => {})
  handle.id = 'monitor-resize'
  handle.ariaLabel = handle.title = t('左右拖动调整宽度')

  content.append(monitor, handle)
  shell.append(content)
  boundary.append(shell)
  return { boundary, shell, content, summary, close, handle, resetWidth }
}

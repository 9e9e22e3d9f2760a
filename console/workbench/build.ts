// Builds the drawer's elements, and the switch of a narrow console between its content, the preview and the workbench.
// What stands in the drawer comes from the assistant, the recent list and the theme passage.

import { t } from '../../common/i18n.ts'
import { actionIcon, button, element, renderIcon } from '../../common/ui-actions.ts'

export interface DrawerElements {
  /** Covers the window below the top bar, clips the sliding drawer and dims what lies under it. */
  boundary: HTMLElement
  aside: HTMLElement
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
  const aside = part('operator-monitor-shell', 'aside')
  aside.ariaLabel = t('现场工作台')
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
  summary.append(icon, element('h2', '', t('现场工作台')))
  const actions = element('div', 'drawer-actions')
  actions.append(resetWidth, close)
  monitor.append(summary, actions, ...panels)

  const handle = button('', () => {})
  handle.id = 'monitor-resize'
  handle.ariaLabel = handle.title = t('左右拖动调整宽度')

  content.append(monitor, handle)
  aside.append(content)
  boundary.append(aside)
  return { boundary, aside, content, summary, close, handle, resetWidth }
}

const keySteps: Readonly<Record<string, number>> = { ArrowLeft: 10, ArrowRight: -10 }

interface WidthActions {
  resize(width: number): void
  reset(): void
  save(): void
}

/** The operator sets the drawer's width: by dragging its edge, with the arrows, and back to the default. */
export function wireResizing(
  { handle, aside, resetWidth }: Pick<DrawerElements, 'handle' | 'aside' | 'resetWidth'>,
  { resize, reset, save }: WidthActions,
): void {
  handle.addEventListener('pointerdown', start => {
    if (!start.isPrimary || start.button !== 0) return
    handle.setPointerCapture(start.pointerId)
    const startWidth = aside.offsetWidth
    const move = (event: PointerEvent) => resize(startWidth + start.clientX - event.clientX)
    const end = () => {
      handle.removeEventListener('pointermove', move)
      save()
    }
    handle.addEventListener('pointermove', move)
    // Releasing and cancelling both end in the loss of the capture.
    handle.addEventListener('lostpointercapture', end, { once: true })
  })
  handle.addEventListener('keydown', event => {
    const step = keySteps[event.key]
    if (!step) return
    event.preventDefault()
    event.stopPropagation()
    resize(aside.offsetWidth + step)
    save()
  })
  resetWidth.addEventListener('click', () => {
    reset()
    save()
  })
}

export type ConsoleView = 'content' | 'preview' | 'workbench'

/** Answers how to mark the view that is shown. */
export function mountViewSwitch(host: HTMLElement, choose: (view: ConsoleView) => void): (shown: ConsoleView) => void {
  const views = [
    { view: 'content', label: t('内容'), controls: 'console-content' },
    { view: 'preview', label: t('投屏预览'), controls: 'console-projection' },
    { view: 'workbench', label: t('工作台'), controls: 'monitor-drawer-content' },
  ] as const
  const buttons = views.map(({ view, label, controls }) => {
    const made = button(label, () => choose(view))
    made.id = `console-view-${view}`
    made.setAttribute('aria-controls', controls)
    return made
  })
  const mark = (shown: ConsoleView) => {
    for (const each of buttons) each.ariaPressed = String(each.id === `console-view-${shown}`)
  }
  mark('content')
  host.append(...buttons)
  return mark
}

// The switch of a narrow console between its content, the preview and the workbench.
import { t } from '../../common/i18n.ts'
import { button } from '../../common/ui-actions.ts'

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

// The switch of a narrow console between its content, the preview and the workbench.
import { t } from '../../common/i18n.ts'
import { renderConsoleButtons } from '../../common/widgets/index.ts'

export type ConsoleView = 'content' | 'preview' | 'workbench'

/** Answers how to mark the view that is shown. */
export function mountViewSwitch(host: HTMLElement, choose: (view: ConsoleView) => void): (shown: ConsoleView) => void {
  const views = [
    { view: 'content', label: t('内容'), controls: 'console-content' },
    { view: 'preview', label: t('投屏预览'), controls: 'console-projection' },
    { view: 'workbench', label: t('工作台'), controls: 'monitor-drawer-content' },
  ] as const
  const buttons = (shown: ConsoleView) =>
    views.map(({ view, label, controls }) => ({
      id: `console-view-${view}`,
      label,
      'aria-controls': controls,
      'aria-pressed': view === shown,
      autoInsertSpace: false,
      onClick: () => choose(view),
    }))
  const update = renderConsoleButtons(host, buttons('content'))
  return shown => update(buttons(shown))
}

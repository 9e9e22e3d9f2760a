// The bar beside a table that is selected on the canvas.
import { t } from '../../common/i18n.ts'
import { createBarPopovers, element, iconButton, namedGroup } from '../../common/ui-actions.ts'
import type { TableToolbar, TableToolbarOptions } from '../types.ts'
import { tableActions } from './actions.ts'
import { borderFields } from './border.ts'
import type { TableControl } from './control.ts'
import { fillFields } from './fill.ts'
import { presetFields } from './presets.ts'

/**
 * Builds the bar with its action buttons and the popovers behind fill, border and style. Each
 * popover gets new controls when it opens, and `open` holds the ones made last. The caller's sync
 * brings the distribute and merge buttons up to date first, then the controls in `open` while they
 * can be seen.
 */
export function createTableToolbar({ edit, showInspector, ...source }: TableToolbarOptions): TableToolbar {
  const popovers = createBarPopovers()
  const actions = tableActions(source, iconButton)
  let open: TableControl | undefined

  const group = (...buttons: HTMLButtonElement[]) => {
    const made = element('div', 'slide-bar-group')
    made.append(...buttons)
    return made
  }
  // The click handler is empty, because addPanel ties the button to its panel through the
  // popovers.
  const trigger = (label: string, icon: string) => iconButton(label, icon, () => {})
  const fill = trigger(t('填充'), 'fill')
  const border = trigger(t('边框'), 'list')
  const style = trigger(t('表格样式'), 'tableStyle')

  const bar = element('div', 'slide-floating-table')
  bar.hidden = true
  bar.append(
    group(iconButton(t('编辑表格'), 'table', edit)),
    group(actions.distribute, actions.merge),
    group(fill, border, style),
    group(iconButton(t('格式'), 'settings', showInspector)),
  )

  /** The controls are new at each opening, with the colours that the document has by then. */
  function addPanel(button: HTMLButtonElement, id: string, create: () => TableControl, heading?: string): void {
    const panel = namedGroup('table-panel', button.title)
    panel.id = id
    popovers.add(button, panel, {
      opening() {
        open = create()
        panel.replaceChildren(...(heading ? [element('h3', undefined, heading)] : []), open.element)
        // New controls follow the selected table from the start, without waiting for the next sync
        // of the bar.
        open.sync()
      },
    })
  }
  addPanel(fill, 'table-fill', () => fillFields(source), t('填充'))
  addPanel(border, 'table-border', () => borderFields(source), t('边框'))
  addPanel(style, 'table-style', () => presetFields(source))

  return {
    bar,
    sync() {
      actions.sync()
      // `open` is not cleared when its panel closes, so visibility decides whether the controls
      // still need the table.
      if (open?.element.checkVisibility()) open.sync()
    },
    close: popovers.close,
    reposition: popovers.reposition,
  }
}

// The ready looks of a table, each with a small picture of it.
import { t } from '../../common/i18n.ts'
import { button, element, namedGroup } from '../../common/ui-actions.ts'
import { applyTablePreset, type TablePreset, tablePresets } from '../../slides/slide-data-objects.ts'
import type { TableToolOptions } from '../types.ts'
import type { TableControl } from './control.ts'

/**
 * Draws a button for each preset, with a miniature of three rows in the preset's own colours. A
 * click applies the preset by its key, and sync marks the button whose key the table carries. The
 * title colour falls back to the ink if a preset has none.
 */
function previewOf({ header, body, stripe, ink, title = ink, grid, mode }: TablePreset): HTMLElement {
  const preview = element('span', 'table-preset-preview')
  preview.dataset.lines = mode
  // The style sheet gets the line colour as a property; a preset without lines gets a transparent
  // one.
  preview.style.setProperty('--grid', mode === 'none' ? 'transparent' : grid)
  for (const [fill, stroke] of [
    [header, title],
    [body, ink],
    [stripe, ink],
  ] as const) {
    const row = element('span')
    row.style.background = fill
    row.style.color = stroke
    // Three empty elements stand for the cells of a row.
    row.append(element('i'), element('i'), element('i'))
    preview.append(row)
  }
  return preview
}

export function presetFields({ read, mutate }: Pick<TableToolOptions, 'read' | 'mutate'>): TableControl {
  const grid = namedGroup('table-presets', t('表格样式'))
  const buttons = Object.entries(tablePresets).map(([key, preset]) => {
    const made = button('', () => mutate(data => applyTablePreset(data, key)))
    made.dataset.tablePreset = key
    made.append(previewOf(preset), element('span', undefined, t(preset.name)))
    return { key, made }
  })
  grid.append(...buttons.map(({ made }) => made))
  return {
    element: grid,
    sync() {
      const { data } = read()
      // A table that carries no preset leaves all buttons unpressed.
      if (data) for (const { key, made } of buttons) made.ariaPressed = String(key === data.preset)
    },
  }
}

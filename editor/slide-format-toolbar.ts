// The small bar beside the text that is edited on the canvas. It shows the style that it is given and hands every
// choice on; it changes nothing itself.
import { t } from '../common/i18n.ts'
import { createBarPopovers, element, iconButton, writeIcon, writeText } from '../common/ui-actions.ts'
import { defaultTextStyle } from '../slides/slide-text.ts'
import type { ListStyle, TextAlign } from '../slides/types.ts'
import { createColorPanel } from './slide-format-toolbar/color-panel.ts'
import { type Choice, choiceMenu, controlGroup, iconFace, panelTrigger } from './slide-format-toolbar/controls.ts'
import {
  formatState,
  indentLimit,
  matchingPreset,
  steppedIndent,
  stylePresets,
} from './slide-format-toolbar/format-state.ts'
import { createOptionsPanel } from './slide-format-toolbar/options-panel.ts'
import { createSizeControls } from './slide-format-toolbar/size-controls.ts'
import type { FormatToolbar, FormatToolbarOptions, TextLook } from './types.ts'

const alignments: readonly Choice<TextAlign>[] = [
  { value: 'left', label: '左对齐', icon: 'alignLeft' },
  { value: 'center', label: '居中', icon: 'alignCenter' },
  { value: 'right', label: '右对齐', icon: 'alignRight' },
]
const lists: readonly Choice<ListStyle>[] = [
  { value: 'none', label: '无列表', icon: 'text' },
  { value: 'unordered', label: '无序列表', icon: 'list' },
  { value: 'ordered', label: '有序列表', icon: 'numberedList' },
]

export function createSlideFormatToolbar(options: FormatToolbarOptions): FormatToolbar {
  const { apply, populateFonts, includeFont, getColors } = options
  // An empty look gives the handlers numbers to count with before the first sync: the default size
  // and an indent of 0. Each sync puts a new object here, so the parts built below receive
  // `getState` and not the object, which would go stale in their hands.
  let state = formatState({})
  const getState = () => state
  const popovers = createBarPopovers()
  const bar = element('div', 'slide-floating-text')

  /** Ends the use of a panel: it closes, and its trigger has the focus. */
  const leave = (trigger: HTMLElement, panel: HTMLElement) => {
    panel.hidePopover()
    trigger.focus({ preventScroll: true })
  }

  const presetName = element('span', 'slide-bar-label')
  const presetTrigger = panelTrigger(t('文字样式'), iconFace('text', 'slide-bar-narrow'), presetName)
  // `leave` names `presetMenu` before it is assigned, which works because it runs only when an
  // entry is pressed. The preset object itself is the entry's value, so `mark` finds it by
  // identity; `matchingPreset` must go on returning members of the same array.
  const presetMenu = choiceMenu(
    { id: 'slide-text-presets', label: t('文字样式'), leave: () => leave(presetTrigger, presetMenu.panel) },
    stylePresets.map(preset => ({ value: preset, label: preset.label })),
    ({ size, weight, lineHeight }) => apply({ size, weight, lineHeight }, { whole: true }),
  )

  const font = element('select')
  font.ariaLabel = t('字体')
  font.dataset.fontSelect = ''
  font.dataset.borderlessSelect = ''
  font.dataset.selectPopupWidth = '220'
  populateFonts(font)
  font.addEventListener('change', () => apply({ font: font.value }))
  const fontPlace = element('span', 'slide-bar-font')
  fontPlace.append(font)

  const sizes = createSizeControls(getState, apply)

  const alignIcon = iconFace('alignLeft')
  const alignTrigger = panelTrigger(t('对齐'), alignIcon)
  const alignMenu = choiceMenu(
    { id: 'slide-text-alignment', label: t('对齐'), leave: () => leave(alignTrigger, alignMenu.panel) },
    alignments,
    align => apply({ align }),
  )
  alignMenu.panel.append(element('hr'))
  // Counts from the indent of the last sync: at 48, outdenting sends 24 and indenting sends 72.
  const indentBy = (step: 1 | -1) => () => apply({ paragraphIndent: steppedIndent(state, step) })
  const outdent = alignMenu.addCommand(t('减少缩进'), 'outdent', indentBy(-1))
  const indent = alignMenu.addCommand(t('增加缩进'), 'indent', indentBy(1))

  const listIcon = iconFace('list')
  const listTrigger = panelTrigger(t('列表'), listIcon)
  const listMenu = choiceMenu(
    { id: 'slide-text-lists', label: t('列表'), leave: () => leave(listTrigger, listMenu.panel) },
    lists,
    list => apply({ list }),
  )

  // Only '700' counts as bold. A weight of '500' becomes '700' at the first press and '400' at the
  // second, so the medium weight doesn't come back.
  const bold = iconButton(t('加粗'), 'bold', () => apply({ weight: state.weight === '700' ? '400' : '700' }))
  const colorTrigger = panelTrigger(t('文字颜色和高亮'), iconFace('text', 'slide-bar-ink'))
  const colors = createColorPanel({
    getState,
    getColors,
    choose(changes) {
      apply(changes)
      leave(colorTrigger, colors.panel)
    },
    resized: popovers.reposition,
  })

  // The button's own action is empty; its panel is tied to it by `popovers.add` below.
  const more = iconButton(t('更多文字格式'), 'more', () => {})
  const furtherOptions = createOptionsPanel(getState, apply)

  bar.append(
    controlGroup(t('文字样式'), presetTrigger, fontPlace),
    sizes.group,
    controlGroup(t('段落格式'), alignTrigger, listTrigger),
    controlGroup(t('字形'), bold, colorTrigger),
    more,
  )
  popovers.add(presetTrigger, presetMenu.panel, { menu: true })
  popovers.add(alignTrigger, alignMenu.panel, { menu: true })
  popovers.add(listTrigger, listMenu.panel, { menu: true })
  // The colour panel has no content until `render` has run, and `sync` doesn't refresh it. Each
  // render reads the state and the colours afresh.
  popovers.add(colorTrigger, colors.panel, { opening: colors.render })
  popovers.add(more, furtherOptions.panel)
  // A press on a button leaves caret and selection where the text is edited.
  bar.addEventListener('mousedown', event => {
    // `closest` also catches presses on an icon or label inside a button. The selects are left
    // out, since a cancelled mousedown would keep their lists from opening.
    if (event.target instanceof Element && event.target.closest('button')) event.preventDefault()
  })

  // The font is handed to `includeFont` before the value is set, because a select that is given a
  // value without an option has nothing selected. The title then falls back to the plain word.
  function syncFont(value: string): void {
    includeFont(font, value)
    font.value = value
    font.title = font.selectedOptions[0]?.label ?? t('字体')
  }

  // Brings every control in line with the given look, without calling `apply`; setting a select's
  // value from code fires no change event, so no loop arises. The state is replaced first, because
  // the lines below and later presses read it.
  function sync(look: TextLook): void {
    state = formatState(look)
    const preset = matchingPreset(state)
    // Size 64 with weight '700' shows that preset's label. Size 65 matches none, so the general
    // label appears and `mark(undefined)` leaves no entry checked.
    const presetLabel = t(preset?.label ?? '文字样式')
    writeText(presetName, presetLabel)
    presetTrigger.title = presetLabel
    presetMenu.mark(preset)
    syncFont(state.font || 'auto')
    sizes.sync(state)

    const alignment = alignments.find(({ value }) => value === state.align)
    // Text without an alignment is shown as left-aligned, in the icon as well as in the menu.
    writeIcon(alignIcon, alignment?.icon ?? 'alignLeft')
    alignMenu.mark(state.align || 'left')
    // The same bounds as in `steppedIndent`: a button is disabled where its step would change
    // nothing, at 0 and at 240.
    outdent.disabled = state.paragraphIndent <= 0
    indent.disabled = state.paragraphIndent >= indentLimit
    writeIcon(listIcon, state.list === 'ordered' ? 'numberedList' : 'list')
    listMenu.mark(state.list ?? 'none')

    bold.ariaPressed = String(state.weight === '700')
    colorTrigger.style.setProperty('--ink-color', state.color || defaultTextStyle.color)
    furtherOptions.sync(state)
  }

  return { bar, sync, close: popovers.close, reposition: popovers.reposition }
}

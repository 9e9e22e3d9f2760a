// Further options of the text: what is needed less often than the controls of the bar.
import { t } from '../../common/i18n.ts'
import {
  actionIcon,
  button,
  captionedField,
  element,
  namedGroup,
  numberField,
  selectOf,
  writeHidden,
} from '../../common/ui-actions.ts'
import { defaultTextStyle } from '../../slides/slide-text.ts'
import type { TextFields } from '../../slides/types.ts'
import type { TextChanges } from '../types.ts'
import { type FormatState, objectSizes, roundTo } from './format-state.ts'

const lineHeights = { min: 0.5, max: 4, step: 'any' } as const
const pageLineHeights = { min: 1, max: 2, step: 'any' } as const

export function createOptionsPanel(getState: () => FormatState, apply: (changes: TextChanges) => void) {
  // The field's name serves as the icon's name too. The state is read at the press, and a field
  // that isn't set counts as off, so the first press sends true.
  const toggle = (field: 'italic' | 'underline', label: string) =>
    actionIcon(
      button(label, () => apply({ [field]: !getState()[field] })),
      field,
    )
  const italic = toggle('italic', t('斜体'))
  const underline = toggle('underline', t('下划线'))
  const toggles = element('div', 'slide-format-toggles')
  toggles.append(italic, underline)

  const sizeInput = element('input')
  // These are the wider limits of objects, 8 to 512; `sync` narrows them to 16 to 160 when page
  // text is edited.
  const size = numberField(sizeInput, { ...objectSizes, step: 'any' }, value => apply({ size: value }))
  const spacingInput = element('input')
  const spacing = numberField(spacingInput, lineHeights, lineHeight => apply({ lineHeight }))

  const vertical = selectOf({ top: t('顶部'), middle: t('居中'), bottom: t('底部') })
  vertical.dataset.compactSelect = ''
  vertical.addEventListener('change', () => {
    // The cast holds because the select's options are exactly the three keys given above.
    apply({ verticalAlign: vertical.value as NonNullable<TextFields['verticalAlign']> })
  })
  const verticalField = captionedField(t('垂直对齐'), vertical)

  const panel = namedGroup('slide-format-options', t('更多文字格式'))
  panel.id = 'slide-floating-text-options'
  panel.append(
    toggles,
    captionedField(t('自定义字号（px）'), sizeInput),
    captionedField(t('行距'), spacingInput),
    verticalField,
  )

  return {
    panel,
    sync(state: FormatState): void {
      italic.ariaPressed = String(Boolean(state.italic))
      underline.ariaPressed = String(Boolean(state.underline))
      size.limit({ min: state.minSize, max: state.maxSize, step: 'any' })
      // Limits follow the kind of text at each sync, since one panel serves both: 1 to 2 for page
      // text, 0.5 to 4 for objects.
      spacing.limit(state.isPageText ? pageLineHeights : lineHeights)
      // What somebody is typing stays.
      if (document.activeElement !== sizeInput) size.show(roundTo(state.size, 1))
      // Each input is checked by itself, so typing a size doesn't keep the line spacing from being
      // refreshed. A missing or zero spacing shows the default, and 1.236 shows as 1.24; the state
      // keeps the exact number.
      if (document.activeElement !== spacingInput) {
        spacing.show(roundTo(Number(state.lineHeight) || defaultTextStyle.lineHeight, 2))
      }
      // Text without a vertical alignment has the whole field hidden. The select still gets 'top',
      // so that it holds a valid value when it is shown again.
      writeHidden(verticalField, !state.verticalAlign)
      vertical.value = state.verticalAlign ?? 'top'
    },
  }
}

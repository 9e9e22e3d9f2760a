// Keeps the format fields in step with what they format: the page's title or body, or the selected object.

import { t } from '../../common/i18n.ts'
import { slideFontFamily } from '../../common/slide-fonts.ts'
import { $, writeHidden, writeText } from '../../common/ui-actions.ts'
import { slideTone } from '../../slides/slide-objects.ts'
import { leftAlignedLayouts } from '../../slides/slide-style.ts'
import { runsInSelection } from '../../slides/slide-text.ts'
import type { PageTextRun, PageTextStyle, Slide, TextStyle } from '../../slides/types.ts'
import { findCanvas } from '../canvas/find-canvas.ts'
import { session } from '../given.ts'
import { hasTextSelection, textStyle } from '../object-editor.ts'
import type { FormatTarget, PageTextField, TextLook } from '../types.ts'
import { blockRuns } from './blocks.ts'
import { editorColor, fullColor } from './body-runs.ts'
import type { FormatField, StyleKey } from './format-fields.ts'
import { richBody } from './rich-body.ts'

/**
 * Empty until setupFormatState hands the fields over, so before that syncTextFormat updates no
 * control, though it can still style the body editor.
 */
let fields: readonly FormatField[] = []

/** Objects are formatted by the fields of the body. */
const groupOf = (target: FormatTarget): StyleKey => (target === 'titleStyle' ? target : 'bodyStyle')

/**
 * The colour shown when none is set. A title takes the accent only on a quote page whose body has
 * text. A body of nothing but spaces counts as empty because of the trim, and the title then keeps
 * the text colour.
 */
function automaticColor(slide: Slide, key: StyleKey): string {
  const { text, accent } = slideTone(slide)
  return key === 'titleStyle' && slide.layout === 'quote' && slide.body.trim() ? accent : text
}

/**
 * Letters selected on the canvas come first, but only if they belong to this very slide object, to
 * the text being formatted, and span at least one character. Otherwise the body falls back on the
 * selection that richBody remembers, while a title or an object yields an empty list.
 */
function selectedPageRuns(): PageTextRun[] {
  const { selectedLetters: letters, formatTarget } = session
  const slide = session.slide()
  if (!slide) return []
  if (letters?.slide === slide && formatTarget === `${letters.text}Style` && letters.end > letters.start) {
    return runsInSelection(blockRuns(slide, letters.text as PageTextField), letters)
  }
  return formatTarget === 'bodyStyle' ? richBody.selectedRuns() : []
}

function shownValue(
  { key, property }: FormatField,
  slide: Slide,
  style: PageTextStyle | TextStyle,
  run: PageTextRun | undefined,
): string {
  // Only font and colour can come from selected letters. An empty or absent value in the run falls
  // through to the style.
  const own = (property === 'font' || property === 'color') && run?.[property]
  const value = own || String(style[property] ?? '')
  if (property === 'font') return value || 'auto'
  if (property === 'color') return fullColor(value || automaticColor(slide, key))
  // Sizes are shown with at most one decimal: 17.46 becomes 174.6, rounds to 175 and reads 17.5.
  return property === 'size' && value ? String(Math.round(Number(value) * 10) / 10) : value
}

/**
 * Gives the body's own editor the look of the page. The `||` fallbacks matter because a style may
 * hold an empty string, which the defaults of the destructuring would let through.
 */
function showBodyStyle(slide: Slide): void {
  const { font = 'auto', weight, align, lineHeight, color } = slide.bodyStyle ?? {}
  Object.assign($('#slide-body').style, {
    fontFamily: slideFontFamily(font || 'auto'),
    fontWeight: weight || '400',
    textAlign: align || (leftAlignedLayouts.has(slide.layout) ? 'left' : 'center'),
    lineHeight: String(lineHeight || 1.6),
    color: editorColor(color || slideTone(slide).text),
  })
}

/**
 * With `selectionOnly` just the font and colour fields of the current group are refreshed, and the
 * body editor's own style is left alone. A caller that has the selected runs already passes them,
 * which saves reading them twice.
 */
export function syncTextFormat(selectionOnly = false, selection: readonly PageTextRun[] = selectedPageRuns()): void {
  const slide = session.slide()
  if (!slide) return
  const { formatTarget } = session
  const current = groupOf(formatTarget)
  // The empty object stands in when textStyle has no answer, so the fields still count as
  // formatting an object and don't show the body's style.
  const object = formatTarget === 'elementStyle' ? (textStyle() ?? {}) : undefined
  for (const field of fields) {
    const { key, property, control, label } = field
    const isCurrent = key === current
    if (selectionOnly && !(isCurrent && (property === 'font' || property === 'color'))) continue
    const objectStyle = isCurrent ? object : undefined
    // A selection of mixed looks is shown by its first run. The group that isn't current reads the
    // page's style, so the title's fields keep the title's values while an object is being
    // formatted.
    const value = shownValue(field, slide, objectStyle ?? slide[key] ?? {}, isCurrent ? selection[0] : undefined)
    field.limit?.(objectStyle !== undefined)
    // What somebody is typing stays.
    if (property !== 'size' || document.activeElement !== control) field.show(value)
    const target = objectStyle ? t('选中对象') : t(key === 'titleStyle' ? '标题' : '正文')
    control.ariaLabel = `${target} · ${label}`
    // Reads back the ariaLabel set just above, so the two lines can't trade places. A field
    // without a value name is described as automatic.
    control.title = t('{0}：{1}', [control.ariaLabel, field.valueName() || t('自动')])
  }
  if (!selectionOnly) showBodyStyle(slide)
}

export function refreshFormatScope(): void {
  const scope = $('#slide-format-scope')
  const selection = selectedPageRuns()
  const isInObject = session.formatTarget === 'elementStyle' && hasTextSelection()
  const hint = isInObject
    ? t('字形设置应用到选中文字。对齐和行距应用到整个文字框。')
    : selection.length
      ? t('字体和颜色应用到选中文字。')
      : ''
  // A hint left in the element means that letters were selected until now, so the fields need one
  // more pass to drop the look of those letters. With neither an old nor a new hint there is
  // nothing to update.
  if (hint || scope.textContent) syncTextFormat(true, selection)
  writeText(scope, hint)
}

export function setFormatTarget(target: FormatTarget): void {
  // Letters belong to one target, so they are dropped on a switch; naming the same target again
  // keeps them.
  if (target !== session.formatTarget) session.selectedLetters = undefined
  session.formatTarget = target
  for (const group of document.querySelectorAll<HTMLElement>('[data-format-key]'))
    writeHidden(group, group.dataset.formatKey !== groupOf(target))
  for (const button of document.querySelectorAll<HTMLElement>('[data-format-target]'))
    button.ariaPressed = String(button.dataset.formatTarget === target)
  $('#slide-format-reset').hidden = target === 'elementStyle'
  syncTextFormat()
  refreshFormatScope()
}

/** How the title or body looks, or the letters selected in it. */
export function pageTextLook(field: PageTextField): TextLook {
  const canvas = findCanvas()
  const slide = session.slide()
  if (!slide) return {}
  // The drawn regions count only if the canvas laid them out for this same slide object. Otherwise
  // the look rests on the stored style and the selected letters alone.
  const drawn = canvas.slotsFor === slide ? canvas.editableRegions?.find(region => region.field === field) : undefined
  // Empty strings mean "not set" and have to go, or they would overwrite the drawn values when the
  // layers are merged below.
  const set = Object.entries(slide[`${field}Style`] ?? {}).filter(([, value]) => value !== '')
  const {
    text: _,
    bold,
    ...letters
  }: Partial<PageTextRun> = session.formatTarget === `${field}Style` ? (selectedPageRuns()[0] ?? {}) : {}
  const { size, weight, lineHeight, color, align } = drawn ?? {}
  // Later layers win: what is drawn, then the style that is set, then the first selected run, then
  // its boldness as a weight. With a style weight of 600 and a run whose `bold` is false, the
  // result is 400; a run that says nothing about bold leaves 600.
  return {
    ...(drawn && { size, weight, lineHeight, color, align }),
    ...Object.fromEntries(set),
    ...letters,
    ...(bold !== undefined && { weight: bold ? '700' : '400' }),
    isPageText: true,
  } as TextLook
}

export function setupFormatState(made: readonly FormatField[]): void {
  fields = made
}

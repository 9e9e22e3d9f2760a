// The fields for the look of a page's title and body, made once. Those of the body serve the selected object as well.

import { t } from '../../common/i18n.ts'
import {
  $,
  captionedField,
  element,
  iconButton,
  moveAlong,
  numberField,
  selectOf,
  writeText,
} from '../../common/ui-actions.ts'
import { enhanceTextColor } from '../../common/widgets/kit.ts'
import type { PageTextField } from '../types.ts'
import { includeSlideFont, populateSlideFonts } from './fonts.ts'

export type StyleKey = `${PageTextField}Style`
type FormatProperty = 'font' | 'size' | 'weight' | 'lineHeight' | 'align' | 'color'

/**
 * One field as the rest of the editor sees it. A change by the user arrives as an input event of
 * the control, while show goes the other way, from the document to the control.
 */
export interface FormatField {
  readonly key: StyleKey
  readonly property: FormatProperty
  readonly control: HTMLInputElement | HTMLSelectElement
  readonly label: string
  /** What the document holds is shown, whatever the field allows. */
  show(value: string): void
  /** The name of the value shown. */
  valueName(): string
  /** Of the size alone: objects have other limits than page texts. */
  limit?(isObject: boolean): void
}

/**
 * What a maker returns: the box is placed in the form and then split off, the rest becomes the
 * field.
 */
type FieldParts = Omit<FormatField, 'key' | 'property' | 'label'> & { box: HTMLElement }

const pageSizes = { min: 16, max: 160 }
/**
 * Objects may also have sizes with a fraction.
 */
const objectSizes = { min: 8, max: 512, step: 'any' } as const

const weights = { '': '跟随模板', 400: '常规', 500: '中等', 700: '加粗' }
const lineHeights = { '': '跟随模板', 1.1: '紧凑', 1.3: '标准', 1.6: '宽松', 1.9: '更宽' }
const alignments = [
  { value: '', label: '跟随版式', icon: 'slides' },
  { value: 'left', label: '左对齐', icon: 'alignLeft' },
  { value: 'center', label: '居中', icon: 'alignCenter' },
  { value: 'right', label: '右对齐', icon: 'alignRight' },
]

/**
 * A select can't take a value for which it has no option and would end up with nothing chosen. So
 * include adds a missing one before the value is set.
 */
function listField(label: string, control: HTMLSelectElement, include: (value: string) => void): FieldParts {
  return {
    box: captionedField(label, control),
    control,
    show(value) {
      include(value)
      if (control.value !== value) control.value = value
    },
    valueName: () => control.selectedOptions[0]?.label ?? '',
  }
}

function fontField(label: string): FieldParts {
  const control = element('select')
  control.dataset.fontSelect = ''
  populateSlideFonts(control)
  return listField(label, control, font => includeSlideFont(control, font))
}

/**
 * Example: the weights are listed as 400, 500, 700 and then the empty value, since whole numbers
 * come first among the keys of an object. Keys such as 1.1 keep the order in which they are
 * written.
 */
function choiceField(label: string, choices: Readonly<Record<string, string>>): FieldParts {
  const control = selectOf(Object.fromEntries(Object.entries(choices).map(([value, name]) => [value, t(name)])))
  control.dataset.compactSelect = ''
  // The value without a choice comes first: an object of names would put the numbers before it.
  control.prepend(control.querySelector('option[value=""]')!)
  return listField(label, control, value => {
    // A line height of 1.45 from the document gets an option named 1.45, which then stays in the
    // list.
    const isListed = [...control.options].some(option => option.value === value)
    if (!isListed) control.add(new Option(value, value))
  })
}

function sizeField(label: string): FieldParts {
  const control = element('input')
  control.inputMode = 'numeric'
  control.placeholder = t('自动')
  const { show, limit } = numberField(control, pageSizes)
  return {
    box: captionedField(label, control),
    control,
    show,
    valueName: () => control.value,
    // The same control serves both, so whoever changes what it edits has to switch its limits.
    limit: isObject => limit(isObject ? objectSizes : pageSizes),
  }
}

/**
 * The hidden select holds the value and sends the events; the row of buttons only operates it and
 * shows its state.
 */
function alignField(label: string): FieldParts {
  const control = element('select')
  control.hidden = true
  control.append(...alignments.map(({ value, label }) => new Option(t(label), value)))
  const row = element('div', 'segmented slide-format-alignment-options')
  row.role = 'radiogroup'
  row.ariaLabel = label
  const buttons = alignments.map(({ value, label, icon }) => {
    const made = iconButton(t(label), icon, () => {
      // Choosing the same alignment again sends no event, so it causes no edit.
      if (control.value === value) return
      control.value = value
      // Setting a value from code fires nothing, so the event is sent by hand. The marks on the
      // buttons don't change here but in show.
      control.dispatchEvent(new Event('input', { bubbles: true }))
    })
    made.role = 'radio'
    made.dataset.textAlign = value
    return made
  })
  row.append(...buttons)
  moveAlong(row)

  const caption = element('span', undefined, label)
  const valueText = element('span', 'slide-format-alignment-value')
  caption.append(' ', valueText)
  const box = element('div', 'field')
  box.append(caption, control, row)
  const valueName = () => control.selectedOptions[0]?.label ?? t('跟随版式')

  return {
    box,
    control,
    valueName,
    show(value) {
      control.value = value
      writeText(valueText, valueName())
      for (const made of buttons) {
        // Compared with what the select accepted, not with what was asked for. An unlisted value
        // such as justify leaves the select empty, which marks the first button and names the
        // value after it.
        const isChosen = made.dataset.textAlign === control.value
        made.ariaChecked = String(isChosen)
        // Only the chosen button can be reached with Tab, so the group is a single stop.
        made.tabIndex = isChosen ? 0 : -1
      }
    },
  }
}

function colorField(label: string): FieldParts {
  const control = element('input')
  control.type = 'color'
  const box = element('label', 'field')
  box.append(element('span', undefined, label), control)
  return {
    box,
    control,
    show(value) {
      if (control.value !== value) control.value = value
    },
    valueName: () => control.value,
  }
}

/**
 * The order here is the order of the fields in each group. The type demands an entry for each
 * property.
 */
const properties: Readonly<Record<FormatProperty, { label: string; make(label: string): FieldParts }>> = {
  font: { label: '字体', make: fontField },
  size: { label: '字号（px）', make: sizeField },
  weight: { label: '字重', make: label => choiceField(label, weights) },
  lineHeight: { label: '行距', make: label => choiceField(label, lineHeights) },
  align: { label: '对齐', make: alignField },
  color: { label: '文字颜色', make: colorField },
}
const furtherProperties: ReadonlySet<string> = new Set(['weight', 'lineHeight'])

/**
 * Builds six fields for each of the two texts, puts them into the page and returns all twelve as
 * one flat list. A second call would add the same ids again.
 */
export function createFormatFields(): FormatField[] {
  const groups = [
    { key: 'titleStyle', legend: t('标题格式'), colorName: t('标题格式颜色') },
    { key: 'bodyStyle', legend: t('正文格式'), colorName: t('正文格式颜色') },
  ] as const
  return groups.flatMap(({ key, legend, colorName }) => {
    const group = element('fieldset', 'slide-format-group')
    group.dataset.formatKey = key
    group.append(element('legend', 'visually-hidden', legend))
    // First, since the colour's widget looks for what can disable it.
    $('#slide-format-fields').append(group)
    const further = element('details', 'slide-format-advanced')
    further.append(element('summary', undefined, t('字重与行距')))
    const made = (Object.keys(properties) as FormatProperty[]).map(property => {
      const label = t(properties[property].label)
      const { box, ...parts } = properties[property].make(label)
      box.classList.add('slide-editor-field')
      box.dataset.formatProperty = property
      // Other code finds the controls by this id, for example slide-bodyStyle-color.
      parts.control.id = `slide-${key}-${property}`
      parts.control.title = parts.control.ariaLabel = `${legend} · ${label}`
      // The folded part joins the document only after the loop. A colour field placed in it would
      // still be outside the document when its widget is made.
      const place = furtherProperties.has(property) ? further : group
      place.append(box)
      // Follows the placing of the box and the setting of the id and label, so the widget meets a
      // finished control.
      if (property === 'color') enhanceTextColor(parts.control as HTMLInputElement, colorName)
      return { key, property, label, ...parts }
    })
    group.append(further)
    return made
  })
}

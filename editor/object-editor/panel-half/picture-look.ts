// How the selected picture looks: its transparency, its corners and its border.

import { t } from '../../../common/i18n.ts'
import { actionIcon, button, captionedField, element, selectOf, writeText } from '../../../common/ui-actions.ts'
import type { SlideObject } from '../../../slides/types.ts'
import { borderStyle } from '../../slide-object-style.ts'
import { options } from '../given.ts'
import { showObjects } from '../inspected.ts'
import { colorWell } from './color-well.ts'
import { disclosure, type ObjectFields, recordSteps } from './fields.ts'

/**
 * Builds a new section for a picture, with controls that write straight into the object. Width and
 * color of the border are linked: setting a width may supply a color, and both update the caption
 * beside the border's heading. Between builds only the open or closed state of the border block is
 * remembered, for each picture by itself.
 */
const borderColor = '#ffffff'

/**
 * Needs a width and a paint: a width of 2 with the stroke missing or `none` counts as no border.
 */
const hasBorder = ({ stroke, strokeWidth = 0 }: SlideObject): boolean =>
  strokeWidth > 0 && stroke !== undefined && stroke !== 'none'

function borderStyleField({ object, change }: ObjectFields): HTMLElement {
  const drawn = borderStyle(object)
  const select = selectOf({
    solid: t('实线'),
    dashed: t('虚线'),
    // Only imported pictures have them.
    ...(drawn === 'dotted' && { dotted: t('点线') }),
  })
  select.id = 'slide-object-borderStyle'
  select.dataset.compactSelect = ''
  select.value = drawn
  select.addEventListener('change', () =>
    change(() => {
      // Removed first, so that a former dotted pattern doesn't outlast the choice of solid or
      // dashed. Dotted is stored as the pattern, with `dashed` false.
      delete object.borderPattern
      object.dashed = select.value === 'dashed'
      if (select.value === 'dotted') object.borderPattern = 'dotted'
    }),
  )
  return captionedField(t('边框样式'), select)
}

/** The answer builds the section for a picture. */
export function createPictureLook(): (fields: ObjectFields) => HTMLElement {
  // Keyed by the object itself, so an entry doesn't keep a picture alive that is no longer in use.
  const imageBorderDisclosure = new WeakMap<SlideObject, boolean>()

  function borderFields(fields: ObjectFields): HTMLElement {
    const { object, adjustment } = fields
    const state = element('small')
    // One decimal at most, and `Number` drops a trailing zero: 2.04 becomes `2.0` and reads `2
    // px`.
    const syncState = () =>
      writeText(state, hasBorder(object) ? `${Number(object.strokeWidth!.toFixed(1))} px` : t('无边框'))
    const color = colorWell(fields, {
      key: 'stroke',
      label: t('边框颜色'),
      fallback: borderColor,
      empty: t('无边框'),
      apply(value) {
        object.stroke = value
        syncState()
      },
    })
    const width = adjustment('strokeWidth', t('边框粗细'), object.strokeWidth ?? 0, 40, 'px', value => {
      object.strokeWidth = value
      // A width alone would still count as no border, so a missing color becomes white. This has
      // to come before `color.sync()`, which shows it in the color field.
      if (!object.stroke || object.stroke === 'none') object.stroke = borderColor
      color.sync()
      syncState()
    })
    // The operator's last choice wins, even when it was to close the block of a picture with a
    // border. Without one, the block is open if there is a width.
    const isOpen = imageBorderDisclosure.get(object) ?? (object.strokeWidth ?? 0) > 0
    const details = disclosure(t('边框'), isOpen, open => imageBorderDisclosure.set(object, open))
    details.className = 'slide-object-border'
    details.querySelector('summary')!.append(state)
    const pair = element('div', 'slide-field-pair')
    pair.append(color.row, borderStyleField(fields))
    details.append(width.row, pair)
    syncState()
    return details
  }

  return fields => {
    const { object, adjustment, change } = fields
    const reset = actionIcon(
      button(
        t('重置外观'),
        () => {
          change(() => {
            // Resets these fields and the pattern only; the picture, its crop and its place stay
            // as they are.
            Object.assign(object, { opacity: 1, cornerRadius: 0, strokeWidth: 0, stroke: borderColor, dashed: false })
            delete object.borderPattern
            showObjects()
          })
          // Looked up anew, since `showObjects` may have replaced the button that was pressed.
          options.container.querySelector<HTMLElement>('.slide-object-reset')?.focus({ preventScroll: true })
        },
        'text slide-object-reset',
      ),
      'reset',
    )
    const heading = element('div', 'slide-section-heading')
    heading.append(element('h4', undefined, t('图片外观')), reset)
    const section = element('section', 'slide-inspector-section')
    section.ariaLabel = t('图片外观')
    // The object stores opacity, the field shows its complement: 0.7 gives 30, and entering 30
    // writes 0.7 back. Rounding removes the floating-point remainder of `1 - 0.7`.
    const transparency = Math.round((1 - (object.opacity ?? 1)) * 100)
    section.append(
      heading,
      adjustment('transparency', t('透明度'), transparency, 100, '%', value => {
        object.opacity = 1 - value / 100
      }).row,
      adjustment('cornerRadius', t('圆角'), object.cornerRadius ?? 0, 50, '%', value => {
        object.cornerRadius = value
      }).row,
      borderFields(fields),
    )
    // Comes last, when the section holds all its controls.
    recordSteps(section)
    return section
  }
}

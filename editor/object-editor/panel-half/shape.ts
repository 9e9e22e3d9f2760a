// The form, the look and the text of the selected shape, and the corners of a filled text box.

import { t } from '../../../common/i18n.ts'
import { button, element, isHexColor, renderIcon, writeText } from '../../../common/ui-actions.ts'
import { hasRectangularPath, rectangleCornerRadius } from '../../../slides/slide-objects.ts'
import { type CatalogItem, shapeSymbol, slideShape } from '../../../slides/slide-shapes.ts'
import type { SlideObject } from '../../../slides/types.ts'
import { removeComplexFill } from '../../slide-object-style.ts'
import { selectedObject } from '../canvas-half/selected.ts'
import { options } from '../given.ts'
import { colorWell } from './color-well.ts'
import { textField } from './content.ts'
import { type Adjustment, disclosure, type ObjectFields, recordSteps } from './fields.ts'

/**
 * Serves as the fallback that the fill colour well gets. Its neighbour `lineColor` has two uses:
 * the fallback of the stroke well, and the colour `showLine` takes when the fill is not a hex
 * colour.
 */
const fillColor = '#dbe6fa'
const lineColor = '#405684'
/**
 * `showLine` gives this width to icons and `lineWidth` to plain lines, and only when the object
 * has no visible stroke yet.
 */
const iconLineWidth = 10
const lineWidth = 5

type Outline = Pick<CatalogItem, 'icon' | 'line'>

/**
 * The icon test comes first, so an item marked both `icon` and `line` gets the icon words. An
 * unknown shape, for which `item` is undefined, gets the border words.
 */
function outlineLabels(item: Outline | undefined): { color: string; width: string } {
  if (item?.icon) return { color: t('图标颜色'), width: t('图标线宽') }
  if (item?.line) return { color: t('线条颜色'), width: t('线条宽度') }
  return { color: t('边框颜色'), width: t('边框宽度') }
}

/** The name that a shape got from its form goes with it; one that the operator gave stays. */
function hasAutomaticName({ name, shape = 'rect' }: SlideObject): boolean {
  // Compares with the translated name of the present form, so this has to run before `shape`
  // changes. A missing shape counts as 'rect', and an empty or missing name counts as automatic.
  // For an ellipse, '椭圆' is accepted besides the catalog's name.
  const known = slideShape(shape)
  return !name || (known !== undefined && name === t(known.name)) || (shape === 'ellipse' && name === t('椭圆'))
}

/** What has only a line would vanish without one. */
function showLine(object: SlideObject, { icon }: CatalogItem): void {
  const { stroke, strokeWidth = 0, fill } = object
  // A stroke counts as visible when it has a colour other than 'none' and a width above 0; then
  // both stay as they are. Otherwise both are set: a shape with fill '#335577' and width 0 that
  // becomes a plain line gets stroke '#335577' and width 5.
  if (stroke && stroke !== 'none' && strokeWidth > 0) return
  object.stroke = isHexColor(fill) ? fill : lineColor
  object.strokeWidth = icon ? iconLineWidth : lineWidth
}

function cornerField({ object, adjustment }: ObjectFields): Adjustment {
  const apply = (value: number) => {
    object.cornerRadius = value
  }
  return adjustment('cornerRadius', t('圆角'), rectangleCornerRadius(object), 50, '%', apply, 0.1)
}

function lookSection(...content: HTMLElement[]): HTMLElement {
  const section = element('section', 'slide-inspector-section')
  section.ariaLabel = t('形状外观')
  section.append(element('h4', undefined, t('形状外观')), ...content)
  recordSteps(section)
  return section
}

/**
 * A missing `fill` counts as no fill, just like 'none'. A picture, gradient or pattern counts as a
 * fill even when the plain colour is 'none'.
 */
const isFilled = ({ fill, fillImage, fillGradient, fillPattern }: SlideObject): boolean =>
  (fill !== undefined && fill !== 'none') || Boolean(fillImage ?? fillGradient ?? fillPattern)

/** Nothing for a text box that shows no corners. */
export function textBoxCorners(fields: ObjectFields): HTMLElement[] {
  const { object } = fields
  return hasRectangularPath(object) && isFilled(object) ? [lookSection(cornerField(fields).row)] : []
}

/** The button that shows the form and opens the picker. */
function shapeChooser(open: (chooser: HTMLButtonElement) => void): { section: HTMLElement; show(id?: string): void } {
  const symbol = element('span')
  const name = element('span')
  const arrow = element('span')
  renderIcon(arrow, 'down')
  // The handler names `chooser` inside its own initialiser. That works because it runs on a click,
  // when the constant has long been set.
  const chooser = button('', () => open(chooser))
  chooser.id = 'slide-object-shape'
  chooser.ariaHasPopup = 'dialog'
  chooser.setAttribute('aria-controls', 'slide-shape-palette')
  chooser.append(symbol, name, arrow)
  const section = element('section', 'slide-inspector-section')
  section.append(element('h4', undefined, t('更换形状')), chooser)
  return {
    section,
    // Without an id it shows the rectangle, as a missing `shape` means 'rect' throughout. An id
    // the catalog doesn't know leaves the symbol empty and shows the general word '形状'.
    show(id = 'rect') {
      const item = slideShape(id)
      symbol.replaceChildren(...(item ? [shapeSymbol(item)] : []))
      writeText(name, item ? t(item.name) : t('形状'))
      // Reads the name back from the element, so `writeText` has to come first; otherwise the
      // label would announce the former shape.
      chooser.ariaLabel = `${t('更换形状')} · ${name.textContent}`
    },
  }
}

/** The answer builds the sections for a shape, from top to bottom. */
export function createShapeSections(): (fields: ObjectFields) => HTMLElement[] {
  // Lives outside the builder, so an object's text section stays open or closed when its sections
  // are built again. The key is the object itself: another object with the same id starts closed.
  // Being weak, the map doesn't keep objects alive.
  const shapeTextDisclosure = new WeakMap<SlideObject, boolean>()

  function textSection(fields: ObjectFields): HTMLElement {
    const { object } = fields
    const excerpt = element('small')
    // Runs of white space, line breaks included, become one space, so a text of '甲', two line
    // breaks and '乙' shows as '甲 乙' on the summary line.
    const syncExcerpt = () => writeText(excerpt, (object.text ?? '').trim().replace(/\s+/g, ' '))
    const section = disclosure(t('形状文字'), shapeTextDisclosure.get(object) ?? false, isOpen =>
      shapeTextDisclosure.set(object, isOpen),
    )
    section.className = 'slide-inspector-section'
    section.querySelector('summary')!.append(excerpt)
    section.append(textField(fields))
    // `syncExcerpt` joins the followers of the fields and also runs once below, so the summary has
    // its excerpt from the start.
    fields.followers.push(syncExcerpt)
    syncExcerpt()
    return section
  }

  return fields => {
    const { object, adjustment, change } = fields
    const fill = colorWell(fields, {
      key: 'fill',
      label: t('填充颜色'),
      fallback: fillColor,
      empty: t('无填充'),
      apply(color) {
        object.fill = color
        removeComplexFill(object)
      },
    })
    const corners = cornerField(fields)
    const stroke = colorWell(fields, {
      key: 'stroke',
      label: t('边框颜色'),
      fallback: lineColor,
      empty: t('无边框'),
      apply(color) {
        object.stroke = color
      },
    })
    const applyWidth = (value: number) => {
      object.strokeWidth = value
    }
    const width = adjustment('strokeWidth', t('边框宽度'), object.strokeWidth ?? 0, 40, 'px', applyWidth, 0.1)
    // The object stores a share from 0 to 1, the field shows whole percent. A stored 0.456 shows
    // as 46 and stays 0.456 until the field is used; entering 46 then stores 0.46. A missing
    // opacity shows as 100.
    const opacityPercent = Math.round((object.opacity ?? 1) * 100)
    const opacity = adjustment('opacity', t('不透明度'), opacityPercent, 100, '%', value => {
      object.opacity = value / 100
    })
    const chooser = shapeChooser(anchor => options.chooseShape(anchor, object.shape ?? 'rect', choose))

    // Brings the rows in line with the object's present shape without building them anew: they are
    // hidden, shown and renamed in place. It runs once before the rows are put into the section
    // and again after each choice.
    function sync(): void {
      const item = slideShape(object.shape ?? 'rect')
      const labels = outlineLabels(item)
      chooser.show(object.shape)
      fill.row.hidden = item?.line === true
      corners.row.hidden = !hasRectangularPath(object)
      corners.show(rectangleCornerRadius(object))
      stroke.rename(labels.color)
      width.rename(labels.width)
      width.show(object.strokeWidth ?? 0)
    }

    function choose(item: CatalogItem): void {
      // The picker can answer after the selection has moved on, and a late answer must not change
      // an object that is no longer selected. Choosing the present shape again changes nothing and
      // makes no step.
      if (selectedObject() !== object || item.id === (object.shape ?? 'rect')) return
      change(() => {
        // The name is settled while `object.shape` still holds the old form. After the assignment,
        // `hasAutomaticName` would compare the old name with the new form, take it for the
        // operator's and keep it.
        if (hasAutomaticName(object)) object.name = t(item.name)
        object.shape = item.id
        delete object.pptxPath
        delete object.connectorEnds
        // Comes before `sync`, so that the width field shows the width `showLine` may just have
        // set.
        if (item.line) showLine(object, item)
        sync()
      })
    }

    sync()
    const look = lookSection(fill.row, corners.row, stroke.row, width.row, opacity.row)
    return [chooser.section, look, textSection(fields)]
  }
}

// Where the selected object lies: its alignment to the page, and the numbers of its box.

import { t } from '../../../common/i18n.ts'
import { button, captionedField, element, type NumberLimits, namedGroup } from '../../../common/ui-actions.ts'
import { alignSlideElement, type ElementAlignment, slidePageSize } from '../../../slides/slide-geometry.ts'
import { options } from '../given.ts'
import { showPlace } from '../inspected.ts'
import { disclosure, measurementField, type ObjectFields } from './fields.ts'

/** A line for the edge or the middle, and two bars against it; the upright alignments are these, turned. */
const glyphs = {
  start: 'M4.5 4v16M8 6.5h11v4H8zM8 13.5h6.5v4H8z',
  middle: 'M12 4v2.5M12 10.5v3M12 17.5V20M5.5 6.5h13v4h-13zM8 13.5h8v4H8z',
  end: 'M19.5 4v16M5 6.5h11v4H5zM9.5 13.5H16v4H9.5z',
}

/**
 * The order is that of the buttons. Labels are translated only when the buttons are built.
 */
const alignments: readonly (readonly [ElementAlignment, label: string, glyph: keyof typeof glyphs])[] = [
  ['left', '靠左', 'start'],
  ['center', '水平居中', 'middle'],
  ['right', '靠右', 'end'],
  ['top', '靠上', 'start'],
  ['middle', '垂直居中', 'middle'],
  ['bottom', '靠下', 'end'],
]
/**
 * These get the class `is-upright`, as their glyphs are shared with the other three.
 */
const upright: readonly ElementAlignment[] = ['top', 'middle', 'bottom']

/**
 * Keys of the object itself: `measureFields` reads and writes `object[key]` with them.
 */
type Measure = 'x' | 'y' | 'width' | 'height' | 'rotation'

/**
 * Positions may be negative, so an object can lie partly off the page. The least height of 4 and
 * the greatest of 1800 are also the bounds for a box that grows to fit its text, so change them
 * together.
 */
const measures: readonly (readonly [Measure, label: string, limits: NumberLimits, unit: string])[] = [
  ['x', '左侧位置', { min: -3200, max: 3200 }, 'px'],
  ['y', '顶部位置', { min: -1800, max: 1800 }, 'px'],
  ['width', '宽度', { min: 4, max: 3200 }, 'px'],
  ['height', '高度', { min: 4, max: 1800 }, 'px'],
  ['rotation', '旋转角度', { min: -360, max: 360 }, '°'],
]

export function alignmentGroup({ object, change }: ObjectFields): HTMLElement {
  const row = element('div')
  for (const [alignment, label, glyph] of alignments) {
    const align = button(
      '',
      () =>
        change(() => {
          // The page size is asked for on the press, not when the button is built, so a change in
          // between is respected.
          Object.assign(object, alignSlideElement(object, alignment, slidePageSize(options.getSlide())))
          // The object was moved without the number fields, which would otherwise keep showing its
          // old position.
          showPlace()
        }),
      'icon-only',
    )
    align.ariaLabel = t(label)
    align.title = t('相对整个画面{0}', [t(label)])
    // Written as markup, so only the constants of `glyphs` belong here and no text from a
    // document.
    align.innerHTML = `<svg viewBox="0 0 24 24" aria-hidden="true"><path d="${glyphs[glyph]}"/></svg>`
    align.classList.toggle('is-upright', upright.includes(alignment))
    row.append(align)
  }
  const name = t('相对画面对齐')
  return namedGroup('slide-object-alignment', name, element('small', undefined, name), row)
}

export interface PlacementSection {
  /** Builds the section for an object. It is open or closed for all objects alike. */
  build(fields: ObjectFields): HTMLElement
  /** Shows the numbers of that object as they are now. */
  showPlace(): void
}

export function createPlacement(): PlacementSection {
  let isOpen = false
  // One function for each measure of the section built last.
  let followers: (() => void)[] = []

  function measureFields({ object, number }: ObjectFields): HTMLElement[] {
    const isText = object.kind === 'text'
    // Emptied on each build, or `showPlace` would go on writing to fields of an earlier section.
    followers = []
    const shown = measures.map(([key, label, limits, unit]) => {
      // Reads the object on each call and rounds for display only: an x of 12.6 shows 13 but stays
      // 12.6 until the field is edited. A missing rotation shows 0.
      const current = () => Math.round(object[key] ?? 0)
      const { input, show } = number(key, current(), limits, value => {
        object[key] = value
      })
      followers.push(() => show(current()))
      const field = captionedField(t(label), input)
      if (!isText) field.append(measurementField(input, t(label), unit))
      return field
    })
    if (!isText) return shown
    // Shown in percent and stored as a fraction: 35 writes 0.35. It gets no follower, since it is
    // not part of the object's place.
    const { input } = number('opacity', Math.round((object.opacity ?? 1) * 100), { min: 0, max: 100 }, value => {
      object.opacity = value / 100
    })
    return [...shown, captionedField(t('不透明度 %'), input)]
  }

  return {
    build(fields) {
      const grid = element('div', 'slide-object-measures')
      grid.append(...measureFields(fields))
      const section = disclosure(t('位置与尺寸'), isOpen, open => {
        isOpen = open
      })
      section.className = 'slide-inspector-section'
      // Texts go without the alignment buttons in this section; for other kinds they stand above
      // the numbers.
      if (fields.object.kind !== 'text') section.append(alignmentGroup(fields))
      section.append(grid)
      return section
    },
    showPlace() {
      // Does nothing before the first build; later it reads the object that was built last.
      for (const follow of followers) follow()
    },
  }
}

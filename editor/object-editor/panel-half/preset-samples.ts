// Shows what a preset looks like: a swatch for shapes, a few words for texts and pictures.

import { t } from '../../../common/i18n.ts'
import { objectFont } from '../../../common/slide-fonts.ts'
import { element } from '../../../common/ui-actions.ts'
import { defaultTextStyle } from '../../../slides/slide-text.ts'
import { type ObjectStyle, presetLook } from '../../slide-object-style.ts'
import { canvasEditorBackground } from './editor-background.ts'

/**
 * Turns a preset into small elements for a button, by way of `presetLook`. A shape becomes an
 * empty box with its fill and border, any other kind a few words in its font and color, and the
 * name follows as a caption.
 */
const widestBorder = 3

function shapeSample({ appearance }: ObjectStyle): HTMLElement {
  const { fill, stroke, strokeWidth = 0, dashed, opacity = 1 } = appearance
  // `none` is no CSS color and would be ignored, so it becomes transparent like a missing one.
  const colorOf = (color: string | undefined) => (color && color !== 'none' ? color : 'transparent')
  const sample = element('span', 'slide-preset-swatch')
  // The border is held between 0 and 3 pixels: 12 is drawn as 3, which keeps the swatch readable.
  Object.assign(sample.style, {
    backgroundColor: colorOf(fill),
    borderColor: colorOf(stroke),
    borderWidth: `${Math.min(widestBorder, Math.max(0, strokeWidth))}px`,
    borderStyle: dashed ? 'dashed' : 'solid',
    opacity,
  })
  return sample
}

function textSample({ kind, style }: ObjectStyle): HTMLElement {
  // Fields of the preset win over the defaults, even one that is present but `undefined`.
  const { font, weight, italic, underline, color } = { ...defaultTextStyle, ...style }
  const sample = element('span', 'slide-preset-text', kind === 'text' ? t('文字 Abc') : t('图片外观'))
  Object.assign(sample.style, {
    fontFamily: objectFont(font),
    fontWeight: weight,
    fontStyle: italic ? 'italic' : 'normal',
    textDecoration: underline ? 'underline' : 'none',
    color,
    backgroundColor: canvasEditorBackground(color),
  })
  return sample
}

/** The sample and its caption. */
export function presetSample(preset: ObjectStyle & { name: string }): HTMLElement[] {
  const look = presetLook(preset)
  const { name } = preset
  if (look.kind === 'shape') return [shapeSample(look), element('span', undefined, name)]
  // The sample isn't drawn in its real size, so the caption tells it: 23.6 reads `24 px`. Without
  // a size only the name is shown.
  const { size } = look.style
  return [textSample(look), element('span', undefined, size ? `${name} · ${Math.round(size)} px` : name)]
}

// A colour field that also says what it shows: a colour, none, or a fill that a colour would replace.

import { t } from '../../../common/i18n.ts'
import { element, isHexColor, writeText } from '../../../common/ui-actions.ts'
import type { SlideObject } from '../../../slides/types.ts'
import type { ObjectFields } from './fields.ts'

interface ColorWellOptions {
  key: 'fill' | 'stroke'
  label: string
  /** What the chooser starts from when there is no plain colour. */
  fallback: string
  /** The caption when there is none. */
  empty: string
  apply(color: string): void
}

export interface ColorWell {
  row: HTMLElement
  sync(): void
  rename(label: string): void
}

function fillGradient(object: SlideObject): string {
  const colors =
    object.fillGradient?.stops.map(({ color }) => color).filter(color => CSS.supports('color', color)) ?? []
  return colors.length > 1 ? `linear-gradient(90deg, ${colors.join(', ')})` : ''
}

function fillCaption({ fillImage, fillGradient }: SlideObject): string {
  if (fillImage) return t('图片填充')
  return fillGradient ? t('渐变填充') : ''
}

export function colorWell(fields: ObjectFields, { key, label, fallback, empty, apply }: ColorWellOptions): ColorWell {
  const { object } = fields
  const input = element('input')
  input.type = 'color'
  fields.bind(key, input, () => {
    apply(input.value)
    sync()
  })
  const name = element('span', undefined, label)
  const swatch = element('span', 'slide-color-swatch')
  const caption = element('span')
  const well = element('span', 'slide-color-well')
  well.append(input, swatch, caption)
  const row = element('label', 'field')
  row.append(name, well)

  function sync(): void {
    const color = object[key] === 'none' ? undefined : object[key]
    const gradient = key === 'fill' ? fillGradient(object) : ''
    const plain = isHexColor(color) ? color.toUpperCase() : color
    const text = (key === 'fill' && fillCaption(object)) || plain || empty
    input.value = isHexColor(color) ? color : fallback
    // An imported colour may be any text, so it must not reach a property that loads pictures.
    swatch.style.backgroundColor = color ?? ''
    swatch.style.backgroundImage = gradient
    swatch.toggleAttribute('data-empty', !color && !gradient)
    writeText(caption, text)
    input.ariaLabel = t('{0}，当前 {1}', [name.textContent, text])
  }

  sync()
  return {
    row,
    sync,
    rename(text) {
      writeText(name, text)
      sync()
    },
  }
}

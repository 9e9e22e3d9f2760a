// The ready-made shadings, each over the picture of the page.

import { t } from '../../common/i18n.ts'
import { $, button, element } from '../../common/ui-actions.ts'
import type { BackgroundGradient } from '../../slides/background-types.ts'
import { gradientPresets, gradientSwatch, sameBackgroundGradient } from '../../slides/slide-background-gradient.ts'

export interface ShadingPresets {
  /** Marks the one in use, and answers its name. */
  press(current?: BackgroundGradient): string | undefined
}

/**
 * The heading names its group for screen readers. The category in its id keeps the two groups
 * apart.
 */
function presetGroup(category: 'shade' | 'color', title: string): HTMLElement {
  const group = element('div')
  group.role = 'group'
  const heading = element('small', undefined, title)
  heading.id = `slide-gradient-presets-${category}`
  group.setAttribute('aria-labelledby', heading.id)
  group.append(heading)
  return group
}

/**
 * Builds the buttons once. A preset without a value passes undefined to `choose`, which takes the
 * shading off the page.
 */
export function createShadingPresets(choose: (value?: BackgroundGradient) => void): ShadingPresets {
  const groups = { shade: presetGroup('shade', t('压暗构图')), color: presetGroup('color', t('经典配色')) }
  const place = $('#slide-gradient-presets')
  const buttons = gradientPresets.map(({ id, label, category, value }) => {
    const preset = button('', () => choose(value))
    preset.dataset.gradientPreset = id
    if (value) {
      const swatch = element('span', 'slide-gradient-swatch')
      swatch.style.setProperty('--gradient-swatch', gradientSwatch(value))
      preset.append(swatch)
    }
    preset.append(element('span', undefined, t(label)))
    // Presets without a category go directly into the container. They come before both groups,
    // because the groups are appended after this loop.
    const parent = category ? groups[category] : place
    parent.append(preset)
    return { preset, label, value }
  })
  place.append(groups.shade, groups.color)

  return {
    press(current) {
      // Compared by content, not by identity: a shading set by hand that comes to equal a preset
      // is marked and named as that preset. If several matched, the first would win.
      const chosen = buttons.find(({ value }) => sameBackgroundGradient(value, current))
      for (const each of buttons) each.preset.ariaPressed = String(each === chosen)
      // With no match this is undefined, and the caller puts its own word for a custom shading in
      // place.
      return chosen && t(chosen.label)
    },
  }
}

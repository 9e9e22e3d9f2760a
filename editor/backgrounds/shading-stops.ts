// The colour stops of a shading, and the fields of the selected one. The selection goes with its stop when the stops
// change places.

import { t } from '../../common/i18n.ts'
import { $, button, element } from '../../common/ui-actions.ts'
import { enhanceTextColor } from '../../common/widgets/kit.ts'
import type { BackgroundGradient, GradientStop } from '../../slides/background-types.ts'
import { gradientSwatch, maxGradientStops, newGradientStop } from '../../slides/slide-background-gradient.ts'
import { bindGradientPercent } from './percent-field.ts'
import type { EditGradient } from './shading.ts'

/**
 * A shading keeps at least two stops: the button is disabled at this number, and the handler
 * checks it again.
 */
const leastStops = 2

export interface ShadingStops {
  syncGradientStops(value: BackgroundGradient): void
  selectFirst(): void
}

/** `sync` shows the shading of the page anew. */
export function createShadingStops(editGradient: EditGradient, sync: () => void): ShadingStops {
  const chips = $('#slide-gradient-stops')
  const strip = $('.slide-gradient-strip')
  const add = $<HTMLButtonElement>('#slide-gradient-add-stop')
  const remove = $<HTMLButtonElement>('#slide-gradient-remove-stop')
  const color = $<HTMLInputElement>('#slide-gradient-stop-color')
  enhanceTextColor(color, t('色标颜色'))
  /** Its place among the stops, which are sorted by position. */
  let selectedGradientStop = 0

  /** Two stops may share a position, so the selection follows the record itself. */
  function arrange(gradient: BackgroundGradient, selected: GradientStop): BackgroundGradient {
    // Sorting makes a new array of the same records, so the lookup by identity still finds the
    // selected one. With stops at 0, 50 and 100, moving the first to 70 gives 50, 70, 100, and the
    // selection goes from index 0 to 1.
    const stops = gradient.stops.toSorted((first, second) => first.position - second.position)
    selectedGradientStop = stops.indexOf(selected)
    return { ...gradient, stops }
  }

  function changeStop(change: Partial<GradientStop>, checkpoint = false): void {
    editGradient(gradient => {
      const stop = gradient.stops[selectedGradientStop]!
      // Changing the record in place is allowed, since editGradient hands out a copy. A fresh
      // object from a spread would not be found by `indexOf` in arrange.
      return arrange(gradient, Object.assign(stop, change))
    }, checkpoint)
  }

  // Ties a slider and a number field to the same property of the selected stop, and answers how to
  // show a stop in both.
  function bindPercent(name: 'position' | 'opacity'): (stop: GradientStop) => void {
    const range = $<HTMLInputElement>(`#slide-gradient-${name}-range`)
    // While the slider is dragged, changes come without a checkpoint; the change event on release
    // closes them into one step.
    range.addEventListener('input', () => changeStop({ [name]: range.valueAsNumber }))
    range.addEventListener('change', () => changeStop({ [name]: range.valueAsNumber }, true))
    const show = bindGradientPercent($(`#slide-gradient-stop-${name}`), {
      update: (value, isFinal) => changeStop({ [name]: value }, isFinal),
      restore: sync,
    })
    // The slider is written each time, whereas the number field refuses while somebody types in
    // it.
    return stop => {
      range.value = String(stop[name])
      range.ariaValueText = `${stop[name]}%`
      show(stop[name])
    }
  }
  const showPosition = bindPercent('position')
  const showOpacity = bindPercent('opacity')

  color.addEventListener('input', () => changeStop({ color: color.value }))
  // The widget reports this at every move: a held pointer makes one step of them.
  color.addEventListener('change', () => changeStop({ color: color.value }, true))

  add.addEventListener('click', () => {
    editGradient(gradient => {
      // Returning the gradient as it came makes editGradient find no difference, so the page is
      // left alone.
      if (gradient.stops.length >= maxGradientStops) return gradient
      const stop = newGradientStop(gradient.stops)
      // The new stop becomes the selected one wherever sorting puts it, and the focus then moves
      // to its colour.
      return arrange({ ...gradient, stops: [...gradient.stops, stop] }, stop)
    }, true)
    color.focus()
  })
  remove.addEventListener('click', () => {
    editGradient(gradient => {
      const { stops } = gradient
      if (stops.length <= leastStops) return gradient
      // The index stays, so the next stop moves under the selection. After the last of three is
      // removed, index 2 no longer exists, and syncGradientStops brings it down to 1.
      return { ...gradient, stops: stops.toSpliced(selectedGradientStop, 1) }
    }, true)
    // editGradient has redrawn the chips by now, so the index is already within bounds and the
    // focus lands on the selected chip.
    chipAt(selectedGradientStop)?.focus()
  })

  const chipAt = (index: number) => chips.children[index] as HTMLButtonElement | undefined

  // A chip stands for a place, not for a particular stop. Its fixed index stays right because
  // chips are added and removed at the end of the row alone.
  function addChip(index: number): void {
    const chip = button(
      '',
      () => {
        selectedGradientStop = index
        sync()
      },
      'slide-gradient-chip',
    )
    const swatch = element('span', 'slide-gradient-chip-swatch')
    swatch.ariaHidden = 'true'
    chip.append(swatch, element('span'))
    chips.append(chip)
  }

  // Existing chips are reused and relabelled instead of rebuilt, so a focused chip keeps the focus
  // while values change.
  function showChips({ stops }: BackgroundGradient): void {
    while (chips.children.length > stops.length) chips.lastElementChild!.remove()
    while (chips.children.length < stops.length) addChip(chips.children.length)
    for (const [index, stop] of stops.entries()) {
      const chip = chipAt(index)!
      const [swatch, position] = chip.children as unknown as [HTMLElement, HTMLElement]
      swatch.style.backgroundColor = stop.color
      position.textContent = `${stop.position}%`
      chip.ariaLabel = t('色标 {0}，位置 {1}%', [index + 1, stop.position])
      chip.ariaPressed = String(index === selectedGradientStop)
    }
  }

  // With three stops, index 0 is the start, index 2 the end, and index 1 gets the plain label.
  function positionLabel(last: number): string {
    if (selectedGradientStop === 0) return t('起始位置')
    return selectedGradientStop === last ? t('结束位置') : t('位置')
  }

  return {
    syncGradientStops(value) {
      const { stops } = value
      const last = stops.length - 1
      // Must come first, as the chips and labels below read the selection. It is needed after a
      // removal, and when another page with fewer stops is shown.
      selectedGradientStop = Math.min(selectedGradientStop, last)
      const selected = stops[selectedGradientStop]!
      showChips(value)
      $('#slide-gradient-position-label').textContent = positionLabel(last)
      $('#slide-gradient-stop-label').textContent = t('色标 {0} / {1}', [selectedGradientStop + 1, stops.length])
      strip.style.setProperty('--gradient-swatch', gradientSwatch(value, { strip: true }))
      strip.style.setProperty('--gradient-position', `${selected.position}%`)
      add.disabled = stops.length >= maxGradientStops
      add.title = add.disabled ? t('最多可添加 {0} 个色标', [maxGradientStops]) : ''
      remove.disabled = stops.length <= leastStops
      if (color.value !== selected.color) color.value = selected.color
      showPosition(selected)
      showOpacity(selected)
    },
    // Redraws nothing by itself; the caller makes an edit afterwards, which shows the controls
    // anew.
    selectFirst() {
      selectedGradientStop = 0
    },
  }
}

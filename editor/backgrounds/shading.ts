// The shading over a background picture: ready-made ones, and one of the operator's own.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import type { BackgroundGradient, GradientDirection } from '../../slides/background-types.ts'
import {
  defaultGradientCenter,
  gradientDirections,
  initialGradient,
  readBackgroundGradient,
  sameBackgroundGradient,
} from '../../slides/slide-background-gradient.ts'
import { copyRecord } from '../../slides/slide-geometry.ts'
import type { Slide } from '../../slides/types.ts'
import { refreshPreview } from '../canvas/preview.ts'
import { session } from '../given.ts'
import { bindGradientPercent } from './percent-field.ts'
import { createShadingPresets, type ShadingPresets } from './shading-presets.ts'
import { createShadingStops, type ShadingStops } from './shading-stops.ts'

/** Answers the new shading, or nothing for none. It gets a copy, which it may change. */
type GradientUpdate = (gradient: BackgroundGradient) => BackgroundGradient | undefined
/** With `checkpoint` the change is a step of its own; without, it is one of many in a drag or while typing. */
export type EditGradient = (update: GradientUpdate, checkpoint?: boolean) => void

/**
 * Assigned by setupShading, which has to run before syncGradientControls shows a page with a
 * picture.
 */
let stops: ShadingStops
let presets: ShadingPresets
let centerFields: { axis: 'x' | 'y'; show(value: number): void }[] = []

/**
 * The one way by which the controls change a shading. It compares before it writes, so an update
 * without effect leaves the record and the preview alone.
 */
const editGradient: EditGradient = (update, checkpoint = false) => {
  const slide = session.slide()
  // The hidden section also acts as a lock: syncGradientControls hides it for imported pages and
  // for pages without a picture.
  if (!slide || !session.isReady() || $<HTMLDetailsElement>('#slide-background-gradient').hidden) return
  const current = readBackgroundGradient(slide.backgroundGradient)
  // The update works on a copy, so neither the page's record nor the shared initial shading is
  // altered by it. A page without a shading starts from the initial one.
  const next = readBackgroundGradient(update(copyRecord(current ?? initialGradient)))
  if (!sameBackgroundGradient(next, current)) {
    // Closes what came before, so that this edit does not merge with it. The second checkpoint
    // below closes the edit itself.
    if (checkpoint) session.captureCheckpoint()
    if (next) slide.backgroundGradient = next
    else delete slide.backgroundGradient
    refreshPreview()
  }
  // Runs without a difference too, so that fields go back to the value that holds.
  syncGradientControls(slide)
  // Stands outside the comparison on purpose of the sequence: at the end of a drag the last value
  // is often stored already, nothing differs any more, and the step still has to be closed.
  if (checkpoint) session.captureCheckpoint()
}

const sync = () => {
  const slide = session.slide()
  if (slide) syncGradientControls(slide)
}

export function syncGradientControls(slide: Slide): void {
  const section = $<HTMLDetailsElement>('#slide-background-gradient')
  const direction = $<HTMLSelectElement>('#slide-gradient-direction')
  section.hidden = slide.sourceMode !== undefined || !slide.backgroundImage
  if (section.hidden) return
  const current = readBackgroundGradient(slide.backgroundGradient)
  const value = current ?? initialGradient
  // Gets the page's real shading, not the initial one standing in for it, so that a page without a
  // shading is not named after the initial one.
  $('#slide-background-gradient-state').textContent = presets.press(current) ?? t('自定义')
  if (direction.value !== value.direction) direction.value = value.direction
  $('#slide-gradient-center').hidden = value.direction !== 'radial'
  for (const { axis, show } of centerFields) show((value.center ?? defaultGradientCenter)[axis])
  stops.syncGradientStops(value)
}

export function closeShading(): void {
  $<HTMLDetailsElement>('#slide-background-gradient').open = false
}

export function setupShading(): void {
  const direction = $<HTMLSelectElement>('#slide-gradient-direction')

  // The options must be there before the first sync, as a select takes on a value only if it has
  // an option for it.
  direction.append(...Object.entries(gradientDirections).map(([value, { label }]) => new Option(t(label), value)))

  stops = createShadingStops(editGradient, sync)
  presets = createShadingPresets(value => {
    // Selected before the edit, because the edit redraws the stops at its end.
    stops.selectFirst()
    editGradient(() => value, true)
  })
  direction.addEventListener('change', () => {
    editGradient(gradient => ({ ...gradient, direction: direction.value as GradientDirection }), true)
  })
  centerFields = (['x', 'y'] as const).map(axis => ({
    axis,
    show: bindGradientPercent($(`#slide-gradient-center-${axis}`), {
      update(value, checkpoint) {
        // Fills in a missing centre before changing one axis: typing 20 for x with none stored
        // gives x 20 and y 50.
        editGradient(({ center = defaultGradientCenter, ...gradient }) => {
          return { ...gradient, center: { ...center, [axis]: value } }
        }, checkpoint)
      },
      restore: sync,
    }),
  }))
}

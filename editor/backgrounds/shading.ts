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
import type { Editor } from '../types.ts'
import { bindGradientPercent } from './percent-field.ts'
import { createShadingPresets } from './shading-presets.ts'
import { createShadingStops } from './shading-stops.ts'

/** Answers the new shading, or nothing for none. It gets a copy, which it may change. */
type GradientUpdate = (gradient: BackgroundGradient) => BackgroundGradient | undefined
/** With `checkpoint` the change is a step of its own; without, it is one of many in a drag or while typing. */
export type EditGradient = (update: GradientUpdate, checkpoint?: boolean) => void

export interface Shading {
  syncGradientControls(slide: Slide): void
  close(): void
}

export function createShading(editor: Editor): Shading {
  const { session } = editor
  const section = $<HTMLDetailsElement>('#slide-background-gradient')
  const direction = $<HTMLSelectElement>('#slide-gradient-direction')
  direction.append(...Object.entries(gradientDirections).map(([value, { label }]) => new Option(t(label), value)))

  const editGradient: EditGradient = (update, checkpoint = false) => {
    const slide = session.slide()
    if (!slide || !session.isReady() || section.hidden) return
    const current = readBackgroundGradient(slide.backgroundGradient)
    const next = readBackgroundGradient(update(copyRecord(current ?? initialGradient)))
    if (!sameBackgroundGradient(next, current)) {
      if (checkpoint) session.captureCheckpoint()
      if (next) slide.backgroundGradient = next
      else delete slide.backgroundGradient
      editor.operations.refreshPreview()
    }
    syncGradientControls(slide)
    if (checkpoint) session.captureCheckpoint()
  }
  const sync = () => {
    const slide = session.slide()
    if (slide) syncGradientControls(slide)
  }

  const stops = createShadingStops(editGradient, sync)
  const presets = createShadingPresets(value => {
    stops.selectFirst()
    editGradient(() => value, true)
  })
  direction.addEventListener('change', () => {
    editGradient(gradient => ({ ...gradient, direction: direction.value as GradientDirection }), true)
  })
  const centerFields = (['x', 'y'] as const).map(axis => ({
    axis,
    show: bindGradientPercent($(`#slide-gradient-center-${axis}`), {
      update(value, checkpoint) {
        editGradient(({ center = defaultGradientCenter, ...gradient }) => {
          return { ...gradient, center: { ...center, [axis]: value } }
        }, checkpoint)
      },
      restore: sync,
    }),
  }))

  function syncGradientControls(slide: Slide): void {
    section.hidden = slide.sourceMode !== undefined || !slide.backgroundImage
    if (section.hidden) return
    const current = readBackgroundGradient(slide.backgroundGradient)
    const value = current ?? initialGradient
    $('#slide-background-gradient-state').textContent = presets.press(current) ?? t('自定义')
    if (direction.value !== value.direction) direction.value = value.direction
    $('#slide-gradient-center').hidden = value.direction !== 'radial'
    for (const { axis, show } of centerFields) show((value.center ?? defaultGradientCenter)[axis])
    stops.syncGradientStops(value)
  }

  return {
    syncGradientControls,
    close() {
      section.open = false
    },
  }
}

// The effects that can be added to an object.

import { t } from '../../common/i18n.ts'
import { element } from '../../common/ui-actions.ts'
import type { AnimationPhase, ElementAnimation } from '../../slides/animation-types.ts'
import { elementEffects, maxSlideAnimations } from '../../slides/slide-animation.ts'
import type { Slide } from '../../slides/types.ts'
import { effectTiles, switcher } from './controls.ts'
import type { PanelSection, PanelTools } from './panel.ts'

/**
 * A new entry starts with this length, except one with the effect 'appear', which gets 0.
 */
const newDurationMs = 480

/** Hidden entries count as well. */
export const isFull = ({ animations = [] }: Slide): boolean => animations.length >= maxSlideAnimations

/** Every entry has an id of its own; it plays at a click until something else is chosen. */
export function addAnimation(
  slide: Slide,
  entry: Pick<ElementAnimation, 'target' | 'phase' | 'effect'>,
): ElementAnimation {
  // The direction is filled in whether or not the effect uses one: 'r' for an exit, 'u' for the
  // other two phases.
  const added: ElementAnimation = {
    id: crypto.randomUUID(),
    ...entry,
    trigger: 'click',
    direction: entry.phase === 'exit' ? 'r' : 'u',
    duration: entry.effect === 'appear' ? 0 : newDurationMs,
    delay: 0,
  }
  // Assigning a new array also serves a page that has no animations yet. The entry goes to the
  // end, so it comes last in the order.
  slide.animations = [...(slide.animations ?? []), added]
  return added
}

export function createCatalogue({ state, change, show }: PanelTools): PanelSection {
  const phaseNames: Record<AnimationPhase, string> = { enter: '进入', emphasis: '强调', exit: '退出' }
  const phases = switcher(t('动画类别'), phaseNames, phase => show({ phase }))
  const grids = (['enter', 'emphasis', 'exit'] as const).map(phase => ({
    phase,
    tiles: effectTiles(t(phaseNames[phase]), elementEffects[phase], effect =>
      change(slide => {
        // The tiles were enabled or disabled at the last sync, so both conditions are tested again
        // on the slide that is about to change. Selecting the new entry inside the action lets the
        // redraw that follows show its fields.
        if (!state.target || isFull(slide)) return
        state.selected = addAnimation(slide, {
          target: state.target,
          phase,
          effect: effect as ElementAnimation['effect'],
        }).id
      }),
    ),
  }))
  const section = element('section', 'slide-inspector-section')
  section.append(element('h4', undefined, t('添加动画')), phases.element, ...grids.map(({ tiles }) => tiles.element))
  return {
    element: section,
    sync({ slide }) {
      phases.sync(state.phase)
      for (const { phase, tiles } of grids) {
        // The grids of all three phases stay in the section and only the current one is visible,
        // so switching the phase builds nothing.
        tiles.element.hidden = phase !== state.phase
        // No key is passed as chosen, so these tiles get no pressed state.
        tiles.sync(undefined, !state.target || isFull(slide))
      }
    },
  }
}

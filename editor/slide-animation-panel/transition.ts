// How the page takes the place of the one before.

import { t } from '../../common/i18n.ts'
import { button, element } from '../../common/ui-actions.ts'
import type { AnimationDirection, PageTransition } from '../../slides/animation-types.ts'
import { animationDirections, directionalPageEffect, pageEffects } from '../../slides/slide-animation.ts'
import type { Slide } from '../../slides/types.ts'
import { choiceField, effectTiles, secondsField, translated } from './controls.ts'
import type { PanelSection, PanelTools } from './panel.ts'

/**
 * Used where a page had no transition before; values already set on the page take precedence.
 */
const newTransition: Omit<PageTransition, 'type'> = { milliseconds: 600, direction: 'l' }

function writeTransition(slide: Slide, transition: PageTransition | undefined): void {
  // Each slide gets a copy of its own, so a later edit on one page can't alter the others when a
  // transition was applied to all.
  if (transition) slide.transition = { ...transition }
  else delete slide.transition
}

export function createTransition({ options, change }: PanelTools, report: (message: string) => void): PanelSection {
  // A page without a transition stays without one: the undefined passes through and there is
  // nothing to merge into.
  const update = (changes: Partial<PageTransition>) =>
    change(slide => writeTransition(slide, slide.transition && { ...slide.transition, ...changes }))

  // The defaults come first, then the present values, then the new type. A page with 900 ms keeps
  // them when its effect changes, while 'none' removes the transition with its settings.
  const effects = effectTiles(t('切换效果'), pageEffects, type =>
    change(slide =>
      writeTransition(slide, type === 'none' ? undefined : { ...newTransition, ...slide.transition, type }),
    ),
  )
  const duration = secondsField(t('时长（秒）'), 0.1, milliseconds => update({ milliseconds }))
  const direction = choiceField(t('方向'), value => update({ direction: value as AnimationDirection }))
  const fields = element('div', 'slide-animation-fields')
  fields.append(duration.element, direction.element)
  const everywhere = button(t('应用到所有页面'), () => {
    // Takes the transition of the current page. If it has none, the loop removes those of all
    // other pages as well.
    change(({ transition }) => {
      for (const slide of options.getSlides()) writeTransition(slide, transition)
      report(t('已应用到所有页面'))
    })
  })

  const part = element('div', 'slide-animation-transition')
  part.append(effects.element, fields, everywhere)
  return {
    element: part,
    sync({ slide: { transition } }) {
      effects.sync(transition?.type ?? 'none')
      fields.hidden = !transition
      everywhere.hidden = options.getSlides().length < 2
      // The fields are hidden by now and may keep their old values.
      if (!transition) return
      duration.sync(transition.milliseconds)
      direction.element.hidden = !directionalPageEffect(transition.type)
      // A stored transition may lack a direction and then shows the same one that new transitions
      // get.
      direction.sync(translated(animationDirections), transition.direction ?? 'l')
    },
  }
}

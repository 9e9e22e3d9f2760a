// The selected animation: its place in the order, and when, how long and from where it plays.

import { t } from '../../common/i18n.ts'
import { actionIcon, button, element, focusFirst } from '../../common/ui-actions.ts'
import type { AnimationDirection, AnimationTrigger, ElementAnimation } from '../../slides/animation-types.ts'
import { animationDirections, animationTriggers, directionalElementEffect } from '../../slides/slide-animation.ts'
import { choiceField, secondsField, translated } from './controls.ts'
import { type PageView, type PanelSection, type PanelTools, readPage, targetName } from './panel.ts'

/** Stands for the click on an object, which can be kept or given up, not chosen. */
const objectClick = 'object'

/** `focusList` gives the focus to the selected row, or what stands for it. */
export function createEntry({ state, change }: PanelTools, focusList: () => void): PanelSection {
  // Reads the state at each call, so the handlers below, made once, follow the selection.
  const isSelected = ({ id }: ElementAnimation) => id === state.selected

  function update(changes: Partial<ElementAnimation>): void {
    // When the selected entry isn't found, the changes land in a throwaway object and the page
    // stays as it is.
    change(slide => Object.assign(slide.animations?.find(isSelected) ?? {}, changes))
  }

  /** Entries between the two whose object is gone keep their places. */
  function move(offset: 1 | -1): void {
    change(slide => {
      const { sequence } = readPage(slide)
      const from = sequence.findIndex(isSelected)
      const entry = sequence[from]
      // Neighbours are taken from the visible sequence, not from the stored array. Past either end
      // there is none, and nothing moves.
      const neighbour = sequence[from + offset]
      if (!entry || !neighbour) return
      // Swaps the two by identity within the stored array. With [a, x, b], where the object of x
      // is gone, the sequence is [a, b], and moving a down gives [b, x, a].
      slide.animations = slide.animations?.map(each => (each === entry ? neighbour : each === neighbour ? entry : each))
    })
    // At the first or last place the button just used is disabled by the redraw, so the opposite
    // one is named as the second choice for the focus.
    focusFirst(offset < 0 ? up : down, offset < 0 ? down : up)
  }

  function remove(): void {
    change(slide => {
      const { sequence } = readPage(slide)
      const position = sequence.findIndex(isSelected)
      const left = slide.animations?.filter(entry => entry !== sequence[position])
      // A page that has lost its last animation drops the property instead of keeping an empty
      // array.
      if (left?.length) slide.animations = left
      else delete slide.animations
      // The sequence was read before the removal, so its positions still hold. In [a, b, c],
      // removing b selects c, and removing c selects b; after the only entry nothing is selected.
      state.selected = (sequence[position + 1] ?? sequence[position - 1])?.id
    })
    // The button that was pressed is hidden along with the whole part once no entry is selected,
    // so the focus must go elsewhere.
    focusList()
  }

  const up = actionIcon(
    button(t('上移'), () => move(-1), 'text'),
    'up',
    { compact: true },
  )
  const down = actionIcon(
    button(t('下移'), () => move(1), 'text'),
    'down',
    { compact: true },
  )
  const trash = actionIcon(button(t('删除动画'), remove, 'text danger'), 'trash', { compact: true })
  const actions = element('div', 'slide-entry-actions')
  actions.append(up, down, trash)

  const start = choiceField(t('开始'), value => {
    // This option only shows the present state; picking it changes nothing.
    if (value === objectClick) return
    change(slide => {
      const entry = slide.animations?.find(isSelected)
      if (!entry) return
      // Choosing an ordinary trigger also gives up the click on an object, because triggerObject
      // would otherwise keep precedence in syncStart.
      entry.trigger = value as AnimationTrigger
      delete entry.triggerObject
    })
  })
  const duration = secondsField(t('时长（秒）'), 0.05, duration => update({ duration }))
  const delay = secondsField(t('延迟（秒）'), 0, delay => update({ delay }))
  const direction = choiceField(t('方向'), value => update({ direction: value as AnimationDirection }))
  const fields = element('div', 'slide-animation-fields')
  fields.append(start.element, duration.element, delay.element, direction.element)

  const part = element('div', 'slide-animation-entry')
  part.append(actions, fields)

  // The extra option exists only while the entry has a triggerObject. Once that is given up, the
  // next sync leaves the option out, so it can't be picked again.
  function syncStart({ targets }: PageView, { trigger, triggerObject }: ElementAnimation): void {
    const triggers = translated(animationTriggers)
    if (triggerObject === undefined) {
      start.sync(triggers, trigger)
      return
    }
    const name = targetName(targets.find(({ id }) => id === triggerObject))
    start.sync([[objectClick, t('点击「{0}」时', [name])], ...triggers], objectClick)
  }

  return {
    element: part,
    sync(view) {
      const { sequence } = view
      const entry = sequence.find(isSelected)
      // Also hidden when the selected entry still exists but its object is not among the targets
      // of the page.
      part.hidden = !entry
      if (!entry) return
      up.disabled = entry === sequence[0]
      down.disabled = entry === sequence.at(-1)
      syncStart(view, entry)
      duration.sync(entry.duration)
      delay.sync(entry.delay)
      direction.sync(translated(animationDirections), entry.direction)
      // An entry with 'appear' is created with 0, which lies below the least this field accepts.
      duration.element.hidden = entry.effect === 'appear'
      delay.element.hidden = entry.triggerObject !== undefined
      direction.element.hidden = !directionalElementEffect(entry.effect)
    },
  }
}

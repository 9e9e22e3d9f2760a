// The order in which the objects of a page appear, move and leave, and the quickest way to let one appear at a click.

import { t } from '../../common/i18n.ts'
import { actionIcon, button, element, focusFirst, namedGroup, replaceRows } from '../../common/ui-actions.ts'
import type { ElementAnimation } from '../../slides/animation-types.ts'
import { elementEffects } from '../../slides/slide-animation.ts'
import { addAnimation, isFull } from './catalogue.ts'
import { choiceField } from './controls.ts'
import { createEntry } from './entry.ts'
import { type PageView, type PanelSection, type PanelTools, readPage, targetName } from './panel.ts'

/**
 * The phase alone decides: an entrance with whatever effect counts, while an emphasis or exit of
 * the same object doesn't.
 */
const hasEntrance = (sequence: readonly ElementAnimation[], id: string): boolean =>
  sequence.some(({ target, phase }) => target === id && phase === 'enter')

/**
 * The same effect is looked up among the labels of its own phase; the cast is needed because each
 * phase has its own set of keys.
 */
const effectName = ({ phase, effect }: ElementAnimation): string =>
  t((elementEffects[phase] as Record<string, string>)[effect] ?? '')

/** The next object that doesn't appear yet, from the first again after the last. */
function nextTarget({ targets, sequence }: PageView, current: string): string {
  // For a, b, c, d with c as the current one, the search goes d, a, b. When all of those have an
  // entrance, c stays the target.
  const position = targets.findIndex(({ id }) => id === current)
  const others = [...targets.slice(position + 1), ...targets.slice(0, position)]
  return others.find(({ id }) => !hasEntrance(sequence, id))?.id ?? current
}

export function createOrder(tools: PanelTools): PanelSection {
  const { state, change, show } = tools
  const target = choiceField(t('目标元素'), target => show({ target }))
  const add = actionIcon(
    button(t('添加点击显示'), () => {
      change(slide => {
        // Tested again here because the disabled state of the button dates from the last sync.
        if (!state.target || isFull(slide)) return
        addAnimation(slide, { target: state.target, phase: 'enter', effect: 'appear' })
        // The page is read after the entry was added, so the object just served counts as having
        // an entrance and is passed over.
        state.target = nextTarget(readPage(slide), state.target)
        // Without a selection the fields of the entry stay hidden, and the button can be pressed
        // again for the next object.
        state.selected = undefined
      })
      // After the last object the button is disabled by the redraw; then the list of objects is
      // the place for the focus.
      focusFirst(add, target.select)
    }),
    'plus',
  )
  const quickAdd = element('div', 'slide-animation-add')
  quickAdd.append(target.element, add)

  const list = namedGroup('rows', t('播放顺序'))
  const empty = element('p', 'empty-text')
  // The current row is looked up when the focus is needed, because every sync replaces the rows
  // and an element kept from before would be gone.
  const entry = createEntry(tools, () =>
    focusFirst(list.querySelector<HTMLElement>('[aria-current]'), add, target.select),
  )

  function createRow({ targets }: PageView, animation: ElementAnimation, position: number): HTMLElement {
    const { id, target } = animation
    const name = targetName(targets.find(each => each.id === target))
    // Selecting a row also makes its object the target, so what is added next goes to the same
    // object.
    const row = button('', () => show({ selected: id, target }), 'row')
    row.title = name
    row.append(
      element('span', 'row-number', String(position + 1)),
      element('span', 'row-text', name),
      element('span', 'slide-effect-name', effectName(animation)),
    )
    // More than a mark for the reader: the lookup for the focus above finds the selected row by
    // this attribute.
    if (id === state.selected) row.ariaCurrent = 'true'
    return row
  }

  const part = element('div', 'slide-animation-order')
  part.append(quickAdd, list, empty, entry.element)
  return {
    element: part,
    sync(view) {
      const { slide, targets, sequence } = view
      quickAdd.hidden = !targets.length
      target.sync(
        targets.map(each => [each.id, targetName(each)]),
        state.target ?? '',
      )
      // Only this quick way is limited to one entrance for each object; the catalogue doesn't
      // check for an earlier one.
      add.disabled = !state.target || isFull(slide) || hasEntrance(sequence, state.target)
      replaceRows(
        list,
        sequence.map((animation, position) => createRow(view, animation, position)),
      )
      empty.hidden = sequence.length > 0
      // Tells a page with objects but no animations from one that has nothing to animate.
      empty.textContent = targets.length
        ? t('当前页还没有动画。')
        : t('在页面添加文字、图片或形状后，即可添加元素动画。')
      entry.sync(view)
    },
  }
}

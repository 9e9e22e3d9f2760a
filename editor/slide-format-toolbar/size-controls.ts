// The text size: a list of common sizes between two buttons for single steps.
import { t } from '../../common/i18n.ts'
import { element, iconButton } from '../../common/ui-actions.ts'
import { controlGroup } from './controls.ts'
import { type FormatState, listedSizes, roundTo, steppedSize } from './format-state.ts'

export function createSizeControls(getState: () => FormatState, apply: (changes: { size: number }) => void) {
  // The size is read at the press, so each step starts from the last synced state.
  const step = (label: string, icon: string, by: 1 | -1) =>
    iconButton(label, icon, () => apply({ size: steppedSize(getState(), by) }))
  const smaller = step(t('减小字号'), 'minus', -1)
  const larger = step(t('增大字号'), 'plus', 1)
  smaller.classList.add('slide-bar-step')
  larger.classList.add('slide-bar-step')

  const list = element('select')
  list.ariaLabel = list.title = t('字号（px）')
  list.dataset.compactSelect = ''
  list.dataset.borderlessSelect = ''
  list.dataset.selectPopupWidth = '104'
  list.append(...listedSizes.map(size => new Option(String(size), String(size))))
  list.addEventListener('change', () => apply({ size: Number(list.value) }))
  const place = element('span', 'slide-bar-size')
  place.append(list)

  /** A size that the list lacks gets an entry of its own. */
  function select(size: number): void {
    const value = String(size)
    let exact = list.querySelector<HTMLOptionElement>('[data-exact-size]')
    // At most one extra entry exists. Going from 46 to 47 replaces it, going on to 48 removes it
    // because 48 is listed, and the same size again leaves it in place.
    if (exact && exact.value !== value) {
      exact.remove()
      exact = null
    }
    if (!exact && !listedSizes.includes(size)) {
      // The label is rounded but the value is exact: 33.333 reads 33.3, while `list.value` below
      // still finds its option by '33.333'.
      exact = new Option(String(roundTo(size, 1)), value)
      exact.dataset.exactSize = ''
      list.prepend(exact)
    }
    list.value = value
  }

  return {
    group: controlGroup(t('字号'), smaller, place, larger),
    sync({ size, minSize, maxSize }: FormatState): void {
      select(size)
      // Runs after `select`, because the selected option is spared. Page text of size 12 keeps its
      // 12 in the list, while 8, 10 and 14 are hidden.
      for (const option of list.options) {
        const isOutside = Number(option.value) < minSize || Number(option.value) > maxSize
        option.hidden = option.disabled = isOutside && !option.selected
      }
      // A size below the minimum can still grow: from 12 in page text, the next step is raised to
      // 16.
      smaller.disabled = size <= minSize
      larger.disabled = size >= maxSize
    },
  }
}

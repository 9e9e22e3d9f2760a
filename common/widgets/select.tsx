// The select widget in front of a native select.
import { Select } from 'antd'
import type { CSSProperties } from 'react'
import { t } from '../i18n.ts'
import { element } from '../ui-actions.ts'
import {
  afterReset,
  announceChoice,
  keepEventsInside,
  mergeRequests,
  popupContainer,
  replaceAttribute,
  replaceMethod,
  watchProperty,
} from './native.ts'
import { controlIcon, createWidgetRoot, kitProvider, renderNow } from './roots.tsx'

export interface SelectAdapter {
  select: HTMLSelectElement
  update(): void
  /** Gives the select back as it was and removes the widget. */
  dispose(): void
}

/**
 * Keyed by the native select. The scan walks it to update the widgets or dispose of those whose
 * select has left the page.
 */
export const selectAdapters = new Map<HTMLSelectElement, SelectAdapter>()

/**
 * The scan ignores changes inside elements of this class; without it a widget's rendering could
 * start the next scan.
 */
export const selectHostClass = 'kit-select-control'
const sourceClass = 'kit-select-source'

interface Choice {
  value: string
  label: string
  disabled: boolean
  /** Only in a font list. */
  search?: string
  font?: string
}

interface ChoiceGroup {
  label: string
  title: string
  options: Choice[]
}

/**
 * An option in a disabled group doesn't report itself as disabled, so the group's state is passed
 * in.
 */
function readChoice(option: HTMLOptionElement, fontList: boolean, groupDisabled = false): Choice {
  const { value, label, disabled } = option
  const choice = { value, label, disabled: disabled || groupDisabled }
  if (!fontList) return choice
  return { ...choice, search: `${label} ${option.dataset.search ?? ''}`, font: option.style.fontFamily }
}

/**
 * Keeps the order of the page and drops hidden options and hidden groups, along with anything that
 * is neither.
 */
function readChoices(select: HTMLSelectElement, fontList: boolean): (Choice | ChoiceGroup)[] {
  return Array.from(select.children).flatMap<Choice | ChoiceGroup>(child => {
    if (!(child instanceof HTMLElement) || child.hidden) return []
    if (child instanceof HTMLOptionElement) return readChoice(child, fontList)
    if (!(child instanceof HTMLOptGroupElement)) return []
    const options = Array.from(child.children).filter(
      (option): option is HTMLOptionElement => option instanceof HTMLOptionElement && !option.hidden,
    )
    const { label, disabled } = child
    return { label, title: label, options: options.map(option => readChoice(option, fontList, disabled)) }
  })
}

/** All that a select tells its widget. */
function readState(select: HTMLSelectElement) {
  // A missing popup width becomes NaN here, which the widget later replaces with `true`, the width
  // of the select itself.
  const { hidden, required, dataset } = select
  const fontList = select.hasAttribute('data-font-select')
  return {
    hidden,
    required,
    name: select.ariaLabel,
    disabled: select.matches(':disabled'),
    value: select.selectedIndex < 0 ? null : select.value,
    choices: readChoices(select, fontList),
    fontList,
    borderless: select.hasAttribute('data-borderless-select'),
    compact: select.hasAttribute('data-compact-select'),
    popupWidth: Number(dataset.selectPopupWidth),
  }
}

/** The caption of a label, without the select that it may enclose. */
function labelText(label: HTMLLabelElement, select: HTMLSelectElement): string {
  // A child that encloses the select is dropped whole, with any caption text inside it.
  return Array.from(label.childNodes)
    .filter(node => node.nodeType !== Node.COMMENT_NODE && !node.contains(select))
    .map(node => node.textContent ?? '')
    .join(' ')
    .trim()
}

/** A select that isn't on the page yet, as in a dialog that is being built, knows of no labels. */
function labelsOf(select: HTMLSelectElement): HTMLLabelElement[] {
  const around = select.closest('label')
  return select.labels.length || !around ? [...select.labels] : [around]
}

function readName(select: HTMLSelectElement): string {
  const texts = labelsOf(select)
    .map(label => labelText(label, select))
    .filter(Boolean)
  // First the select's own `aria-label`, then its labels joined by a space, then a general word,
  // so the widget is never nameless.
  return select.ariaLabel || texts.join(' ') || t('选择')
}

function inFont(text: string, fontFamily: string | undefined) {
  const style: CSSProperties = { fontFamily }
  return <span style={style}>{text}</span>
}

/**
 * Puts a widget after the select, which stays the owner of the value: choices are written into it,
 * and the widget draws what `readState` finds there. Calling it again for the same select returns
 * the first adapter.
 */
export function enhanceSelect(select: HTMLSelectElement): SelectAdapter {
  const known = selectAdapters.get(select)
  if (known) return known

  // Noted first; the focus can move only at the end, when the combobox exists.
  const hadFocus = select === document.activeElement
  const widgetId = `${select.id || `select-${crypto.randomUUID()}`}-control`
  // Must be read before the labels' `for` is pointed at the widget, since `select.labels` no
  // longer holds them afterwards. A later `aria-label` still wins over it.
  const name = readName(select)
  const host = element('span', selectHostClass)
  host.dataset.selectFor = select.id || select.name
  select.after(host)
  keepEventsInside(host)
  // Not entered in `widgetRoots`: this root is unmounted by the adapter's `dispose`.
  const root = createWidgetRoot(host)

  // Writes the value before announcing it, so that listeners read the new one. They may change it
  // again; the refresh then draws whatever the select holds.
  const choose = (value: string) => {
    select.value = value
    announceChoice(select)
    refresh.request()
  }
  const content = ({ choices, fontList, ...state }: ReturnType<typeof readState>) => {
    host.hidden = state.hidden
    // The closed select is drawn from label and value alone, so the font is looked up by value. Of
    // options with equal values the last one's font counts.
    const fonts = new Map(
      choices
        .flatMap(choice => ('options' in choice ? choice.options : choice))
        .map(({ value, font }) => [value, font]),
    )
    return (
      <Select
        id={widgetId}
        aria-label={state.name || name}
        aria-required={state.required || undefined}
        size="large"
        suffix={controlIcon('down')}
        classNames={{ popup: { root: 'kit-select-popup' } }}
        style={{ width: '100%' }}
        variant={state.borderless ? 'borderless' : 'outlined'}
        popupMatchSelectWidth={state.popupWidth || true}
        disabled={state.disabled}
        value={state.value}
        options={choices}
        showSearch={!state.compact && { optionFilterProp: fontList ? 'search' : 'label' }}
        optionRender={fontList ? ({ data }) => inFont(data.label, (data as Choice).font) : undefined}
        labelRender={fontList ? ({ label, value }) => inFont(String(label), fonts.get(String(value))) : undefined}
        getPopupContainer={() => popupContainer(host)}
        onChange={choose}
      />
    )
  }
  // The state last drawn, as JSON. All that `readState` returns is plain data, so equal strings
  // mean an equal picture.
  let shown = ''
  const render = ({ now = false } = {}) => {
    const state = readState(select)
    const key = JSON.stringify(state)
    // Any change of the page's selects asks every widget, and to compare is far cheaper than to render.
    if (key === shown && !now) return
    shown = key
    if (now) renderNow(root, content(state))
    else root.render(kitProvider({ children: content(state) }))
  }
  // Merges requests, so several changes in a row cost one reading of the select.
  const refresh = mergeRequests(() => render())
  const combobox = () => host.querySelector<HTMLElement>('[role="combobox"]')
  const focus = () => combobox()?.focus()

  // Each entry changes the select or a label at once and returns the function that undoes it;
  // `dispose` runs them all.
  const restorations = [
    // Each one leaves the select's list as it gets its new target, hence the copy.
    ...labelsOf(select).map(label => replaceAttribute(label, 'for', widgetId)),
    replaceAttribute(select, 'tabindex', '-1'),
    replaceAttribute(select, 'aria-hidden', 'true'),
    watchProperty(select, 'value', refresh.request),
    watchProperty(select, 'selectedIndex', refresh.request),
    replaceMethod(select, 'focus', focus),
    replaceMethod(select, 'click', () => {
      // Draws at once, as a change made just before the click may still be waiting, then opens the
      // list with the mouse press that the combobox reacts to.
      if (select.matches(':disabled')) return
      render({ now: true })
      focus()
      combobox()?.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true }))
    }),
  ]
  select.classList.add(sourceClass)

  const listeners = new AbortController()
  const { signal } = listeners
  select.addEventListener('input', refresh.request, { signal })
  select.addEventListener('change', refresh.request, { signal })
  select.addEventListener(
    'invalid',
    event => {
      // Suppresses the browser's own message, which would point at the native select, and leads to
      // the widget instead.
      event.preventDefault()
      focus()
    },
    { signal },
  )
  // A form reset changes the selection without an input or change event and without assigning a
  // property, so it is followed separately.
  afterReset(select.form, refresh.request, signal)

  const adapter: SelectAdapter = {
    select,
    update: refresh.request,
    // Stops waiting refreshes first, so none renders into the unmounted root. Leaving the map
    // comes last; from then on `enhanceSelect` would build a new widget.
    dispose() {
      refresh.stop()
      listeners.abort()
      for (const restore of restorations) restore()
      select.classList.remove(sourceClass)
      root.unmount()
      host.remove()
      selectAdapters.delete(select)
    },
  }
  selectAdapters.set(select, adapter)
  // Drawn synchronously, so the combobox is there for the focus below and for the caller.
  render({ now: true })
  if (hadFocus) focus()
  return adapter
}

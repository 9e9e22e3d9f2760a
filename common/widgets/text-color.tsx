// The colour picker in front of a native colour input.
import { ColorPicker } from 'antd'
import type { CSSProperties } from 'react'
import { t } from '../i18n.ts'
import { element } from '../ui-actions.ts'
import {
  afterReset,
  announceChoice,
  guardEscape,
  keepEventsInside,
  leadFocus,
  mergeRequests,
  popupContainer,
  watchProperty,
} from './native.ts'
import { controlIcon, createWidgetRoot, kitProvider, renderNow, widgetRoots } from './roots.tsx'

/**
 * Puts a kit colour picker beside a native colour input, which remains the holder of the value.
 * The picker is drawn from the input's current value and disabled state, and a pick is written
 * back into the input and announced. Assigned values, input events, form resets and changed
 * disabled attributes end in one merged refresh request, which draws the picker anew from the
 * input.
 */
const textColorPresets = [
  '#ffffff',
  '#20253b',
  '#625d72',
  '#d1d5db',
  '#efd3a6',
  '#facc15',
  '#f97316',
  '#dc2626',
  '#6148ac',
  '#2563eb',
  '#16836b',
  '#193630',
]

/** `label` is the colour's translated name. */
export function enhanceTextColor(input: HTMLInputElement, label: string): void {
  const hadFocus = input === document.activeElement
  const host = element('span', 'text-color-picker')
  host.dataset.colorFor = input.id
  input.after(host)
  input.classList.add('text-color-source')
  input.tabIndex = -1
  input.ariaHidden = 'true'
  keepEventsInside(host)
  const root = createWidgetRoot(host)
  if (host.isConnected) widgetRoots.set(host, root)
  const guard = guardEscape(host)

  // The caller cuts the kit's hex string to seven characters because a colour input takes the
  // plain '#rrggbb' form: '#2563ebff' becomes '#2563eb'.
  const choose = (color: string) => {
    // Asked again at the pick, since the field may have been disabled after the panel was drawn.
    if (input.matches(':disabled')) return
    input.value = color
    announceChoice(input)
  }
  /**
   * A press on a colour takes the focus to what lies around the widget, where no key does anything, and the panel's own
   * fields go with it.
   */
  const openChanged = (isOpen: boolean) => {
    guard(isOpen)
    const { activeElement } = document
    // True when the focus fell back to an element around the host or is still in the popup's
    // container. Focus that has moved on to some other field stays there.
    const isLeft = activeElement?.contains(host) || popupContainer(input).contains(activeElement)
    if (!isOpen && isLeft) host.querySelector('button')?.focus({ preventScroll: true })
  }
  const content = () => {
    const { value } = input
    const disabled = input.matches(':disabled')
    const paint: CSSProperties = { backgroundColor: value }
    return (
      <ColorPicker
        value={value}
        disabled={disabled}
        disabledAlpha
        disabledFormat
        format="hex"
        presets={[{ label: t('常用颜色'), colors: textColorPresets, defaultOpen: true }]}
        getPopupContainer={() => popupContainer(input)}
        onOpenChange={openChanged}
        onChange={color => choose(color.toHexString().slice(0, 7))}
      >
        {/* The kit marks its direct child while the panel is open, and marked buttons lose the page's look. */}
        <span>
          <button
            ref={followForm}
            type="button"
            className="text-color-trigger"
            disabled={disabled}
            aria-label={t('{0}，当前 {1}', [label, value])}
            title={t('选择{0}', [label])}
          >
            <span className="text-color-swatch" style={paint} aria-hidden="true" />
            <span className="text-color-value" aria-hidden="true">
              {value.toUpperCase()}
            </span>
            {controlIcon('down', 14)}
          </button>
        </span>
      </ColorPicker>
    )
  }
  const refresh = mergeRequests(() => root.render(kitProvider({ children: content() })))

  /** Until the widget leaves the page. */
  function followForm(): () => void {
    // React runs this as the button's ref callback and calls the returned function when the button
    // goes. It is the same function at each render, so a refresh doesn't detach and attach it
    // again.
    const life = new AbortController()
    afterReset(input.form, refresh.request, life.signal)
    const observer = new MutationObserver(refresh.request)
    const surroundings = input.form ?? input.parentElement
    // A fieldset can disable the input without touching the input's own attribute, hence the whole
    // subtree.
    if (surroundings) observer.observe(surroundings, { subtree: true, attributeFilter: ['disabled'] })
    return () => {
      life.abort()
      observer.disconnect()
      refresh.stop()
    }
  }

  watchProperty(input, 'value', refresh.request)
  leadFocus(input, () => host.querySelector('button')?.focus())
  input.addEventListener('input', refresh.request)
  if (hadFocus) {
    // The focus callback above looks for a button in the host, and there is none before a first
    // render, so this path can't wait for the merged one.
    renderNow(root, content())
    input.focus()
  } else refresh.request()
}

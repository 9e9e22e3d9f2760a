// The time picker in front of a native time input.
import { TimePicker } from 'antd'
import dayjs from 'dayjs'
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
import { controlIcon, createWidgetRoot, kitProvider, renderNow } from './roots.tsx'

const format = 'HH:mm'

/** The widget stays for the life of the page; `label` is its translated name. */
export function enhanceTimeInput(input: HTMLInputElement, label: string): void {
  const hadFocus = input === document.activeElement
  const host = element('span', 'kit-time-field')
  input.after(host)
  input.hidden = true
  input.tabIndex = -1
  input.ariaHidden = 'true'
  keepEventsInside(host)
  const root = createWidgetRoot(host)
  const guard = guardEscape(host)
  // Enter takes the typed time or opens the panel: it doesn't send the form. The kit has heard of the key by now.
  host.addEventListener('keydown', event => {
    if (event.key === 'Enter') event.preventDefault()
  })

  const take = (time: dayjs.Dayjs | null) => {
    const value = time?.format(format) ?? ''
    if (value === input.value) return
    input.value = value
    announceChoice(input)
  }
  const content = () => (
    <TimePicker
      id={`${input.id}-picker`}
      aria-label={label}
      format={format}
      size="large"
      suffixIcon={controlIcon('down')}
      // The day only carries the time.
      value={input.value ? dayjs(`2000-01-01T${input.value}`) : null}
      disabled={input.matches(':disabled')}
      allowClear={false}
      needConfirm={false}
      placeholder={t('选择时间')}
      classNames={{ popup: { root: 'kit-time-popup' } }}
      styles={{ popup: { root: { width: host.offsetWidth || undefined } } }}
      getPopupContainer={() => popupContainer(input)}
      onOpenChange={isOpen => {
        guard(isOpen)
        refresh.request()
      }}
      onChange={take}
      // The kit reports a change only when its panel closes, but every pick here.
      onCalendarChange={time => take(Array.isArray(time) ? (time[0] ?? null) : time)}
    />
  )
  const refresh = mergeRequests(() => root.render(kitProvider({ children: content() })))

  watchProperty(input, 'value', refresh.request)
  leadFocus(input, () => host.querySelector('input')?.focus())
  input.addEventListener('input', refresh.request)
  input.addEventListener('change', refresh.request)
  afterReset(input.form, refresh.request)
  new MutationObserver(refresh.request).observe(input, { attributeFilter: ['disabled', 'value'] })
  new ResizeObserver(refresh.request).observe(host)
  if (hadFocus) {
    renderNow(root, content())
    input.focus()
  } else refresh.request()
}

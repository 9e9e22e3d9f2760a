// A row of labelled selects that its caller drives: it shows what it was given, and a choice changes
// nothing until the caller renders again.
import { Select } from 'antd'
import { useSyncExternalStore } from 'react'
import { flushSync } from 'react-dom'
import { popupContainer } from './native.ts'
import { controlIcon, createWidgetRoot, kitProvider, widgetRoots } from './roots.tsx'

/**
 * Each `id` must be unique on the page: it keys the field in the list and ties the label to its
 * select.
 */
export interface RangeSelectField {
  id: string
  /** Already translated. */
  label: string
  options: readonly (readonly [value: string | number, label: string])[]
  value: string | number | undefined
  onChange(value: string | number): void
  disabled?: boolean
}

/**
 * Pixels. The list's height is worked out from the row height, so height and padding of a kind
 * change together.
 */
const rowHeight = 36
const rowPadding = '7px 12px'
const denseRowHeight = 28
const denseRowPadding = '2px 10px'
const mostRows = 14

/** A finger needs the high rows. */
const highRows = '(pointer: coarse)'

/**
 * Subscribes both stores below. At module level it stays the same function, so React doesn't
 * subscribe anew at every render.
 */
function followWindow(changed: () => void): () => void {
  const pointer = matchMedia(highRows)
  window.addEventListener('resize', changed)
  pointer.addEventListener('change', changed)
  return () => {
    window.removeEventListener('resize', changed)
    pointer.removeEventListener('change', changed)
  }
}

function RangeSelects({ fields, compact }: { fields: readonly RangeSelectField[]; compact: boolean }) {
  const viewportHeight = useSyncExternalStore(followWindow, () => innerHeight)
  // Dense needs both a compact caller and a pointer that isn't coarse, and follows when the
  // pointer changes.
  const dense = useSyncExternalStore(followWindow, () => compact && !matchMedia(highRows).matches)
  const height = dense ? denseRowHeight : rowHeight
  // As many whole rows as fit in 60% of the window, from 1 to 14. Dense at 900 px: 540 / 28 gives
  // 19, cut to 14. High rows at 300 px: 180 / 36 gives 5. Only compact lists use it.
  const rows = Math.min(Math.max(Math.floor((0.6 * viewportHeight) / height), 1), mostRows)
  return kitProvider({
    selectOptions: { optionHeight: height, optionPadding: dense ? denseRowPadding : rowPadding },
    children: fields.map(({ id, label, options, value, onChange, disabled = false }) => (
      <div className="field" key={id}>
        <label htmlFor={id}>{label}</label>
        <Select
          id={id}
          aria-label={label}
          size="large"
          suffix={controlIcon('down')}
          classNames={{ popup: { root: 'kit-select-popup' } }}
          options={options.map(([choice, text]) => ({ value: choice, label: text }))}
          value={value ?? null}
          disabled={disabled}
          showSearch={{ optionFilterProp: 'label' }}
          listHeight={compact ? rows * height : undefined}
          listItemHeight={dense ? height : undefined}
          getPopupContainer={popupContainer}
          onChange={choice => {
            if (choice !== null) onChange(choice)
          }}
        />
      </div>
    )),
  })
}

/**
 * Called again with the same host, it updates the existing tree. Entering the root in
 * `widgetRoots` lets the scan unmount it once the host has left the page.
 */
export function renderRangeSelects(
  host: HTMLElement,
  fields: readonly RangeSelectField[],
  { compact = false }: { compact?: boolean } = {},
): void {
  let root = widgetRoots.get(host)
  if (!root) {
    root = createWidgetRoot(host)
    widgetRoots.set(host, root)
  }
  // A constant, because the narrowing of `root` doesn't reach into the callback.
  const target = root
  // Synchronous, so the caller can read the new selects as soon as this returns.
  flushSync(() => target.render(<RangeSelects fields={fields} compact={compact} />))
}

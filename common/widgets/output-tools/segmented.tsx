// One of several, side by side in one bar.
import { useId } from 'react'
import { t } from '../../i18n.ts'

interface SegmentedProps<Value extends string> {
  /** Of the group; its caption has the same with `-label` at the end. */
  id: string
  options: readonly { value: Value; label: string }[]
  value: Value
  onChange(value: Value): void
}

export function Segmented<Value extends string>({ id, options, value, onChange }: SegmentedProps<Value>) {
  const name = useId()
  return (
    <div id={id} className="segmented" role="radiogroup" aria-labelledby={`${id}-label`}>
      {options.map(option => (
        <label key={option.value}>
          <input type="radio" name={name} checked={option.value === value} onChange={() => onChange(option.value)} />
          {t(option.label)}
        </label>
      ))}
    </div>
  )
}

// One of several, side by side in one bar.
import { useId } from 'react'
import { t } from '../../i18n.ts'

interface SegmentedProps<Value extends string> {
  labelledBy: string
  options: readonly { value: Value; label: string }[]
  value: Value
  onChange(value: Value): void
}

export function Segmented<Value extends string>({ labelledBy, options, value, onChange }: SegmentedProps<Value>) {
  const name = useId()
  return (
    <div className="segmented" role="radiogroup" aria-labelledby={labelledBy}>
      {options.map(option => (
        <label key={option.value}>
          <input type="radio" name={name} checked={option.value === value} onChange={() => onChange(option.value)} />
          {t(option.label)}
        </label>
      ))}
    </div>
  )
}

// A number field that keeps to its limits for what is typed, but shows whatever the document holds.

export interface NumberLimits {
  min: number
  max: number
  /** 1 without it; `any` allows fractions of any size. */
  step?: number | 'any'
}

export interface NumberField {
  limit(limits: NumberLimits): void
  /** Shows a value that nobody typed, or nothing; it counts as valid even where it lies outside the limits. */
  show(value: number | string): void
}

/** `commit` gets each valid number when its field is left or Enter pressed. */
export function numberField(
  field: HTMLInputElement,
  limits: NumberLimits,
  commit?: (value: number) => void,
): NumberField {
  let current = limits
  let shown = field.value

  function hold(): void {
    const { min, max, step = 1 } = current
    field.min = String(min)
    field.max = String(max)
    field.step = String(step)
    if (!field.value || field.value !== shown || field.validity.valid) return
    field.min = field.max = ''
    field.step = 'any'
  }

  field.type = 'number'
  field.addEventListener('input', hold)
  field.addEventListener('change', () => {
    if (!field.value || !field.validity.valid) return
    shown = field.value
    commit?.(field.valueAsNumber)
  })
  hold()
  return {
    limit(next) {
      current = next
      hold()
    },
    show(value) {
      shown = field.value = String(value)
      hold()
    },
  }
}

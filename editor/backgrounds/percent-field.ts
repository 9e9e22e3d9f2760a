// A field for whole percent. What is being typed is never rewritten; leaving the field rounds it and keeps it to its
// limits.

interface PercentField {
  /** `isFinal` once the field is left or Enter pressed. */
  update(value: number, isFinal: boolean): void
  /** Shows the value that holds, since nothing usable was typed. */
  restore(): void
}

/** Answers how to show a value. */
export function bindGradientPercent(
  field: HTMLInputElement,
  { update, restore }: PercentField,
): (value: number) => void {
  let isTyping = false

  function commit(): void {
    isTyping = false
    const { valueAsNumber } = field
    if (Number.isFinite(valueAsNumber)) update(Math.min(Math.max(Math.round(valueAsNumber), 0), 100), true)
    else restore()
  }

  field.addEventListener('input', () => {
    isTyping = true
    if (field.value && field.validity.valid) update(field.valueAsNumber, false)
  })
  field.addEventListener('change', commit)
  field.addEventListener('keydown', event => {
    if (event.key !== 'Enter' || event.isComposing) return
    event.preventDefault()
    commit()
  })
  // Without a change there is nothing to commit, for example when the old value has been typed again.
  field.addEventListener('blur', () => {
    isTyping = false
  })
  return value => {
    if (!isTyping && field.value !== String(value)) field.value = String(value)
  }
}

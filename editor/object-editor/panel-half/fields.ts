// The fields of the selected object. Each writes in place into the object that it was built for.

import { element, type NumberLimits, numberField } from '../../../common/ui-actions.ts'
import type { SlideObject } from '../../../slides/types.ts'
import { objectChanged } from '../canvas-half/selection.ts'
import { options } from '../given.ts'

type Control = HTMLInputElement | HTMLTextAreaElement

interface ShownNumber {
  input: HTMLInputElement
  /** Shows a value that nobody typed. */
  show(value: number): void
}

export interface Adjustment {
  row: HTMLElement
  show(value: number): void
  rename(label: string): void
}

export interface ObjectFields {
  readonly object: SlideObject
  /** Run after every change of the object, wherever it was made. */
  readonly followers: (() => void)[]
  /** Nothing may change a locked object, nor any while the editor is busy. */
  canChange(): boolean
  /** Runs a change as one step. */
  change(action: () => void): void
  /** Gives the control its id. What is typed there is applied at once, as long as it is valid. */
  bind(key: string, control: Control, apply: () => void): void
  number(key: string, value: number, limits: NumberLimits, apply: (value: number) => void): ShownNumber
  /** A number from 0 up, with a slider. */
  adjustment(
    key: string,
    label: string,
    value: number,
    max: number,
    unit: string,
    apply: (value: number) => void,
    step?: number,
  ): Adjustment
}

/** Shows the unit behind the control. */
export function measurementField(control: HTMLElement, label: string, unit: string): HTMLElement {
  const field = element('span', 'slide-unit-field')
  control.ariaLabel = `${label} (${unit})`
  field.append(control, unit)
  return field
}

/** A part that the operator opens and closes; every rendering builds it anew. */
export function disclosure(label: string, isOpen: boolean, remember: (isOpen: boolean) => void): HTMLDetailsElement {
  const details = element('details')
  details.open = isOpen
  details.addEventListener('toggle', () => remember(details.open))
  details.append(element('summary', undefined, label))
  return details
}

/** Makes each typed value and each key on a slider a step of its own. A drag is one step, since recording rests then. */
export function recordSteps(section: HTMLElement): void {
  for (const type of ['input', 'change']) {
    section.addEventListener(type, options.beforeChange, { capture: true })
    section.addEventListener(type, options.beforeChange)
  }
}

export function objectFields(object: SlideObject): ObjectFields {
  const fields: ObjectFields = {
    object,
    followers: [],
    canChange: () => !options.isBusy() && !object.locked,
    change(action) {
      if (!fields.canChange()) return
      options.beforeChange()
      action()
      objectChanged()
      options.beforeChange()
    },
    bind(key, control, apply) {
      control.id = `slide-object-${key}`
      // As part of the editor's form a field with something half typed would hold the save up.
      control.setAttribute('form', '')
      control.addEventListener('input', () => {
        if (!fields.canChange() || !control.validity.valid) return
        apply()
        objectChanged()
      })
    },
    number(key, value, limits, apply) {
      const input = element('input')
      input.value = String(value)
      input.required = true
      const { show } = numberField(input, limits)
      fields.bind(key, input, () => apply(input.valueAsNumber))
      return { input, show }
    },
    adjustment(key, label, value, max, unit, apply, step = 1) {
      const shown = (exact: number) => Number(Math.min(max, Math.max(0, Math.round(exact / step) * step)).toFixed(1))
      const { input, show } = fields.number(key, shown(value), { min: 0, max, step }, apply)
      const range = element('input')
      range.type = 'range'
      Object.assign(range, {
        id: `${input.id}-range`,
        min: '0',
        max: String(max),
        step: String(step),
        value: input.value,
      })
      input.addEventListener('input', () => {
        if (input.validity.valid) range.value = input.value
      })
      range.addEventListener('input', event => {
        event.stopPropagation()
        show(range.valueAsNumber)
        input.dispatchEvent(new Event('input', { bubbles: true }))
      })

      const caption = element('label')
      caption.htmlFor = input.id
      const pair = element('div', 'slide-range-field')
      pair.append(range, measurementField(input, label, unit))
      const row = element('div', 'field')
      row.append(caption, pair)
      const adjustment: Adjustment = {
        row,
        show(exact) {
          show(shown(exact))
          range.value = input.value
        },
        rename(name) {
          caption.textContent = range.ariaLabel = range.title = input.title = name
          input.ariaLabel = `${name} (${unit})`
        },
      }
      adjustment.rename(label)
      return adjustment
    },
  }
  return fields
}

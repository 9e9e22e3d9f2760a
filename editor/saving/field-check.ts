// Fields with a value outside their limits. Such a value never reached the page.

import { $ } from '../../common/ui-actions.ts'
import { renderPage } from '../pages/render-page.ts'

type Field = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement

const isField = (control: Element): control is Field => control.matches('input, select, textarea')

/** Only a field that can be seen can tell what is wrong with it; the others show their page's value again. */
export function stopAtInvalidField(): boolean {
  const form = $<HTMLFormElement>('#slide-editor-form')
  const invalid = [...form.elements].filter(isField).filter(field => field.willValidate && !field.validity.valid)
  const seen = invalid.find(field => field.checkVisibility({ visibilityProperty: true }))
  if (seen) {
    seen.reportValidity()
    return true
  }
  if (invalid.length) renderPage()
  return false
}

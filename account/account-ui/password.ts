// The section of the personal center in which the password is changed.
import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'

export type NewPassword = { currentPassword: string; password: string }

/** The submit runs only with a new password that was entered twice alike. */
export function setupPasswordForm(submit: (control: HTMLButtonElement, values: NewPassword) => void): void {
  const section = $<HTMLDetailsElement>('#account-password')
  const form = $<HTMLFormElement>('#account-password form')
  const field = (name: string) => form.elements.namedItem(name) as HTMLInputElement
  const [password, confirmation] = [field('password'), field('confirmation')]
  // A custom validity blocks every further submit until it is set back to an empty text.
  const clearMismatch = () => confirmation.setCustomValidity('')

  // Both fields, since correcting either one can end the mismatch.
  for (const each of [password, confirmation]) each.addEventListener('input', clearMismatch)
  // Fires for every way of closing, including the cancel button and a finished change, so no
  // password stays in a closed section.
  section.addEventListener('toggle', () => {
    if (section.open) return
    form.reset()
    clearMismatch()
  })
  $('#account-password-cancel').addEventListener('click', () => {
    section.open = false
    // The cancel button disappears with the section, so the focus goes to what opens it again.
    $('#account-password summary').focus()
  })
  form.addEventListener('submit', event => {
    event.preventDefault()
    if (password.value !== confirmation.value) {
      confirmation.setCustomValidity(t('两次输入的新密码不一致。'))
      // Shows the message at the field at once; setting it alone would stay unseen until the next
      // submit.
      confirmation.reportValidity()
      return
    }
    const values = { currentPassword: field('currentPassword').value, password: password.value }
    submit($<HTMLButtonElement>('#account-password-update'), values)
  })
}

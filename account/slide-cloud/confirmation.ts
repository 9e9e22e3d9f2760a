// The question before a document goes to the cloud or a copy is deleted there.
import { $, answerOf } from '../../common/ui-actions.ts'

interface Question {
  title: string
  text: string
  accept: string
  isDangerous?: boolean
}

export interface Confirmation {
  /** Only the accepting button says yes. A second question at the same time gets a no. */
  ask(question: Question): Promise<boolean>
  decline(): void
}

export function createConfirmation(): Confirmation {
  const dialog = $<HTMLDialogElement>('#slide-cloud-confirm')
  return {
    async ask({ title, text, accept, isDangerous = false }) {
      if (dialog.open) return false
      $('#slide-cloud-confirm-title').textContent = title
      $('#slide-cloud-confirm-text').textContent = text
      const button = $('#slide-cloud-accept')
      button.textContent = accept
      button.className = isDangerous ? 'danger' : 'primary'
      return (await answerOf(dialog)) === 'accept'
    },
    decline: () => dialog.close('cancel'),
  }
}

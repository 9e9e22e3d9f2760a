// Native dialogs. Whoever controls the shell from outside answers them; without a display and without such
// control nobody could, so that they count as cancelled at once.
import type { MessageDialogOptions, OpenDialogOptions, SaveDialogOptions, Shell } from '../api.ts'

export type ShownDialog =
  | { kind: 'open'; options: OpenDialogOptions }
  | { kind: 'save'; options: SaveDialogOptions }
  | { kind: 'message'; options: MessageDialogOptions }
  | { kind: 'error'; options: { title: string; content: string } }

/** A path, paths, or the number of the pressed button; null cancels. */
export type DialogAnswer = string | string[] | number | null

export type AskUser = (dialog: ShownDialog) => Promise<DialogAnswer>

export interface Dialogs {
  readonly dialog: Shell['dialog']
  readonly shown: readonly ShownDialog[]
  /** Answers the dialog that waits longest, else the next one. */
  answer(value: DialogAnswer): void
  /** Settles when no error box is open any more. */
  errorsRead(): Promise<unknown>
  /** Settles when the user has answered all that are open. */
  closed(): Promise<unknown>
}

export function createDialogs(controlled: boolean, showDialog: AskUser | undefined): Dialogs {
  const shown: ShownDialog[] = []
  const answers: DialogAnswer[] = []
  const waiting: ((answer: DialogAnswer) => void)[] = []
  const errors: Promise<DialogAnswer>[] = []
  let closed: Promise<unknown> = Promise.resolve()

  const askUser =
    showDialog &&
    ((dialog: ShownDialog) => {
      const answer = showDialog(dialog)
      closed = Promise.allSettled([closed, answer])
      return answer
    })

  async function ask(dialog: ShownDialog): Promise<DialogAnswer> {
    shown.push(dialog)
    const answer = answers.shift()
    if (answer !== undefined) return answer
    if (controlled) return new Promise(resolve => waiting.push(resolve))
    return askUser ? askUser(dialog) : null
  }

  return {
    shown,
    answer(value) {
      const first = waiting.shift()
      if (first) first(value)
      else answers.push(value)
    },
    errorsRead: () => Promise.allSettled(errors),
    closed: () => closed,
    dialog: {
      async showOpenDialog(_window, options) {
        const answer = await ask({ kind: 'open', options })
        const filePaths = typeof answer === 'string' ? [answer] : Array.isArray(answer) ? answer : []
        return { canceled: filePaths.length === 0, filePaths }
      },
      async showSaveDialog(_window, options) {
        const answer = await ask({ kind: 'save', options })
        return typeof answer === 'string' ? { canceled: false, filePath: answer } : { canceled: true, filePath: '' }
      },
      async showMessageBox(_window, options) {
        const answer = await ask({ kind: 'message', options })
        return { response: typeof answer === 'number' ? answer : (options.cancelId ?? 0) }
      },
      showErrorBox(title, content) {
        console.error(`${title}\n${content}`)
        const dialog: ShownDialog = { kind: 'error', options: { title, content } }
        shown.push(dialog)
        // Closing it changes nothing, so only a person at a display is waited for.
        if (!controlled && askUser) errors.push(askUser(dialog))
      },
    },
  }
}

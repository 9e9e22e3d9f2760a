// What the operator changes on one cue of the list. The cue is found by its id in the list as it is then.

import type { Cue, RunMode } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { $, button, element } from '../../common/ui-actions.ts'
import type { Assistant } from './assistant.ts'
import { moveCue } from './cues.ts'
import type { Direction } from './operations.ts'

const maxTitleLength = 120

export interface CueEdits {
  moveBy(cue: Cue, delta: Direction): Promise<unknown>
  moveToEnd(cue: Cue): Promise<unknown>
  setRunMode(cue: Cue, runMode: RunMode): Promise<void>
  remove(cue: Cue, index: number): Promise<void>
  rename(cue: Cue): void
}

export function createCueEdits({ state, operations }: Assistant): CueEdits {
  const positionIn = (list: readonly Cue[], { id }: Cue) => list.findIndex(cue => cue.id === id)

  /** `place` answers the new position of the cue, of which there must be one. */
  const move = (cue: Cue, place: (from: number, last: number) => number) =>
    operations.mutate(list => {
      const from = positionIn(list, cue)
      const last = list.length - 1
      const to = place(from, last)
      return from < 0 || to < 0 || to > last ? list : moveCue(list, from, to)
    })

  async function saveTitle(cue: Cue, form: HTMLFormElement, field: HTMLInputElement, owner: string): Promise<void> {
    const title = field.value.trim()
    if (!title) {
      field.focus()
      throw new Error(t('请输入项目名称。'))
    }
    await operations.mutate(list => list.map(each => (each.id === cue.id ? { ...each, title } : each)), owner)
    // Another dialog may have taken its place meanwhile.
    if (form.isConnected) $<HTMLDialogElement>('#assistant-dialog').close()
  }

  return {
    moveBy: (cue, delta) => move(cue, from => from + delta),
    moveToEnd: cue => move(cue, (_, last) => last),
    async setRunMode(cue, runMode) {
      await operations.mutate(list => list.map(each => (each.id === cue.id ? ({ ...each, runMode } as Cue) : each)))
      const changed = state.items[positionIn(state.items, cue)]
      // Its preview and the button below it speak of the mode.
      if (changed && state.selected === cue.id) operations.pickItem(changed)
    },
    async remove(cue, index) {
      const owner = operations.ownerId()
      const wasPosition = state.lastPlayed === cue.id
      await operations.mutate(list => list.filter(({ id }) => id !== cue.id), owner)
      if (owner !== operations.ownerId()) return
      state.removed = { item: cue, index, owner, wasPosition }
      operations.renderNow()
      operations.feedback(t('已从清单移除，原素材仍保留。'))
      if (document.activeElement === document.body) $('#assistant-undo-remove').focus()
    },
    rename(cue) {
      if (state.saving) return
      const owner = operations.ownerId()
      const dialog = operations.openDialog(t('重命名清单项目'))
      const field = element('input')
      field.type = 'text'
      field.ariaLabel = t('项目名称')
      field.value = cue.title
      field.maxLength = maxTitleLength
      field.required = true
      const save = button(t('保存'), () => {}, 'primary')
      save.type = 'submit'
      const [form, body, footer] = [element('form'), element('div', 'dialog-body'), element('footer')]
      // The message for an empty name is the program's own, in the language of the interface.
      form.noValidate = true
      body.append(field)
      footer.append(save)
      form.append(body, footer)
      form.addEventListener('submit', event => {
        event.preventDefault()
        void operations.guarded(() => saveTitle(cue, form, field, owner))
      })
      dialog.append(form)
      field.focus()
      field.select()
    },
  }
}

// What the operator changes on one cue of the list. The cue is found by its id in the list as it is then.

import type { Cue, RunMode } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { drawNow } from '../../common/signals.ts'
import { $, button, element, rescueFocus } from '../../common/ui-actions.ts'
import { guarded, ownerId } from '../busy.ts'
import { closeDialog, openDialog } from '../dialog.ts'
import { moveCue } from '../list/cues.ts'
import { mutate } from '../list/store.ts'
import { removeCue } from '../list/undo.ts'
import { type Direction, state } from '../state.ts'
import { pickItem } from './preview.ts'

const maxTitleLength = 120

const positionIn = (list: readonly Cue[], { id }: Cue) => list.findIndex(cue => cue.id === id)

async function saveTitle(cue: Cue, form: HTMLFormElement, field: HTMLInputElement, owner: string): Promise<void> {
  const title = field.value.trim()
  if (!title) {
    field.focus()
    throw new Error(t('请输入项目名称。'))
  }
  await mutate(list => list.map(each => (each.id === cue.id ? { ...each, title } : each)), owner)
  // Another dialog may have taken its place meanwhile.
  if (form.isConnected) closeDialog()
}

export const moveBy = (cue: Cue, direction: Direction): Promise<unknown> =>
  mutate(list => {
    const from = positionIn(list, cue)
    return from < 0 || !list[from + direction] ? list : moveCue(list, from, from + direction)
  })

export const moveToEnd = (cue: Cue): Promise<unknown> =>
  mutate(list => {
    const from = positionIn(list, cue)
    return from < 0 ? list : moveCue(list, from, list.length - 1)
  })

export async function setRunMode(cue: Cue, runMode: RunMode): Promise<void> {
  await mutate(list => list.map(each => (each.id === cue.id ? ({ ...each, runMode } as Cue) : each)))
  const changed = state.items[positionIn(state.items, cue)]
  // Its preview and the button below it speak of the mode.
  if (changed && state.selected === cue.id) pickItem(changed)
}

export async function remove(cue: Cue, index: number): Promise<void> {
  if (!(await removeCue(cue, index))) return
  drawNow()
  rescueFocus($('#assistant-undo-remove'))
}

export function rename(cue: Cue): void {
  if (state.saving) return
  const owner = ownerId()
  const dialog = openDialog(t('重命名清单项目'))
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
    void guarded(() => saveTitle(cue, form, field, owner))
  })
  dialog.append(form)
  field.focus()
  field.select()
}

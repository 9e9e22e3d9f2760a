// The rows of the pinned items, and how all of them are let go.

import { hymnFormats, type Shortcut, type ShortcutKind, shortcutKinds } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { $, actionIcon, button, element, renderIcon } from '../../common/ui-actions.ts'
import type { Assistant } from './assistant.ts'
import { durationText } from './cues.ts'
import type { Direction, RowOperations } from './operations.ts'
import { describeBy, joined, restsWhileBusy, rowAction, stateTag, titleLine } from './row-parts.ts'

/**
 * Builds the rows of the pinned items and asks before all of them are removed. A row is made anew
 * from the state, the frame on air and the audio state, and doesn't follow later changes by
 * itself. While shortcuts are being managed it carries buttons to move and remove; otherwise it
 * can be selected and started. The clicks are passed on to the operations, which do the playing
 * and storing.
 */
const kindIcons: Readonly<Record<ShortcutKind, string>> = {
  video: 'video',
  audio: 'audio',
  countdown: 'timer',
  hymn: 'book',
}

/**
 * The labels are keys that `t` translates when a row is built, not when the module loads.
 */
const startLabels: Readonly<Record<ShortcutKind, [label: string, icon: string]>> = {
  video: ['临时上屏', 'screen'],
  audio: ['播放音频', 'audio'],
  countdown: ['开始倒计时', 'timer'],
  hymn: ['临时上屏', 'screen'],
}

type ShortcutRows = Pick<RowOperations, 'shortcutRow' | 'showClearShortcuts'>

export function createShortcutRows({ options, state, operations }: Assistant): ShortcutRows {
  /** It was started from here, and nothing else has taken its place. */
  function isOnScreens({ id }: Shortcut): boolean {
    const { returnState } = state
    // Both have to match. If A is started and then B, the return state names B and A is no longer
    // live; if the frame on air carries another interruption, neither is.
    return returnState?.itemId === id && options.getOnAir()?.assistantInterruption === returnState.interruption
  }

  function soundOf(item: Shortcut) {
    const sound = item.kind === 'audio' ? options.audio.state() : undefined
    // A paused sound still counts as running; one that has ended doesn't.
    return item.kind === 'audio' && sound?.id === item.mediaId && !sound.ended ? sound : undefined
  }

  function startButtons(item: Shortcut, isRunning: boolean): HTMLButtonElement[] {
    const { kind, title } = item
    const [text, icon] = startLabels[kind]
    const label = t(text)
    const start = button(label, () => void operations.start(item), 'shortcut-start text')
    actionIcon(start, icon)
    start.title = label
    start.ariaLabel = `${label} ${title}`
    // A running item can't be started again, whether the controls are busy or not.
    if (isRunning) start.disabled = true
    else restsWhileBusy(start)
    // The second way to play is offered only on the selected row, and only for video and audio.
    if (state.selected !== item.id || (kind !== 'video' && kind !== 'audio')) return [start]

    const [runMode, otherText, otherIcon] =
      kind === 'video'
        ? (['background', t('后台播放此项'), 'audio'] as const)
        : (['screen', t('投屏播放此项'), 'screen'] as const)
    // The run mode goes into a copy, so the pinned item keeps its own. The id stays the same, by
    // which the row recognises itself as live.
    const other = rowAction(otherText, otherIcon, `${otherText} ${title}`, () => operations.start({ ...item, runMode }))
    return [restsWhileBusy(other), start]
  }

  function managingButtons(item: Shortcut, position: number, count: number): HTMLButtonElement[] {
    const action = (label: string, icon: string, run: () => Promise<unknown>, isPossible = true) => {
      const control = rowAction(label, icon, `${label} ${item.title}`, () => operations.guarded(run))
      if (isPossible) return restsWhileBusy(control)
      control.disabled = true
      return control
    }
    const move = (delta: Direction) => () => operations.moveShortcut(item, delta)
    return [
      action(t('上移'), 'up', move(-1), position > 0),
      action(t('下移'), 'down', move(1), position < count - 1),
      action(t('移除'), 'trash', () => operations.removeShortcut(item)),
    ]
  }

  function contents(item: Shortcut): HTMLElement[] {
    const icon = element('span', 'row-number')
    renderIcon(icon, kindIcons[item.kind])
    const format = item.kind === 'hymn' ? t(hymnFormats[item.state.format] ?? '') : ''
    const details = joined(t(shortcutKinds[item.kind]), format, durationText(item.duration))
    const words = element('span', 'row-text')
    words.append(titleLine(item.title), element('small', '', details))
    return [icon, words]
  }

  async function clear(confirm: HTMLButtonElement): Promise<void> {
    // Asked again here, since the state may have changed while the question stood open.
    if (operations.controlsBusy() || state.importingLibrary) return
    // When the writing is answered with no, the question stays open and no success is reported.
    if (!(await operations.writeShortcuts(() => []))) return
    // Another dialog may have taken its place meanwhile.
    confirm.closest('dialog')?.close()
    // Drawn before the focus moves. The drawing also ends the managing mode, as no shortcuts are
    // left.
    operations.renderNow()
    operations.feedback(t('已清空常用。'))
    if (state.tab === 'shortcuts') $('#assistant-add-shortcut').focus()
  }

  return {
    shortcutRow(item, position, count) {
      const { id, title } = item
      const isLive = isOnScreens(item)
      const sound = soundOf(item)
      const isSelected = state.selected === id
      const row = element('li', 'cue-row shortcut-row row')
      row.dataset.itemId = id
      // Being live takes precedence over being selected.
      if (isLive) row.dataset.state = 'live'
      else if (isSelected) row.dataset.state = 'chosen'

      const playing = sound && stateTag(sound.paused ? t('已暂停') : t('播放中'), undefined, 'audio')
      const status = isLive ? stateTag(t('正在上屏'), 'live') : playing
      const actions = element('span', 'row-actions')
      if (state.managingShortcuts) {
        actions.append(...managingButtons(item, position, count))
        row.append(...contents(item), ...(status ? [status] : []), actions)
        return row
      }
      const select = button('', () => operations.pickItem(item), 'cue-select')
      select.ariaLabel = `${t('预览')} ${title}`
      select.ariaPressed = String(isSelected)
      if (isLive || playing) select.ariaCurrent = 'true'
      select.append(...contents(item))
      // The label replaces the button's contents for a screen reader, so details and status are
      // attached as its description.
      describeBy(select, [select.querySelector('small') ?? undefined, status])
      actions.append(...startButtons(item, isLive || playing !== undefined))
      row.append(select, ...(status ? [status] : []), actions)
      return row
    },
    showClearShortcuts() {
      if (operations.controlsBusy() || state.importingLibrary || !state.shortcuts.length) return
      // The handler may name `confirm` itself, because it reads it only on a click, when it has
      // long been assigned.
      const confirm = button(t('确认清空'), () => void operations.guarded(() => clear(confirm)), 'danger')
      const text = t('将移除所有已固定的素材。素材库和本场流程会保留。')
      operations.openQuestion(t('清空常用？'), text, actionIcon(confirm, 'trash'))
    },
  }
}

// What the operator reads about the screens: one state for all of them and one row for each.

import type { LiveState } from '../common/frames/live-state.ts'
import { joinList, t } from '../common/i18n.ts'
import type { DisplayRole, ProjectionStatus } from '../common/projection-status.ts'
import { withoutSize, withSize } from './projection-settings/displays.ts'

type OutputAction = 'resume' | 'open' | 'settings'

export interface OutputStatusText {
  state: 'idle' | 'warning' | 'live'
  status: string
  action?: OutputAction
  /** The live content in one line, or empty. */
  content: string
}

export interface OutputFacts {
  desktopState: Pick<ProjectionStatus, 'status' | 'targetIds'>
  live: LiveState | undefined
  /** Screens that show the live frame, of those that are to show it. */
  shown: number
  intended: number
  delivering: boolean
  describe(live: LiveState): string
}

/** The last of several passages may have been taken away. */
const isEmpty = (live: LiveState): boolean =>
  live.kind === 'black' || (live.kind === 'scripture' && !live.groups?.length)

export function outputStatusText(facts: OutputFacts): OutputStatusText {
  const { desktopState, live, shown, intended } = facts
  const idle = (status: string, action?: OutputAction): OutputStatusText => ({
    state: 'idle',
    status,
    action,
    content: '',
  })
  if (desktopState.status === 'minimized') return idle(t('投影已收起'), 'resume')
  if (desktopState.status === 'opening') return idle(t('正在连接大屏'))
  if (desktopState.status !== 'visible') {
    return idle(t('投影窗口未打开'), desktopState.targetIds.length ? 'open' : 'settings')
  }
  if (!live || isEmpty(live)) return idle(t('大屏待播'))
  if (!shown) {
    const action = facts.delivering ? undefined : 'settings'
    return { state: 'warning', status: t('等待大屏确认'), action, content: '' }
  }
  const content = facts.describe(live)
  if (shown < intended) {
    const status = t('部分屏幕未确认 · {0}/{1} 块', [shown, intended])
    return { state: 'warning', status, action: 'settings', content }
  }
  return { state: 'live', status: t('大屏正在显示'), content }
}

/** The badge in the top bar and the button beside it. */
export function connectionText({ status, visible, targetIds, selection }: ProjectionStatus) {
  const isOpen = status === 'visible'
  /** The operator has chosen them, and none is there. */
  const missing = status === 'closed' && !targetIds.length ? (selection ?? []) : []
  const labels = {
    visible: t('{0} 块屏幕全屏投影', [visible.length]),
    minimized: t('投影已收起'),
    opening: t('正在连接投影…'),
    closed: missing.length
      ? t('已断开：{0}', [joinList(missing.map(({ name }) => withoutSize(name)))])
      : t('投影窗口未打开'),
  }
  const button = isOpen ? t('最小化投影') : status === 'minimized' ? t('恢复投影') : t('打开投影窗口')
  return {
    isOpen,
    isMissing: missing.length > 0,
    label: labels[status],
    /** Where the top bar has no room for the whole label. */
    shortLabel: isOpen ? t('{0} 块屏幕', [visible.length]) : labels[status],
    button,
    usable: isOpen || (status !== 'opening' && targetIds.length > 0),
  }
}

export interface ScreenTarget {
  id: number
  name: string
  /** The display role in words. */
  role: string
  connected: boolean
  confirmed: boolean
}

export const roleWord = (role: DisplayRole | undefined): string =>
  ({ audience: t('主投影'), stage: t('舞台提示'), broadcast: t('直播字幕') })[role ?? 'audience']

/** A screen's name as the operator chose it, else as it is connected now. */
export function screenName(id: number, { selection, displays }: Pick<ProjectionStatus, 'selection' | 'displays'>) {
  const known = selection?.find(entry => entry.id === id) ?? displays.find(entry => entry.id === id)
  return withSize(known?.name ?? String(id))
}

export function screenTargets(
  { displays, selection, roles }: Pick<ProjectionStatus, 'displays' | 'selection' | 'roles'>,
  targets: readonly number[],
  isConfirmed: (id: number) => boolean,
): ScreenTarget[] {
  return targets.map(id => {
    const display = displays.find(entry => entry.id === id)
    return {
      id,
      name: display ? withSize(display.name) : screenName(id, { selection, displays }),
      role: roleWord(roles?.[id]),
      connected: display !== undefined,
      confirmed: isConfirmed(id),
    }
  })
}

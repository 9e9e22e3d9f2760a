// Which screen has gone with its picture, and that it has it again: news for the status in the top bar. While the
// session's screens are away, no window may open.
import { joinList, t } from '../common/i18n.ts'
import type { ProjectionStatus, SelectedDisplay } from '../common/projection-status.ts'
import { change, followed, whenChanged } from '../common/signals.ts'
import { Refusal } from '../common/ui-actions.ts'
import { withoutSize } from './projection-settings/displays.ts'
import { resumeSession } from './session.ts'
import { outputState } from './state.ts'

const goodNewsMs = 8000

/**
 * The browser keeps them as long as the console's window is open: a reload brings no screen back, and one may go while
 * the page loads.
 */
const lostKey = 'hanxing-lost-screens-v1'
const shownKey = 'hanxing-shown-screens-v1'
const readKept = (key: string) => JSON.parse(sessionStorage.getItem(key) ?? '[]')

const news = followed<{ lost: readonly string[]; back: readonly string[] }>({
  /** By name: a display that returns may have another number. */
  lost: readKept(lostKey),
  back: [],
})
/** Also those whose windows were put away since. */
let shown: SelectedDisplay[] = readKept(shownKey)
let isPutAway = false

const namesOf = (screens: readonly SelectedDisplay[]) => screens.map(({ name }) => withoutSize(name))

/** Under the name that it was chosen by: the host's own changes with the displays beside it. */
const knownScreens = ({ selection, displays }: ProjectionStatus) => [...(selection ?? []), ...displays]

/** A screen that is connected and still dark is missed like one that is away, unless another has taken its place. */
function isMissed(name: string): boolean {
  const { desktopState } = outputState
  const screen = knownScreens(desktopState).find(known => withoutSize(known.name) === name)
  const isConnected = desktopState.displays.some(({ id }) => id === screen?.id)
  return !isConnected || desktopState.targetIds.some(id => id === screen?.id)
}

/** The names come last, where long ones may be cut off. */
export function screenNews(): { state: 'lost' | 'back' | ''; text: string } {
  const missing = news.lost.filter(isMissed)
  if (missing.length) return { state: 'lost', text: t('已断开：{0}', [joinList(missing)]) }
  if (news.back.length) return { state: 'back', text: t('已恢复：{0}', [joinList(news.back)]) }
  return { state: '', text: '' }
}

/**
 * Why nobody sees what is sent: the session's screens are gone, and only the console's own display is left, which nobody
 * has chosen. There it would cover the operator's work.
 */
export function lostScreens(): string {
  const { desktopState, sceneRecord } = outputState
  const { visible, displays, targetIds, selection } = desktopState
  const { state, text } = screenNews()
  const hasOther = displays.some(({ id, console }) => (!console || selection) && targetIds.includes(id))
  return sceneRecord.active && state === 'lost' && !visible.length && !hasOther ? text : ''
}

/** Asked wherever the host shows windows. Only who would have changed something by then asks before. */
export function refuseWithoutScreens(): void {
  const lost = lostScreens()
  if (lost) throw new Refusal(lost, t('重试本项'), { lift: async () => {}, isOver: () => !lostScreens() })
}

function followDisplays(state: ProjectionStatus): void {
  const { displays, visible, status } = state
  const gone = shown.filter(({ id }) => !displays.some(display => display.id === id))
  if (status === 'minimized') isPutAway = true
  else {
    if (visible.length) isPutAway = false
    shown = visible.flatMap(({ id }) => knownScreens(state).find(screen => screen.id === id) ?? [])
    sessionStorage.setItem(shownKey, JSON.stringify(shown))
  }
  const returned = namesOf(shown).filter(name => news.lost.includes(name))
  // Whoever puts the windows away misses no screen that is connected.
  const found = namesOf(isPutAway ? displays : shown)
  const lost = status === 'minimized' ? [] : [...news.lost, ...namesOf(gone)].filter(name => !found.includes(name))
  change(news, { lost, back: returned.length ? returned : news.back })
  // After a reload no window is there that could bring the session back.
  if (lostScreens()) resumeSession()
}

export function followLostScreens(): void {
  let endOfNews: ReturnType<typeof setTimeout> | undefined
  whenChanged(
    () => news.lost,
    lost => sessionStorage.setItem(lostKey, JSON.stringify(lost)),
  )
  whenChanged(() => outputState.desktopState, followDisplays)
  whenChanged(
    () => news.back,
    back => {
      clearTimeout(endOfNews)
      if (back.length) endOfNews = setTimeout(() => change(news, { back: [] }), goodNewsMs)
    },
  )
  whenChanged(
    () => outputState.sceneActive,
    isActive => {
      if (!isActive) change(news, { lost: [], back: [] })
    },
  )
}

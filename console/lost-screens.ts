// Which screen has gone with its picture, and that it has it again: news for the status in the top bar.
import { t } from '../common/i18n.ts'
import type { DisplayStatus, ProjectionStatus } from '../common/projection-status.ts'
import { change, followed, whenChanged } from '../common/signals.ts'
import { withoutSize } from '../output/projection-settings/displays.ts'
import { outputState } from '../output/state.ts'

const goodNewsMs = 8000

const news = followed<{ lost: readonly string[]; back: readonly string[] }>({
  /** By name: a display that returns may have another number. */
  lost: [],
  back: [],
})
let shown: DisplayStatus[] = []

const namesOf = (displays: readonly DisplayStatus[]) => displays.map(({ name }) => withoutSize(name))

/** The names come last, where long ones may be cut off. */
export function screenNews(): { state: 'lost' | 'back' | ''; text: string } {
  const connected = namesOf(outputState.desktopState.displays)
  const missing = news.lost.filter(name => !connected.includes(name))
  if (missing.length) return { state: 'lost', text: t('已断开：{0}', [missing.join('、')]) }
  if (news.back.length) return { state: 'back', text: t('已恢复：{0}', [news.back.join('、')]) }
  return { state: '', text: '' }
}

function followDisplays({ displays, visible, status }: ProjectionStatus): void {
  const gone = shown.filter(({ id }) => !displays.some(display => display.id === id))
  shown = displays.filter(({ id }) => visible.some(window => window.id === id))
  const returned = namesOf(shown).filter(name => news.lost.includes(name))
  // Whoever puts the windows away misses no screen.
  const lost = status === 'minimized' ? [] : [...news.lost, ...namesOf(gone)].filter(name => !returned.includes(name))
  change(news, { lost, back: returned.length ? returned : news.back })
}

export function followLostScreens(): void {
  let endOfNews: ReturnType<typeof setTimeout> | undefined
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

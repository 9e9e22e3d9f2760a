// Which screen has gone with its picture, and that it has it again: news for the status in the top bar.
import { t } from '../common/i18n.ts'
import type { DisplayStatus } from '../common/projection-status.ts'
import { followOutput } from '../output/changes.ts'
import { withoutSize } from '../output/projection-settings/displays.ts'
import { outputState } from '../output/state.ts'

const goodNewsMs = 8000

let shown: DisplayStatus[] = []
/** By name: a display that returns may have another number. */
let lost: string[] = []
let back: string[] = []

const namesOf = (displays: readonly DisplayStatus[]) => displays.map(({ name }) => withoutSize(name))

/** The names come last, where long ones may be cut off. */
export function screenNews(): { state: 'lost' | 'back' | ''; text: string } {
  const connected = namesOf(outputState.desktopState.displays)
  const missing = lost.filter(name => !connected.includes(name))
  if (missing.length) return { state: 'lost', text: t('已断开：{0}', [missing.join('、')]) }
  if (back.length) return { state: 'back', text: t('已恢复：{0}', [back.join('、')]) }
  return { state: '', text: '' }
}

function followDisplays(): void {
  const { displays, visible, status } = outputState.desktopState
  const gone = shown.filter(({ id }) => !displays.some(display => display.id === id))
  shown = displays.filter(({ id }) => visible.some(window => window.id === id))
  const returned = namesOf(shown).filter(name => lost.includes(name))
  // Whoever puts the windows away misses no screen.
  lost = status === 'minimized' ? [] : [...lost, ...namesOf(gone)].filter(name => !returned.includes(name))
  if (returned.length) back = returned
}

export function followLostScreens(redraw: () => void): void {
  let endOfNews: ReturnType<typeof setTimeout> | undefined
  function follow(change: () => void): void {
    const before = screenNews().text
    change()
    if (screenNews().text === before) return
    redraw()
    clearTimeout(endOfNews)
    if (back.length) endOfNews = setTimeout(() => follow(() => (back = [])), goodNewsMs)
  }
  followOutput({
    statusChanged: () => follow(followDisplays),
    sessionChanged(change) {
      if (change === 'closed') follow(() => (lost = back = []))
    },
  })
}

// The reminder over a whole screen: the film or clock beneath plays on and is in sight again afterwards.
import { t } from '../../common/i18n.ts'
import { element } from '../../common/ui-actions.ts'
import type { ReminderState } from '../records.ts'
import { reminderScene } from './scene.ts'
import { poll } from './shared-state.ts'

export function startReminderDisplay(): void {
  const overlay = element('section', 'reminder-overlay')
  overlay.ariaLabel = t('定时提醒')
  overlay.hidden = true
  const paint = reminderScene(overlay, element('h2', '', t('温馨提醒')), element('p'))
  document.body.append(overlay)

  let timer: ReturnType<typeof setTimeout> | undefined
  const hide = () => {
    clearTimeout(timer)
    overlay.hidden = true
  }
  const show = ({ active }: ReminderState) => {
    const leftMs = active ? active.until - Date.now() : 0
    if (!active || leftMs <= 0) return hide()
    overlay.hidden = false
    paint(active)
    // A library that is busy with a large film lets the next tick wait for seconds.
    clearTimeout(timer)
    timer = setTimeout(hide, leftMs)
  }
  // Nor may a reminder stay in front of the picture because the library has failed.
  poll(show, hide)
}

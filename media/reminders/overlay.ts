// The reminder over a whole screen: the film or clock beneath plays on and is in sight again afterwards.
import { t } from '../../common/i18n.ts'
import { element } from '../../common/ui-actions.ts'
import type { ReminderState } from '../records.ts'
import { reminderScene } from './scene.ts'
import { poll } from './shared-state.ts'

/** How long an ended reminder waits for the next step before it hides: a busy library may take seconds to answer. */
const patienceMs = 600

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
    if (!active) return hide()
    const leftMs = active.until - Date.now()
    // Read just before its end: the timer has seen to that.
    if (leftMs <= 0) return
    overlay.hidden = false
    paint(active)
    clearTimeout(timer)
    timer = setTimeout(end, leftMs)
  }
  /** Another reminder may follow at once: the picture beneath does not flash up between the two. */
  const end = () => {
    step()
    timer = setTimeout(hide, patienceMs)
  }
  // Nor may a reminder stay in front of the picture because the library has failed.
  const step = poll(show, hide)
}

// The sound that plays in the console: its button in the top bar and its panel.

import { t } from '../../common/i18n.ts'
import { $, actionIcon, anchorCommandPopover, writeHidden, writeText, writeTitle } from '../../common/ui-actions.ts'
import { isSilent } from '../../media/clips.ts'
import type { BackgroundAudio } from '../../media/records.ts'
import { guarded } from '../busy.ts'
import { given } from '../given.ts'
import { drawnInPlace } from './kept-focus.ts'

/**
 * The end is tested first, so a sound that is both ended and paused counts as ended.
 */
function courseOf({ ended, paused }: BackgroundAudio): 'ended' | 'paused' | 'playing' {
  if (ended) return 'ended'
  return paused ? 'paused' : 'playing'
}

/** An icon is only drawn when it is another one. */
function changeIcon(control: HTMLElement, icon: string): void {
  if (control.dataset.actionIcon === icon) return
  control.dataset.actionIcon = icon
  actionIcon(control, icon)
}

const trigger = $<HTMLButtonElement>('#assistant-background-music')
const panel = $('#assistant-audio')
const track = $('#assistant-audio-track')
const toggle = $<HTMLButtonElement>('#assistant-audio-toggle')
const mute = $<HTMLButtonElement>('#assistant-audio-mute')
const stop = $('#assistant-audio-stop')
const volume = $<HTMLInputElement>('#assistant-audio-volume')
const words = { ended: '已结束', paused: '已暂停', playing: '播放中' }

function hide(): void {
  // The hidden trigger stands for the whole state, so repeated draws without a sound do nothing.
  if (trigger.hidden) return
  // Read before anything is hidden, since hiding the panel takes the focus out of it. Only then is
  // the focus moved to a control that remains.
  const hadFocus = panel.contains(document.activeElement)
  if (panel.matches(':popover-open')) panel.hidePopover()
  trigger.hidden = panel.hidden = true
  if (hadFocus) $('#show-live').focus()
}

function renderAudio(): void {
  const sound = given.audio.state()
  // A sound without an id is treated like none at all.
  if (!sound?.id) {
    hide()
    return
  }
  const course = courseOf(sound)
  const isMuted = isSilent(sound)
  // Muted replaces only the word for playing: a paused sound that is also muted still reads as
  // paused, while the silent class marks it in either case.
  const word = isMuted && course === 'playing' ? t('已静音') : t(words[course])
  const name = `${t('背景音乐')} · ${word}`
  const text = `${sound.title} · ${word}`
  writeHidden(trigger, false)
  writeHidden(panel, false)
  trigger.dataset.state = course
  trigger.classList.toggle('silent', isMuted)
  trigger.ariaLabel = name
  writeTitle(trigger, `${t('背景音乐')} · ${text}`)
  writeText(track, text)
  writeTitle(track, text)
  writeText(toggle, sound.paused ? t('继续') : t('暂停'))
  changeIcon(toggle, sound.paused ? 'send' : 'pause')
  writeText(mute, sound.muted ? t('取消静音') : t('静音'))
  changeIcon(mute, sound.muted ? 'volumeOff' : 'volume')
  mute.ariaPressed = String(sound.muted)
  // The slider isn't written while it has the focus, or a redraw could pull it away from the value
  // being set.
  if (document.activeElement !== volume) volume.valueAsNumber = sound.volume
}

export function setupBackgroundAudio(): void {
  anchorCommandPopover(trigger, panel, { align: 'end' })
  // Toggling returns a promise, so it runs through guarded; the other controls call the audio
  // directly.
  toggle.addEventListener('click', () => void guarded(() => given.audio.toggle()))
  mute.addEventListener('click', () => given.audio.mute())
  stop.addEventListener('click', () => given.audio.stop())
  volume.addEventListener('input', () => given.audio.volume(volume.valueAsNumber))
  drawnInPlace(renderAudio)
}

// The sound that plays in the console: its button in the top bar and its panel.

import { t } from '../../common/i18n.ts'
import { $, actionIcon, anchorCommandPopover, writeHidden, writeText, writeTitle } from '../../common/ui-actions.ts'
import type { BackgroundAudio } from '../../media/records.ts'
import type { Assistant } from './assistant.ts'
import type { AudioOperations } from './operations.ts'

/**
 * The end is asked first, so a sound that is both ended and paused counts as ended.
 */
function courseOf({ ended, paused }: BackgroundAudio): 'ended' | 'paused' | 'playing' {
  if (ended) return 'ended'
  return paused ? 'paused' : 'playing'
}

/** The panel is drawn twice a second. */
function changeIcon(control: HTMLElement, icon: string): void {
  // The attribute remembers the icon drawn last, so a draw that changes nothing stops here and
  // leaves the button's content alone.
  if (control.dataset.actionIcon === icon) return
  control.dataset.actionIcon = icon
  actionIcon(control, icon)
}

export function createBackgroundAudio({ options, operations }: Assistant): AudioOperations {
  const { audio } = options
  const trigger = $<HTMLButtonElement>('#assistant-background-music')
  const panel = $('#assistant-audio')
  const track = $('#assistant-audio-track')
  const toggle = $<HTMLButtonElement>('#assistant-audio-toggle')
  const mute = $<HTMLButtonElement>('#assistant-audio-mute')
  const stop = $('#assistant-audio-stop')
  const volume = $<HTMLInputElement>('#assistant-audio-volume')
  const words = { ended: t('已结束'), paused: t('已暂停'), playing: t('播放中') }

  anchorCommandPopover(trigger, panel, { align: 'end' })
  toggle.addEventListener('click', async () => {
    // A failed toggle becomes a feedback message inside guarded and doesn't throw, so the sync
    // below runs either way and the button shows the state that the sound is really in.
    await operations.guarded(() => audio.toggle())
    operations.sync(true)
  })
  mute.addEventListener('click', () => {
    audio.mute()
    operations.sync(true)
  })
  stop.addEventListener('click', () => {
    audio.stop()
    operations.sync(true)
  })
  volume.addEventListener('input', () => audio.volume(volume.valueAsNumber))

  function hide(): void {
    // Without a sound every draw ends up here; a hidden trigger means that all is put away
    // already, and the focus isn't touched again.
    if (trigger.hidden) return
    // Asked before the panel closes: once it is hidden, the focus has left it and the answer would
    // be lost.
    const hadFocus = panel.contains(document.activeElement)
    if (panel.matches(':popover-open')) panel.hidePopover()
    trigger.hidden = panel.hidden = true
    // The trigger is hidden as well, so the focus needs another place to go.
    if (hadFocus) $('#show-live').focus()
  }

  return {
    renderAudio() {
      const sound = audio.state()
      if (!sound?.id) return hide()
      const course = courseOf(sound)
      const name = `${t('背景音乐')} · ${words[course]}`
      const text = `${sound.title} · ${words[course]}`
      writeHidden(trigger, false)
      writeHidden(panel, false)
      trigger.dataset.state = course
      trigger.ariaLabel = name
      writeTitle(trigger, `${t('背景音乐')} · ${text}`)
      writeText(track, text)
      writeTitle(track, text)
      // Label and icon name what a press does, not the present state: a paused sound offers to
      // continue.
      writeText(toggle, sound.paused ? t('继续') : t('暂停'))
      changeIcon(toggle, sound.paused ? 'send' : 'pause')
      writeText(mute, sound.muted ? t('取消静音') : t('静音'))
      changeIcon(mute, sound.muted ? 'volumeOff' : 'volume')
      mute.ariaPressed = String(sound.muted)
      // While the slider has the focus its value is left alone, else a redraw could move it under
      // the operator's hand.
      if (document.activeElement !== volume) volume.valueAsNumber = sound.volume
    },
  }
}

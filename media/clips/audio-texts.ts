// What is written about the console's sound: the bar that every mode shows, and the panel of the media workspace.
import { t } from '../../common/i18n.ts'
import { $, actionIcon, writeHidden, writeIcon, writeText } from '../../common/ui-actions.ts'
import { isSilent } from './audio-player.ts'
import { fileInfo } from './row.ts'
import { audio, state } from './state.ts'

/** 62:05 for more than an hour. */
export function formatTime(seconds: number): string {
  // Rounded down before it is split, so that 59.9 gives 0:59 and never 0:60.
  const whole = Math.floor(seconds)
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`
}

/** A duration that is known and can be sought in. */
export const knownDuration = (medium: HTMLMediaElement | null | undefined): number =>
  medium && !medium.error && Number.isFinite(medium.duration) ? medium.duration : 0

/** A button that is an icon alone: its words are its name. */
function nameButton(button: HTMLElement, icon: string, text: string): void {
  writeIcon(button.querySelector<HTMLElement>('[data-icon]')!, icon)
  if (button.ariaLabel !== text) button.ariaLabel = button.title = text
}

/**
 * `label` is the text to translate for a button at rest; while sound plays, the pause text takes
 * its place.
 */
export function updatePlayButton(button: HTMLElement, playing: boolean, label: string): void {
  const text = t(playing ? '暂停' : label)
  const icon = playing ? 'pause' : 'send'
  if (button.classList.contains('icon-only')) nameButton(button, icon, text)
  else if (button.textContent !== text) {
    button.textContent = button.title = text
    // Setting `textContent` removes the button's children, an icon among them, so the icon has to
    // come after it.
    actionIcon(button, icon)
  }
}

/**
 * `ended` is asked first: a medium that has run to its end is paused as well and would read as
 * merely paused.
 */
function playbackText(audio: HTMLAudioElement): string {
  if (audio.ended) return t('播放结束')
  return audio.paused ? t('已暂停') : t('正在播放')
}

/**
 * Rounding hides the fractions of binary numbers: 0.29 * 100 is slightly less than 29 and still
 * gives 29%.
 */
const percent = ({ volume }: HTMLAudioElement) => `${Math.round(volume * 100)}%`

export function updateAudioBar(): void {
  const { element } = audio
  const entry = state.lists.audio?.items.find(item => item.id === audio.loadedId())
  // Hidden with nothing loaded, as no entry then matches, and for a sound resting at its very
  // start. One paused midway keeps its bar.
  writeHidden($('#audio-console-player'), !entry || (element.paused && element.currentTime === 0))
  if (!entry) return
  const title = $('#audio-console-title')
  writeText(title, entry.title)
  title.title = entry.title
  const loudness = element.muted ? t('已静音') : `${t('音量')} ${percent(element)}`
  writeText($('#audio-console-state'), `${playbackText(element)} · ${loudness}`)
  // A duration that isn't known counts as 0, so twelve seconds in, this reads 0:12 / 0:00.
  const place = `${formatTime(element.currentTime)} / ${formatTime(knownDuration(element))}`
  writeText($('#audio-console-time'), place)
  updatePlayButton($('#audio-console-play'), !element.paused, '播放')
}

/**
 * The first match wins, so the order matters. An error comes before loading, since a file that
 * failed may have no data either and would seem to load for ever. A selected entry that isn't the
 * loaded one counts as loading.
 */
function trackState(): [text: string, playback: string] {
  const { element } = audio
  if (element.error) return [t('无法播放，请重新选择重试'), 'error']
  if (state.selected?.id !== audio.loadedId() || element.readyState === 0) return [t('正在载入音频…'), 'loading']
  if (element.ended) return [t('播放结束'), 'ended']
  if (element.paused) return [element.currentTime > 0 ? t('已暂停') : t('已就绪，点击播放'), 'paused']
  return [isSilent(element) ? t('正在播放 · 已静音') : t('正在播放 · 声音从操作台输出'), 'playing']
}

export function updateTrackPanel(): void {
  const { element } = audio
  const isAudio = state.type === 'audio'
  const duration = knownDuration(element)
  // Without a selected sound these texts stay as they were; the buttons and the volume below are
  // updated in every case.
  if (isAudio && state.selected) {
    const [text, playback] = trackState()
    $('#audio-track').dataset.playback = playback
    writeText($('#audio-track-name'), state.selected.title)
    writeText($('#audio-track-state'), text)
    // The duration is that of the loaded file, so it is left out while another entry is selected.
    const length = state.selected.id === audio.loadedId() && duration ? formatTime(duration) : ''
    writeText($('#audio-track-meta'), [fileInfo(state.selected), length].filter(Boolean).join(' · '))
  }
  const isUsable = isAudio && duration > 0
  updatePlayButton($('#media-audio-play'), !element.paused, '后台播放')
  for (const id of ['#media-audio-play', '#media-audio-restart']) $<HTMLButtonElement>(id).disabled = !isUsable
  // The bar's mute button is kept up to date here too, not in `updateAudioBar`.
  for (const id of ['#media-audio-mute', '#audio-console-mute']) {
    const mute = $(id)
    mute.ariaPressed = String(element.muted)
    nameButton(mute, element.muted ? 'volumeOff' : 'volume', element.muted ? t('取消静音') : t('静音'))
  }
  const volume = $<HTMLInputElement>('#media-audio-volume')
  // Muting leaves the element's volume alone, so the slider keeps its place meanwhile.
  volume.value = String(element.volume)
  volume.ariaValueText = percent(element)
  writeText($('#media-audio-volume-value'), percent(element))
}

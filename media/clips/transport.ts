// The playback controls under the preview: play, seek, loop and volume, for the film on the preview or for the
// console's sound.
import { interfaceErrorMessage } from '../../common/i18n.ts'
import { $, writeText } from '../../common/ui-actions.ts'
import { formatTime, knownDuration, updateAudioBar, updatePlayButton, updateTrackPanel } from './audio-texts.ts'
import { select } from './selection.ts'
import { audio, currentItems, isOnAir, options, playerMoved, state } from './state.ts'
import { report, savePlayback } from './status.ts'
import { videoPosition } from './surface.ts'

/**
 * Wires the controls to the player and returns what the caller needs to redraw or mute them.
 * giveMedia must have run before, because the audio player and the options are read here at once,
 * and the controls must be in the page. Handlers don't redraw: they move a player or send a
 * command, and playerMoved marks the change in the shared state.
 */
export function createTransport() {
  const { element } = audio
  const progress = $<HTMLInputElement>('#media-progress')
  /** The pointer holds the slider, and nothing else moves it. */
  let isSeeking = false
  /** Where the slider was moved to, until the film is told. */
  let seekTarget: number | undefined
  /** The track that is to play as soon as its file is there. */
  let awaited: string | undefined

  // Looked up on each call, since every film brings its own video element; null while the preview
  // holds none.
  const medium = (): HTMLMediaElement | null =>
    state.type === 'audio' ? element : options.preview.querySelector('video')

  // The frame counts only if it belongs to the selected film. With neither a frame nor a selection
  // the ids match as undefined, and the result is still undefined.
  function knownState() {
    return state.type === 'video' && state.liveVideo?.mediaId === state.selected?.id ? state.liveVideo : undefined
  }

  function position(duration: number): number {
    // A film with a known frame is placed by the clock, as on the screens, and not by the
    // preview's player, which may lag.
    const known = knownState()
    return known ? videoPosition(known, duration) : (medium()?.currentTime ?? 0)
  }

  function updateProgress(duration: number): void {
    if (!isSeeking) {
      progress.disabled = duration === 0
      // The maximum goes first, because a range input cuts its value down to the maximum it has at
      // that moment.
      progress.max = String(duration)
      progress.value = String(Math.min(duration, position(duration)))
    }
    const value = Number(progress.value)
    // At 50 of 200 seconds the share is 25 %. A duration of 0 would divide by zero, so it gives 0.
    const share = duration ? Math.min(100, Math.max(0, (value / duration) * 100)) : 0
    progress.style.setProperty('--media-progress', `${share}%`)
    const text = `${formatTime(value)} / ${formatTime(duration)}`
    writeText($('#media-progress-time'), text)
    progress.ariaValueText = text
  }

  function updateVideoControls(duration: number): void {
    for (const id of ['#media-video-play', '#media-video-restart']) {
      $<HTMLButtonElement>(id).disabled = duration === 0
    }
    const known = knownState()
    // A film that has run out still has playing set in its frame. Its place then equals the
    // duration, and the button offers to play.
    const isPlaying = known?.playing === true && position(duration) < duration
    const isLive = state.selected !== undefined && isOnAir(state.selected.id)
    updatePlayButton($('#media-video-play'), isPlaying, isLive ? '继续上屏播放' : '播放预览')
  }

  function refresh(): void {
    const duration = knownDuration(medium())
    updateAudioBar()
    updateTrackPanel()
    updateProgress(duration)
    if (state.type === 'video') updateVideoControls(duration)
    const cannotSeek = !state.selected || !duration || state.isBusy
    for (const id of ['#media-seek-back', '#media-seek-forward']) $<HTMLButtonElement>(id).disabled = cannotSeek
    $<HTMLButtonElement>('#media-audio-prev').disabled = !neighbour(-1)
    $<HTMLButtonElement>('#media-audio-next').disabled = !neighbour(1)
  }

  function seek(seconds: number): void {
    // A film is moved by command, so that the screens can follow; the sound belongs to this window
    // and is set directly.
    if (state.type === 'video') {
      options.videoCommand('seek', seconds)
      return
    }
    element.currentTime = seconds
    playerMoved()
  }

  function seekBy(button: HTMLElement): void {
    const duration = knownDuration(medium())
    if (!duration) return
    // Kept between the start and the end: a step of -10 at 4 seconds leads to 0, not to -6.
    seek(Math.min(duration, Math.max(0, position(duration) + Number(button.dataset.mediaSeek))))
  }

  /** In the whole list, whatever the search shows. */
  function neighbour(direction: 1 | -1) {
    if (state.type !== 'audio' || state.isBusy) return undefined
    const items = currentItems()
    const place = items.findIndex(item => item.id === state.selected?.id)
    // Without the check a missing selection, at -1, would have the first entry as its next one.
    // Past either end the index finds nothing, so the list does not wrap around.
    return place < 0 ? undefined : items[place + direction]
  }

  async function play(): Promise<void> {
    await audio.play().catch(error => report(interfaceErrorMessage(error)))
  }

  async function stepAudioTrack(direction: 1 | -1): Promise<void> {
    const next = neighbour(direction)
    if (!next) return
    // A track still loading is silent but counts as playing if it was to play. Pressing next twice
    // while A plays makes B awaited, then C; the first call finds C awaited and gives up, and the
    // second plays C.
    const wasPlaying = audio.isPlaying() || (awaited !== undefined && awaited === state.selected?.id)
    awaited = wasPlaying ? next.id : undefined
    // Begun before the file is read, so that the answer asked for below covers the whole time of
    // loading.
    const wasSilenced = audio.watchSilence()
    await select(next)
    if (!wasPlaying || awaited !== next.id) return
    awaited = undefined
    // select also settles when loading has failed or another entry was chosen, so both ids are
    // compared before anything sounds.
    if (!wasSilenced() && audio.loadedId() === next.id && state.selected?.id === next.id) await play()
  }

  async function toggleAudio(): Promise<void> {
    if (!audio.loadedId()) return
    // No playerMoved is needed here, as the play and pause events registered below report it.
    if (element.paused) await play()
    else element.pause()
  }

  function toggleAudioMute(): void {
    element.muted = !element.muted
    // Muting and volume raise none of the events registered below, so their handlers report the
    // change themselves.
    playerMoved()
    savePlayback()
  }

  const onClick = (id: string, press: (button: HTMLElement) => unknown) => {
    const button = $(`#${id}`)
    button.addEventListener('click', () => press(button))
  }
  onClick('media-video-play', () => options.videoCommand('toggle'))
  onClick('media-video-restart', () => options.videoCommand('seek', 0))
  onClick('media-seek-back', seekBy)
  onClick('media-seek-forward', seekBy)
  onClick('media-audio-play', toggleAudio)
  onClick('audio-console-play', toggleAudio)
  onClick('media-audio-mute', toggleAudioMute)
  onClick('audio-console-mute', toggleAudioMute)
  onClick('media-audio-prev', () => stepAudioTrack(-1))
  onClick('media-audio-next', () => stepAudioTrack(1))
  onClick('media-audio-restart', () => {
    element.pause()
    element.currentTime = 0
    playerMoved()
  })
  onClick('audio-console-open', options.openAudio)
  onClick('audio-console-stop', () => {
    element.pause()
    if (audio.loadedId()) element.currentTime = 0
    playerMoved()
    // The bar hides now, and its buttons with it.
    document.querySelector<HTMLElement>('#console-navigation-items [aria-pressed="true"]')?.focus({
      preventScroll: true,
    })
  })

  const videoLoop = $<HTMLInputElement>('#media-video-loop')
  videoLoop.addEventListener('change', () => {
    // Set before saving, because the saved settings take the film's loop from the state.
    state.repeatVideo = videoLoop.checked
    savePlayback()
    options.videoCommand('loop', state.repeatVideo)
  })
  const audioLoop = $<HTMLInputElement>('#media-audio-loop')
  audioLoop.checked = element.loop
  audioLoop.addEventListener('change', () => {
    element.loop = audioLoop.checked
    savePlayback()
  })
  const volume = $<HTMLInputElement>('#media-audio-volume')
  volume.addEventListener('input', () => {
    element.volume = Number(volume.value)
    playerMoved()
    savePlayback()
  })

  // On air each step of a drag is a new frame for all screens: one for each picture is enough, the last one counts.
  progress.addEventListener('input', () => {
    // Moves to 10, 11 and 12 within one picture ask for one callback, and it seeks to 12. The
    // target is cleared there, so the next move asks again.
    const isWaiting = seekTarget !== undefined
    seekTarget = Number(progress.value)
    if (isWaiting) return
    requestAnimationFrame(() => {
      const target = seekTarget ?? 0
      seekTarget = undefined
      seek(target)
    })
  })
  progress.addEventListener('pointerdown', () => {
    isSeeking = true
  })
  // Heard on the window, because the pointer may be let go outside the slider. Other releases are
  // ignored; after a drag playerMoved lets the slider follow the player again.
  const release = () => {
    if (!isSeeking) return
    isSeeking = false
    playerMoved()
  }
  window.addEventListener('pointerup', release)
  window.addEventListener('pointercancel', release)

  // These events do not bubble, so the preview can hear those of the video inside it only while
  // they are captured on the way down.
  const events = ['loadedmetadata', 'durationchange', 'timeupdate', 'play', 'pause', 'ended', 'emptied']
  for (const event of events) {
    element.addEventListener(event, playerMoved)
    // The picture is exchanged with every film, so the stage listens for it.
    options.preview.addEventListener(event, playerMoved, { capture: true })
  }

  return { refresh, toggleAudioMute }
}

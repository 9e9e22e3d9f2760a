// Creates the workspaces of the content areas and hands them what they need from the console.
import { setupLiveAssistant } from '../assistant/live-assistant.ts'
import { $, renderIcon, setFeedback, showFeedback } from '../common/ui-actions.ts'
import { createHymnLiveControls } from '../hymns/hymn-live.ts'
import { createHymnWorkspace } from '../hymns/hymns.ts'
import { createCountdownSound, createCountdownWorkspace } from '../media/countdown.ts'
import { createMediaWorkspace } from '../media/media.ts'
import { createPresentationControls } from '../presentations/presentations.ts'
import { setMode } from './modes.ts'
import { operations } from './operations.ts'
import { assistantOutput } from './output-controls.ts'
import { checkReadinessItem, checkScorePages } from './readiness.ts'
import { type ConsoleMode, isProjectorOpen, outputBusy, shell } from './shell-state.ts'

/** A workspace that reports a change moves the preview only while its own mode is shown. */
const renderPreviewIn = (mode: ConsoleMode) => {
  if (shell.mode === mode) operations.renderPreview()
}

/** The console's own players, whose sound would mix with the music of a countdown. */
const audioPlayers = '#media-audio-play, #audio-console-play'

/** Puts the song being previewed into the assistant's flow; its screen is chosen there anew. */
export async function addHymnToFlow(destination: unknown): Promise<void> {
  const song = shell.hymnLive?.decorate(shell.hymnWorkspace?.current())
  if (!song || !shell.liveAssistant) return
  const { lyricPage: _page, lyricTitlePage: _titlePage, ...state } = song
  await shell.liveAssistant.addHymn({ kind: 'hymn', title: song.title, state }, destination)
  if (shell.monitorSettings.collapsed) operations.setMonitorCollapsed(false)
}

export function createHymns(loadScore: Parameters<typeof createHymnWorkspace>[0]['loadScore']): void {
  shell.hymnWorkspace = createHymnWorkspace({
    loadScore,
    addHymn: addHymnToFlow,
    onChange: () => renderPreviewIn('hymns'),
    onFeedback(message) {
      if (shell.mode === 'hymns') setFeedback(message)
    },
  })
  shell.hymnLive = createHymnLiveControls({
    getBase: () => shell.hymnWorkspace?.current(),
    getLive: () => shell.live,
    active: () => shell.mode === 'hymns',
    change: () => operations.renderPreview(),
    send: () => operations.push(),
    canSend: () => !$<HTMLButtonElement>('#push').disabled,
    busy: outputBusy,
  })
}

export function createPresentations(): void {
  shell.presentation = createPresentationControls({
    onBoothVisibility: visible => operations.syncBoothLayout(visible),
  })
}

export function createMedia(): void {
  shell.mediaWorkspace = createMediaWorkspace({
    renderIcon,
    change({ preservePlayback = false } = {}) {
      const { preview, mediaWorkspace } = shell
      const title = mediaWorkspace?.current()?.title
      if (!preservePlayback) preview.video = undefined
      else if (preview.video && title !== undefined) preview.video = { ...preview.video, title }
      renderPreviewIn('media')
    },
    videoCommand: (action, value) => operations.controlVideo(action, value),
    preview: $('#preview'),
    protectedVideo: () => (shell.live?.kind === 'video' ? shell.live.mediaId : undefined),
    isOnAir: id => shell.live?.kind === 'video' && shell.live.mediaId === id && isProjectorOpen(),
    openAudio() {
      setMode('media')
      shell.mediaWorkspace?.focusAudio()
    },
  })
  shell.countdownWorkspace = createCountdownWorkspace({
    change: () => renderPreviewIn('countdown'),
    getLive: () => shell.live,
  })
  shell.countdownSound = createCountdownSound(message => {
    showFeedback($('#countdown-music-feedback'), message)
  })
  // Captured, so that the countdown's music has stopped before the other sound begins.
  document.addEventListener(
    'click',
    ({ target }) => {
      if (target instanceof Element && target.closest(audioPlayers)) shell.countdownSound?.stop()
    },
    true,
  )
}

export function createAssistant(): void {
  shell.liveAssistant = setupLiveAssistant({
    ...assistantOutput,
    container: $('#workbench-panels'),
    checkItem: checkReadinessItem,
    checkScorePages,
    pushPreview: () => operations.push(),
    searchPassages() {
      setMode('bible')
      if ($('#console-content').inert) operations.setMonitorCollapsed(true)
      const search = $<HTMLInputElement>('#search')
      search.focus()
      search.select()
    },
  })
}

// Creates the workspaces of the content areas and hands them what they need from the console.
import { setupLiveAssistant } from '../assistant/live-assistant.ts'
import { $, renderIcon, setFeedback, showFeedback } from '../common/ui-actions.ts'
import { createHymnLiveControls } from '../hymns/hymn-live.ts'
import { createHymnWorkspace } from '../hymns/hymns.ts'
import { createCountdownSound, createCountdownWorkspace } from '../media/countdown.ts'
import { createMediaWorkspace } from '../media/media.ts'
import { followOutput, type OutputFollower } from '../output/changes.ts'
import { frameOnAir, isFullyConfirmed, showsContent } from '../output/delivery.ts'
import { inspectOutputReadiness, runOutputCheck, stopOutputTest } from '../output/output-check.ts'
import { openProjectionSettings } from '../output/projection-settings.ts'
import { screens } from '../output/screens.ts'
import { outputState } from '../output/state.ts'
import { createPresentationControls } from '../presentations/console.ts'
import { keepSermonScroll, setupScripture } from '../scripture/console.ts'
import { renderConnection, renderLiveStatus } from './live-status.ts'
import { controlVideo } from './modes/media.ts'
import { scripturePreviewState, updatePreview } from './modes/scripture.ts'
import { setMode } from './modes.ts'
import { showLiveSelection } from './preview/follow.ts'
import { matchesLive, updatePushAvailability } from './preview/status.ts'
import { renderPreview } from './preview.ts'
import { push } from './push.ts'
import { checkReadinessItem, checkScorePages } from './readiness.ts'
import { recentEntries, rememberQueue, rememberRecent, renderRecent } from './recent.ts'
import { tieRedraws } from './redraw.ts'
import { allowSearch, clearSearch } from './search-box.ts'
import { type ConsoleMode, shell } from './shell-state.ts'
import { setMonitorCollapsed, syncBoothLayout } from './workbench.ts'

/** A workspace that reports a change moves the preview only while its own mode is shown. */
const renderPreviewIn = (mode: ConsoleMode) => {
  if (shell.mode === mode) renderPreview()
}

/** The console's own players, whose sound would mix with the music of a countdown. */
const audioPlayers = '#media-audio-play, #audio-console-play'

/** What the console redraws when something has changed on the output. */
const outputFollower: OutputFollower = {
  frameChanged(replaced) {
    if (replaced && outputState.live) keepSermonScroll(replaced, outputState.live)
    renderPreview()
  },
  statusChanged() {
    updatePushAvailability()
    renderConnection()
  },
  lockChanged() {
    updatePushAvailability()
    shell.hymnLive?.sync()
    shell.hymnLive?.syncProjection()
    shell.liveAssistant?.sync(true)
    renderLiveStatus()
  },
  sessionChanged(change) {
    const { presentation } = shell
    if (change === 'recovered') {
      if (shell.mode === 'presentation') presentation?.enter()
      return
    }
    presentation?.resetScene()
    if (change === 'closed') presentation?.leave()
  },
  windowsShown: () => shell.presentation?.nativeStopped(),
}

/** Ties the preview to the modes that it is built from, and to the output. */
export function connectOutput(): void {
  tieRedraws({
    preview: renderPreview,
    status() {
      updatePushAvailability()
      renderLiveStatus()
    },
  })
  followOutput(outputFollower)
}

export function createScripture(): void {
  setupScripture({
    screens,
    isShown: () => shell.mode === 'bible',
    preview: updatePreview,
    redraw: () => renderPreview(),
    previewState: scripturePreviewState,
    showsLive: matchesLive,
    showLive: showLiveSelection,
    clearSearch,
    editionLoaded() {
      allowSearch()
      if (outputState.live && !recentEntries().length) rememberRecent(outputState.live)
      renderRecent()
    },
    rememberQueue,
    silence() {
      shell.mediaWorkspace?.pauseAudio()
      shell.countdownSound?.stop()
    },
  })
}

/** Puts the song being previewed into the assistant's flow; its screen is chosen there anew. */
export async function addHymnToFlow(destination: unknown): Promise<void> {
  const song = shell.hymnLive?.decorate(shell.hymnWorkspace?.current())
  if (!song || !shell.liveAssistant) return
  const { lyricPage: _page, lyricTitlePage: _titlePage, ...state } = song
  await shell.liveAssistant.addHymn({ kind: 'hymn', title: song.title, state }, destination)
  if (shell.monitorSettings.collapsed) setMonitorCollapsed(false)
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
    screens,
    active: () => shell.mode === 'hymns',
    change: () => renderPreview(),
    send: () => void push(),
    canSend: () => !$<HTMLButtonElement>('#push').disabled,
  })
}

export function createPresentations(): void {
  shell.presentation = createPresentationControls({
    screens,
    onBoothVisibility: visible => syncBoothLayout(visible),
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
    videoCommand: (action, value) => controlVideo(action, value),
    preview: $('#preview'),
    screens,
    openAudio() {
      setMode('media')
      shell.mediaWorkspace?.focusAudio()
    },
  })
  shell.countdownWorkspace = createCountdownWorkspace({
    change: () => renderPreviewIn('countdown'),
    screens,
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
    screens,
    onAir: frameOnAir,
    showsContent,
    isFullyConfirmed,
    inspect: inspectOutputReadiness,
    test: runOutputCheck,
    stopTest: stopOutputTest,
    chooseDisplay: openProjectionSettings,
    revision() {
      const { selection, targetIds, roles } = outputState.desktopState
      return JSON.stringify([selection, targetIds, roles])
    },
    container: $('#workbench-panels'),
    checkItem: checkReadinessItem,
    checkScorePages,
    pushPreview: () => void push(),
    searchPassages() {
      setMode('bible')
      if ($('#console-content').inert) setMonitorCollapsed(true)
      const search = $<HTMLInputElement>('#search')
      search.focus()
      search.select()
    },
  })
}

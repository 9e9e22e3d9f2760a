// What the hymn library and the live controls of a song are given.

import { $, anchorCommandPopover, setFeedback } from '../../common/ui-actions.ts'
import { enhanceTextColor, renderHymnLibraryMenu } from '../../common/widgets/index.ts'
import { createHymnLiveControls } from '../../hymns/hymn-live.ts'
import { createHymnWorkspace } from '../../hymns/library.ts'
import { screens } from '../../output/screens.ts'
import { loadScore } from '../../stage/stage.ts'
import { hymnIsLive } from '../modes/hymns.ts'
import { canPush, push } from '../push.ts'
import { consoleState } from '../state.ts'
import { setMonitorCollapsed } from '../workbench.ts'

/** Puts the song being previewed into the assistant's flow; its screen is chosen there anew. */
export async function addHymnToFlow(destination: unknown): Promise<void> {
  // Without a song in the preview nothing is added, and the monitor stays as it is.
  const song = consoleState.hymnLive.decorate(consoleState.hymnWorkspace.current())
  if (!song) return
  // The rest is a new object, so the previewed song keeps its own lyric page.
  const { lyricPage: _page, lyricTitlePage: _titlePage, ...state } = song
  await consoleState.liveAssistant.addHymn({ kind: 'hymn', title: song.title, state }, destination)
  // Reached only after the song has been added: if that fails, the error goes to the caller and a
  // collapsed monitor stays collapsed.
  if (consoleState.monitorSettings.collapsed) setMonitorCollapsed(false)
}

/**
 * The workspace is created before the live controls, yet its addHymn needs both. That works
 * because addHymnToFlow reads them from the console state when it is called, not here.
 */
export function createHymns(): void {
  renderHymnLibraryMenu($('#hymn-library-more'), $('#import-hymns'), $('.hymn-template-link'))
  anchorCommandPopover($('#hymn-filter-toggle'), $('#hymn-filter-panel'), { align: 'end' })
  consoleState.hymnWorkspace = createHymnWorkspace({
    loadScore,
    addHymn: addHymnToFlow,
    // Messages that arrive while another mode is open are dropped, not kept for later.
    onFeedback(...feedback) {
      if (consoleState.mode === 'hymns') setFeedback(...feedback)
    },
  })
  consoleState.hymnLive = createHymnLiveControls({
    // Asked anew at each call, so the controls start from the song that is current then.
    getBase: () => consoleState.hymnWorkspace.current(),
    screens,
    active: () => consoleState.mode === 'hymns',
    isLive: hymnIsLive,
    send: push,
    canSend: canPush,
    enhanceTextColor,
  })
}

// The console's five content modes: what each one shows, and the switch between them.
import { t } from '../common/i18n.ts'
import { localState, readLocal, saveLater } from '../common/storage.ts'
import { $, renderIcon } from '../common/ui-actions.ts'
import { operations } from './operations.ts'
import { showSearchOf } from './search-box.ts'
import { type ConsoleMode, consoleModes, shell } from './shell-state.ts'

/**
 * saveMode writes this entry as JSON and savedMode reads it on the next run. Under another key the
 * stored choice would stay unread and the console would start in presentation.
 */
const modeKey = 'hanxing-console-mode-v1'

/** Their library fills the content, and the search box rests. */
const playbackModes: ReadonlySet<ConsoleMode> = new Set(['presentation', 'media', 'countdown'])

const modeIcons: Record<ConsoleMode, string> = {
  bible: 'book',
  hymns: 'audio',
  presentation: 'slides',
  media: 'video',
  countdown: 'timer',
}

/** Which mode shows a pane; the other modes hide it. */
const modePanes: Readonly<Record<string, ConsoleMode>> = {
  'library-content': 'bible',
  'reading-content': 'bible',
  'passage-queue': 'bible',
  'hymn-library': 'hymns',
  'hymn-reading': 'hymns',
  'presentation-library': 'presentation',
  'media-library': 'media',
  'media-controls': 'media',
  'countdown-library': 'countdown',
}

export const modeButton = (mode: ConsoleMode) => $<HTMLButtonElement>(`#mode-${mode}`)

/**
 * Goes through all the modes instead of only the new one, so the marks of the mode just left come
 * off without anyone saying which it was.
 */
function showPanes(mode: ConsoleMode): void {
  for (const each of consoleModes) {
    // Bible has no class of its own: it is the state in which the other modes' classes are all
    // off.
    if (each !== 'bible') document.body.classList.toggle(`${each}-mode`, each === mode)
    modeButton(each).ariaPressed = String(each === mode)
  }
  for (const [id, owner] of Object.entries(modePanes)) $(`#${id}`).hidden = owner !== mode
  // Not listed in modePanes, because being in presentation mode is not enough: the native control
  // has to be there as well.
  $('#native-presentation').hidden = mode !== 'presentation' || !window.presentationControl.native
}

function readingTitle(mode: ConsoleMode): string {
  if (playbackModes.has(mode)) return t('播放控制')
  return mode === 'hymns' ? t('选择诗歌') : t('选择经文')
}

/**
 * Without a count the old text of #book-count stays, as when the hymns are opened.
 */
function titleLibrary(title: string, count?: string): void {
  $('#library-title').textContent = title
  if (count !== undefined) $('#book-count').textContent = count
}

/** Answers whether the workspace has drawn the preview itself. */
function openWorkspace(mode: ConsoleMode): boolean {
  switch (mode) {
    case 'hymns':
      titleLibrary(t('诗歌目录'))
      shell.hymnWorkspace?.search('')
      shell.hymnWorkspace?.open()
      return false
    case 'media':
      titleLibrary(t('媒体'), t('本机'))
      shell.mediaWorkspace?.open()
      return false
    case 'presentation':
      titleLibrary(t('文档库'), 'PPT')
      shell.presentation?.enter()
      return false
    case 'countdown':
      titleLibrary(t('倒计时任务'), t('本机'))
      shell.countdownWorkspace?.open()
      return false
    case 'bible':
      return openScripture()
  }
}

/**
 * Answers true when a passage was restored or opened here, and setMode then leaves out its own
 * renderPreview.
 */
function openScripture(): boolean {
  $('#selection-count').textContent = '—'
  // Verses are there but none is chosen: the earlier selection is tried first, and the initial
  // passage opens only if that fails. Without verses only the library is drawn and the answer is
  // false.
  if (!shell.selection && shell.verses.length) {
    if (!operations.restoreScriptureSelection()) operations.openInitialScripture()
    return true
  }
  operations.renderLibrary()
  if (shell.selection) operations.renderReading()
  return false
}

function saveMode(): void {
  try {
    // Reads shell.mode when it runs, not when the saving was asked for, so a late save stores the
    // mode that holds by then.
    localState.setItem(modeKey, JSON.stringify(shell.mode))
  } catch {
    // The mode holds for this page.
  }
}

export function setMode(next: ConsoleMode): void {
  shell.liveAssistant?.closeFlowWorkspace(false)
  // Choosing the current mode again redraws nothing; only a presentation is entered once more.
  if (next === shell.mode) {
    if (next === 'presentation') shell.presentation?.enter()
    return
  }
  operations.setPreviewDeliveryFeedback()
  // Comes before openWorkspace, whose presentation case calls enter(); the other way round, the
  // presentation just entered would be left at once.
  shell.presentation?.leave()
  shell.mode = next
  saveLater(saveMode)
  if (next === 'presentation' && document.body.classList.contains('preview-view-open')) {
    operations.setMonitorCollapsed(true)
  }
  showPanes(next)
  renderIcon($('#library-icon'), modeIcons[next])
  $('#reading-title').textContent = readingTitle(next)
  showSearchOf(next)
  if (!openWorkspace(next)) operations.renderPreview()
}

/** The mode of the last run. */
export function savedMode(): ConsoleMode {
  const saved = readLocal<unknown>(modeKey, undefined)
  // Only a name found in consoleModes is taken over, so a missing or unknown entry gives
  // presentation.
  return consoleModes.find(mode => mode === saved) ?? 'presentation'
}

// The media workspace: the library pane with its two lists, and what is chosen in it.
import { holdLanguageWhile, interfaceErrorMessage, t } from '../../common/i18n.ts'
import { change, drawNow, drawn, whenChanged } from '../../common/signals.ts'
import { $, button, element, setupSearchKeys, writeHidden, writeIcon, writeText } from '../../common/ui-actions.ts'
import type { MediaType } from '../records.ts'
import { createConsoleAudio, readPlaybackSettings } from './audio-player.ts'
import { createBackground } from './background.ts'
import { importFiles, restoreFocus } from './list-update.ts'
import { acceptedFiles, loadDefaultLists } from './lists.ts'
import { closeRemoval, setupPanels } from './panels.ts'
import { drawRows, isFiltered, matchingItems, refreshRows, setupRows } from './rows.ts'
import { playingItem, readSelection, remember, rememberedItem, select } from './selection.ts'
import { currentItems, giveMedia, playerMoved, searchFor, state } from './state.ts'
import { report } from './status.ts'
import type { MediaWorkspace, MediaWorkspaceOptions } from './surroundings.ts'
import { createTransport } from './transport.ts'

/** The texts of the two types, side by side. */
const words = {
  audio: {
    list: '音频文件',
    add: '导入音频',
    addFiles: '导入音频文件',
    choose: ['选择音频', '从左侧列表选择文件，即可开始播放。'],
    none: ['还没有导入音频', '导入音频后，即可在控制台播放。'],
  },
  video: {
    list: '视频文件',
    add: '导入视频',
    addFiles: '导入视频文件',
    choose: ['选择视频', '从左侧列表选择文件，即可预览视频。'],
    none: ['还没有导入视频', '导入视频后，先预览，再投到大屏。'],
  },
} as const

/**
 * Title first, then description, the same order as the choose and none texts, so that
 * drawEmptyState can treat all three alike.
 */
const unreadable = ['无法读取媒体列表', '请重新加载。原文件和正在播放的内容不受影响。'] as const

/**
 * The keys become the option values and end up in state.purpose. 'all' stands for no filter and is
 * also set by the clear and locate buttons.
 */
const musicFilters = { all: '全部音乐', background: '背景音乐', accompaniment: '伴奏', uncategorized: '未分类' }

/** The controls that stand between those of the markup. */
function addControls(): { retry: HTMLButtonElement; clear: HTMLButtonElement; purpose: HTMLSelectElement } {
  // The click handlers are empty here; createMediaWorkspace adds the real ones once it has the
  // functions they call.
  const retry = button(t('重新加载媒体'), () => {}, 'button outline')
  retry.id = 'media-list-retry'
  const clear = button(t('清除搜索和用途筛选'), () => {}, 'button outline')
  clear.id = 'media-empty-clear'
  retry.hidden = true
  $('#media-status').after(retry)
  $('#media-search-empty').append(clear)
  const purpose = element('select')
  purpose.id = 'media-audio-category'
  purpose.ariaLabel = t('筛选音乐用途')
  for (const [value, label] of Object.entries(musicFilters)) purpose.append(new Option(t(label), value))
  $('#media-search-tools').after(purpose)
  return { retry, clear, purpose }
}

/**
 * Call this once, as it adds controls with fixed ids and listeners to the page. The saved
 * selection enters the state before the first drawing, but no list is read until open or
 * refreshLibrary is called.
 */
export function createMediaWorkspace(options: MediaWorkspaceOptions): MediaWorkspace {
  const { retry, clear, purpose } = addControls()
  const search = $<HTMLInputElement>('#media-search')
  const files = $<HTMLInputElement>('#media-files')
  const saved = readSelection()
  const audio = createConsoleAudio()
  giveMedia(options, audio)
  // Each type remembers its own entry, so switching between audio and video finds the last choice
  // of either.
  change(state, {
    type: saved.type,
    remembered: { audio: saved.audio, video: saved.video },
    repeatVideo: readPlaybackSettings().videoLoop,
  })
  setupRows()
  const transport = createTransport()
  const background = createBackground()

  function showType(type: MediaType): void {
    // The entry of the other type is nothing that could be kept.
    change(state, { type, selected: undefined })
    report('')
    // rememberedItem takes no argument, so the new type has to be in the state before it is asked.
    void select(rememberedItem())
  }

  function drawEmptyState(hasItems: boolean): void {
    const { type, listFailed, selected } = state
    // A failed reading comes first, whatever the list holds. Otherwise a filled list asks for a
    // choice, and an empty one for an import.
    const texts = listFailed ? unreadable : hasItems ? words[type].choose : words[type].none
    const empty = $('#media-empty-state')
    // A list to choose from is told of where the choice will stand.
    const column = $(hasItems ? '#media-controls' : '#media-library')
    // Moved only when it stands in the wrong column: appending it again at every drawing would
    // take the focus from the button inside.
    if (empty.parentElement !== column) column.append(empty)
    writeHidden(empty, selected !== undefined)
    writeIcon($('#media-empty-icon'), type === 'audio' ? 'audio' : 'screen')
    writeText($('#media-empty-title'), t(texts[0]))
    writeText($('#media-empty-description'), t(texts[1]))
    const add = $<HTMLButtonElement>('#media-empty-import')
    writeText(add, t(words[type].addFiles))
    writeHidden(add, hasItems || listFailed)
    // Until the list of this type is loaded there is nothing an import could be added to.
    add.disabled = state.isBusy || !state.lists[type]
  }

  function drawTools(total: number, matches: number): void {
    const { type, isBusy, selected } = state
    const isAudio = type === 'audio'
    const hasItems = total > 0
    for (const each of ['audio', 'video'] as const) {
      const choice = $<HTMLButtonElement>(`#media-${each}`)
      choice.ariaPressed = String(each === type)
      choice.disabled = isBusy
    }
    writeText($('#media-list-title'), t(words[type].list))
    writeHidden(purpose, !isAudio || !hasItems)
    for (const tools of ['#media-search-tools', '#media-list-tools', '#media-toolbar']) writeHidden($(tools), !hasItems)
    // The selection can be an entry that the list does not hold, as after selectVideo with an
    // unknown id. There is then no row to find or rename.
    const isListed = selected !== undefined && currentItems().some(item => item.id === selected.id)
    for (const id of ['#media-locate-current', '#media-rename']) {
      $<HTMLButtonElement>(id).disabled = isBusy || !isListed
    }
    for (const id of ['#media-rename-input', '#media-rename-save', '#media-rename-cancel']) {
      $<HTMLButtonElement>(id).disabled = isBusy
    }
    writeHidden($('#media-search-clear'), !state.queries[type])
    // Shown when a filled list has no match, such as 0 of 5. An empty list has its own text in
    // drawEmptyState.
    writeHidden($('#media-search-empty'), !hasItems || matches > 0)
    const hasPurpose = isAudio && state.purpose !== 'all'
    const hint = hasPurpose
      ? t('没有匹配的音乐，请更换关键词或音乐用途。')
      : t('没有匹配的文件，请更换关键词或清除搜索。')
    writeText($('#media-search-empty > p'), hint)
    // With a filter that leaves 2 of 5 entries this reads "2 / 5 份", without one "5 份".
    writeText($('#media-count'), t('{0} 份', [isFiltered() ? `${matches} / ${total}` : total]))
    const add = $<HTMLButtonElement>('#media-add')
    writeText(add, t(words[type].add))
    add.disabled = isBusy || !state.lists[type]
    files.accept = acceptedFiles(type)
    files.ariaLabel = t(words[type].addFiles)
  }

  function draw(): void {
    const { type, selected, queries } = state
    // While the operator types, field and state already agree and the field is left alone. They
    // differ after a change of type or when the search is cleared from elsewhere.
    if (search.value !== queries[type]) search.value = queries[type]
    if (purpose.value !== state.purpose) purpose.value = state.purpose
    const total = currentItems().length
    drawTools(total, matchingItems().length)
    drawEmptyState(total > 0)
    drawRows()
    const isAudio = type === 'audio'
    writeHidden($('#audio-track'), !isAudio || !selected)
    writeHidden($('#media-audio-controls'), !isAudio || !selected)
    writeHidden($('#media-video-controls'), isAudio || !selected)
    writeHidden($('#media-scrubber'), !selected)
    writeHidden(retry, !state.listFailed)
    $('#media-controls').dataset.type = type
  }

  /** Badges, texts and sliders go along with the players and the screens. */
  function drawPlayback(): void {
    // The value itself is not used. Reading it ties this drawing to state.moves, so that it runs
    // again when a player has moved.
    void state.moves
    refreshRows()
    transport.refresh()
  }

  // The reading under way or finished, shared by all calls of open. It is empty before the first
  // call and after a failure.
  let loading: Promise<void> | undefined

  async function load(): Promise<void> {
    try {
      await refreshLibrary()
    } catch (error) {
      // Lets the next open try again. refreshLibrary is awaited, so this runs after open has
      // stored the promise and cannot be overwritten by it.
      loading = undefined
      state.listFailed = true
      report(interfaceErrorMessage(error))
      return
    }
    report('')
    const item = rememberedItem()
    // A choice made while the lists were loading is kept; the remembered entry just fills the gap.
    if (item && !state.selected) void select(item)
  }

  const open = (): Promise<void> => {
    loading ??= load()
    return loading
  }

  async function refreshLibrary(): Promise<void> {
    // The lists are awaited before the change, so a failure leaves the old ones in place and goes
    // to the caller. load turns it into a message.
    change(state, { lists: await loadDefaultLists(), listFailed: false })
  }

  audio.element.addEventListener('error', () => {
    // Without a loaded id the error belongs to no track, and there is nothing to tell the
    // operator.
    if (!audio.loadedId()) return
    report(t('无法播放音频，请检查文件格式，或重新点击该文件重试。'), 'error')
    playerMoved()
  })
  for (const type of ['audio', 'video'] as const) {
    $(`#media-${type}`).addEventListener('click', () => {
      // A click on the type already shown must not run showType, which would drop the selection
      // and choose again.
      if (state.type !== type) showType(type)
    })
  }
  files.addEventListener('change', () => void importFiles(files))
  holdLanguageWhile(() => state.isBusy)
  $('#media-empty-import').addEventListener('click', () => files.click())
  search.addEventListener('input', () => searchFor(search.value))
  setupSearchKeys(search)
  $('#media-search-clear').addEventListener('click', () => {
    searchFor('')
    search.focus()
  })
  purpose.addEventListener('change', () => {
    state.purpose = purpose.value
  })
  clear.addEventListener('click', () => {
    state.purpose = 'all'
    searchFor('')
    search.focus({ preventScroll: true })
  })
  $('#media-locate-current').addEventListener('click', () => {
    if (!state.selected) return
    if (state.type === 'audio') state.purpose = 'all'
    searchFor('')
    // Search and purpose may have hidden the row. They are lifted first and drawn at once, or the
    // lookup below would not find it.
    drawNow()
    const row = document.querySelector<HTMLElement>('#media-items [aria-current="true"]')
    row?.scrollIntoView({ block: 'nearest' })
    row?.focus({ preventScroll: true })
  })
  retry.addEventListener('click', async () => {
    retry.disabled = true
    // A failed reading does not throw here, because load handles it, so the button is enabled
    // again in either case.
    await open()
    retry.disabled = false
    // The drawing hides the button after a success, and must be done before restoreFocus decides
    // where the keyboard goes.
    drawNow()
    restoreFocus(retry)
  })
  $<HTMLInputElement>('#media-video-loop').checked = state.repeatVideo
  setupPanels()
  drawn(draw)
  drawn(drawPlayback)
  // The service may begin another track at any time, also while the room is open.
  whenChanged(
    () => playingItem()?.id,
    () => {
      // Nothing is playing after a stop, and the selection then stays as it was.
      const playing = playingItem()
      if (playing) void select(playing)
    },
  )
  // A search in an empty list would hide what comes into it.
  whenChanged(
    () => currentItems().length > 0,
    hasItems => {
      if (!hasItems) searchFor('')
    },
  )

  return {
    open,
    refreshLibrary,
    current() {
      const { type, selected, repeatVideo } = state
      if (type !== 'video' || !selected) return undefined
      return { kind: 'video', mediaId: selected.id, title: selected.title, loop: repeatVideo }
    },
    selection: () => ({ type: state.type, item: state.selected }),
    selectVideo({ mediaId, title }) {
      state.type = 'video'
      // The entry of the list is preferred, for its current title. If the list is not loaded or
      // lacks it, id and title of the caller serve instead.
      remember(currentItems().find(item => item.id === mediaId) ?? { id: mediaId, title })
    },
    focusAudio() {
      const item = state.lists.audio?.items.find(({ id }) => id === audio.loadedId())
      if (!item) return
      closeRemoval()
      state.type = 'audio'
      remember(item)
      // The controls may still be hidden, and a hidden button takes no focus, so they are drawn
      // first.
      drawNow()
      $('#media-audio-play').focus({ preventScroll: true })
    },
    sync(live) {
      state.liveVideo = live
      // While a film is live the box shows how that film runs; without one it returns to the
      // operator's own setting, which is not changed here.
      $<HTMLInputElement>('#media-video-loop').checked = live ? live.loop === true : state.repeatVideo
    },
    refreshProgress() {
      // Progress is redrawn just for a playing live film with the video list in view; in other
      // cases this call costs nothing.
      if (state.type === 'video' && state.liveVideo?.playing) playerMoved()
    },
    muteBackground: transport.toggleAudioMute,
    ...background,
  }
}

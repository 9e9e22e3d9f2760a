// The media workspace: the library pane with its two lists, and what is chosen in it.
import { interfaceErrorMessage, joinTexts, t } from '../../common/i18n.ts'
import { drawn, followed } from '../../common/signals.ts'
import { localState, readLocal, saveLater, storage } from '../../common/storage.ts'
import { $, button, element, setFeedbackState, writeHidden, writeIcon, writeText } from '../../common/ui-actions.ts'
import type { MediaItem, MediaType } from '../records.ts'
import { createConsoleAudio, readPlaybackSettings } from './audio-player.ts'
import { createBackground } from './background.ts'
import { createListUpdate, restoreFocus } from './list-update.ts'
import { acceptedFiles, loadDefaultLists } from './lists.ts'
import { createPanels } from './panels.ts'
import { createRows, isFiltered, matchingItems } from './rows.ts'
import { currentItems, type MediaCalls, type MediaContext, type MediaState } from './state.ts'
import type { MediaWorkspace, MediaWorkspaceOptions } from './surroundings.ts'
import { createTransport } from './transport.ts'

const selectionKey = 'hanxing-media-selection-v1'

type SavedSelection = { type?: MediaType } & Partial<Record<MediaType, string>>

/**
 * What was saved is checked field by field, as local storage may hold something else. A type other
 * than `video` becomes `audio`, and an id that isn't a string is left out.
 */
function readSelection(): SavedSelection {
  const { type, audio, video } = readLocal<Record<string, unknown>>(selectionKey, {})
  return {
    type: type === 'video' ? 'video' : 'audio',
    ...(typeof audio === 'string' && { audio }),
    ...(typeof video === 'string' && { video }),
  }
}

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

const unreadable = ['无法读取媒体列表', '请重新加载。原文件和正在播放的内容不受影响。'] as const

const musicFilters = { all: '全部音乐', background: '背景音乐', accompaniment: '伴奏', uncategorized: '未分类' }

/** The controls that stand between those of the markup. */
function addControls(): { retry: HTMLButtonElement; clear: HTMLButtonElement; purpose: HTMLSelectElement } {
  // Both buttons get their click handlers in `createMediaWorkspace`, whose functions they need.
  const retry = button(t('重新加载媒体'), () => {}, 'button outline')
  retry.id = 'media-list-retry'
  const clear = button(t('清除搜索和用途筛选'), () => {}, 'button outline')
  clear.id = 'media-empty-clear'
  retry.hidden = clear.hidden = true
  $('#media-status').after(retry)
  $('#media-search-empty').after(clear)
  const purpose = element('select')
  purpose.id = 'media-audio-category'
  purpose.ariaLabel = t('筛选音乐用途')
  for (const [value, label] of Object.entries(musicFilters)) purpose.append(new Option(t(label), value))
  $('#media-search-tools').after(purpose)
  return { retry, clear, purpose }
}

export function createMediaWorkspace(options: MediaWorkspaceOptions): MediaWorkspace {
  const { retry, clear, purpose } = addControls()
  const search = $<HTMLInputElement>('#media-search')
  const files = $<HTMLInputElement>('#media-files')
  const status = $('#media-status')
  const saved = readSelection()
  const audio = createConsoleAudio()
  const state = followed<MediaState>({
    type: saved.type ?? 'audio',
    lists: {},
    selected: undefined,
    remembered: { audio: saved.audio, video: saved.video },
    queries: { audio: '', video: '' },
    isBusy: false,
    listFailed: false,
    liveVideo: undefined,
    repeatVideo: readPlaybackSettings().videoLoop,
  })
  // The parts receive this object while it is still empty; `Object.assign` fills it further down.
  // They may keep a reference to it, but must not call or copy its functions while they are being
  // created.
  const calls = {} as MediaCalls
  const context: MediaContext = { options, state, audio, calls }
  const update = createListUpdate(context)
  const rows = createRows(context)
  const panels = createPanels(context)
  const transport = createTransport(context)
  const background = createBackground(context)

  const report: MediaCalls['report'] = (text, feedback = '') => {
    setFeedbackState(status, text, feedback)
    writeHidden(status, !text)
  }

  function writeSelection(): void {
    try {
      localState.setItem(selectionKey, JSON.stringify({ type: state.type, ...state.remembered }))
    } catch {
      // The selection holds for this page.
    }
  }

  function remember(item: MediaItem | undefined): void {
    state.selected = item
    // Until its list has been read, nothing says that the entry is gone.
    if (item || state.lists[state.type]) state.remembered[state.type] = item?.id
    saveLater(writeSelection)
  }

  /** What the status line says while a sound is read; only this text is taken away with it. */
  let loadingText = ''

  function endLoadingText(): void {
    // Compares with the text on the page, so a message that has meanwhile taken its place, such as
    // an error, isn't wiped.
    if (loadingText && status.textContent === loadingText) report('')
    loadingText = ''
  }

  async function loadAudio(item: MediaItem): Promise<void> {
    // Choosing B while A is still being read makes A's `isNewest` false: A's file is then ignored
    // when it arrives, whichever of the two is read first.
    const isNewest = audio.begin()
    audio.release()
    loadingText = joinTexts(t('正在载入音频：'), item.title)
    // A later call overwrites `loadingText`. The copy tells an overtaken load whether the status
    // line is still its own to clear.
    const ownText = loadingText
    report(ownText)
    const isWanted = () => isNewest() && state.type === 'audio' && state.selected?.id === item.id
    try {
      const file = await storage.get('mediaFiles', item.id)
      if (!isWanted()) {
        if (loadingText === ownText) endLoadingText()
        return
      }
      // Goes to the `catch` below, so a missing file is reported like one that can't be read, with
      // the advice to click again.
      if (!(file instanceof Blob)) throw new Error(t('找不到媒体文件。'))
      audio.load(item.id, file)
      endLoadingText()
    } catch (error) {
      if (isWanted()) report(`${interfaceErrorMessage(error)} ${t('可重新点击该文件重试。')}`, 'error')
    }
  }

  async function select(item: MediaItem | undefined): Promise<void> {
    const isAudio = state.type === 'audio'
    const isLoaded = item !== undefined && audio.loadedId() === item.id && !audio.element.error
    // Choosing the selected film again, or the selected sound while it is loaded, does nothing. A
    // selected sound that failed to load or to play goes on from here, which is how a click on it
    // tries again.
    if (item && item.id === state.selected?.id && (!isAudio || isLoaded)) return
    panels.follow(item)
    endLoadingText()
    // The old sound stops at once, not when the new file has been read. A sound that is still
    // loaded goes on playing, as when the list of films was shown in between.
    if (isAudio && !isLoaded) audio.element.pause()
    // Has to come before the load, since `isWanted` compares with the selection.
    remember(item)
    render()
    if (!isAudio || isLoaded) return
    if (item) await loadAudio(item)
    else {
      // Counts as a newer load, so that a file still being read can't fill the player after the
      // selection was emptied.
      audio.begin()
      audio.release()
    }
  }

  const rememberedItem = () => currentItems(state).find(item => item.id === state.remembered[state.type])

  function showType(type: MediaType): void {
    panels.closeRemoval()
    panels.closeRename()
    state.type = type
    search.value = state.queries[type]
    report('')
    // The entry of the other type is nothing that could be kept.
    state.selected = undefined
    // Draws the new type as well, even where nothing is remembered: the selection was just
    // emptied, and `select` returns early just for an entry that is selected already.
    void select(rememberedItem())
  }

  function renderEmptyState(hasItems: boolean): void {
    const { type, listFailed, selected } = state
    // A list that couldn't be read comes before the question whether it has entries, so a failed
    // first load isn't shown as an empty library.
    const texts = listFailed ? unreadable : hasItems ? words[type].choose : words[type].none
    const empty = $('#media-empty-state')
    // A list to choose from is told of where the choice will stand.
    const column = $(hasItems ? '#media-controls' : '#media-library')
    // Moved when the place differs and not at each drawing, as appending an element again takes
    // the focus from within it.
    if (empty.parentElement !== column) column.append(empty)
    writeHidden(empty, selected !== undefined)
    writeIcon($('#media-empty-icon'), type === 'audio' ? 'audio' : 'screen')
    writeText($('#media-empty-title'), t(texts[0]))
    writeText($('#media-empty-description'), t(texts[1]))
    const add = $<HTMLButtonElement>('#media-empty-import')
    writeText(add, t(words[type].addFiles))
    writeHidden(add, hasItems || listFailed)
    add.disabled = state.isBusy || !state.lists[type]
  }

  function renderTools(total: number, matches: number): void {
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
    // The selection may have no place in the list: `selectVideo` can make up an entry, and
    // `refreshLibrary` keeps a selected one that is gone. There is no row to find or rename then.
    const isListed = selected !== undefined && currentItems(state).some(item => item.id === selected.id)
    for (const id of ['#media-locate-current', '#media-rename']) {
      $<HTMLButtonElement>(id).disabled = isBusy || !isListed
    }
    for (const id of ['#media-rename-input', '#media-rename-save', '#media-rename-cancel']) {
      $<HTMLButtonElement>(id).disabled = isBusy
    }
    writeHidden($('#media-search-clear'), !search.value)
    const findsNothing = hasItems && !matches
    writeHidden($('#media-search-empty'), !findsNothing)
    writeHidden(clear, !findsNothing)
    const hasPurpose = isAudio && purpose.value !== 'all'
    const hint = hasPurpose
      ? t('没有匹配的音乐，请更换关键词或音乐用途。')
      : t('没有匹配的文件，请更换关键词或清除搜索。')
    writeText($('#media-search-empty'), hint)
    // Two matches among five entries read `2 / 5`; without a filter it is just `5`.
    writeText($('#media-count'), t('{0} 份', [isFiltered(state) ? `${matches} / ${total}` : total]))
    const add = $<HTMLButtonElement>('#media-add')
    writeText(add, t(words[type].add))
    add.disabled = isBusy || !state.lists[type]
    files.accept = acceptedFiles(type)
    files.ariaLabel = t(words[type].addFiles)
  }

  function render(): void {
    const { type, selected } = state
    const total = currentItems(state).length
    // The search field is hidden for an empty list, so a search left in it could not be seen or
    // cleared and would filter the next import.
    if (!total) state.queries[type] = ''
    if (search.value !== state.queries[type]) search.value = state.queries[type]
    panels.follow(selected)
    renderTools(total, matchingItems(state).length)
    renderEmptyState(total > 0)
    rows.draw()
    const isAudio = type === 'audio'
    writeHidden($('#audio-track'), !isAudio || !selected)
    writeHidden($('#media-audio-controls'), !isAudio || !selected)
    writeHidden($('#media-video-controls'), isAudio || !selected)
    writeHidden($('#media-scrubber'), !selected)
    $('#media-controls').dataset.type = type
    refresh()
  }

  function refresh(): void {
    rows.refresh()
    panels.updateAvailability()
    transport.refresh()
  }

  // Shared by the callers of `open`, so a successful load isn't repeated. A failure empties it,
  // and the next `open` loads again; `load` itself doesn't reject on that failure but shows the
  // reason.
  let loading: Promise<void> | undefined

  async function load(): Promise<void> {
    try {
      state.lists = await loadDefaultLists()
    } catch (error) {
      loading = undefined
      state.listFailed = true
      writeHidden(retry, false)
      render()
      report(interfaceErrorMessage(error))
      return
    }
    state.listFailed = false
    writeHidden(retry, true)
    report('')
    const item = rememberedItem()
    // A film chosen through `selectVideo` before the lists arrived is kept. Otherwise the
    // remembered entry is selected, and `select` does the drawing.
    if (state.selected || !item) render()
    else void select(item)
  }

  const open = (): Promise<void> => {
    loading ??= load()
    return loading
  }

  async function refreshLibrary(): Promise<void> {
    // A failure goes to the caller here, and neither the lists nor the selection change. On
    // success the selection stays too, even if its entry is gone from the new lists.
    state.lists = await loadDefaultLists()
    state.listFailed = false
    writeHidden(retry, true)
    render()
  }

  function searchFor(text: string): void {
    state.queries[state.type] = text
    search.value = text
    render()
  }

  Object.assign(calls, {
    render,
    refresh,
    report,
    select,
    updateItems: update.updateItems,
    removalReason: update.removalReason,
    requestRemoval: panels.requestRemoval,
    closeRemoval: panels.closeRemoval,
    closeRename: panels.closeRename,
    savePlayback() {
      // The name means the function below, not this method, as a method's name isn't in scope in
      // its own body.
      saveLater(savePlayback)
    },
  } satisfies MediaCalls)

  function savePlayback(): void {
    try {
      audio.save(state.repeatVideo)
    } catch {
      report(t('播放设置本次生效，但未能保存到本机。'))
    }
  }

  audio.element.addEventListener('error', () => {
    if (!audio.loadedId()) return
    report(t('无法播放音频，请检查文件格式，或重新点击该文件重试。'), 'error')
    refresh()
  })
  for (const type of ['audio', 'video'] as const) {
    $(`#media-${type}`).addEventListener('click', () => {
      if (state.type !== type) showType(type)
    })
  }
  files.addEventListener('change', () => void update.importFiles(files))
  $('#media-empty-import').addEventListener('click', () => files.click())
  search.addEventListener('input', () => searchFor(search.value))
  search.addEventListener('keydown', event => {
    if (event.key !== 'Escape' || event.isComposing || !search.value) return
    event.preventDefault()
    searchFor('')
  })
  $('#media-search-clear').addEventListener('click', () => {
    searchFor('')
    search.focus()
  })
  purpose.addEventListener('change', render)
  clear.addEventListener('click', () => {
    // Set before `searchFor`, which draws: a value set by script fires no `change` event, so
    // nothing else would draw it.
    purpose.value = 'all'
    searchFor('')
    search.focus({ preventScroll: true })
  })
  $('#media-locate-current').addEventListener('click', () => {
    if (!state.selected) return
    // The filters must go before the row is looked up, since a row that is filtered out isn't in
    // the page.
    if (state.type === 'audio') purpose.value = 'all'
    searchFor('')
    const row = document.querySelector<HTMLElement>('#media-items [aria-current="true"]')
    row?.scrollIntoView({ block: 'nearest' })
    row?.focus({ preventScroll: true })
  })
  retry.addEventListener('click', async () => {
    // Holds off a second click during the load. `open` settles after a failed load too, so the
    // button comes back either way; being disabled may have cost it the focus, which is then seen
    // to.
    retry.disabled = true
    await open()
    retry.disabled = false
    restoreFocus(retry)
  })
  $<HTMLInputElement>('#media-video-loop').checked = state.repeatVideo
  render()
  // Badges and what may be removed depend on the screens.
  drawn(refresh)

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
      // The type goes first, since `currentItems` and `remember` read it. A film that isn't in the
      // list gets an entry of id and title, so that it can be current all the same.
      state.type = 'video'
      remember(currentItems(state).find(item => item.id === mediaId) ?? { id: mediaId, title })
      render()
    },
    focusAudio() {
      // Without a loaded sound, or when it has left the list, nothing changes.
      const item = state.lists.audio?.items.find(({ id }) => id === audio.loadedId())
      if (!item) return
      panels.closeRemoval()
      state.type = 'audio'
      // `select` isn't called, so the playing sound is neither paused nor loaded again.
      remember(item)
      render()
      $('#media-audio-play').focus({ preventScroll: true })
    },
    sync(live) {
      state.liveVideo = live
      // The box follows the live film and returns to the operator's own choice without one;
      // `repeatVideo` isn't changed by it.
      $<HTMLInputElement>('#media-video-loop').checked = live ? live.loop === true : state.repeatVideo
      refresh()
    },
    refreshProgress() {
      if (state.type === 'video' && state.liveVideo?.playing) refresh()
    },
    muteBackground: transport.toggleAudioMute,
    ...background,
  }
}

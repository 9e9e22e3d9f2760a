// The selected entry of each list. A chosen sound is loaded at once, a film by its preview.
import { interfaceErrorMessage, joinTexts, t } from '../../common/i18n.ts'
import { localState, readLocal, saveLater, storage } from '../../common/storage.ts'
import type { MediaItem, MediaType } from '../records.ts'
import { audio, currentItems, state } from './state.ts'
import { report, statusText } from './status.ts'

const selectionKey = 'hanxing-media-selection-v1'

type SavedSelection = { type: MediaType } & Partial<Record<MediaType, string>>

export function readSelection(): SavedSelection {
  const { type, audio, video } = readLocal<Record<string, unknown>>(selectionKey, {})
  return {
    type: type === 'video' ? 'video' : 'audio',
    ...(typeof audio === 'string' && { audio }),
    ...(typeof video === 'string' && { video }),
  }
}

function writeSelection(): void {
  try {
    localState.setItem(selectionKey, JSON.stringify({ type: state.type, ...state.remembered }))
  } catch {
    // Not saved: the selection lasts until the page is closed.
  }
}

export function remember(item: MediaItem | undefined): void {
  state.selected = item
  // Until its list has been read, nothing says that the entry is gone.
  if (item || state.lists[state.type]) state.remembered = { ...state.remembered, [state.type]: item?.id }
  saveLater(writeSelection)
}

/** The shown entry that plays in the console. To choose another one would end it. */
export const playingItem = (): MediaItem | undefined =>
  state.type === 'audio' && !audio.course().paused
    ? currentItems().find(({ id }) => id === audio.loadedId())
    : undefined

export const rememberedItem = (): MediaItem | undefined =>
  playingItem() ?? currentItems().find(item => item.id === state.remembered[state.type])

/** What the status line says while a sound is read; only this text is taken away with it. */
let loadingText = ''

function endLoadingText(): void {
  if (loadingText && statusText() === loadingText) report('')
  loadingText = ''
}

async function loadAudio(item: MediaItem): Promise<void> {
  const isNewest = audio.begin()
  audio.release()
  loadingText = joinTexts(t('正在载入音频：'), item.title)
  const ownText = loadingText
  report(ownText)
  const isWanted = () => isNewest() && state.type === 'audio' && state.selected?.id === item.id
  try {
    const file = await storage.get('mediaFiles', item.id)
    if (!isWanted()) {
      if (loadingText === ownText) endLoadingText()
      return
    }
    if (!(file instanceof Blob)) throw new Error(t('找不到媒体文件。'))
    audio.load(item.id, file)
    endLoadingText()
  } catch (error) {
    if (isWanted()) report(`${interfaceErrorMessage(error)} ${t('可重新点击该文件重试。')}`, 'error')
  }
}

/** Settles when a chosen sound is loaded, or was overtaken by another one. */
export async function select(item: MediaItem | undefined): Promise<void> {
  const isAudio = state.type === 'audio'
  const isLoaded = item !== undefined && audio.loadedId() === item.id && !audio.element.error
  if (item && item.id === state.selected?.id && (!isAudio || isLoaded)) return
  endLoadingText()
  if (isAudio && !isLoaded) audio.element.pause()
  remember(item)
  if (!isAudio || isLoaded) return
  if (item) await loadAudio(item)
  else {
    audio.begin()
    audio.release()
  }
}

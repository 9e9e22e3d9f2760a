// The moving backgrounds of the account service, fetched once and then at hand without a network. Only the desktop
// host has them.

import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { storage } from '../../common/storage.ts'
import { $, element, setFeedbackState } from '../../common/ui-actions.ts'
import { session } from '../given.ts'
import { chooseBackground } from './loading.ts'
import { pictureButton } from './picture-button.ts'
import type { BackgroundSource } from './source.ts'

/**
 * The item type is taken from the answer of the host's list call, so it follows the declaration
 * there without a second copy to maintain.
 */
type MotionItem = Awaited<ReturnType<Window['motionBackgroundControl']['list']>>[number]

interface MotionEntry {
  button: HTMLButtonElement
  item: MotionItem
  /** Whether it is here already. */
  state: HTMLElement
}

/**
 * Asks for the property itself and calls nothing, so it works before the catalogue has been read.
 */
export const hasMotionLibrary = (): boolean => 'motionBackgroundControl' in window

const findFilters = () => $('#slide-motion-filters').querySelectorAll<HTMLButtonElement>('button')

/**
 * The download is awaited before storage is read, because the files are looked up under the item's
 * own key, for example `motion-background:abc` for the id `abc`.
 */
async function readBackground({ id, title }: MotionItem): Promise<BackgroundSource> {
  await window.motionBackgroundControl.download(id)
  const record = (await storage.get('preferences', `motion-background:${id}`)) as
    | { video?: unknown; poster?: unknown }
    | undefined
  // The stored record is untyped, so both files are checked here. A missing record fails the same
  // test through the optional access. The error surfaces in chooseBackground, which shows it in
  // the status line.
  if (!(record?.video instanceof Blob && record.poster instanceof Blob)) throw new Error('找不到下载的背景文件。')
  return {
    backgroundImage: record.poster,
    backgroundVideo: record.video,
    backgroundMotionId: id,
    backgroundName: title,
  }
}

const motionItems = new Map<string, MotionEntry>()

/** The catalogue is here, or on its way. */
let hasMotionList = false
/**
 * Either 'all' or the category of the filter pressed last. It outlives a change of page.
 */
let motionCategory = 'all'

/**
 * Harmless before the catalogue is there, since the map is still empty then. A page without a
 * moving background has no id to match, so no button is pressed.
 */
export function syncMotionButtons(): void {
  const current = session.slide()?.backgroundMotionId
  for (const [id, { button, item, state }] of motionItems) {
    button.hidden = motionCategory !== 'all' && motionCategory !== item.category
    button.ariaPressed = String(id === current)
    state.textContent = item.cached ? t('已下载') : t('选用时下载')
  }
}

async function chooseMotion(item: MotionItem, button: HTMLButtonElement): Promise<void> {
  await chooseBackground({
    button,
    line: $('#slide-motion-status'),
    working: item.cached ? t('正在读取本机背景…') : t('正在下载动态背景…'),
    done: t('动态背景已应用，可离线使用。'),
    failed: '下载动态背景失败，请重试。',
    async load() {
      const source = await readBackground(item)
      // Set as soon as the files have been read, even if a newer choice keeps this one off the
      // page: the next use then says that it reads a local background.
      item.cached = true
      return source
    },
  })
  // Failures of loading end inside chooseBackground, so the labels and the pressed state are
  // brought up to date after those too.
  syncMotionButtons()
}

function addItem(item: MotionItem): void {
  // The callback names the button it belongs to. That works because it runs on a click, when the
  // constant has long been assigned.
  const button = pictureButton(item.poster, t(item.title), () => void chooseMotion(item, button))
  button.dataset.motionId = item.id
  const state = element('small')
  button.append(state)
  motionItems.set(item.id, { button, item, state })
  $('#slide-motion-grid').append(button)
}

/** Reads the catalogue, unless it is there or on its way. */
async function loadMotionBackgrounds(): Promise<void> {
  const status = $('#slide-motion-status')
  const retry = $('#slide-motion-retry')
  if (hasMotionList) return
  // Set before the first await, so that a second call during the request returns early and adds no
  // items twice. A failure clears it again for the retry.
  hasMotionList = true
  retry.hidden = true
  setFeedbackState(status, t('正在读取动态背景…'), 'working')
  try {
    const items = await window.motionBackgroundControl.list()
    for (const item of items) addItem(item)
    const categories = new Set(items.map(({ category }) => category))
    // One category leaves nothing to choose between, so the filters need at least two. Within
    // them, a filter whose category has no item is hidden, while 'all' stays.
    $('#slide-motion-filters').hidden = categories.size < 2
    for (const filter of findFilters()) {
      const { motionCategory: category = 'all' } = filter.dataset
      filter.hidden = category !== 'all' && !categories.has(category)
    }
    syncMotionButtons()
    setFeedbackState(status, items.length ? '' : t('暂时没有动态背景。'))
  } catch (error) {
    hasMotionList = false
    setFeedbackState(status, interfaceErrorMessage(error, '无法读取在线背景。请联网后重试。'), 'error')
    retry.hidden = false
  }
}

/** Only when the panel shows them. */
export function loadMotionList(): void {
  // Both conditions count: the picker must be open and the library in it visible. An imported page
  // starts no request either.
  const isShown = $<HTMLDetailsElement>('#slide-background-picker').open && !$('#slide-motion-library').hidden
  if (isShown && !session.slide()?.sourceMode) void loadMotionBackgrounds()
}

/** Known once the catalogue is there. */
export const motionTitle = (id: string | undefined): string | undefined =>
  id ? motionItems.get(id)?.item.title : undefined

export function setupMotionBackgrounds(): void {
  for (const filter of findFilters()) {
    filter.addEventListener('click', () => {
      motionCategory = filter.dataset.motionCategory!
      for (const each of findFilters()) each.ariaPressed = String(each === filter)
      syncMotionButtons()
    })
  }
  // Goes straight to the reading, past the check of the panel. It has an effect because the
  // failure before it cleared `hasMotionList`.
  $('#slide-motion-retry').addEventListener('click', () => void loadMotionBackgrounds())
}

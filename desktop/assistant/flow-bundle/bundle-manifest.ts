// What a bundle tells of itself, and the rules that it keeps, whether it is written here or comes from elsewhere.

import type { FlowDocument, RunMode } from '../../../common/flow-records.ts'
import type { QuickPageFrame } from '../../../common/frames/live-state.ts'
import type { CountdownTask } from '../../../common/frames/media.ts'
import type { PresentationFrame } from '../../../common/frames/presentation.ts'
import type { AssetReference } from '../../../common/storage-types.ts'
import { fieldsOf, isRecord } from '../../../common/unchecked.ts'
import { documentFault } from '../../../slides/document-rules.ts'
import type { PresentationDocument } from '../../../slides/types.ts'
import { findAssets, measureAssets } from '../../travelling-assets.ts'

export const format = 'languang-flow-v1'

const mebibyte = 1024 * 1024
/** Of the manifest's text, in bytes. */
export const manifestLimit = 8 * mebibyte
/** Of all attachments together, in bytes. */
export const bundleLimit = 2048 * mebibyte

const cueLimit = 1500
const deckLimit = 150
const pageLimit = 500
const mediaLimit = 1500
const assetLimit = 2000
const textLimit = 400
const groupIdLimit = 100
const anchorLimit = 300

export type BundleDeck = {
  /** The document's id and revision at home. */
  key: string
  details: PresentationFrame
  /** The file itself for a document that is kept as PDF. */
  document: PresentationDocument | AssetReference
}

export type BundleMedia = {
  /** What the file was called at home. */
  key: string
  title: string
  asset: AssetReference
  kind: 'audio' | 'video' | 'picture'
}

/** Decks, media and pictures are named by their keys. */
type BundleContent =
  | { kind: 'presentation'; deck: string; page: number }
  | { kind: 'video' | 'audio'; mediaId: string; runMode?: RunMode; duration?: number }
  | { kind: 'quick-page'; state: QuickPageFrame }
  | { kind: 'countdown'; task: Partial<CountdownTask<AssetReference>> }

export type BundleCue = BundleContent & {
  title: string
  temporary: boolean
  flowDocument?: Omit<FlowDocument, 'deckId'> & { deck: string }
  missingPageAnchor?: string
}

export type BundleManifest = {
  format: string
  title: string
  cues: BundleCue[]
  decks: BundleDeck[]
  media: BundleMedia[]
  /** In the order of their bytes in the file. */
  assets: { hash: string; size: number }[]
}

type Members = Record<string, unknown>

const isText = (value: unknown, limit = textLimit): value is string =>
  typeof value === 'string' && value.trim() !== '' && value.length <= limit
const isList = (value: unknown, limit: number): value is unknown[] => Array.isArray(value) && value.length <= limit
const isCount = (value: unknown, limit: number): value is number =>
  Number.isInteger(value) && Number(value) >= 1 && Number(value) <= limit
const refersToFile = (value: unknown): boolean => isRecord(value) && typeof value.$asset === 'string' && !!value.$asset

function demand(holds: boolean, message: string): asserts holds {
  if (!holds) throw new Error(message)
}

/** The attachments that stand anywhere inside a value. */
export const assetReferences = (value: unknown): Set<string> =>
  findAssets(value, {
    deepestLevel: 79,
    faults: { size: '备播包资料层级过深。', reference: '备播包的文件引用无效。', member: '备播包包含无效字段。' },
  })

type WithPages = { slides: readonly unknown[] }

const hasPages = (document: unknown): document is WithPages => Array.isArray(fieldsOf(document).slides)

/** With what a bundle from elsewhere may leave out: the name, which the details tell, and the empty texts of its pages. */
export function withTexts<Document extends WithPages>(document: Document, title: unknown): Document {
  const texts = { title: '', body: '', theme: '', layout: '' }
  const slides = document.slides.map(slide => (isRecord(slide) ? { ...texts, ...slide } : slide))
  return { title, ...document, slides }
}

/** A page of its own is called by its first line, which may be longer than the name of a document. */
function isWholeDocument(document: unknown): boolean {
  const fields = fieldsOf(document)
  return isText(fields.title) && !documentFault({ ...fields, title: 'checked' })
}

/** The page counts of the decks by their keys. */
function checkDecks(decks: readonly unknown[]): Map<unknown, number> {
  const pageCounts = new Map<unknown, number>()
  for (const deck of decks) {
    const { key, details, document } = fieldsOf(deck)
    const { title, pages } = fieldsOf(details)
    const { slides } = fieldsOf(document)
    const isWhole = refersToFile(document) || (hasPages(document) && isWholeDocument(withTexts(document, title)))
    const isDeck = isText(key) && !pageCounts.has(key) && isText(title) && isCount(pages, pageLimit) && isWhole
    demand(isDeck && (!Array.isArray(slides) || slides.length === pages), '备播包文档资料不完整。')
    pageCounts.set(key, pages)
  }
  return pageCounts
}

/** The kinds of the files by their keys. */
function checkMedia(media: readonly unknown[]): Map<unknown, string> {
  const kinds = new Map<unknown, string>()
  for (const item of media) {
    const { key, title, asset, kind } = fieldsOf(item)
    const isKnown = kind === 'audio' || kind === 'video' || kind === 'picture'
    demand(isText(key) && !kinds.has(key) && isText(title) && refersToFile(asset) && isKnown, '备播包媒体资料无效。')
    kinds.set(key, kind)
  }
  return kinds
}

/** Anything else than a text would stand on the screens as the name of its kind. */
const areTexts = (...values: unknown[]) => values.every(value => value === undefined || typeof value === 'string')

function isWholeTask(task: unknown): boolean {
  if (!isRecord(task) || !isText(task.title)) return false
  const { timing, clock, seconds, background, wallpaper, music, soundtrack } = task
  if (!areTexts(task.text, task.finish, task.reminder)) return false
  const isTimed =
    timing === 'clock'
      ? typeof clock === 'string' && /^([01]\d|2[0-3]):[0-5]\d$/.test(clock)
      : timing === 'duration' && Number.isFinite(seconds) && Number(seconds) > 0
  return isTimed && (background !== 'file' || refersToFile(wallpaper)) && (music !== 'file' || refersToFile(soundtrack))
}

interface Known {
  pageCounts: Map<unknown, number>
  mediaKinds: Map<unknown, string>
}

const isKnownClip = ({ kind, mediaId }: Members, { mediaKinds }: Known) => mediaKinds.get(mediaId) === kind

function isWholePage({ state }: Members, { mediaKinds }: Known): boolean {
  if (!isRecord(state) || state.kind !== 'quick-page' || !areTexts(state.title, state.text, state.label)) return false
  return !state.imageId || mediaKinds.get(state.imageId) === 'picture'
}

/** What can travel, each with what is told when its content is missing. */
const contentRules: Record<string, [holds: (cue: Members, known: Known) => boolean, fault: string]> = {
  presentation: [
    ({ deck, page }, { pageCounts }) => isCount(page, pageCounts.get(deck) ?? 0),
    '备播包缺少流程中的文档页。',
  ],
  video: [isKnownClip, '备播包缺少流程中的音视频。'],
  audio: [isKnownClip, '备播包缺少流程中的音视频。'],
  'quick-page': [isWholePage, '备播包缺少临时页图片。'],
  countdown: [({ task }) => isWholeTask(task), '备播包的倒计时或附带素材不完整。'],
}

function checkCue(cue: unknown, known: Known): void {
  const { title, kind, flowDocument, missingPageAnchor } = fieldsOf(cue)
  const isKnownKind = typeof kind === 'string' && Object.hasOwn(contentRules, kind)
  demand(isText(title) && isKnownKind, '备播包包含此版本不能使用的流程项。')
  if (flowDocument !== undefined) {
    const { id, title, deck } = fieldsOf(flowDocument)
    demand(isText(id, groupIdLimit) && isText(title) && known.pageCounts.has(deck), '备播包的文档分组无效。')
  }
  demand(missingPageAnchor === undefined || isText(missingPageAnchor, anchorLimit), '备播包的插入位置无效。')
  const [holds, fault] = contentRules[kind]!
  demand(holds(cue as Members, known), fault)
}

/** The size of all attachments; fails with the first rule that the manifest breaks. */
export function validateManifest(manifest: unknown): number {
  const { format: given, title, cues, decks, media, assets } = fieldsOf(manifest)
  const isListed =
    isList(cues, cueLimit) && isList(decks, deckLimit) && isList(media, mediaLimit) && isList(assets, assetLimit)
  demand(given === format && isText(title) && isListed && cues.length > 0, '整场备播包的清单无效。')
  const pageCounts = checkDecks(decks)
  const mediaKinds = checkMedia(media)
  for (const cue of cues) checkCue(cue, { pageCounts, mediaKinds })
  return measureAssets(assets, assetReferences({ cues, decks, media }), {
    byteLimit: bundleLimit,
    faults: { entry: '备播包文件大小或指纹无效。', total: '备播包超出大小限制或缺少附带文件。' },
  })
}

/** As it stands in the file. */
export function encodeManifest(manifest: unknown): Buffer {
  const text = Buffer.from(JSON.stringify(manifest))
  demand(text.byteLength <= manifestLimit, '备播清单超过 8 MB。')
  return text
}

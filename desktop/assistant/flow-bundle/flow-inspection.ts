// Gathers what a saved flow needs from the library, and names everything that keeps it from being carried away whole.

import type { FlowInspection } from '../../../common/bridge-api.ts'
import { deckDetailsKey } from '../../../common/deck-records.ts'
import {
  type Cue,
  type CueMarks,
  type CueOf,
  flowIndexKey,
  oldFlowPrefix,
  readFlowIndex,
  savedFlowPrefix,
} from '../../../common/flow-records.ts'
import type { PresentationFrame } from '../../../common/frames/presentation.ts'
import { type AssetReference, isAssetReference, type LibraryHandle } from '../../../common/storage-types.ts'
import { isRecord } from '../../../common/unchecked.ts'
import { errorMessage } from '../../storage-error.ts'
import {
  assetReferences,
  type BundleCue,
  type BundleDeck,
  type BundleManifest,
  type BundleMedia,
  encodeManifest,
  format,
  validateManifest,
} from './bundle-manifest.ts'

/**
 * Reading is enough here: inspecting a flow changes nothing in the library.
 */
type Library = Pick<LibraryHandle, 'get' | 'assetSize'>

const idLimit = 400

/**
 * The id becomes a key of `preferences`, where other records such as the flow index are kept too.
 * Without the prefix any of them could be read as a flow.
 */
function readId(id: unknown): string {
  const isFlow = typeof id === 'string' && [oldFlowPrefix, savedFlowPrefix].some(prefix => id.startsWith(prefix))
  if (!isFlow || id.length > idLimit) throw new Error('无效的本场流程。')
  return id
}

/** Reads each record once: hundreds of cues can come from one document. */
function createReader(library: Library) {
  const known = new Map<string, Record<string, unknown> | undefined>()
  return (key: string) => {
    // Asks with `has`, since a record that is missing or unusable is remembered as undefined and
    // shall not be looked up again.
    if (!known.has(key)) {
      const record = library.get('presentations', key)
      known.set(key, isRecord(record) ? record : undefined)
    }
    return known.get(key)
  }
}

/** What belongs to a moment on the screens, and not to the document. */
type LiveMarks = Partial<Record<'frameId' | 'assistantInterruption', string>>

/** Members that travel in another form, or that the import makes anew. */
interface LeftOut {
  /**
   * `state` travels as the deck's key and a page number, and the import works out `pageKey` from
   * the pages it stores.
   */
  presentation: 'state' | 'pageKey' | 'documentGroup' | 'duration'
  video: 'file'
  audio: 'file'
  'quick-page': 'file' | 'duration'
  /**
   * The import sets it again from the seconds of the task.
   */
  countdown: 'duration'
}
/**
 * Handled alike for all kinds, outside the functions in `contents`.
 */
type SharedMember = keyof CueMarks | 'id' | 'kind' | 'title'
/** Names all others: one that is added to a cue doesn't compile until somebody has decided whether it travels. */
type Packed<Kind extends keyof LeftOut> = Record<Exclude<keyof CueOf<Kind>, SharedMember | LeftOut[Kind]>, unknown>

/**
 * `decks` and `media` fill up while cues are packed, so they are complete only after the last call
 * of `pack`.
 */
function createPacker(library: Library) {
  const decks = new Map<string, BundleDeck>()
  const media = new Map<string, BundleMedia>()
  const readPresentation = createReader(library)

  function packPage({ state }: CueOf<'presentation'>) {
    const { deckId, revision, page } = state
    const details = readPresentation(deckDetailsKey(deckId))
    const document = readPresentation(deckId)
    if (!details?.deckId || details.deleted || !document) throw new Error('找不到流程引用的文档。')
    // The cue, the details and the document must agree on one revision. For a document without
    // revisions all three are undefined, which agrees as well.
    if (details.revision !== revision || document.revision !== revision) throw new Error('文档版本已更新。')
    const { liveQueue, liveQueueVersion, ...content } = document
    const slides = Array.isArray(document.slides) ? document.slides : undefined
    // A cue on page 5 of a document with 4 slides stops here. Without slides there is nothing to
    // count, and validateManifest compares the page with the count in the details.
    if (slides && slides.length < page) throw new Error('文档页面已移除。')
    // The cue's state wins over the stored details; what belongs to the moment on the screens is
    // then taken out.
    const { frameId, assistantInterruption, mediaStartedAt, mediaTime, mediaPlaying, ...rest } = {
      ...(details as unknown as PresentationFrame & LiveMarks),
      ...state,
    }
    // Without a revision the key ends in `:pdf`.
    const deck = `${deckId}:${revision ?? 'pdf'}`
    const pages = slides?.length ?? rest.pages
    // Further cues of the same document write to the same key, so it travels once. Page and step
    // go back to 1, as the place of each cue is in the cue itself.
    decks.set(deck, {
      key: deck,
      details: { ...rest, kind: 'presentation', page: 1, step: 1, pages },
      document: content as unknown as BundleDeck['document'],
    })
    return { deck, page }
  }

  // The library's record goes before the file that the cue carries, which only fills in when there
  // is none. A file used by several cues has one entry, with the title of the last of them.
  function packFile(key: string, title: string, kind: BundleMedia['kind'], ownFile: AssetReference | undefined): void {
    const stored = library.get('mediaFiles', key)
    const asset = isAssetReference(stored) ? stored : ownFile
    if (!isAssetReference(asset)) throw new Error('找不到本机素材。')
    media.set(key, { key, title, asset, kind })
  }

  /** `CueOf` has the two kinds only together, so the result is checked here. */
  function packClip({
    kind,
    title,
    mediaId,
    runMode,
    duration,
    file,
  }: CueOf<'audio' | 'video'>): Packed<'audio' | 'video'> {
    packFile(mediaId, title, kind, file)
    return { mediaId, runMode, duration }
  }

  const contents: { [Kind in keyof LeftOut]: (cue: CueOf<Kind>) => Packed<Kind> } = {
    presentation: packPage,
    video: packClip,
    audio: packClip,
    'quick-page'({ title, state, file }) {
      // A page without a picture needs no file.
      if (state.imageId) packFile(state.imageId, title, 'picture', file)
      return { state: { ...state, kind: 'quick-page' } }
    },
    countdown({ task }) {
      // Id and revision stay in the rest: by them the import sees that two cues share one
      // countdown and gives both the same new ids.
      const { endAt, pausedMs, runId, frameId, ...rest } = task as unknown as Record<string, unknown>
      return { task: rest }
    },
  }

  return {
    decks,
    media,
    pack(cue: Cue): BundleCue {
      const { kind, title, temporary = false, missingPageAnchor } = cue
      // Object.hasOwn keeps out names that every object inherits, such as `toString`.
      const pack = Object.hasOwn(contents, kind) && (contents[kind as keyof LeftOut] as (cue: Cue) => object)
      if (!pack) throw new Error('此项目不能在当前版本离线备播。')
      // Two members are missing on purpose: the import makes new ids, and packFlow adds the group
      // once all decks are known.
      const shared: Record<Exclude<SharedMember, 'id' | 'flowDocument'>, unknown> = {
        kind,
        title,
        temporary,
        missingPageAnchor,
      }
      return { ...shared, ...pack(cue) } as BundleCue
    },
  }
}

interface Problems {
  issues: string[]
  /** The cues behind them. */
  cueIds: Set<string>
}

/**
 * A cue with several faults adds several issues, but its id only once.
 */
function report({ issues, cueIds }: Problems, title: string, reason: string, ids: readonly string[]): void {
  issues.push(`${title}：${reason}`)
  for (const id of ids) cueIds.add(id)
}

interface PackedFlow {
  manifest: BundleManifest
  /** Of the packed cues at home. */
  ids: Map<BundleCue, string>
}

/**
 * A cue that can't be packed is reported and left out, and the others go on, so that one
 * inspection tells all faults.
 */
function packFlow(library: Library, title: string, list: readonly Cue[], problems: Problems): PackedFlow {
  const { decks, media, pack } = createPacker(library)
  const packed = new Map<BundleCue, Cue>()
  for (const cue of list) {
    try {
      packed.set(pack(cue), cue)
    } catch (error) {
      report(problems, cue.title || '未命名项目', errorMessage(error), [cue.id])
    }
  }
  // One key for each document is enough, since packPage accepts only the revision that is stored.
  const deckKeys = new Map([...decks.values()].map(({ key, details }) => [details.deckId, key]))
  // Needs a pass of its own, because a later cue can bring in the document of a group. A group
  // whose document no cue brought in is dropped.
  for (const [cue, { flowDocument }] of packed) {
    const deck = flowDocument && deckKeys.get(flowDocument.deckId)
    if (deck) cue.flowDocument = { id: flowDocument.id, title: flowDocument.title, deck }
  }
  const lists = { cues: [...packed.keys()], decks: [...decks.values()], media: [...media.values()] }
  return {
    manifest: { format, title, ...lists, assets: [] },
    ids: new Map([...packed].map(([cue, { id }]) => [cue, id])),
  }
}

interface Owner {
  title: string
  cueIds: string[]
}

/** By attachment, the first thing that holds it, and the cues that lead there. */
function findOwners({ manifest: { cues, decks, media }, ids }: PackedFlow): Map<string, Owner> {
  const owners = new Map<string, Owner>()
  function claim(value: unknown, title: string, isUsedBy: (cue: BundleCue) => boolean): void {
    const cueIds = cues.filter(isUsedBy).map(cue => ids.get(cue)!)
    // The first claim stays. Media come before decks and decks before cues, so a film is reported
    // under its own title.
    for (const hash of assetReferences(value)) if (!owners.has(hash)) owners.set(hash, { title, cueIds })
  }
  for (const { key, title, asset } of media) {
    claim(asset, title, cue => ('mediaId' in cue ? cue.mediaId : 'state' in cue && cue.state.imageId) === key)
  }
  for (const { key, details, document } of decks) {
    claim(document, details.title, cue => 'deck' in cue && cue.deck === key)
  }
  // Finds what stands in a cue itself, such as the wallpaper of a countdown.
  for (const cue of cues) claim(cue, cue.title, other => other === cue)
  return owners
}

/**
 * Adds to the `assets` of the given manifest, in the order in which the references are found.
 */
function collectAssets(library: Library, flow: PackedFlow, problems: Problems): void {
  const { cues, decks, media, assets } = flow.manifest
  let owners: Map<string, Owner> | undefined
  for (const hash of assetReferences({ cues, decks, media })) {
    const size = library.assetSize(hash)
    // A size of 0 counts as missing too; the manifest's rules refuse an empty attachment.
    if (size) {
      assets.push({ hash, size })
      continue
    }
    // Worked out at the first missing file only, as it searches all cues for each medium and deck.
    owners ??= findOwners(flow)
    const { title, cueIds } = owners.get(hash) ?? { title: '附件', cueIds: [] }
    report(problems, title, '找不到本机文件。', cueIds)
  }
}

/** A flow that nobody has named has the name of the language that `text` speaks. */
export function inspectFlow(
  library: Library,
  flowId: unknown,
  text = (source: string) => source,
): FlowInspection & { manifest: BundleManifest } {
  // Stands outside the `try`: an invalid id is thrown to the caller and doesn't become an issue.
  const id = readId(flowId)
  const record = library.get('preferences', id)
  const list: Cue[] = isRecord(record) && Array.isArray(record.liveQueue) ? record.liveQueue : []
  const index = readFlowIndex(library.get('preferences', flowIndexKey))
  const title = index?.flows.find(entry => entry.id === id)?.name ?? text('本场流程')

  const problems: Problems = { issues: list.length ? [] : ['本场还没有待播项目。'], cueIds: new Set() }
  const { issues, cueIds } = problems
  const flow = packFlow(library, title, list, problems)
  const { manifest } = flow
  try {
    collectAssets(library, flow, problems)
    // With an issue known, the manifest may lack cues or files, and validation would only tell a
    // consequence of it.
    if (!issues.length) {
      validateManifest(manifest)
      // Called for its size limit alone; the text is thrown away.
      encodeManifest(manifest)
    }
  } catch (error) {
    issues.push(errorMessage(error))
  }
  const totalBytes = manifest.assets.reduce((sum, { size }) => sum + size, 0)
  // `count` includes cues that couldn't be packed. Beside issues the manifest may be partial and
  // still keep all rules, so only an empty `issues` means that the flow is whole.
  return { title, count: list.length, totalBytes, issues, issueItems: [...cueIds], manifest }
}

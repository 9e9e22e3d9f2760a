// Tells whether the material of a cue can really be shown on this machine. A check only reads and
// decodes; it fails with the reason to show.

import type { CueContent, MediaContent } from '../common/flow-records.ts'
import type { HymnFrame, LyricSection, ScorePage } from '../common/frames/hymn.ts'
import type { CountdownTask } from '../common/frames/media.ts'
import { t } from '../common/i18n.ts'
import { type AssetReference, storage } from '../common/storage.ts'
import { checkMediaFile, checkPicture, readMediaFile } from '../media/media.ts'
import type { MediaType } from '../media/records.ts'
import { checkPresentation } from '../presentations/presentations.ts'
import { resolveScriptureSnapshot } from '../scripture/bible-versions.ts'
import { loadScore } from '../stage/stage.ts'

/**
 * A section without lines, or with nothing but blanks in them, has no words: ['', '  '] gives
 * false.
 */
const hasWords = (section: Partial<LyricSection>): boolean => section.lines?.some(line => line.trim()) ?? false

/** Pages are loaded one after another, past the picture cache: a long hymnal must not push out what is on the screens. */
export async function checkScorePages(
  { format, sections, title }: Pick<HymnFrame, 'format' | 'sections' | 'title'>,
  signal: AbortSignal,
  { localOnly = false } = {},
): Promise<void> {
  const unusable = () => new Error(t('指定的歌词或谱式已不可用。'))
  if (format === 'lyrics') {
    // For lyrics one section with words is enough, and no page has to be loaded.
    if (!(sections as LyricSection[] | undefined)?.some(hasWords)) throw unusable()
    return
  }
  if (!sections?.length) throw unusable()
  // The signal is looked at before each page, so an aborted check starts no further load.
  for (const [index, page] of (sections as ScorePage[]).entries()) {
    signal.throwIfAborted()
    const loaded = await loadScore(page, title, index, { signal, localOnly })
    // A page that failed still comes back as an element, and its class tells the failure. Without
    // this look a broken page would pass.
    if (!loaded.classList.contains('hymn-score-error')) continue
    // The element's own text becomes the reason, unless the page has to be downloaded first: the
    // cause 'download-score' sets that failure apart from the others.
    if (!loaded.dataset.downloadRequired) throw new Error(loaded.textContent ?? '')
    throw new Error(t('歌谱需要联网下载。'), { cause: 'download-score' })
  }
}

const readFile = async (file: AssetReference | undefined) => (await storage.files<unknown>(file)) as Blob | undefined

/** The sounds and films that have proved themselves in this page, by their content. */
const playable = new Set<string>()

/**
 * The file comes as a function, so a clip that has already proved itself is not read again.
 */
async function checkClip(
  type: MediaType,
  hash: string | undefined,
  read: () => Promise<Blob | undefined>,
  signal: AbortSignal,
): Promise<void> {
  // The type belongs to the name: a file that passed as audio is still checked when it is to serve
  // as video.
  const name = `${type} ${hash}`
  if (playable.has(name)) return
  await checkMediaFile(type, await read(), signal)
  // A check that throws never gets here, so a failed clip is tried again next time. Clips without
  // a hash stay out: they would share one name, such as "audio undefined", and the first to pass
  // would vouch for the rest.
  if (hash) playable.add(name)
}

/**
 * The hash of the stored file goes before the one the cue carries, so the proof belongs to the
 * stored content where there is one.
 */
async function checkListedClip({ kind, mediaId, file }: MediaContent, signal: AbortSignal): Promise<void> {
  const hash = (await storage.storedAssetHash('mediaFiles', mediaId)) ?? file?.$asset
  await checkClip(kind, hash, () => readMediaFile(mediaId, file), signal)
}

async function checkCountdown(task: CountdownTask<AssetReference>, signal: AbortSignal): Promise<void> {
  if (task.background === 'file') {
    const { wallpaper } = task
    const read = () => readFile(wallpaper)
    // A missing wallpaper does not count as a video. It goes on to the picture branch, which
    // reports it when nothing can be read.
    if (wallpaper?.type.startsWith('video/')) await checkClip('video', wallpaper.$asset, read, signal)
    else {
      const picture = await read()
      if (!picture) throw new Error(t('找不到本机素材。'))
      await checkPicture(picture)
    }
  }
  const { soundtrack } = task
  if (task.music === 'file') await checkClip('audio', soundtrack?.$asset, () => readFile(soundtrack), signal)
}

/**
 * Resolves without a value when the item can be shown, and rejects with the reason otherwise. The
 * download option matters for hymns alone: unless it is set, score pages are loaded with
 * localOnly.
 */
export async function checkReadinessItem(
  item: CueContent,
  signal: AbortSignal,
  { download = false } = {},
): Promise<void> {
  switch (item.kind) {
    case 'presentation': {
      const { deckId, page, revision, mediaIndex } = item.state
      return checkPresentation(deckId, page, signal, { revision, checkMedia: true, mediaIndex })
    }
    case 'scripture':
      // The resolved passage is dropped; what counts is that resolving it did not fail.
      await resolveScriptureSnapshot(item.state, { signal })
      return
    case 'hymn':
      return checkScorePages({ ...item.state, title: item.title }, signal, { localOnly: !download })
    case 'video':
    case 'audio':
      return checkListedClip(item, signal)
    case 'quick-page': {
      const { imageId } = item.state
      // A page without an image has nothing that could be missing.
      if (!imageId) return
      const file = await readMediaFile(imageId, item.file)
      if (!file) throw new Error(t('临时页的图片无法读取。'))
      return checkPicture(file)
    }
    case 'countdown':
      return checkCountdown(item.task, signal)
    default:
      throw new Error(t('没有匹配内容。'))
  }
}

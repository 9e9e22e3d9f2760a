// Which file of the application folder stands behind a path of the hymnals.

export interface HymnAsset {
  /** Path in the application folder. */
  file: string
  type: string
  /** Set for score pages, which the object store may have too. */
  page?: ScorePage
}

export interface ScorePage {
  /** The hymnal's folder and the file, as the store and the cache have them. */
  path: string
  extension: ImageExtension
}

const imageTypes = { jpg: 'image/jpeg', png: 'image/png', gif: 'image/gif', webp: 'image/webp' } as const
export type ImageExtension = keyof typeof imageTypes

const fixedAssets: Record<string, HymnAsset> = {
  'assets/hymn-import.xlsx': {
    file: 'assets/hymn-import.xlsx',
    type: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  },
  'data/hymn-lyrics.json': { file: 'data/hymn-lyrics.json', type: 'application/json' },
  'local-hymns/new.pdf': { file: 'tmp/pdfs/new-hymnal-original.pdf', type: 'application/pdf' },
}

const scoreBooks = 'new|supplement|choruses|praise1218|canaan|yage'
const indexPath = new RegExp(`^local-hymns/(${scoreBooks})\\.json$`)
const scorePath = new RegExp(`^local-hymns/((?:${scoreBooks})/\\d{1,4}-[1-9]\\d*\\.(jpg|png|gif|webp))$`)
/** Pages that were JPEG files once; saved songs still ask for them by that name. */
const correctedPage = /^canaan\/(158|159|286)-1\.(?:jpg|png)$/

/** Nothing for a path that is none of the hymnals'. */
export function hymnAsset(path: string): HymnAsset | undefined {
  if (Object.hasOwn(fixedAssets, path)) return fixedAssets[path]
  const book = indexPath.exec(path)?.[1]
  if (book) return { file: `tmp/pdfs/${book}/index.json`, type: 'application/json' }
  const [, score, extension] = scorePath.exec(path) ?? []
  if (!score) return undefined
  const page = { path: score, extension: extension as ImageExtension }
  const corrected = correctedPage.exec(score)?.[1]
  return corrected
    ? { file: `data/hymn-scores/canaan/${corrected}-1.png`, type: imageTypes.png, page }
    : { file: `tmp/pdfs/${score}`, type: imageTypes[page.extension], page }
}

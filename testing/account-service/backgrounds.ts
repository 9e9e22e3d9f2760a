// Moving backgrounds, which need no account.
import { createHash } from 'node:crypto'
import { Refusal, type Routes } from './exchange.ts'

export interface BackgroundEntry {
  id: string
  title: string
  category?: string
  /** A JPEG picture as a data address. */
  poster: string
}

/** An entry as the catalog has it. */
interface ListedBackground extends BackgroundEntry {
  size: number
  sha256: string
}

export function createBackgrounds() {
  const catalog: ListedBackground[] = []
  const videos = new Map<string, Uint8Array<ArrayBuffer>>()
  const routes: Routes = {
    'GET motion-backgrounds': () => Response.json({ assets: catalog }),
    'GET /motion-backgrounds/:/:.mp4'({ params }) {
      const video = videos.get(params.join('/'))
      if (!video) throw new Refusal(404, '找不到此动态背景，请刷新后重试。')
      return new Response(video, { headers: { 'Content-Length': `${video.length}`, 'Content-Type': 'video/mp4' } })
    },
  }
  return {
    routes,
    /** As it is listed; a test may spoil it. */
    catalog,
    /** Replaces what has the same id. */
    add(entry: BackgroundEntry, video: Uint8Array<ArrayBuffer>): ListedBackground {
      const sha256 = createHash('sha256').update(video).digest('hex')
      const listed = { ...entry, size: video.length, sha256 }
      const place = catalog.findIndex(({ id }) => id === entry.id)
      catalog.splice(place < 0 ? catalog.length : place, 1, listed)
      videos.set(`${entry.id}/${sha256}`, video)
      return listed
    },
  }
}

// Where the pages' Bible texts and hymnals come from: the built-in edition ships with them, the generic one takes
// them from a content pack in the data directory.
import { join } from 'node:path'
import { applicationDirectory } from './application.ts'
import type { HostRequest } from './host-request.ts'
import { createHymnAssetLoader } from './hymns/hymn-assets.ts'
import { type ContentRoute, hymnPaths } from './router.ts'
import { openContentPack, packedTexts } from './scripture/content-pack.ts'
import type { ServiceConfiguration } from './service-config.ts'

export async function openContent(
  { edition, contentChecksums }: ServiceConfiguration,
  userDirectory: string,
  dataDirectory: string,
  request: HostRequest,
): Promise<ContentRoute[]> {
  const hymnals = { root: applicationDirectory, cacheDirectory: join(userDirectory, 'score-cache'), request }
  if (edition === 'built-in') {
    return [{ paths: hymnPaths, load: createHymnAssetLoader({ ...hymnals, configDirectory: userDirectory }) }]
  }
  const pack = await openContentPack(dataDirectory, contentChecksums)
  return [
    packedTexts(pack?.files),
    { paths: hymnPaths, load: createHymnAssetLoader({ ...hymnals, importedFiles: pack?.files }) },
  ]
}

// The files of films and sounds, as cues name them.
import { type AssetReference, storage } from '../../common/storage.ts'

/** The library's own copy comes first. `own` is what the cue names for the case that it was removed there. */
export async function readMediaFile(mediaId: string, own: AssetReference | undefined): Promise<Blob | undefined> {
  const stored = await storage.get('mediaFiles', mediaId)
  return stored instanceof Blob ? stored : ((await storage.files<unknown>(own)) as Blob | undefined)
}

// Serves the hymnals' own files and score pages. It knows no path yet, so the shipped files answer.

export interface HymnAssetOptions {
  /** The application directory. */
  root: string
  configDirectory: string
  cacheDirectory: string
}

/** Answers nothing for a path that is not one of its own. */
export type HymnAssetLoader = (
  path: string,
  method: string,
  options: { localOnly: boolean },
) => Promise<Response | undefined>

export function createHymnAssetLoader(_options: HymnAssetOptions): HymnAssetLoader {
  return async () => undefined
}

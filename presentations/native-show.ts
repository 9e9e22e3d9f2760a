// The panel that runs a file as PowerPoint's own show, on Windows.

export interface NativeShow {
  /** The output windows are back in front, which has ended the show. */
  stopped(): void
}

export function setupNativeShow(): NativeShow {
  return { stopped() {} }
}

/** What a browser has for its own sake, and neither shell may use. */
export const unusedFeatures: readonly string[] = [
  // The system's media keys and player controls would stop a film on one screen alone.
  'HardwareMediaKeyHandling',
  // A process for the next site that somebody may visit: the program's pages are of one.
  'SpareRendererForSitePerProcess',
]

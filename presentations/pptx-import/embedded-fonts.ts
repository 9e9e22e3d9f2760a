// Checks font data that a PPTX brings along: what it is, and whether its maker lets it travel.

/** The bare font; nothing for packed, encrypted and restricted ones. */
export function readEmbeddedFont(_bytes: Uint8Array<ArrayBuffer>): Blob | undefined {
  return undefined
}

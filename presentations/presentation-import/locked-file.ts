// Tells whether an old PPT file is locked by a password, which no converter can open.

/** A stream of the file begins at a multiple of this many bytes. */
const streamStep = 64
/** The record that names the last editor, and its mark where everything else is encrypted. */
const editorRecord = 0x0ff6
const lockedMark = 0xf3d1c4df
const recordLength = 16

export function isLockedPpt({ buffer, byteOffset, byteLength }: Uint8Array): boolean {
  const view = new DataView(buffer, byteOffset, byteLength)
  for (let place = 0; place + recordLength <= byteLength; place += streamStep) {
    if (view.getUint16(place + 2, true) === editorRecord && view.getUint32(place + 12, true) === lockedMark) return true
  }
  return false
}

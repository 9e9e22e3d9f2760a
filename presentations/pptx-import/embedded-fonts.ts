// Checks font data that a PPTX brings along: what it is, and whether its maker lets it travel.

const shortestFont = 12
const longestFont = 16 * 1024 * 1024

const wrapperHeader = 82
const wrapperMark = 0x504c
const compressed = 0x4
const encrypted = 0x10000000

const trueType = 0x00010000
/** `OTTO` */
const openType = 0x4f54544f
/** `OS/2` */
const permissionTable = 0x4f532f32
const tableRecord = 16
const restricted = 0x0002
const bitmapsOnly = 0x0200

/** Takes the font out of its Embedded OpenType wrapper; a bare font comes back whole. */
function unwrap(bytes: Uint8Array<ArrayBuffer>): Uint8Array<ArrayBuffer> | undefined {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  const isWrapped =
    bytes.length >= wrapperHeader &&
    view.getUint32(0, true) === bytes.length &&
    view.getUint16(34, true) === wrapperMark
  if (!isWrapped) return bytes
  const length = view.getUint32(4, true)
  if (length < shortestFont || length > bytes.length - wrapperHeader) return undefined
  if (view.getUint32(12, true) & (compressed | encrypted)) return undefined
  return bytes.subarray(bytes.length - length)
}

function mayTravel(font: Uint8Array): boolean {
  const view = new DataView(font.buffer, font.byteOffset, font.byteLength)
  if (![trueType, openType].includes(view.getUint32(0))) return false
  const tables = view.getUint16(4)
  const end = shortestFont + tables * tableRecord
  if (end > font.length) return false
  for (let record = shortestFont; record < end; record += tableRecord) {
    if (view.getUint32(record) !== permissionTable) continue
    const offset = view.getUint32(record + 8)
    const length = view.getUint32(record + 12)
    if (length < 10 || offset + length > font.length) return false
    return (view.getUint16(offset + 8) & (restricted | bitmapsOnly)) === 0
  }
  return false
}

/** The bare font; nothing for packed, encrypted and restricted ones. */
export function readEmbeddedFont(bytes: Uint8Array<ArrayBuffer>): Blob | undefined {
  if (bytes.length < shortestFont || bytes.length > longestFont) return undefined
  const font = unwrap(bytes)
  return font && mayTravel(font) ? new Blob([font]) : undefined
}

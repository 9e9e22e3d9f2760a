/*
 * Checks which embedded fonts are accepted and that the accepted ones come out byte for byte.
 * Small hand-built fonts, bare or in a wrapper, go through `readEmbeddedFont`, and the resulting
 * blob is compared with the expected bytes. A case without expected bytes has to yield undefined.
 */
import { expect, test } from 'vitest'
import { readEmbeddedFont } from './embedded-fonts.ts'

/** A font with nothing but the table that says what it may be used for. */
function makeFont(permission: number, { kind = 0x00010000, table = 'OS/2' } = {}): Uint8Array<ArrayBuffer> {
  // 12 bytes of header, 16 for one table record and 12 for the table itself. The table thus starts
  // at 28, and its permission field at 28 + 8 = 36.
  const font = new Uint8Array(40)
  const view = new DataView(font.buffer)
  view.setUint32(0, kind)
  view.setUint16(4, 1)
  font.set(new TextEncoder().encode(table), 12)
  view.setUint32(20, 28)
  view.setUint32(24, 12)
  view.setUint16(36, permission)
  return font
}

function wrap(font: Uint8Array, flags = 0): Uint8Array<ArrayBuffer> {
  // The header here is 8 bytes longer than the shortest one allowed, so the font is only found by
  // counting back from the end.
  const wrapped = new Uint8Array(90 + font.length)
  const view = new DataView(wrapped.buffer)
  view.setUint32(0, wrapped.length, true)
  view.setUint32(4, font.length, true)
  view.setUint32(12, flags, true)
  view.setUint16(34, 0x504c, true)
  wrapped.set(font, 90)
  return wrapped
}

const free = makeFont(0)
const viewable = makeFont(0x0004)
const cases: [name: string, bytes: Uint8Array<ArrayBuffer>, font?: Uint8Array][] = [
  ['a bare one', free, free],
  ['one in a wrapper', wrap(free), free],
  ['one for showing and printing', viewable, viewable],
  ['a restricted one', makeFont(0x0002)],
  ['one whose bitmaps alone may travel', makeFont(0x0200)],
  ['one that says nothing', makeFont(0, { table: 'name' })],
  ['a packed one', wrap(free, 0x4)],
  ['an encrypted one', wrap(free, 0x10000000)],
  ['one of another kind', makeFont(0, { kind: 0x774f4646 })],
  ['half of one', free.slice(0, 32)],
]
test.each(cases)('fonts come along where their makers allow it: %s', async (_, bytes, font) => {
  const taken = readEmbeddedFont(bytes)
  expect(taken && new Uint8Array(await taken.arrayBuffer())).toEqual(font)
})

/*
 * Checks the archive module by round trips and by files made or spoilt by hand. `write` builds
 * archives through `createArchive`, which stores entries uncompressed, while `zipSync` supplies
 * compressed ones, so the declared and the packed size each get their turn as the larger. What
 * comes out is compared as whole lists and maps, which pins the order of entries as well as their
 * bytes.
 */
import { zipSync } from 'fflate'
import { expect, test } from 'vitest'
import { type ArchiveEntry, createArchive, openArchive } from './archive.ts'

const text = (value: string) => new TextEncoder().encode(value)

async function write(files: Record<string, Uint8Array>): Promise<Uint8Array> {
  const archive = createArchive()
  for (const [name, bytes] of Object.entries(files)) archive.add(name, bytes)
  return new Uint8Array(await archive.finish().arrayBuffer())
}

const accept = () => {}

/** Writes another size into the directory, for the first of its entries. */
function declareSize(archive: Uint8Array, size: number): Uint8Array {
  // The copy has a buffer of its own that begins at byte 0, so offsets found in the buffer fit,
  // and the caller's archive stays as it was.
  const lie = archive.slice()
  const directory = Buffer.from(lie.buffer).indexOf(Buffer.from('PK\x01\x02', 'latin1'))
  // In a directory entry the unpacked size stands 24 bytes in. The packed size, four bytes before
  // it, keeps its true value.
  new DataView(lie.buffer).setUint32(directory + 24, size, true)
  return lie
}

test('an archive gives back what was put in, and has the same bytes every time', async () => {
  const files = { 'assets/a.bin': new Uint8Array(70_000).fill(7), 'empty.bin': text(''), '歌词.json': text('{"a":1}') }
  const archive = await write(files)
  expect(await write(files)).toEqual(archive)
  const { entries, unpack } = openArchive(archive, accept)
  expect(entries).toEqual([
    { name: 'assets/a.bin', size: 70_000 },
    { name: 'empty.bin', size: 0 },
    { name: '歌词.json', size: 7 },
  ])
  // A name that the archive lacks is left out of the map and raises no error.
  expect([...unpack(['歌词.json', 'missing'])]).toEqual([['歌词.json', text('{"a":1}')]])
  expect(unpack(Object.keys(files))).toEqual(new Map(Object.entries(files)))
})

test('an entry is judged by what it can unpack to, whatever it declares', async () => {
  const judged: ArchiveEntry[] = []
  const judge = (entry: ArchiveEntry) => void judged.push(entry)
  // Declares 40 but packs 5000, so the larger is the packed size. In the next archive the zeros
  // pack to far less than the 5000 declared.
  openArchive(declareSize(await write({ stored: new Uint8Array(5000) }), 40), judge)
  openArchive(zipSync({ packed: new Uint8Array(5000) }), judge)
  expect(judged).toEqual([
    { name: 'stored', size: 5000 },
    { name: 'packed', size: 5000 },
  ])
})

test('a refusal reaches the caller; a damaged file fails without a message', async () => {
  const archive = await write({ a: text('first'), b: text('second') })
  const refuse = ({ name }: ArchiveEntry) => {
    if (name === 'b') throw new Error('文档包内部文件无效。')
  }
  expect(() => openArchive(archive, refuse)).toThrow('文档包内部文件无效。')

  const messageOf = (bytes: Uint8Array) => {
    try {
      openArchive(bytes, accept).unpack(['a'])
    } catch (error) {
      return (error as Error).message
    }
    // Tells a reading that succeeded from one that failed with an empty message.
    return undefined
  }
  const packed = zipSync({ a: text('word '.repeat(1000)) })
  // Its packed bytes begin behind a header of 30 bytes and the name.
  const spoilt = packed.slice().fill(255, 31, 41)
  // The first two have no ZIP structure, and the third is cut before the directory at its end. The
  // last keeps its directory, so it opens and fails when `a` is unpacked.
  for (const bytes of [text(''), text('%PDF-1.7'), archive.subarray(0, 60), spoilt]) expect(messageOf(bytes)).toBe('')
})

// The signature at the end of a single Mac program or library: digests of its own pages and of what belongs to it.
import { createHash } from 'node:crypto'
import { readFileSync, writeFileSync } from 'node:fs'

const pageBytes = 4096
const memoryPageBytes = 0x4000
const digestBytes = 32
const directoryHeaderBytes = 88
const marks = {
  program: 0xfeedfacf,
  container: 0xfade0cc0,
  directory: 0xfade0c02,
  requirements: 0xfade0c01,
  seal: 0xfade0b01,
}
const commands = { segment: 0x19, signature: 0x1d }
const executableKind = 2

const sha256 = (bytes: Uint8Array) => createHash('sha256').update(bytes).digest()
const roundUp = (value: number, step: number) => Math.ceil(value / step) * step

/** A part of the signature begins with its mark and its length. */
function part(mark: number, ...content: Buffer[]): Buffer {
  const head = Buffer.alloc(8)
  head.writeUInt32BE(mark)
  head.writeUInt32BE(8 + content.reduce((sum, { length }) => sum + length, 0), 4)
  return Buffer.concat([head, ...content])
}

const numbers = (...values: number[]) => {
  const bytes = Buffer.alloc(values.length * 4)
  for (const [position, value] of values.entries()) bytes.writeUInt32BE(value, position * 4)
  return bytes
}

/** Where the program keeps what the signature changes or names. */
function findPlaces(bytes: Buffer, file: string) {
  let textBytes = 0
  let linkSegment = 0
  let signature = 0
  let at = 32
  for (let left = bytes.readUInt32LE(0) === marks.program ? bytes.readUInt32LE(16) : 0; left > 0; left--) {
    const command = bytes.readUInt32LE(at)
    const name = command === commands.segment ? bytes.toString('latin1', at + 8, at + 24).replace(/\0+$/, '') : ''
    if (name === '__TEXT') textBytes = Number(bytes.readBigUInt64LE(at + 48))
    if (name === '__LINKEDIT') linkSegment = at
    if (command === commands.signature) signature = at
    at += bytes.readUInt32LE(at + 4)
  }
  if (!linkSegment || !signature) throw new Error(`${file} is no program that can be signed`)
  return { textBytes, linkSegment, signature }
}

/** Replaces the signature. The digests are those of the bundle's list of files and of its description. Answers its own. */
export function signProgram(file: string, identifier: string, [resources, information]: Buffer[] = []): Buffer {
  const program = readFileSync(file)
  const { textBytes, linkSegment, signature } = findPlaces(program, file)
  const codeBytes = program.readUInt32LE(signature + 8)

  const requirements = part(marks.requirements, numbers(0))
  const belongings = [...(resources ? [resources] : []), sha256(requirements), information ?? Buffer.alloc(digestBytes)]
  const name = Buffer.from(`${identifier}\0`)
  const pages = Math.ceil(codeBytes / pageBytes)
  const digestsAt = directoryHeaderBytes + name.length + belongings.length * digestBytes
  const directoryBytes = digestsAt + pages * digestBytes
  const seal = part(marks.seal)
  const headBytes = 12 + 3 * 8
  const signatureBytes = roundUp(headBytes + directoryBytes + requirements.length + seal.length, 16)

  // The pages' digests cover these figures.
  program.writeUInt32LE(signatureBytes, signature + 12)
  const linkBytes = codeBytes + signatureBytes - Number(program.readBigUInt64LE(linkSegment + 40))
  program.writeBigUInt64LE(BigInt(roundUp(linkBytes, memoryPageBytes)), linkSegment + 32)
  program.writeBigUInt64LE(BigInt(linkBytes), linkSegment + 48)

  const code = program.subarray(0, codeBytes)
  const digests = Array.from({ length: pages }, (_, page) =>
    sha256(code.subarray(page * pageBytes, (page + 1) * pageBytes)),
  )
  const isExecutable = program.readUInt32LE(12) === executableKind
  const adHoc = 2
  const directory = part(
    marks.directory,
    numbers(0x20400, adHoc, digestsAt, directoryHeaderBytes, belongings.length, pages, codeBytes),
    // Length and kind of a digest, no platform, and the page size as a power of two.
    Buffer.from([digestBytes, 2, 0, Math.log2(pageBytes)]),
    numbers(0, 0, 0, 0, 0, 0, 0, 0, 0, textBytes, 0, Number(isExecutable)),
    name,
    ...belongings,
    ...digests,
  )
  const index = numbers(
    0,
    headBytes,
    2,
    headBytes + directory.length,
    0x10000,
    headBytes + directory.length + requirements.length,
  )
  const whole = part(marks.container, numbers(3), index, directory, requirements, seal)
  writeFileSync(file, Buffer.concat([code, whole, Buffer.alloc(signatureBytes - whole.length)]))
  return sha256(directory).subarray(0, 20)
}

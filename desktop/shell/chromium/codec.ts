// Values on their way between page and host: JSON, with what JSON loses (undefined, bytes, dates, maps,
// sets and numbers that are no JSON) marked, so that both ends see what a structured clone would give.

/** How this end writes bytes as text and reads them back. */
export interface ByteCodec {
  toBase64(bytes: Uint8Array): string
  /**
   * The array must fill its buffer from the first byte to the last: `unpack` builds other views on
   * `bytes.buffer`, and a slice of a shared buffer would bring foreign bytes along.
   */
  fromBase64(text: string): Uint8Array<ArrayBuffer>
}

/** Larger byte arrays go beside the text, which holds their place in the list: as text they hold up a page. */
const textLimit = 64 * 1024

const mark = '$shell'

/**
 * Text is base64; a number is the place in the list of arrays that travel beside the text.
 */
type WriteBytes = (bytes: Uint8Array) => string | number
type ReadBytes = (content: string | number) => Uint8Array<ArrayBuffer>
/**
 * NaN, for example, travels as `{"$shell":"number","value":"NaN"}`.
 */
type Marked = { [mark]: string; value?: unknown }

/**
 * Uint8Array is left out on purpose: `pack` falls back to its name, and `unpack` then returns the
 * bytes as they are.
 */
const views: Record<string, new (buffer: ArrayBuffer) => object> = {
  Int8Array,
  Uint8ClampedArray,
  Int16Array,
  Uint16Array,
  Int32Array,
  Uint32Array,
  Float32Array,
  Float64Array,
  BigInt64Array,
  BigUint64Array,
  DataView,
}

function pack(value: unknown, write: WriteBytes): unknown {
  const marked = (kind: string, content?: unknown): Marked => ({ [mark]: kind, value: content })
  switch (typeof value) {
    case 'undefined':
      return marked('undefined')
    case 'number':
      return Number.isFinite(value) ? value : marked('number', String(value))
    case 'bigint':
      return marked('bigint', String(value))
    case 'function':
    case 'symbol':
      throw new Error('An object could not be cloned.')
    case 'object':
      break
    default:
      return value
  }
  if (value === null) return null
  // Unlike `map`, `Array.from` visits holes too, so they arrive as undefined and not as null.
  if (Array.isArray(value)) return Array.from(value, item => pack(item, write))
  if (value instanceof Date) return marked('Date', value.getTime())
  if (value instanceof Map) return marked('Map', pack([...value], write))
  if (value instanceof Set) return marked('Set', pack([...value], write))
  // Only name and message travel; the stack stays behind.
  if (value instanceof Error) return marked('Error', [value.name, value.message])
  if (value instanceof ArrayBuffer) return marked('ArrayBuffer', write(new Uint8Array(value)))
  if (ArrayBuffer.isView(value)) {
    // Just the part that the view covers: 4 bytes of a buffer of 1000 send 4.
    const bytes = new Uint8Array(value.buffer as ArrayBuffer, value.byteOffset, value.byteLength)
    const [name = 'Uint8Array'] = Object.entries(views).find(([, view]) => value instanceof view) ?? []
    return marked(name, write(bytes))
  }
  const record = Object.fromEntries(Object.entries(value).map(([key, item]) => [key, pack(item, write)]))
  // An object that has the mark as a key of its own is wrapped once more: `{$shell: 'x'}` becomes
  // kind `object` with the record as its value. Otherwise `unpack` would take `x` for a kind.
  return mark in record ? marked('object', record) : record
}

function unpack(value: unknown, read: ReadBytes): unknown {
  if (typeof value !== 'object' || value === null) return value
  if (Array.isArray(value)) return value.map(item => unpack(item, read))
  if (!(mark in value)) return unpackRecord(value, read)
  const { [mark]: kind, value: content } = value as Marked
  switch (kind) {
    case 'undefined':
      return undefined
    case 'number':
      return Number(content)
    case 'bigint':
      return BigInt(content as string)
    case 'object':
      // Not through `unpack`, which would find the mark in this record and read it as a kind
      // again.
      return unpackRecord(content as object, read)
    case 'Date':
      return new Date(content as number)
    case 'Map':
      return new Map(unpack(content, read) as [unknown, unknown][])
    case 'Set':
      return new Set(unpack(content, read) as unknown[])
    case 'Error': {
      const [name, message] = content as [string, string]
      // The class is lost, the name is kept: a TypeError returns as an Error named `TypeError`.
      return Object.assign(new Error(message), { name })
    }
  }
  // The kinds left over all carry bytes.
  const bytes = read(content as string | number)
  if (kind === 'ArrayBuffer') return bytes.buffer
  const View = views[kind]
  return View ? new View(bytes.buffer) : bytes
}

function unpackRecord(record: object, read: ReadBytes): object {
  return Object.fromEntries(Object.entries(record).map(([key, item]) => [key, unpack(item, read)]))
}

/** Puts large byte arrays into `aside`, where they can travel beside the text. */
export function encode(value: unknown, codec: ByteCodec, aside?: Uint8Array[]): string {
  // `push` returns the new length, so one less is the place: 0 for the first array. The array is
  // not copied here; whoever sends it must do so before it changes.
  const write = (bytes: Uint8Array) =>
    aside && bytes.length > textLimit ? aside.push(bytes) - 1 : codec.toBase64(bytes)
  return JSON.stringify(pack(value, write))
}

export function decode(text: string, codec: ByteCodec, aside: readonly (Uint8Array | undefined)[] = []): unknown {
  const read = (content: string | number) => {
    const bytes = typeof content === 'string' ? codec.fromBase64(content) : aside[content]
    // One missing array fails the whole message, so no value arrives with a gap.
    if (!bytes) throw new Error('The bytes of this message have been lost')
    return bytes as Uint8Array<ArrayBuffer>
  }
  return unpack(JSON.parse(text), read)
}

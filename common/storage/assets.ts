// Files inside stored values: on the way to the library each becomes a reference to its attachment,
// on the way back a file again. A page sends the bytes of one file object at most once, and equal references
// are one file object for as long as the page holds it.
import { type AssetReference, isAssetReference } from '../storage-types.ts'

interface AssetTransport {
  upload(file: Blob): Promise<string>
  download(asset: AssetReference): Promise<Blob>
}

export interface AssetCodec {
  encode(value: unknown): Promise<unknown>
  /** Turns references into files: all, or those that `wanted` accepts. The others stay as they are. */
  decode<T>(value: T, wanted?: (asset: AssetReference) => boolean): Promise<T>
  /** The file's reference; its bytes are sent when the page has not sent them yet. */
  reference(file: Blob): Promise<AssetReference>
  /** The value as JSON text, at once; nothing while one of its files is still to be sent. */
  textOf(value: unknown): string | undefined
}

function isObject(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null
}

function isFile(value: unknown): value is Blob {
  return value instanceof Blob
}

/** Copies the value at once, so that later changes to it do no harm, and converts each match in its place. */
async function replaceEach<V, T>(
  value: V,
  isMatch: (member: unknown) => member is T,
  convert: (match: T) => Promise<unknown>,
): Promise<V> {
  const conversions: Promise<void>[] = []
  function copy<O extends object>(source: O): O {
    const isList = Array.isArray(source)
    const target = (isList ? [...source] : { ...source }) as Record<PropertyKey, unknown>
    for (const name of isList ? source.keys() : Object.keys(source)) {
      const member = target[name]
      if (isMatch(member)) {
        const conversion = convert(member).then(result => {
          target[name] = result
        })
        conversions.push(conversion)
      } else if (isObject(member) && !isFile(member)) target[name] = copy(member)
    }
    return target as O
  }
  const root = copy({ value })
  await Promise.all(conversions)
  return root.value
}

export function createAssetCodec({ upload, download }: AssetTransport): AssetCodec {
  const references = new WeakMap<Blob, Promise<AssetReference>>()
  const stored = new WeakMap<Blob, AssetReference>()
  const files = new Map<string, WeakRef<Blob>>()
  /** The bytes that a file was made of live as long as the file: for other names, and for other windows. */
  const sources = new WeakMap<Blob, Blob>()

  async function store(file: Blob): Promise<AssetReference> {
    const asset = { $asset: await upload(file), type: file.type }
    return file instanceof File ? { ...asset, name: file.name, lastModified: file.lastModified } : asset
  }

  function reference(file: Blob): Promise<AssetReference> {
    let known = references.get(file)
    if (!known) {
      known = store(file)
      references.set(file, known)
      known.then(
        asset => stored.set(file, asset),
        // Forgotten after a failure, so that a later write tries again.
        () => references.delete(file),
      )
    }
    return known
  }

  function createFile(asset: AssetReference, bytes: Blob): Blob {
    const { type, name, lastModified } = asset
    const file = name ? new File([bytes], name, { type, lastModified }) : new Blob([bytes], { type })
    sources.set(file, bytes)
    references.set(file, Promise.resolve(asset))
    stored.set(file, asset)
    return file
  }

  async function restore(asset: AssetReference): Promise<Blob> {
    const identity = JSON.stringify([asset.$asset, asset.type, asset.name, asset.lastModified])
    const held = () => files.get(identity)?.deref()
    const known = held()
    if (known) return known
    const bytes = await download(asset)
    // Another reader may have been sooner.
    const file = held() ?? createFile(asset, bytes)
    files.set(identity, new WeakRef(file))
    return file
  }

  return {
    encode: value => replaceEach(value, isFile, reference),
    decode(value, wanted = () => true) {
      const isWanted = (member: unknown): member is AssetReference => isAssetReference(member) && wanted(member)
      return replaceEach(value, isWanted, restore)
    },
    reference,
    textOf(value) {
      let isWhole = true
      const text = JSON.stringify(value, (_, member) => {
        if (!isFile(member)) return member
        const asset = stored.get(member)
        isWhole &&= asset !== undefined
        return asset
      })
      return isWhole ? text : undefined
    },
  }
}

// What the page's end of the bridge and the host's end say to each other.

/**
 * From the page. Values are encoded texts (see codec). `aside` names the large byte arrays that belong to one: they
 * travel in requests of their own, and others may overtake such a message meanwhile.
 */
export type PageCall =
  | { kind: 'hello'; page: string }
  | { kind: 'send'; channel: string; args: string }
  | { kind: 'invoke'; id: number; channel: string; args: string; aside: string[] }
  /** A link that would open a window of its own. */
  | { kind: 'open'; url: string }

/**
 * From the page, which stands still until the answer. It travels on a road of its own: `page` names the
 * document and `after` counts its earlier calls, so that the host can take them first.
 */
export type SyncCall = { page: string; after: number } & (
  | { kind: 'sync'; channel: string; args: string }
  /** From a page that is being left: it no longer waits, and may be gone when the call arrives. */
  | { kind: 'last'; channel: string; args: string }
  | { kind: 'key'; type: string; key: string }
)

/** To the page. */
export type HostCall =
  | { kind: 'push'; channel: string; args: string }
  | { kind: 'answer'; id: number; value: string; aside: string[] }
  | { kind: 'failure'; id: number; message: string }

export interface PageOptions {
  /** Names of the page's globals for the two directions, new at every start. */
  binding: string
  receiver: string
  /** The window's owner wants to see each key before the page. */
  keys: boolean
  platform: string
}

export const syncPath = '/.shell/sync'
/** Takes large byte arrays, and gives them out below it. */
export const bytesPath = '/.shell/bytes'

/** Any script of a page can send there: nothing when it is none of the bridge's calls. */
export function readSyncCall(text: string | undefined): SyncCall | undefined {
  let call: Record<string, unknown> | null
  try {
    call = JSON.parse(text ?? '')
  } catch {
    return undefined
  }
  const { kind, page, after, channel, args, type, key } = call ?? {}
  const isText = (...values: unknown[]) => values.every(value => typeof value === 'string')
  const isKnown = kind === 'key' ? isText(type, key) : (kind === 'sync' || kind === 'last') && isText(channel, args)
  return isKnown && isText(page) && typeof after === 'number' ? (call as SyncCall) : undefined
}

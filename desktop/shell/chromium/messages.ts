// The host's end of the bridge: who listens on which channel, and how answers and failures look.
import type { PageMessage, Shell, SyncPageMessage } from '../api.ts'
import { type ByteCodec, decode, encode } from './codec.ts'
import { runSafely } from './events.ts'

type Aside = readonly (Uint8Array | undefined)[]
type RequestListener = (event: PageMessage, ...args: unknown[]) => unknown
type MessageListener = (event: SyncPageMessage, ...args: unknown[]) => void

export const hostBytes: ByteCodec = {
  toBase64: bytes => Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength).toString('base64'),
  fromBase64: text => new Uint8Array(Buffer.from(text, 'base64')),
}

export interface Messages {
  readonly ipcMain: Shell['ipcMain']
  /**
   * Runs the request's handler; gives its value as an encoded text or fails as the page shall see it. Large byte
   * arrays stand beside either text.
   */
  request(
    event: PageMessage,
    channel: string,
    args: string,
    aside: Aside,
  ): Promise<{ value: string; aside: Uint8Array[] }>
  /** Hands a message to the channel's listeners; gives the answer that they left, as an encoded text. */
  deliver(event: PageMessage, channel: string, args: string): string
}

export function createMessages(): Messages {
  const handlers = new Map<string, RequestListener>()
  const listeners = new Map<string, MessageListener[]>()
  const read = (args: string, aside?: Aside) => decode(args, hostBytes, aside) as unknown[]

  return {
    ipcMain: {
      handle(channel, listener) {
        if (handlers.has(channel)) throw new Error(`Attempted to register a second handler for '${channel}'`)
        handlers.set(channel, listener)
      },
      on: (channel, listener) => void listeners.set(channel, [...(listeners.get(channel) ?? []), listener]),
    },
    async request(event, channel, args, received) {
      try {
        const handler = handlers.get(channel)
        if (!handler) throw new Error(`No handler registered for '${channel}'`)
        const aside: Uint8Array[] = []
        const value = encode(await handler(event, ...read(args, received)), hostBytes, aside)
        return { value, aside }
      } catch (error) {
        throw new Error(`Error invoking remote method '${channel}': ${error}`)
      }
    },
    deliver(event, channel, args) {
      const message: SyncPageMessage = { ...event, returnValue: undefined }
      for (const listener of listeners.get(channel) ?? []) runSafely(() => listener(message, ...read(args)))
      return encode(message.returnValue, hostBytes)
    },
  }
}

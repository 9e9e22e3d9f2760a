// The browser's debugging protocol over two pipes: JSON texts, each ended by a zero byte.
import type { Readable, Writable } from 'node:stream'
import type { ProtocolMapping } from 'devtools-protocol/types/protocol-mapping.js'
import { runSafely } from './events.ts'

type Commands = ProtocolMapping.Commands
type Events = ProtocolMapping.Events

/**
 * One member for each event, so that a check of `method` also settles the type of `params`.
 */
export type BrowserEvent = {
  [Name in keyof Events]: { method: Name; params: Events[Name][0]; sessionId?: string }
}[keyof Events]

export type Send = <Method extends keyof Commands>(
  method: Method,
  ...params: Commands[Method]['paramsType']
) => Promise<Commands[Method]['returnType']>

export interface Connection {
  send: Send
  /** Commands to one page, and its events. */
  session(id: string, listener: (event: BrowserEvent) => void): Send
  /** Events of the browser itself. */
  listen(listener: (event: BrowserEvent) => void): void
}

interface Answer {
  id: number
  result?: unknown
  error?: { message: string }
}

/**
 * The method goes into error messages; the session tells which requests end with a page.
 */
interface Waiting {
  method: string
  sessionId: string | undefined
  resolve(result: never): void
  reject(error: Error): void
}

export function connect(input: Readable, output: Writable): Connection {
  const waiting = new Map<number, Waiting>()
  const sessions = new Map<string, (event: BrowserEvent) => void>()
  const listeners: ((event: BrowserEvent) => void)[] = []
  let lastId = 0
  let closed = false

  function receive(message: Answer | BrowserEvent): void {
    if ('id' in message) {
      const request = waiting.get(message.id)
      // A request may already have been given up; its late answer then finds nothing here and is
      // dropped.
      waiting.delete(message.id)
      if (message.error) request?.reject(new Error(`${request.method}: ${message.error.message}`))
      else request?.resolve(message.result as never)
    } else if (message.sessionId) {
      sessions.get(message.sessionId)?.(message)
    } else {
      // The session is cleared before the listeners hear of it, so its open requests are already
      // rejected by then.
      if (message.method === 'Target.detachedFromTarget') endSession(message.params.sessionId)
      for (const listener of listeners) listener(message)
    }
  }

  function giveUp(reason: string, concerns: (request: Waiting) => boolean): void {
    for (const [id, request] of waiting) {
      if (!concerns(request)) continue
      waiting.delete(id)
      request.reject(new Error(`${request.method}: ${reason}`))
    }
  }

  /** The browser leaves open what it was asked about a page that has gone. */
  function endSession(ended: string): void {
    sessions.delete(ended)
    giveUp('the page has gone', ({ sessionId }) => sessionId === ended)
  }

  // Pieces of a message whose zero byte has not come yet. After the chunks `{"id"` and `:1}\0{"i`,
  // one message has been handled and `{"i` waits here.
  let parts: Buffer[] = []
  input.on('data', (chunk: Buffer) => {
    let start = 0
    for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, start)) {
      parts.push(chunk.subarray(start, end))
      // Decoded only when complete, since a chunk may end in the middle of a character.
      const text = Buffer.concat(parts).toString()
      parts = []
      start = end + 1
      runSafely(() => receive(JSON.parse(text)))
    }
    if (start < chunk.length) parts.push(chunk.subarray(start))
  })

  function end(): void {
    // From now on `sender` rejects at once; a new request would otherwise wait for an answer that
    // cannot come.
    closed = true
    giveUp('the browser has ended', () => true)
  }
  input.on('close', end)
  // Writing to a browser that has just ended fails; whoever waits for the answer learns it from the close.
  input.on('error', () => {})
  output.on('error', () => {})

  const sender =
    (sessionId?: string): Send =>
    (method, ...[params]) =>
      new Promise((resolve, reject) => {
        if (closed) return reject(new Error(`${method}: the browser has ended`))
        // All sessions draw from one count, because their requests share the map `waiting`.
        const id = ++lastId
        waiting.set(id, { method, sessionId, resolve, reject })
        // JSON leaves out an undefined `sessionId`, which makes this a command to the browser
        // itself. It also escapes zero characters inside strings, so the byte at the end stays
        // unique.
        output.write(`${JSON.stringify({ id, method, params, sessionId })}\0`)
      })

  return {
    send: sender(),
    session(id, listener) {
      // Events that come for a session before this call are dropped.
      sessions.set(id, listener)
      return sender(id)
    },
    listen: listener => void listeners.push(listener),
  }
}

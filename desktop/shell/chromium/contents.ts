// One window's page: its navigation, its end of the bridge, its zoom and its keys.
import { readFileSync } from 'node:fs'
import type { Protocol } from 'devtools-protocol'
import type { PageMessage, ShellEvent, WebContents } from '../api.ts'
import { encode } from './codec.ts'
import type { BrowserEvent, Send } from './connection.ts'
import { Events } from './events.ts'
import { hostBytes, type Messages } from './messages.ts'
import type { Origins } from './origins.ts'
import { type HostCall, type PageCall, type PageOptions, readSyncCall, type SyncCall, syncPath } from './wire.ts'

export interface ContentsOptions {
  messages: Messages
  origins: Origins
  /** Random part of the names that the bridge's two ends call each other by. */
  secret: string
  /** The page's end of the bridge, as a script. */
  runtime: string
  preload: string | undefined
  /** Zoom or sound has changed. */
  onFit(): void
}

/** A page that the browser has made. */
export interface PageTarget {
  targetId: string
  send: Send
  /** Settles when `preparePage` has taken effect. */
  prepared: Promise<unknown>
}

type WindowOpenHandler = Parameters<WebContents['setWindowOpenHandler']>[0]

const bindingName = (secret: string) => `shellCall${secret}`

/** What every page needs before it shows anything; the browser keeps it for all documents to come. */
export function preparePage(send: Send, secret: string): Promise<unknown> {
  const prepared = Promise.all([
    send('Page.enable'),
    send('Page.setLifecycleEventsEnabled', { enabled: true }),
    send('Runtime.enable'),
    send('Inspector.enable'),
    send('Runtime.addBinding', { name: bindingName(secret) }),
    // The page keeps drawing while its window is hidden, minimised or in the background.
    send('Emulation.setFocusEmulationEnabled', { enabled: true }),
    send('Fetch.enable', { patterns: [{ urlPattern: `*${syncPath}` }, { resourceType: 'Document' }] }),
  ])
  // A page that closes meanwhile needs nothing of it.
  prepared.catch(() => {})
  return prepared
}

function pageScript(runtime: string, options: PageOptions, preload: string | undefined): string {
  const bridge = preload && `(require, process, module = { exports: {} }, exports = module.exports) => {\n${preload}\n}`
  return `(() => {\n${runtime}\nshellPage.start(${JSON.stringify(options)}, ${bridge ?? 'undefined'})\n})()`
}

/** An event whose listeners may keep it from happening. */
export function createShellEvent(): { event: ShellEvent; prevented(): boolean } {
  let prevented = false
  return {
    event: {
      preventDefault() {
        prevented = true
      },
    },
    prevented: () => prevented,
  }
}

export class Contents extends Events implements WebContents {
  readonly #options: ContentsOptions
  readonly #session = Promise.withResolvers<Send>()
  readonly #preload: string | undefined
  #frameId = ''
  #prepared: Promise<unknown> = Promise.resolve()
  #url = ''
  #scripted = false
  #destroyed = false
  /** The page's script context and how many calls came from it. */
  #context: { id: number; uniqueId: string } | undefined
  #page = ''
  #calls = 0
  #heldCalls: { requestId: string; call: SyncCall }[] = []
  /** The address that the host itself loads just now. */
  #loading: string | undefined
  /** Settles when the last load that the host asked for has ended, in whatever way. */
  loaded = Promise.resolve()
  #painted = Promise.withResolvers<void>()
  #loadedId = ''
  #openHandler: WindowOpenHandler = () => ({ action: 'deny' })
  #zoomFactor = 1
  #muted = false

  constructor(options: ContentsOptions) {
    super()
    this.#options = options
    this.#preload = options.preload && readFileSync(options.preload, 'utf8')
    // A window that closes before it has a page: nobody waits for one any more.
    this.#session.promise.catch(() => {})
  }

  /** Takes over the page that the browser has made for this window. */
  attach({ targetId, send, prepared }: PageTarget): void {
    this.#frameId = targetId
    this.#prepared = prepared
    this.#session.resolve(send)
  }

  destroy(): void {
    this.#destroyed = true
    this.#session.reject(new Error('Object has been destroyed'))
    this.emit('destroyed')
  }

  /** Settles when the page shows its first picture, or has loaded without one. */
  get painted(): Promise<void> {
    return Promise.race([this.#painted.promise, this.loaded])
  }

  get zoomFactor(): number {
    return this.#zoomFactor
  }

  get muted(): boolean {
    return this.#muted
  }

  getURL(): string {
    return this.#url
  }

  isDestroyed(): boolean {
    return this.#destroyed
  }

  setZoomFactor(factor: number): void {
    this.#zoomFactor = factor
    this.#options.onFit()
  }

  setAudioMuted(muted: boolean): void {
    this.#muted = muted
    this.#options.onFit()
  }

  setWindowOpenHandler(handler: WindowOpenHandler): void {
    this.#openHandler = handler
  }

  loadURL(url: string): Promise<void> {
    const load = this.#load(url)
    this.loaded = load.catch(() => {})
    return load
  }

  async #load(url: string): Promise<void> {
    const fail = (reason: string) => new Error(`${reason} loading '${url}'`)
    const gone = Promise.withResolvers<never>()
    const onDestroyed = () => gone.reject(fail('ERR_FAILED (-2)'))
    this.once('destroyed', onDestroyed)
    try {
      await Promise.race([this.#navigate(url, fail), gone.promise])
    } finally {
      this.off('destroyed', onDestroyed)
    }
  }

  async #navigate(url: string, fail: (reason: string) => Error): Promise<void> {
    this.#url = url
    const send = await this.#session.promise
    if (!this.#scripted) {
      this.#scripted = true
      const { secret } = this.#options
      const options: PageOptions = {
        binding: bindingName(secret),
        receiver: `shellAnswer${secret}`,
        keys: this.listenerCount('before-input-event') > 0,
        platform: process.platform,
      }
      const source = pageScript(this.#options.runtime, options, this.#preload)
      // The next document's process gets only what this one has confirmed.
      await Promise.all([this.#prepared, send('Page.addScriptToEvaluateOnNewDocument', { source })])
    }
    this.#loading = this.#options.origins.toBrowser(url)
    const { loaderId, errorText } = await send('Page.navigate', { url: this.#loading })
    this.#loading = undefined
    if (errorText) throw fail(errorText.replace('net::', ''))
    // Without a loader the page only moved within its document.
    while (loaderId && this.#loadedId !== loaderId) await new Promise<void>(resolve => this.once('loaded', resolve))
    // The browser's key for the page before would lead back to the empty one.
    await send('Page.resetNavigationHistory')
  }

  async executeJavaScript(code: string, userGesture = false): Promise<unknown> {
    await this.loaded
    const { result, exceptionDetails } = await this.command('Runtime.evaluate', {
      expression: code,
      userGesture,
      awaitPromise: true,
      returnByValue: true,
    })
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
    return result.value
  }

  readonly command: Send = async (...command) => (await this.#session.promise)(...command)

  send(channel: string, ...args: unknown[]): void {
    this.#call({ kind: 'push', channel, args: encode(args, hostBytes) }, this.#context?.uniqueId)
  }

  /** To the document that the call is meant for; a document that has gone needs no answer. */
  #call(call: HostCall, uniqueContextId: string | undefined): void {
    if (!uniqueContextId) return
    const expression = `shellAnswer${this.#options.secret}(${JSON.stringify(call)})`
    this.command('Runtime.evaluate', { expression, uniqueContextId }).catch(() => {})
  }

  receive({ method, params }: BrowserEvent): void {
    switch (method) {
      case 'Page.frameStartedNavigating':
        this.#startNavigation(params, false)
        break
      case 'Page.frameNavigated':
        if (params.frame.id !== this.#frameId) break
        this.#url = this.#options.origins.toShell(params.frame.url + (params.frame.urlFragment ?? ''))
        break
      case 'Page.navigatedWithinDocument':
        this.#startNavigation(params, true)
        if (params.frameId === this.#frameId) this.#url = this.#options.origins.toShell(params.url)
        break
      case 'Page.lifecycleEvent':
        if (params.frameId !== this.#frameId) break
        if (params.name === 'firstPaint') this.#painted.resolve()
        if (params.name !== 'load') break
        this.#loadedId = params.loaderId
        this.emit('loaded')
        break
      case 'Page.windowOpen':
        // The layer itself lets pages open the windows that the host asks for.
        if (params.url.endsWith(`#${this.#options.secret}`)) break
        this.#openHandler({ url: this.#options.origins.toShell(params.url) })
        break
      case 'Page.javascriptDialogOpening':
        // A page that objects to being left stays, without a question.
        if (params.type === 'beforeunload')
          this.command('Page.handleJavaScriptDialog', { accept: false }).catch(() => {})
        break
      case 'Inspector.targetCrashed':
        this.emit('render-process-gone', createShellEvent().event, { reason: 'crashed' })
        break
      case 'Runtime.executionContextCreated':
        if (params.context.auxData?.frameId === this.#frameId && params.context.auxData.isDefault) {
          this.#context = params.context
          this.#heldCalls = this.#heldCalls.filter(({ call }) => call.page !== this.#page)
          this.#calls = 0
          this.#page = ''
        }
        break
      case 'Runtime.consoleAPICalled':
        if (params.type === 'error') this.#tellError(...params.args)
        break
      case 'Runtime.exceptionThrown': {
        const { text, exception } = params.exceptionDetails
        this.#tellError({ type: 'string', value: text }, ...(exception ? [exception] : []))
        break
      }
      case 'Runtime.bindingCalled':
        if (params.executionContextId === this.#context?.id) this.#receiveCall(JSON.parse(params.payload))
        break
      case 'Fetch.requestPaused':
        this.#receiveRequest(params)
        break
    }
  }

  /** Of an error only its first line, as in Electron. */
  #tellError(...parts: Protocol.Runtime.RemoteObject[]): void {
    const words = parts.map(({ value, description = '' }) => value ?? description.split('\n    at ')[0])
    this.emit('console-message', { level: 'error', message: words.join(' ') })
  }

  #startNavigation({ frameId, url }: { frameId: string; url: string }, isSameDocument: boolean): void {
    const isMainFrame = frameId === this.#frameId
    this.emit('did-start-navigation', { url: this.#options.origins.toShell(url), isMainFrame, isSameDocument })
  }

  #sender(): PageMessage {
    return { sender: this, senderFrame: { url: this.#url } }
  }

  #receiveCall(call: PageCall): void {
    this.#calls++
    const { messages } = this.#options
    const context = this.#context?.uniqueId
    if (call.kind === 'hello') this.#page = call.page
    if (call.kind === 'open') this.#openHandler({ url: this.#options.origins.toShell(call.url) })
    if (call.kind === 'send') messages.deliver(this.#sender(), call.channel, call.args)
    if (call.kind === 'invoke') {
      const { id } = call
      const { parcels } = this.#options.origins
      messages.request(this.#sender(), call.channel, call.args, call.aside.map(parcels.take)).then(
        ({ value, aside }) => this.#call({ kind: 'answer', id, value, aside: aside.map(parcels.keep) }, context),
        (error: Error) => this.#call({ kind: 'failure', id, message: error.message }, context),
      )
    }
    this.#answerHeldCalls()
  }

  #receiveRequest({ requestId, request, frameId }: Protocol.Fetch.RequestPausedEvent): void {
    if (request.url.endsWith(syncPath)) {
      const call = readSyncCall(request.postData)
      if (call) this.#heldCalls.push({ requestId, call })
      else this.command('Fetch.fulfillRequest', { requestId, responseCode: 400 }).catch(() => {})
      this.#answerHeldCalls()
      return
    }
    const url = this.#options.origins.toShell(request.url + (request.urlFragment ?? ''))
    const { event, prevented } = createShellEvent()
    // A file to be saved comes as a document, too, but only one to be shown asks for a secure answer.
    const isShown = 'Upgrade-Insecure-Requests' in request.headers
    if (isShown && frameId === this.#frameId && !this.#loading) this.emit('will-navigate', { ...event, url })
    const answer = prevented()
      ? this.command('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
      : this.command('Fetch.continueRequest', { requestId, headers: this.#withPass(request) })
    answer.catch(() => {})
  }

  #withPass({ url, headers }: Protocol.Network.Request): Protocol.Fetch.HeaderEntry[] {
    const entries = Object.entries(headers).map(([name, value]) => ({ name, value: String(value) }))
    return [...entries, ...this.#options.origins.passFor(url)]
  }

  /** Answers the waiting page once everything that it sent before has been taken. */
  #answerHeldCalls(): void {
    for (const held of this.#heldCalls.splice(0)) {
      const { call, requestId } = held
      if (call.kind !== 'last' && (call.page !== this.#page || call.after > this.#calls)) {
        this.#heldCalls.push(held)
        continue
      }
      const text =
        call.kind === 'key'
          ? this.#askForKey(call)
          : this.#options.messages.deliver(this.#sender(), call.channel, call.args)
      const body = Buffer.from(text).toString('base64')
      this.command('Fetch.fulfillRequest', { requestId, responseCode: 200, body }).catch(() => {})
    }
  }

  #askForKey({ type, key }: { type: string; key: string }): string {
    const { event, prevented } = createShellEvent()
    this.emit('before-input-event', event, { type, key })
    return encode(prevented(), hostBytes)
  }
}

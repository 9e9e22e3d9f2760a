// Registers the answers to the pages' requests against the typed table of channels.
import type { HostResult, OneWayChannels, RequestChannels } from '../../common/bridge-api.ts'
import { type Host, isConsole } from '../host.ts'
import type { PageMessage } from '../shell/api.ts'
import { errorMessage, tellableError } from '../storage-error.ts'

type Answer<Channel extends keyof RequestChannels> = RequestChannels[Channel]['result']

/** Answers whoever asks; the listener tests the sender itself. */
export function answerAnyone<Channel extends keyof RequestChannels>(
  host: Host,
  channel: Channel,
  listener: (event: PageMessage, ...args: unknown[]) => Answer<Channel> | Promise<Answer<Channel>>,
): void {
  host.shell.ipcMain.handle(channel, async (event, ...args) => {
    try {
      return await listener(event, ...args)
    } catch (error) {
      throw tellableError(error)
    }
  })
}

/** Answers the console page; any other sender's request fails with the refusal. */
export function answerConsole<Channel extends keyof RequestChannels>(
  host: Host,
  channel: Channel,
  refusal: () => string,
  listener: (event: PageMessage, ...args: unknown[]) => Answer<Channel> | Promise<Answer<Channel>>,
): void {
  answerAnyone(host, channel, (event, ...args) => {
    if (!isConsole(host, event)) throw new Error(refusal())
    return listener(event, ...args)
  })
}

/** Hears the console page; any other sender is ignored without a word. */
export function hearConsole(host: Host, channel: keyof OneWayChannels, listener: (...args: unknown[]) => void): void {
  host.shell.ipcMain.on(channel, (event, ...args) => {
    if (isConsole(host, event)) listener(...args)
  })
}

/** A failure travels as a value here, so that its status arrives too. */
export async function hostResult(
  work: () => Promise<unknown>,
  label: (message: string) => string = message => message,
): Promise<HostResult> {
  try {
    return { ok: true, value: await work() }
  } catch (failure) {
    const error = tellableError(failure)
    const { status } = error as { status?: unknown }
    return { ok: false, status: typeof status === 'number' ? status : 0, message: label(errorMessage(error)) }
  }
}

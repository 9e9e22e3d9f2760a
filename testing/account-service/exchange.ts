// What the routes of the small account service are made of: a request as they see it, and their refusals.
import type { IncomingMessage } from 'node:http'
import type { Account } from './accounts.ts'

export interface Exchange {
  /** The parts of the path where the route has a colon. */
  params: string[]
  query: URLSearchParams
  /** The JSON body; nothing for other kinds, which are read from `upload`. */
  body: Record<string, unknown>
  upload: IncomingMessage
  /** Who has signed in; refuses everybody else. */
  account(): Account
  /** The cookie's token. */
  token: string | undefined
}

/** By method and path below `/api/`, for example `GET file-library/file/:`. A path from the root stands as it is. */
export type Routes = Record<string, (exchange: Exchange) => Response | Promise<Response>>

export class Refusal extends Error {
  readonly status: number
  constructor(status: number, message: string) {
    super(message)
    this.status = status
  }
}

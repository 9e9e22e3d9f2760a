// The settings of this installation. The start-up reads them before anything else, so that an edition
// with another link scheme needs only other values here.

type Edition = 'built-in' | 'generic'

/** The page build puts in the digests of the files that it ships. */
declare const shippedContentChecksums: Readonly<Record<string, string>>

const edition: Edition = 'built-in'
const linkSchemes: Record<Edition, string> = { 'built-in': 'velarion', generic: 'velarion-generic' }

export interface ServiceConfiguration {
  /** Address of the account service; empty: none is set up, and everything works offline. */
  origin: string
  /** `built-in` brings Bible texts and hymns along, `generic` takes them from a content pack. */
  edition: Edition
  /** SHA-256 of the texts that a content pack must hold, by their path; without them no pack is valid. */
  contentChecksums?: Readonly<Record<string, string>>
  /** The scheme of links that open the console at a task. */
  linkScheme: string
  /** The one address that the console may open in the system's browser; empty: the console offers no guide. */
  userGuideUrl: string
}

/** Passwords travel there: only an encrypted connection will do, or a service on this very machine. */
export function readServiceOrigin(address = ''): string {
  if (!address) return ''
  const url = URL.parse(address)
  const isSafe = url?.protocol === 'https:' || (url?.protocol === 'http:' && url.hostname === '127.0.0.1')
  if (isSafe && url?.href === `${url?.origin}/`) return url.origin
  console.error('账号服务地址无效', 'HANXING_SERVICE_ORIGIN')
  return ''
}

/** In the form in which a page's link asks for it. */
export function readGuideUrl(address = ''): string {
  if (!address) return ''
  const url = URL.parse(address)
  if (url?.protocol === 'https:') return url.href
  console.error('使用手册地址无效', 'HANXING_GUIDE_URL')
  return ''
}

export const serviceConfiguration: ServiceConfiguration = {
  origin: readServiceOrigin(process.env.HANXING_SERVICE_ORIGIN),
  edition,
  contentChecksums: typeof shippedContentChecksums === 'undefined' ? undefined : shippedContentChecksums,
  linkScheme: linkSchemes[edition],
  userGuideUrl: readGuideUrl(process.env.HANXING_GUIDE_URL),
}

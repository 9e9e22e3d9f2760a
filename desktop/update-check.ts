// Asks the maker's update service whether there is a newer version for this system. Downloads nothing:
// the operator opens the download's address in the browser.
import type { UpdateAnswer } from '../common/bridge-api.ts'
import type { Shell } from './shell/api.ts'

/**
 * `platform` and `arch` are joined to the manifest's key, such as `win32-x64`. The address is
 * unchecked until `checkForUpdate` reads it.
 */
export interface UpdateSource {
  manifestUrl: unknown
  currentVersion: string
  platform: string
  arch: string
}

/**
 * One signal runs through request and body, so this is the time for both together.
 */
const timeoutMs = 8000
const manifestLimitBytes = 1024 * 1024

/**
 * Answers the text as it was given, not the parsed form. An address that can't be parsed is null
 * and fails at the comparison of protocols.
 */
function readAddress(value: unknown): string {
  if (typeof value !== 'string') throw new Error('Missing update URL')
  const address = URL.parse(value)
  if (address?.protocol !== 'https:' || address.username || address.password) throw new Error('Invalid update URL')
  return value
}

/**
 * Gives `v1.0.12` as [1, 0, 12]. Nine digits at most keep each part exact as a number.
 */
function readVersion(value: unknown): number[] {
  const parts = typeof value === 'string' && /^v?(\d{1,9})\.(\d{1,9})\.(\d{1,9})$/.exec(value)
  if (!parts) throw new Error('Invalid release version')
  return parts.slice(1).map(Number)
}

function isNewer(offered: number[], current: number[]): boolean {
  // The first part that differs decides: 1.2.0 against 1.1.9 differs at position 1, and 2 > 1.
  // Equal versions give -1 and so false.
  const part = offered.findIndex((value, position) => value !== current[position])
  return part >= 0 && offered[part]! > current[part]!
}

/** Reads the body as text; ends with the signal even where the network facility leaves a body hanging. */
async function readBody(response: Response, signal: AbortSignal): Promise<string> {
  if (!response.body) return ''
  const reader = response.body.getReader()
  const aborted = new Promise<never>((_, reject) => {
    // A signal that has already ended sends no further event, so its state is looked at first.
    if (signal.aborted) reject(signal.reason)
    signal.addEventListener('abort', () => reject(signal.reason), { once: true })
  })
  // Once the body is read nobody waits for this promise, and a later abort would count as an
  // unhandled rejection.
  aborted.catch(() => {})
  const chunks: Uint8Array[] = []
  let sizeBytes = 0
  try {
    while (true) {
      const { done, value } = await Promise.race([reader.read(), aborted])
      if (done) return Buffer.concat(chunks).toString('utf8')
      chunks.push(value)
      sizeBytes += value.length
      // Counted as the chunks come, whatever length the answer claims, so at most one chunk beyond
      // the limit is held.
      if (sizeBytes > manifestLimitBytes) throw new Error('Update manifest is too large')
    }
  } finally {
    // Runs on success, timeout and excess alike. It isn't awaited, since a hanging body could hold
    // up the result.
    reader.cancel().catch(() => {})
  }
}

function readReleases(text: string): Record<string, { version?: unknown; downloadUrl?: unknown } | null> {
  const releases = JSON.parse(text)?.releases
  if (typeof releases !== 'object' || releases === null || Array.isArray(releases)) {
    throw new Error('Invalid update manifest')
  }
  return releases
}

export async function checkForUpdate(
  net: Shell['net'],
  { manifestUrl, currentVersion, platform, arch }: UpdateSource,
): Promise<UpdateAnswer & { downloadUrl?: string }> {
  if (manifestUrl === undefined || manifestUrl === null || manifestUrl === '') return { status: 'unconfigured' }
  const address = readAddress(manifestUrl)
  const signal = AbortSignal.timeout(timeoutMs)
  // A redirect fails, since it could lead to an address that `readAddress` hasn't seen.
  const response = await net.fetch(address, { cache: 'no-store', credentials: 'omit', redirect: 'error', signal })
  if (!response.ok) throw new Error(`Update request failed: ${response.status}`)
  const releases = readReleases(await readBody(response, signal))
  const key = `${platform}-${arch}`
  if (!Object.hasOwn(releases, key)) return { status: 'unavailable' }
  // An entry that is null counts as empty and then fails for its missing version.
  const { version, downloadUrl } = releases[key] ?? {}
  // The download's address is read only for a newer version, so a faulty one doesn't disturb the
  // answer `current`.
  if (!isNewer(readVersion(version), readVersion(currentVersion))) return { status: 'current', currentVersion }
  return {
    status: 'available',
    currentVersion,
    version: String(version).replace(/^v/, ''),
    downloadUrl: readAddress(downloadUrl),
  }
}

/*
 * Checks the update check at two levels. Most tests call `checkForUpdate` with a fetch that
 * answers from memory, mostly through `check`, which wraps one release in a manifest for version
 * 1.0.11 on `win32-x64`. The last one goes through the channels that `registerUpdates` sets up on
 * a fake host, where the order of calls matters: what may be opened depends on the latest check.
 */
import { expect, test, vi } from 'vitest'
import { openFakeHost } from '../testing/fake-host.ts'
import { fakeDisplay } from '../testing/fake-shell.ts'
import { version as hostVersion } from './application.ts'
import { registerUpdates } from './channels.ts'
import { checkForUpdate } from './update-check.ts'

const manifestUrl = 'https://updates.example/manifest.json'
const downloadUrl = 'https://updates.example/download'

/**
 * Whether `manifestUrl` is present in `source` counts, not its value, so a test can pass on an
 * unusable address. `fetch` comes back too, to show whether anything was asked.
 */
function check(release: unknown, source: { manifestUrl?: unknown; releases?: unknown } = {}) {
  const fetch = vi.fn(async () => Response.json({ releases: source.releases ?? { 'win32-x64': release } }))
  const result = checkForUpdate(
    { fetch },
    {
      manifestUrl: 'manifestUrl' in source ? source.manifestUrl : manifestUrl,
      currentVersion: '1.0.11',
      platform: 'win32',
      arch: 'x64',
    },
  )
  return { fetch, result }
}

// Parts are compared as numbers from the left: 100 is more than 11 although its text sorts first,
// and in 0.9.99 the leading 0 decides before the 99 is looked at.
test.each([
  ['v1.0.12', { status: 'available', currentVersion: '1.0.11', version: '1.0.12', downloadUrl }],
  ['1.0.100', { status: 'available', version: '1.0.100' }],
  ['2.0.0', { status: 'available', version: '2.0.0' }],
  ['1.0.11', { status: 'current', currentVersion: '1.0.11' }],
  ['v1.0.9', { status: 'current' }],
  ['0.9.99', { status: 'current' }],
])('an offered %s', async (version, answer) => {
  expect(await check({ version, downloadUrl }).result).toMatchObject(answer)
})

// The third part of 1.0.1234567890 has ten digits, one more than is taken. The last two versions
// are newer, since only then is the download's address read.
test.each([
  ['1.0', downloadUrl, 'Invalid release version'],
  ['1.0.1234567890', downloadUrl, 'Invalid release version'],
  ['1.0.12', 'http://updates.example/download', 'Invalid update URL'],
  ['1.0.12', undefined, 'Missing update URL'],
])('a release %s at %s fails', async (version, address, message) => {
  await expect(check({ version, downloadUrl: address }).result).rejects.toThrow(message)
})

test('a manifest without this system offers nothing', async () => {
  expect(await check(null, { releases: { 'darwin-arm64': {} } }).result).toEqual({ status: 'unavailable' })
  // A list is an object to `typeof` too, so it needs a refusal of its own.
  await expect(check(null, { releases: [] }).result).rejects.toThrow('Invalid update manifest')
  const inherited = checkForUpdate(
    { fetch: async () => Response.json({ releases: {} }) },
    { manifestUrl, currentVersion: '1.0.11', platform: 'to', arch: 'String' },
  )
  expect(await inherited).toEqual({ status: 'unavailable' })
})

test('only a plain HTTPS address is ever asked', async () => {
  // These fail by protocol, by user name, by not being an address and by not being text; the
  // pattern below fits both messages.
  for (const address of ['http://updates.example/', 'https://user@updates.example/', 'nonsense', 5]) {
    const { fetch, result } = check(null, { manifestUrl: address })
    await expect(result).rejects.toThrow(/update URL/)
    expect(fetch).not.toHaveBeenCalled()
  }
  expect(await check(null, { manifestUrl: '' }).result).toEqual({ status: 'unconfigured' })
})

test('a body that never ends fails after eight seconds', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  // The fake clock doesn't drive the platform's own `AbortSignal.timeout`, so this one is built on
  // the faked `setTimeout`.
  const timeout = vi.spyOn(AbortSignal, 'timeout').mockImplementation(delayMs => {
    const controller = new AbortController()
    setTimeout(() => controller.abort(new Error('too late')), delayMs)
    return controller.signal
  })
  try {
    // Ten bytes arrive and the stream stays open, so the next read waits for ever and only the
    // signal can end it.
    const endless = new Response(new ReadableStream({ start: stream => stream.enqueue(new Uint8Array(10)) }))
    const source = { manifestUrl, currentVersion: '1.0.11', platform: 'win32', arch: 'x64' }
    const result = checkForUpdate({ fetch: async () => endless }, source)
    const settled = vi.fn()
    // Attached before the clock moves, so that the rejection is handled at once and its moment can
    // be told: not at 7999 ms, but at 8000.
    result.catch(settled)
    await vi.advanceTimersByTimeAsync(7999)
    expect(settled).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(1)
    await expect(result).rejects.toThrow('too late')
  } finally {
    timeout.mockRestore()
    vi.useRealTimers()
  }
})

test('the console learns of a newer version, never of its address, and may open it until the next check', async () => {
  const { fake, host, consoleWindow } = openFakeHost([fakeDisplay(1, '', 0)])
  registerUpdates(host, manifestUrl)
  const ask = (channel: string, frameUrl?: string) => fake.send(consoleWindow, channel, [], frameUrl)
  const release = { version: '999.0.0', downloadUrl }
  let answer = (_: Response) => {}
  // Each request hangs until the test calls `answer`, which belongs to the latest one.
  fake.fetch = () => new Promise(resolve => (answer = resolve))

  expect(await ask('update:download')).toBe(false)
  const first = ask('update:check')
  // A second check during the first is turned away without a request. Had it sent one, `answer`
  // would now belong to it and the first would hang.
  expect(await ask('update:check')).toEqual({ status: 'error' })
  answer(Response.json({ releases: { [`${process.platform}-${process.arch}`]: release } }))
  // `toEqual` allows no further member, so this also shows that the address is held back.
  expect(await first).toEqual({ status: 'available', currentVersion: hostVersion, version: '999.0.0' })

  // The same window is refused when the call comes from another page's frame.
  expect(await ask('update:download', 'hanxing://app/projection.html')).toBe(false)
  expect(await ask('update:download')).toBe(true)
  expect(await ask('update:download')).toBe(true)
  expect(fake.opened).toEqual([downloadUrl, downloadUrl])

  // A failed check also withdraws the address that the earlier one had found.
  const failing = ask('update:check')
  answer(new Response('', { status: 503 }))
  expect(await failing).toEqual({ status: 'error' })
  expect(await ask('update:download')).toBe(false)
})

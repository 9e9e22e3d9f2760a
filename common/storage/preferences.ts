// `localState`: the preferences, read from a cache of the page and saved in the library. A save waits for
// the host and is then told to the other windows.

import type { PreferenceAnswer } from '../bridge-api.ts'
import { t } from '../i18n.ts'
import { hostError, requestLibrary } from './requests.ts'

/** Preferences with the calling shape of a page's local storage. A failed save throws. */
export interface PreferenceStore {
  getItem(key: string): string | null
  setItem(key: string, value: string): void
  removeItem(key: string): void
}

/** Every key that is kept as a preference begins so. */
export const preferencePrefix = 'hanxing'
/** The live state stays in the page's own local storage, where the output pages follow its changes. */
export const liveKey = 'hanxing-live-v1'
const channelName = 'hanxing-settings-sqlite-v1'

export function createPreferences(): { localState: PreferenceStore; load(): Promise<void> } {
  const cache = new Map<string, string>()
  const channel = new BroadcastChannel(channelName)

  function remember(key: string, value: unknown): void {
    if (typeof value === 'string') cache.set(key, value)
    else cache.delete(key)
  }

  /** Joined before the rows are read: what another window saves meanwhile is newer than the rows. */
  async function load(): Promise<void> {
    const announced = new Set<string>()
    channel.addEventListener('message', ({ data }: MessageEvent<unknown>) => {
      const { key, value } = (data ?? {}) as { key?: unknown; value?: unknown }
      if (typeof key !== 'string' || !key.startsWith(preferencePrefix)) return
      announced.add(key)
      remember(key, value)
    })
    // The space also holds records, and play orders are large.
    const { rows } = await requestLibrary('list', { space: 'preferences', prefix: preferencePrefix, texts: true })
    for (const { key, value } of rows) {
      if (!announced.has(key)) remember(key, value)
    }
  }

  function save(key: string, value: string | null): void {
    const answer: PreferenceAnswer = window.localPreferences.save(key, value)
    if (!answer.ok) throw hostError(answer, t('设置保存失败。'))
    remember(key, value)
    channel.postMessage({ key, value })
  }

  return {
    load,
    localState: {
      getItem: key => (key === liveKey ? localStorage.getItem(key) : (cache.get(key) ?? null)),
      setItem(key, value) {
        if (key === liveKey) localStorage.setItem(key, value)
        else save(key, String(value))
      },
      removeItem(key) {
        if (key === liveKey) localStorage.removeItem(key)
        else save(key, null)
      },
    },
  }
}

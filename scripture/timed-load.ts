// Bounds the loading of editions, so that a disk that hangs ends in a message.
import { t } from '../common/i18n.ts'

const loadTimeoutMs = 8000

/** Gives the load up after 8 seconds, or when the caller does; only the first fails with a message of its own. */
export async function loadInTime<T>(load: (signal: AbortSignal) => Promise<T>, caller?: AbortSignal): Promise<T> {
  const time = new AbortController()
  const timer = setTimeout(() => time.abort(), loadTimeoutMs)
  try {
    return await load(caller ? AbortSignal.any([caller, time.signal]) : time.signal)
  } catch (error) {
    throw time.signal.aborted ? new Error(t('经文载入超时。请刷新重试。')) : error
  } finally {
    clearTimeout(timer)
  }
}

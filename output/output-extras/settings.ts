// The settings of what the screens show besides the scene: live notice, projection clock, speaker message
// and caption background. Every save is announced to the other windows.

import { localState, readLocal } from '../../common/storage.ts'
import { cutText, isHexColor } from '../../common/ui-actions.ts'
import { fieldsOf } from '../../common/unchecked.ts'
import type {
  BackgroundMode,
  LiveNotice,
  NoticePaletteKey,
  NoticePalettes,
} from '../../common/widgets/output-tools/props.ts'

export const noticeKey = 'hanxing-output-notice-v1'
export const clockKey = 'hanxing-projection-clock-v1'
export const speakerMessageKey = 'hanxing-stage-message-v1'
export const broadcastBackgroundKey = 'hanxing-broadcast-background-v1'
export const prompterControlKey = 'hanxing-prompter-control-v1'

export const noticeLimit = 300
const defaultOpacity = 90

export const noticePalettes = {
  charcoal: { label: '石墨', background: '#202124', color: '#FFFFFF' },
  ivory: { label: '暖白', background: '#F7F3E8', color: '#26231C' },
  navy: { label: '深蓝', background: '#18345C', color: '#F5F9FF' },
  forest: { label: '深绿', background: '#153D33', color: '#F3FCF7' },
  amber: { label: '琥珀', background: '#F5D98B', color: '#302406' },
} as const satisfies NoticePalettes

type ClockSize = 'small' | 'normal' | 'large'

export interface ProjectionClockSettings {
  visible: boolean
  size: ClockSize
}

export const backgroundModes: readonly BackgroundMode[] = ['black', 'green', 'custom', 'transparent']

export const prompterRates = [0.5, 0.75, 1, 1.5, 2] as const
export type PrompterAction = 'play' | 'pause' | 'up' | 'down' | 'speed'

export interface PrompterControl {
  key: typeof prompterControlKey
  page: string
  frameId?: string
  action: PrompterAction
  rate: number
}

interface SettingChange {
  key: string
  value: unknown
}

/** Absent where the platform has no such channels; the windows then rely on reading the settings again. */
export const extrasChannel =
  typeof BroadcastChannel === 'undefined' ? undefined : new BroadcastChannel('hanxing-output-extras-v1')

/** A channel does not reach the window that sends, so its own notices follow this event. */
export const noticeChanges = new EventTarget()

/** Calls back with the new value at each change of a setting in another window. */
export function followSetting(key: string, changed: (value: unknown) => void): void {
  extrasChannel?.addEventListener('message', ({ data }: MessageEvent<unknown>) => {
    const message = fieldsOf(data)
    if (message.key === key) changed(message.value)
  })
}

/** What is stored may be anything, so each reader checks it. */
export const read = (key: string, fallback: unknown): unknown => readLocal(key, fallback)

/** Fails when the setting cannot be stored; then nobody hears of it. */
export function save(key: string, value: unknown): void {
  localState.setItem(key, JSON.stringify(value))
  extrasChannel?.postMessage({ key, value } satisfies SettingChange)
  if (key === noticeKey) noticeChanges.dispatchEvent(new CustomEvent('change', { detail: value }))
}

/** Text in one line: white space that holds a line break becomes one space. */
export function singleLineNotice(value: unknown): string {
  return String(value ?? '').replace(/[\s\u0085]+/g, space => (/[\v\r\n\u0085\u2028\u2029]/.test(space) ? ' ' : space))
}

export function normalizeNotice(value: unknown = {}): LiveNotice {
  const given = fieldsOf(value)
  const text = cutText(singleLineNotice(given.text).trim(), noticeLimit)
  const opacity = given.backgroundOpacity
  return {
    text,
    visible: text !== '' && given.visible === true,
    position: given.position === 'top' ? 'top' : 'bottom',
    broadcast: given.broadcast === true,
    palette:
      typeof given.palette === 'string' && Object.hasOwn(noticePalettes, given.palette)
        ? (given.palette as NoticePaletteKey)
        : 'charcoal',
    backgroundOpacity: Number.isInteger(opacity) ? Math.min(Math.max(opacity as number, 0), 100) : defaultOpacity,
  }
}

export function readNotice(): LiveNotice {
  return normalizeNotice(read(noticeKey, {}))
}

export function normalizeClock(value: unknown): ProjectionClockSettings {
  const { visible, size } = fieldsOf(value)
  return { visible: visible !== false, size: size === 'small' || size === 'large' ? size : 'normal' }
}

export function readProjectionClock(): ProjectionClockSettings {
  return normalizeClock(read(clockKey, {}))
}

export function saveProjectionClock(settings: ProjectionClockSettings): void {
  save(clockKey, normalizeClock(settings))
}

export function readSpeakerMessage(fallback = ''): string {
  const message = read(speakerMessageKey, fallback)
  return typeof message === 'string' ? message : fallback
}

/** The colour to paint behind the captions, or `transparent`. */
export function broadcastBackground(value: unknown = {}): string {
  const { mode, color } = fieldsOf(value)
  if (mode === 'transparent') return 'transparent'
  if (mode === 'green') return '#00ff00'
  return mode === 'custom' && isHexColor(color) ? color : '#000000'
}

// Reminder overlays: while PowerPoint's own show covers the screens, the active reminder stands in a
// click-through window above it on every audience display.
import { privateOrigin } from './application.ts'
import { coveringOptions } from './cover-display.ts'
import { type Host, readRecord } from './host.ts'
import type { ProjectionWindows } from './projection-windows.ts'
import type { Display, ShellWindow } from './shell/api.ts'

export interface ReminderWindows {
  syncNativeReminder(): void
  closeReminderWindows(): void
}

/** A longer delay would overflow the platform's timer and end at once; the next evaluation renews it anyway. */
const longestDelayMs = 2 ** 31 - 1

/** When the active reminder ends, in epoch milliseconds; 0 when none is active. */
function readActiveUntil(state: unknown): number {
  const active = (state as { active?: { until?: unknown } | null } | undefined | null)?.active
  return typeof active?.until === 'number' ? active.until : 0
}

export function createReminderWindows(
  host: Host,
  outputs: Pick<ProjectionWindows, 'targetDisplays' | 'displayRole'>,
): ReminderWindows {
  const reminderWindows = new Map<number, ShellWindow>()
  let closeTimer: NodeJS.Timeout | undefined

  function closeReminder(id: number): void {
    const window = reminderWindows.get(id)
    reminderWindows.delete(id)
    window?.destroy()
  }

  function closeReminderWindows(): void {
    clearTimeout(closeTimer)
    for (const id of [...reminderWindows.keys()]) closeReminder(id)
  }

  function createReminder(display: Display, until: number): void {
    const window = new host.shell.BrowserWindow({
      ...display.bounds,
      ...coveringOptions,
      show: false,
      focusable: false,
      skipTaskbar: true,
      title: `${host.text('岚光投影')} · ${host.text('提醒')}`,
      backgroundColor: '#152b36',
      webPreferences: { sandbox: true, backgroundThrottling: false },
    })
    reminderWindows.set(display.id, window)
    window.setAlwaysOnTop(true, 'screen-saver')
    window.setIgnoreMouseEvents(true)
    window.webContents.setWindowOpenHandler(() => ({ action: 'deny' }))
    window.on('closed', () => {
      if (reminderWindows.get(display.id) === window) reminderWindows.delete(display.id)
    })
    window.loadURL(`${privateOrigin}/reminder.html`).then(
      () => {
        if (!window.isDestroyed() && host.nativePlaying && until > Date.now()) window.showInactive()
      },
      // Without its page the overlay stays hidden, and the show goes on.
      () => {},
    )
  }

  function syncNativeReminder(): void {
    const until = host.nativePlaying ? readActiveUntil(readRecord(host.library, 'reminders', 'state')) : 0
    if (until <= Date.now()) {
      closeReminderWindows()
      return
    }
    const displays = outputs.targetDisplays().filter(display => outputs.displayRole(display) === 'audience')
    for (const id of [...reminderWindows.keys()]) if (!displays.some(display => display.id === id)) closeReminder(id)
    for (const display of displays) {
      const window = reminderWindows.get(display.id)
      if (window) window.setBounds(display.bounds)
      else createReminder(display, until)
    }
    clearTimeout(closeTimer)
    closeTimer = setTimeout(closeReminderWindows, Math.min(Math.max(0, until - Date.now()), longestDelayMs))
  }

  return { syncNativeReminder, closeReminderWindows }
}

import { DatabaseSync } from 'node:sqlite'
import { afterEach, expect, test, vi } from 'vitest'
import { openFakeHost } from '../testing/fake-host.ts'
import { fakeDisplay } from '../testing/fake-shell.ts'
import { createProjectionWindows } from './projection-windows.ts'
import { createReminderWindows } from './reminder-windows.ts'

afterEach(() => void vi.useRealTimers())

async function openReminders() {
  vi.useFakeTimers({ now: 1_000_000 })
  const opened = openFakeHost([fakeDisplay(1, 'Booth', 0), fakeDisplay(2, 'Hall', 1920), fakeDisplay(3, 'Stage', 3840)])
  const { fake, host } = opened
  const outputs = createProjectionWindows(host, { selection: null, roles: {} })
  await outputs.saveSelection([2, 3], { 3: 'stage' })
  const reminders = createReminderWindows(host, outputs)
  return {
    ...opened,
    remind: async (activeForMs: number | null) => {
      const active = activeForMs === null ? null : { until: Date.now() + activeForMs }
      host.library.commit([{ space: 'reminders', key: 'state', type: 'put', value: { tasks: [], active } }])
      reminders.syncNativeReminder()
      await vi.advanceTimersByTimeAsync(0)
    },
    evaluate: reminders.syncNativeReminder,
    overlays: () => fake.windows.filter(window => !window.destroyed),
  }
}

test('an overlay stands over the audience display alone, and only during a native show', async () => {
  const { host, remind, overlays } = await openReminders()
  await remind(5000)
  expect(overlays()).toEqual([])
  host.nativePlaying = true
  await remind(5000)
  expect(overlays()).toMatchObject([
    {
      bounds: { x: 1920 },
      visible: true,
      focused: false,
      clickThrough: true,
      level: 'screen-saver',
      options: { focusable: false, skipTaskbar: true },
    },
  ])
  expect(overlays()[0]?.options.webPreferences).not.toHaveProperty('preload')
  host.nativePlaying = false
  await remind(5000)
  expect(overlays()).toEqual([])
})

test('the overlay closes when the reminder ends, and a longer reminder keeps it', async () => {
  const { host, remind, overlays } = await openReminders()
  host.nativePlaying = true
  await remind(1000)
  const [first] = overlays()
  await vi.advanceTimersByTimeAsync(900)
  await remind(1000)
  await vi.advanceTimersByTimeAsync(999)
  expect(overlays()).toEqual([first])
  await vi.advanceTimersByTimeAsync(1)
  expect(overlays()).toEqual([])
  await remind(40 * 24 * 3_600_000)
  expect(overlays()).toHaveLength(1)
  await remind(null)
  expect(overlays()).toEqual([])
})

test('a damaged reminder record shows no overlay and leaves the show alone', async () => {
  const { host, remind, evaluate, overlays } = await openReminders()
  host.nativePlaying = true
  await remind(5000)
  const library = new DatabaseSync(host.library.path)
  library.exec("UPDATE records SET value = '{' WHERE namespace = 'reminders'")
  library.close()
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  evaluate()
  expect(overlays()).toEqual([])
  log.mockRestore()
})

test('an overlay whose page comes too late stays hidden', async () => {
  const { fake, host, remind, overlays } = await openReminders()
  host.nativePlaying = true
  fake.holdLoads = true
  await remind(1000)
  host.nativePlaying = false
  overlays()[0]?.finishLoad()
  await vi.advanceTimersByTimeAsync(0)
  expect(overlays()).toMatchObject([{ visible: false }])
})

import { expect, onTestFinished, test, vi } from 'vitest'
import { Screens } from './screens.ts'
import { ChromiumWindow, type WindowSystem } from './window.ts'

const desk = { x: 0, y: 0, width: 1600, height: 900 }
const projector = { x: 1600, y: 0, width: 1920, height: 1080 }

test('where no window can be placed, one for another display fails and says what is missing', async () => {
  vi.stubEnv('DISPLAY', '')
  onTestFinished(() => void vi.unstubAllEnvs())
  const screens = new Screens()
  const details = { label: '', internal: false, scaleFactor: 1 }
  const displays = [desk, projector].map((bounds, id) => ({ ...details, id, bounds, workArea: bounds, primary: !id }))
  screens.update(displays)
  const pages = { open: () => new Promise(() => {}) }
  const system = { tabs: {}, screens, pages, opened() {} } as unknown as WindowSystem
  await expect(new ChromiumWindow(system, projector).loadURL('hanxing://app/')).rejects.toThrow('Xwayland')
})

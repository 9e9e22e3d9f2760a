// The console's orders to the output windows and to a native PowerPoint show, which take turns on the
// screens: starting the one puts the other away.
import { basename } from 'node:path'
import type { Host } from '../host.ts'
import * as presentationHost from '../presentations/presentation-host.ts'
import type { ProjectionWindows } from '../projection-windows.ts'
import type { ReminderWindows } from '../reminder-windows.ts'
import { answerConsole, hearConsole } from './handle.ts'

type Programs = Pick<typeof presentationHost, 'controlPowerPoint' | 'convertPresentation'>

/** A failure leaves the mark set, so that the next attempt stops the show again. */
async function stopNativeShow(host: Host, programs: Programs): Promise<void> {
  // Without a running show nothing is sent to PowerPoint, so callers needn't test for one first.
  if (!host.nativePlaying) return
  if (host.nativeDeck) await programs.controlPowerPoint(host.nativeDeck, 'stop')
  host.nativePlaying = false
}

export function registerProjection(
  host: Host,
  outputs: ProjectionWindows,
  programs: Programs = presentationHost,
): void {
  answerConsole(
    host,
    'projection:control',
    () => 'Invalid projection controller',
    async (_event, action, ...values) => {
      // Answers with the usual state and, beside it, what saving the selection returned.
      if (action === 'save-selection') {
        const applied = await outputs.saveSelection(values[0], values[1])
        return { ...outputs.projectionState(), applied }
      }
      if (action === 'show') {
        // The show has to end first. If stopping it fails, the request fails here and no output
        // window is opened.
        await stopNativeShow(host, programs)
        await outputs.showProjection()
      } else if (action === 'close') {
        await stopNativeShow(host, programs)
        outputs.closeAll()
      } else if (action === 'minimize') {
        outputs.minimizeProjection()
      } else if (action === 'recover-screen') {
        await outputs.recoverProjectionScreen(values[0])
      }
      // An action that none of the branches knows, such as "status", changes nothing and just
      // reads the state.
      return outputs.projectionState()
    },
  )
}

export function registerPresentations(
  host: Host,
  outputs: ProjectionWindows,
  programs: Programs = presentationHost,
  platform: string = process.platform,
): void {
  // The page gets only the file's base name; the whole path stays in the host for the later
  // orders.
  async function pickDeck(): Promise<string | null> {
    const { canceled, filePaths } = await host.shell.dialog.showOpenDialog(host.consoleWindow!, {
      properties: ['openFile'],
      filters: [{ name: 'PowerPoint', extensions: ['pptx', 'ppt'] }],
    })
    const file = filePaths[0]
    if (canceled || !file) return null
    // The old deck must still be in place here, since the stop order goes to the deck that the
    // host holds. A cancelled dialog has returned before this and leaves a running show alone.
    await stopNativeShow(host, programs)
    host.nativeDeck = file
    return basename(file)
  }

  answerConsole(
    host,
    'presentation:control',
    () => 'Invalid presentation controller',
    async (_event, action, ...values) => {
      // Converting comes before the test of the platform and needs no picked deck, while
      // everything below is for Windows.
      if (action === 'convert') return programs.convertPresentation(values[0], values[1], values[2])
      if (platform !== 'win32') throw new Error(host.text('原生放映需要 Windows 版 PowerPoint。'))
      if (action === 'pick') return pickDeck()
      if (!host.nativeDeck) throw new Error(host.text('请先选择 PowerPoint 文件。'))
      // The marks below change only once PowerPoint has carried out the order. A start that fails
      // therefore neither counts as playing nor minimizes the output windows.
      const slide = await programs.controlPowerPoint(host.nativeDeck, action, values[0])
      if (action === 'start') {
        host.nativePlaying = true
        outputs.minimizeProjection()
      } else if (action === 'stop') {
        host.nativePlaying = false
      }
      return slide
    },
  )
}

/**
 * The page gets no answer to this message, and arguments it sends along are dropped.
 */
export function registerReminders(host: Host, reminders: ReminderWindows): void {
  hearConsole(host, 'reminder:sync', () => reminders.syncNativeReminder())
}

// How a window covers a whole display and leaves it again, in each system's own way.
import type { Display, ShellWindow, WindowOptions } from './shell/api.ts'

/** What a window needs from its start on to reach every corner of its display. */
export const coveringOptions: WindowOptions = { frame: false, roundedCorners: false, enableLargerThanScreen: true }

// The full screen of macOS is a desktop space of its own, and its simple one brings the menu bar back as soon as
// another program is in front. Above all bars nothing shows, and the operator's own display keeps them.
const staysOnTop = () => process.platform === 'darwin'

export function cover(window: ShellWindow): void {
  if (staysOnTop()) window.setAlwaysOnTop(true, 'screen-saver')
  else window.setFullScreen(true)
}

export function uncover(window: ShellWindow): void {
  if (staysOnTop()) window.setAlwaysOnTop(false)
  else window.setFullScreen(false)
}

export function isCovering(window: ShellWindow, { bounds }: Display): boolean {
  if (!window.isVisible() || window.isMinimized()) return false
  if (!staysOnTop()) return window.isFullScreen()
  const { x, y, width, height } = window.getBounds()
  const isInPlace = x === bounds.x && y === bounds.y && width === bounds.width && height === bounds.height
  return isInPlace && window.isAlwaysOnTop()
}

/** On Windows a window that comes back has the keyboard at once. */
export const restoreTakesKeyboard = () => process.platform === 'win32'

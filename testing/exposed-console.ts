// Loaded into the host before it starts: it then serves the console's script with an addition that hands out its parts.
import files from 'node:fs/promises'
import { syncBuiltinESMExports } from 'node:module'

const addition = `
window.parts = { outputState, panelState, drawNow, screens, consoleState, playCue, previewCue, restoreFrame, captureLive }
`
const { readFile } = files
files.readFile = (async (path: string, ...options: []) => {
  const content = await readFile(path, ...options)
  return /build.app.app\.js$/.test(path) ? Buffer.concat([content, Buffer.from(addition)]) : content
}) as typeof readFile
syncBuiltinESMExports()

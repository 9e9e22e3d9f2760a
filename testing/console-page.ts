// The real console page in the browser, on a library of its own but without a host: its bridge objects only
// note what they are asked. For tests of what the operator sees and does in the console.
import { resolve } from 'node:path'
import type { ProjectionStatus } from '../common/projection-status.ts'
import { assemble } from '../scripts/assemble.ts'
import { openPart, type PartOptions, type PartPage } from './browser.ts'
import { pageStyles } from './page-styles.ts'

const pages = resolve(import.meta.dirname, '../pages')

const twoDisplays: ProjectionStatus = {
  version: '1.0.0',
  status: 'closed',
  displays: [
    { id: 1, name: '内建屏幕', width: 1600, height: 1000, console: true, primary: true, number: 1 },
    { id: 2, name: '外接屏幕', width: 1920, height: 1080, console: false, primary: false, number: 2 },
  ],
  selection: null,
  targetIds: [2],
  visible: [],
}

export interface ConsoleOptions {
  width?: number
  height?: number
  /** Saved before the start. */
  preferences?: Record<string, string>
  status?: ProjectionStatus
  init?: string
  /** Answers what the console asks for besides its library, for example the scripture texts. */
  handle?: PartOptions['handle']
}

/** The console page's own markup with all its rooms, without its scripts. */
export function consoleMarkup(): string {
  const markup = assemble(resolve(pages, 'index.html')).replace(
    '</body>',
    () => `${assemble(resolve(pages, 'rooms.html'))}</body>`,
  )
  const body = markup.slice(markup.indexOf('<body'), markup.indexOf('</body>')).replace(/^<body[^>]*>/, '')
  return `<meta name="theme-color" content="#f7f7f7">${body.replace(/<script[\s\S]*?<\/script>/g, '')}`
}

/** The page's global `part` has the console's state and what the tests call of it. */
export async function openConsole(options: ConsoleOptions = {}): Promise<PartPage> {
  return openPart('testing/console-entry.ts', {
    width: options.width,
    height: options.height,
    handle: options.handle,
    html: consoleMarkup(),
    css: pageStyles,
    init: `
      const status = ${JSON.stringify(options.status ?? twoDisplays)}
      const answer = async () => status
      window.asked = []
      const note = name => (...values) => void asked.push([name, ...values])
      window.consoleWindowControl = { setZoom: note('zoom'), userGuide: async () => '' }
      window.desktopUpdates = { check: async () => ({ status: 'unconfigured' }), download: async () => true }
      window.projectionWindowControl = {
        show: answer, close: answer, minimize: answer, status: answer, recoverScreen: answer,
        saveSelection: async () => ({ ...status, applied: true }), onStatus() {},
      }
      window.presentationControl = { native: false }
      window.reminderWindowControl = { sync() {} }
      window.desktopLaunchControl = { ready: note('launch') }
      if (!sessionStorage.getItem('prepared')) {
        sessionStorage.setItem('prepared', 'yes')
        for (const [key, value] of ${JSON.stringify(Object.entries(options.preferences ?? {}))}) {
          localPreferences.save(key, value)
        }
      }
      ${options.init ?? ''}`,
  })
}

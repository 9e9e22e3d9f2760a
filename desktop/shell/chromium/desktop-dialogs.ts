// Dialogs on a real display, shown by the desktop's own dialog program.
import { spawn } from 'node:child_process'
import type { FileFilter, MessageDialogOptions, OpenDialogOptions, SaveDialogOptions } from '../api.ts'
import type { DialogAnswer, ShownDialog } from './dialogs.ts'

interface Outcome {
  accepted: boolean
  text: string
}

/**
 * A program that cannot be started counts as a dialog that was not accepted.
 */
function run(args: string[]): Promise<Outcome> {
  return new Promise(resolve => {
    const child = spawn('zenity', args, { stdio: ['ignore', 'pipe', 'ignore'] })
    let text = ''
    child.stdout.on('data', chunk => {
      text += chunk
    })
    child.on('error', () => {
      console.error('Dialogs need the system package zenity')
      resolve({ accepted: false, text: '' })
    })
    // Close comes only when the output has ended, so the text is whole; exit code 0 means
    // accepted.
    child.on('close', code => resolve({ accepted: code === 0, text: text.replace(/\n$/, '') }))
  })
}

/**
 * A filter named Images with png and jpg becomes --file-filter=Images | *.png *.jpg.
 */
function filterArguments(filters: FileFilter[] = []): string[] {
  return filters.map(
    ({ name, extensions }) => `--file-filter=${name} | ${extensions.map(extension => `*.${extension}`).join(' ')}`,
  )
}

async function chooseFile(options: OpenDialogOptions | SaveDialogOptions, args: string[]): Promise<DialogAnswer> {
  const title = options.title ? [`--title=${options.title}`] : []
  const { accepted, text } = await run(['--file-selection', ...title, ...filterArguments(options.filters), ...args])
  return accepted ? text : null
}

async function chooseFiles(options: OpenDialogOptions): Promise<DialogAnswer> {
  // With a line break between them, /a and /b come as two lines and are split into ['/a', '/b'];
  // null passes through.
  const answer = await chooseFile(options, ['--multiple', '--separator=\n'])
  return typeof answer === 'string' ? answer.split('\n') : answer
}

async function showMessage(options: MessageDialogOptions): Promise<DialogAnswer> {
  const { buttons = ['OK'], cancelId, defaultId = 0, type } = options
  // With Save, Discard and Cancel, defaultId 0 and cancelId 2, this leaves Discard; Save becomes
  // the OK button and Cancel the first extra one.
  const others = buttons.filter((_, index) => index !== defaultId && index !== cancelId)
  const { accepted, text } = await run([
    type === 'error' || type === 'warning' ? '--warning' : '--info',
    '--no-markup',
    `--title=${options.title ?? ''}`,
    `--text=${[options.message, options.detail].filter(Boolean).join('\n\n')}`,
    `--ok-label=${buttons[defaultId]}`,
    ...(cancelId === undefined || cancelId === defaultId ? [] : [`--extra-button=${buttons[cancelId]}`]),
    ...others.map(label => `--extra-button=${label}`),
  ])
  if (accepted) return defaultId
  // An extra button gives another exit code but prints its label, which leads back to its number:
  // Discard gives 1. Closing the window prints nothing and gives null.
  return text ? buttons.indexOf(text) : null
}

export function showOnDesktop({ kind, options }: ShownDialog): Promise<DialogAnswer> {
  switch (kind) {
    case 'open':
      return options.properties?.includes('multiSelections') ? chooseFiles(options) : chooseFile(options, [])
    case 'save':
      return chooseFile(options, ['--save', '--confirm-overwrite', `--filename=${options.defaultPath ?? ''}`])
    case 'message':
      return showMessage(options)
    case 'error':
      // The title stands both in the window's title and above the content; OK is the only button.
      return showMessage({ type: 'error', title: options.title, message: options.title, detail: options.content })
  }
}

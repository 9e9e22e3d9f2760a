// The dialog that lists the shortcuts, with the keys named as on this platform's keyboards.

import { t } from '../common/i18n.ts'
import { $, consoleKeys, element } from '../common/ui-actions.ts'

/**
 * A key without an entry is shown as `consoleKeys` has it, because `keyCaps` falls back to the key
 * itself.
 */
const names: Readonly<Record<string, string>> = {
  Control: 'Ctrl',
  ArrowLeft: '←',
  ArrowRight: '→',
  ArrowUp: '↑',
  ArrowDown: '↓',
  PageUp: 'Page Up',
  PageDown: 'Page Down',
}
const macNames: typeof names = { ...names, Control: '⌘', Alt: 'Option' }

/** More keys than this are told by the first and the last one. */
const longestRow = 4

function readPlatform(): string {
  // The cast is there because `userAgentData` is not in the type of `navigator`, and some browsers
  // lack it. An empty platform falls through to the older property as well, since `||` is used.
  const { userAgentData } = navigator as Navigator & { userAgentData?: { platform: string } }
  return (userAgentData?.platform || navigator.platform).toLowerCase()
}

function labelSearch(platform: string): void {
  // On any other platform the hint keeps the text of the page, and that text is what gets measured
  // below.
  const hint = $('#search-key')
  if (platform.startsWith('win')) hint.textContent = 'Windows Ctrl + K'
  if (platform.startsWith('mac')) hint.textContent = 'Mac ⌘ K'
  $('#search-form').style.setProperty('--search-key-length', String(hint.textContent.length))
}

function keyCaps(id: string, modifiers: readonly string[], keys: readonly string[], isMac: boolean): HTMLElement {
  const cap = (key: string) => element('kbd', undefined, (isMac ? macNames : names)[key] ?? key)
  const caps = element('span', 'keys')
  for (const [position, modifier] of modifiers.entries()) {
    const made = cap(modifier)
    if (!position) made.id = `keyboard-shortcuts-${id}-modifier`
    caps.append(made, ' + ')
  }
  // Four keys are listed one by one with spaces between them. Five become two caps, the first and
  // the last, with a dash.
  const isRange = keys.length > longestRow
  const shown = isRange ? [keys.at(0)!, keys.at(-1)!] : keys
  for (const [position, key] of shown.entries()) caps.append(position ? (isRange ? ' – ' : ' ') : '', cap(key))
  return caps
}

function drawShortcuts(isMac: boolean): void {
  const sections = new Map<string, HTMLElement>()
  for (const [name, { keys, with: modifiers = [], words = {} }] of consoleKeys) {
    for (const [title, label] of Object.entries(words)) {
      // Sections are kept by their untranslated title, so entries with the same title share one,
      // in the order in which the titles first occur. An entry without `words` gets no row.
      const section = sections.get(title) ?? element('section')
      if (!sections.has(title)) section.append(element('h3', undefined, t(title)))
      sections.set(title, section)
      const row = element('p')
      row.append(element('span', undefined, t(label)), keyCaps(name, modifiers, keys, isMac))
      section.append(row)
    }
  }
  $('#keyboard-shortcuts-dialog .dialog-body').replaceChildren(...sections.values())
}

export function setupShortcutHelp(): void {
  const platform = readPlatform()
  labelSearch(platform)
  drawShortcuts(platform.startsWith('mac'))
  const dialog = $<HTMLDialogElement>('#keyboard-shortcuts-dialog')
  const opener = $('#keyboard-shortcuts-open')
  opener.addEventListener('click', () => {
    dialog.showModal()
    $('#keyboard-shortcuts-title').focus()
  })
  // `close` also fires when Escape ends the dialog, so the focus returns to the opener either way.
  dialog.addEventListener('close', () => opener.focus())
}

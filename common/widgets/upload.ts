// The upload button in front of a native file input, or in place of the page button that stood for one.
import { t } from '../i18n.ts'
import { actionIcon, button, element, writeHidden, writeText, writeTitle } from '../ui-actions.ts'
import { afterReset, announceChoice, keepEventsInside, replaceMethod } from './native.ts'

/**
 * Sets a button, a place for file names and a fault line beside a native file input, which remains
 * the holder of the files. A second, hidden input opens the file dialog; its selection is copied
 * into the real input and announced. Rendering reads the state back from the real input and the
 * optional trigger, and is started by observers, listeners and the input's replaced focus and
 * click methods. The adapter map keeps one entry per input until its dispose runs.
 */
export interface UploadAdapter {
  input: HTMLInputElement
  host: HTMLElement
  trigger: HTMLElement | undefined
  update(): void
  /** Gives the input and its trigger back as they were and removes the widget. */
  dispose(): void
}

export interface UploadOptions {
  /** The page button that stood for the input. */
  trigger?: HTMLElement | null
}

/**
 * The page scan skips inputs found here and disposes of the adapters whose input has left the
 * document.
 */
export const uploadAdapters = new Map<HTMLInputElement, UploadAdapter>()

/**
 * The scan also skips inputs inside an element of this class; otherwise the chooser would get a
 * widget of its own.
 */
export const uploadHostClass = 'file-upload-control'
const sourceClass = 'file-upload-source'
const triggerClass = 'file-upload-source-trigger'

/**
 * An empty result lets the caller fall back to the button's text. Just the label's first child is
 * read, so text of a widget placed later in the label stays out of the name.
 */
function accessibleName(input: HTMLInputElement): string {
  return input.ariaLabel || input.closest('label')?.firstChild?.textContent?.trim() || ''
}

function writeAttribute(target: Element, name: string, value: string | null | undefined): void {
  if (value) target.setAttribute(name, value)
  else target.removeAttribute(name)
}

export function enhanceFileUpload(input: HTMLInputElement, options: UploadOptions = {}): UploadAdapter {
  const known = uploadAdapters.get(input)
  // The options of a repeated call are ignored.
  if (known) return known

  const trigger = options.trigger ?? undefined
  // Read once: without a trigger the host keeps this state, while with one it follows the
  // trigger's.
  const startsHidden = input.hidden
  const host = element('span', uploadHostClass)
  host.dataset.uploadFor = input.id || input.name || 'score-pages'
  keepEventsInside(host)
  // The input itself would lose its files when the operator opens it again and chooses none.
  const chooser = element('input')
  chooser.type = 'file'
  chooser.hidden = true
  const opener = actionIcon(
    button('', () => chooser.click()),
    'upload',
  )
  const names = element('span', 'file-upload-names')
  const fault = element('span', 'file-upload-error')
  fault.role = 'status'
  host.append(chooser, opener, names, fault)
  const place = trigger ?? input
  place.after(host)
  trigger?.classList.add(triggerClass)
  input.classList.add(sourceClass)

  // A custom validity message keeps the input invalid until it is emptied, so message, text and
  // mark are set and cleared together.
  const setFault = (text: string) => {
    input.setCustomValidity(text)
    writeText(fault, text)
    host.toggleAttribute('data-invalid', text !== '')
  }
  const isDisabled = () => input.matches(':disabled') || trigger?.matches(':disabled') === true

  const render = () => {
    const files = Array.from(input.files ?? [])
    // Files clear the fault whichever way they came; without files a shown fault stays.
    if (files.length) setFault('')
    writeHidden(host, Boolean(trigger ? trigger.hidden : startsHidden))
    const text = trigger?.textContent?.trim() || t('选择文件')
    writeText(opener, text)
    writeTitle(opener, trigger?.title ?? '')
    opener.disabled = isDisabled()
    opener.classList.toggle('primary', trigger?.classList.contains('primary') === true)
    opener.ariaLabel = accessibleName(input) || text
    const describedBy = trigger?.getAttribute('aria-describedby') ?? input.getAttribute('aria-describedby')
    writeAttribute(opener, 'aria-describedby', describedBy)
    chooser.accept = input.accept
    chooser.multiple = input.multiple
    if (!trigger) names.replaceChildren(...files.map(({ name }) => element('span', '', name)))
  }
  const focus = () => {
    // The button may just have been disabled, and would refuse the focus.
    render()
    // The input's own focus method is replaced by this function, so calling it here would recurse
    // without end.
    HTMLElement.prototype.focus.call(host.hidden ? input : opener)
  }

  chooser.addEventListener('change', () => {
    // A FileList can't be constructed directly, so a DataTransfer builds one. The copy has to
    // precede the reset below, which empties the chooser's list.
    const selection = new DataTransfer()
    for (const file of chooser.files ?? []) selection.items.add(file)
    // The same file may be chosen again.
    chooser.value = ''
    setFault('')
    input.files = selection.files
    announceChoice(input)
  })
  const restoreFocus = replaceMethod(input, 'focus', focus)
  const restoreClick = replaceMethod(input, 'click', () => {
    render()
    if (!isDisabled()) chooser.click()
  })

  const watcher = new MutationObserver(render)
  watcher.observe(input, { attributeFilter: ['disabled', 'accept', 'multiple', 'aria-label'] })
  for (
    let fieldset = input.closest('fieldset');
    fieldset;
    fieldset = fieldset.parentElement?.closest('fieldset') ?? null
  ) {
    // A disabled fieldset disables the input without changing its attributes, so those within the
    // form are watched, from the innermost outwards.
    if (input.form?.contains(fieldset)) watcher.observe(fieldset, { attributeFilter: ['disabled'] })
  }
  if (trigger) {
    watcher.observe(trigger, { attributes: true, childList: true, characterData: true, subtree: true })
  }

  const listeners = new AbortController()
  const { signal } = listeners
  input.addEventListener('change', render, { signal })
  input.addEventListener(
    'invalid',
    event => {
      // Stops the browser's own message. The fault comes after the focus call, whose render may
      // clear it.
      event.preventDefault()
      focus()
      setFault(t('请选择文件。'))
    },
    { signal },
  )
  const clear = () => {
    setFault('')
    render()
  }
  afterReset(input.form, clear, signal)

  const adapter: UploadAdapter = {
    input,
    host,
    trigger,
    update: render,
    dispose() {
      // Stopped first, so that taking the class off the trigger below doesn't start another
      // render.
      watcher.disconnect()
      listeners.abort()
      restoreFocus()
      restoreClick()
      input.classList.remove(sourceClass)
      trigger?.classList.remove(triggerClass)
      host.remove()
      uploadAdapters.delete(input)
    },
  }
  uploadAdapters.set(input, adapter)
  render()
  return adapter
}

// The upload button in front of a native file input, or in place of the page button that stood for one.
import { Button, Upload } from 'antd'
import type { Root } from 'react-dom/client'
import { t } from '../i18n.ts'
import { element } from '../ui-actions.ts'
import { afterReset, announceChoice, keepEventsInside, replaceMethod } from './native.ts'
import { controlIcon, createWidgetRoot, kitProvider, renderNow } from './roots.tsx'

/**
 * Draws the kit's upload button in a React root beside a native file input, which remains the
 * holder of the files. The button opens the file input inside the host, the kit passes the
 * selection to `beforeUpload`, and `take` copies it into the native input and announces it. The
 * file list is then drawn from the native input, not from the kit's state. Observers and listeners
 * on the input, its fieldsets and the trigger start new renders until dispose ends them.
 */
export interface UploadAdapter {
  input: HTMLInputElement
  host: HTMLElement
  root: Root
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
 * Holds its inputs strongly, so an entry lasts until its adapter is disposed of.
 */
export const uploadAdapters = new Map<HTMLInputElement, UploadAdapter>()

export const uploadHostClass = 'file-upload-control'
const sourceClass = 'file-upload-source'
const triggerClass = 'file-upload-source-trigger'

function accessibleName(input: HTMLInputElement): string {
  return input.ariaLabel || input.closest('label')?.firstChild?.textContent?.trim() || ''
}

export function enhanceFileUpload(input: HTMLInputElement, options: UploadOptions = {}): UploadAdapter {
  const known = uploadAdapters.get(input)
  // One input gets one root; the options of a later call have no effect.
  if (known) return known

  const trigger = options.trigger ?? undefined
  const startsHidden = input.hidden
  const host = element('span', uploadHostClass)
  host.dataset.uploadFor = input.id || input.name || 'score-pages'
  keepEventsInside(host)
  const root = createWidgetRoot(host)
  const place = trigger ?? input
  place.after(host)
  trigger?.classList.add(triggerClass)
  input.classList.add(sourceClass)

  // Doesn't render by itself, because `content` calls it in the middle of a render.
  const clearError = () => {
    input.setCustomValidity('')
    delete host.dataset.invalid
  }
  const isDisabled = () => input.matches(':disabled') || trigger?.matches(':disabled') === true
  // Looked up at each use, since React owns the element and there is none before the first render.
  const chooser = () => host.querySelector<HTMLInputElement>('input[type="file"]')

  // The selection is rebuilt through a DataTransfer, because a file input accepts a FileList and
  // not an array. The error goes before the announcement, so listeners find the input without the
  // old message.
  const take = (files: File[]) => {
    const selection = new DataTransfer()
    for (const file of files) selection.items.add(file)
    clearError()
    input.files = selection.files
    announceChoice(input)
  }
  const content = () => {
    const files = Array.from(input.files ?? [])
    // Has to come before the markup below, which shows the error as long as the mark is on the
    // host. The host itself lies outside React's tree, so its hidden state is set by hand.
    if (files.length) clearError()
    host.hidden = trigger ? trigger.hidden : startsHidden
    const text = trigger?.textContent?.trim() || t('选择文件')
    return (
      <>
        <Upload
          accept={input.accept}
          multiple={input.multiple}
          disabled={isDisabled()}
          // The kit would take the focus off the button; it opens the chooser by itself instead.
          openFileDialogOnClick={false}
          showUploadList={!trigger && { showRemoveIcon: false }}
          fileList={files.map((file, index) => ({ uid: `${index}-${file.name}`, name: file.name, status: 'done' }))}
          beforeUpload={(file, selection) => {
            // Each file is reported with the whole selection: one report is enough.
            if (file === selection[0]) take(selection)
            // Keeps the kit from listing or sending the file. With three chosen files this
            // callback runs three times: the first hands over all three, and each run ends here.
            return Upload.LIST_IGNORE
          }}
        >
          <Button
            htmlType="button"
            type={trigger?.classList.contains('primary') ? 'primary' : 'default'}
            disabled={isDisabled()}
            aria-label={accessibleName(input) || text}
            aria-describedby={
              (trigger?.getAttribute('aria-describedby') ?? input.getAttribute('aria-describedby')) || undefined
            }
            title={trigger?.title || undefined}
            icon={controlIcon('upload')}
            onClick={() => chooser()?.click()}
          >
            {text}
          </Button>
        </Upload>
        {'invalid' in host.dataset && (
          <span className="file-upload-error" role="status">
            {t('请选择文件。')}
          </span>
        )}
      </>
    )
  }
  // Good enough for observers and events, which can wait for React's schedule. Focus and click use
  // `renderNow` instead, because they touch the drawn elements in their next step.
  const render = () => root.render(kitProvider({ children: content() }))
  const focus = () => {
    // The button may just have been disabled, and would refuse the focus.
    renderNow(root, content())
    // The prototype's method is used because the input's own one is replaced by this function and
    // would call itself when no button is found.
    HTMLElement.prototype.focus.call(host.querySelector('button') ?? input)
  }

  const restoreFocus = replaceMethod(input, 'focus', focus)
  // Page code that calls the input's click method gets the kit's chooser, drawn first with the
  // current `accept` and `multiple`. A disabled input or trigger stops it.
  const restoreClick = replaceMethod(input, 'click', () => {
    renderNow(root, content())
    if (!isDisabled()) chooser()?.click()
  })

  const watcher = new MutationObserver(render)
  watcher.observe(input, { attributeFilter: ['disabled', 'accept', 'multiple', 'aria-label'] })
  for (
    let fieldset = input.closest('fieldset');
    fieldset;
    fieldset = fieldset.parentElement?.closest('fieldset') ?? null
  ) {
    // With an outer and an inner fieldset in the form, both are watched, since either can disable
    // the input. Fieldsets around the form are left out.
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
      event.preventDefault()
      // Focusing renders, and a render clears the error if there are files, so the message and the
      // mark are set afterwards and drawn by the last call.
      focus()
      input.setCustomValidity(t('请选择文件。'))
      // The mark counts by its presence, so the empty value is enough.
      host.dataset.invalid = ''
      render()
    },
    { signal },
  )
  const clear = () => {
    clearError()
    render()
  }
  afterReset(input.form, clear, signal)

  const adapter: UploadAdapter = {
    input,
    host,
    root,
    trigger,
    update: render,
    dispose() {
      // The sources of renders go first: removing the trigger's class would otherwise wake the
      // watcher, and React refuses to render into an unmounted root.
      watcher.disconnect()
      listeners.abort()
      restoreFocus()
      restoreClick()
      input.classList.remove(sourceClass)
      trigger?.classList.remove(triggerClass)
      // Unmounted while the host is still in place, so React clears its own elements before the
      // host goes.
      root.unmount()
      host.remove()
      uploadAdapters.delete(input)
    },
  }
  uploadAdapters.set(input, adapter)
  renderNow(root, content())
  return adapter
}

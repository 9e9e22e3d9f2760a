// The editor for a support ticket or a reply: text with bold and italic, pictures in it, and attached files.
import type { SupportBlock, SupportSending } from '../common/account-records.ts'
import { actionIcon, button, cutText, element, plainLineEnds, showFeedback } from '../common/ui-actions.ts'
import { readBlocks, supportHasContent, supportParagraph } from './support-editor/blocks.ts'
import {
  attachmentNames,
  findProblem,
  fitsMessage,
  nameScreenshots,
  pictureNames,
  pictureType,
  readBase64,
  type SupportFile,
} from './support-editor/files.ts'
import { createFormatButtons } from './support-editor/formats.ts'

export { supportHasContent, supportParagraph } from './support-editor/blocks.ts'
export type { SupportFile } from './support-editor/files.ts'

/** Outlives its editor, so that a form that is built again shows what was written. */
export interface SupportDraft {
  title: string
  category: string
  operation: string
  blocks: SupportBlock[]
  files: SupportFile[]
}

export interface SupportEditorOptions {
  label: string
  placeholder: string
  t(text: string, values?: readonly unknown[]): string
  /** The editor changes `blocks` and `files`. */
  draft: SupportDraft
  /** Whether files may be added at all. */
  enabled: boolean
  onChange(): void
}

export interface SupportEditor {
  container: HTMLElement
  field: HTMLElement
  setDisabled(value: boolean): void
}

const pictureFilter = '[data-file]'
/** Of a text, in one go. */
const pastedUnits = 6000
/** The browser types each line of a text by itself. For a long list that would stop the console for a minute. */
const manyLines = 100

function createPicture({ id, file }: SupportFile, remove: HTMLButtonElement): HTMLElement {
  const picture = element('figure', 'support-picture')
  picture.contentEditable = 'false'
  picture.dataset.file = id
  const image = element('img')
  image.src = URL.createObjectURL(file.slice(0, file.size, pictureType(file)))
  image.alt = file.name
  image.onload = image.onerror = () => URL.revokeObjectURL(image.src)
  picture.append(image, remove)
  return picture
}

/** In place of the selection, as if it had been typed. */
function insertPlainText(pasted: string): void {
  const text = plainLineEnds(pasted)
  const lines = text.split('\n')
  if (lines.length < manyLines) {
    document.execCommand('insertText', false, text)
    return
  }
  const paragraphs = element('div')
  paragraphs.append(...lines.map(line => supportParagraph(line ? [{ text: line, bold: false, italic: false }] : [])))
  document.execCommand('insertHTML', false, paragraphs.innerHTML)
}

export function createSupportEditor(options: SupportEditorOptions): SupportEditor {
  const { label, placeholder, t, draft, enabled, onChange } = options
  const container = element('div', 'support-editor')
  const field = element('div', 'support-field support-text')
  const attached = element('ul', 'support-files')
  const status = element('p')
  let isDisabled = false
  /** Held while the system's dialog is open: nothing else in the page refers to it. */
  let chooser: HTMLInputElement | undefined
  /** All pictures that were ever in this field: undoing brings them back, and their files with them. */
  const pictures = new Map(draft.files.filter(({ inline }) => inline).map(file => [file.id, file]))

  // Content

  function applyChange(): void {
    draft.blocks = readBlocks(field)
    showPlaceholder()
    onChange()
  }

  function showPlaceholder(): void {
    field.toggleAttribute('data-empty', !supportHasContent(draft.blocks))
  }

  /** Lets the draft's pictures follow those in the field, which come and go with the text around them. */
  function followPictures(): void {
    const shown = [...field.querySelectorAll<HTMLElement>(pictureFilter)]
    const isShown = ({ id }: SupportFile) => shown.some(({ dataset }) => dataset.file === id)
    draft.files = draft.files.filter(file => !file.inline || isShown(file))
    for (const picture of shown) {
      const file = pictures.get(picture.dataset.file!)
      if (file && draft.files.includes(file)) continue
      if (file && fitsMessage([...draft.files, file].map(({ file }) => file))) draft.files.push(file)
      else picture.remove()
    }
  }

  // Files

  function createRemoval(item: SupportFile): HTMLButtonElement {
    const remove = button(t('移除'), () => removeFile(item), 'text')
    remove.ariaLabel = t('移除附件 {0}', [item.file.name])
    remove.disabled = isDisabled
    return remove
  }

  function removeFile({ id }: SupportFile): void {
    draft.files = draft.files.filter(file => file.id !== id)
    for (const picture of field.querySelectorAll<HTMLElement>(pictureFilter)) {
      if (picture.dataset.file === id) picture.remove()
    }
    drawAttached()
    applyChange()
    field.focus()
  }

  function drawAttached(): void {
    const files = draft.files.filter(({ inline }) => !inline)
    attached.replaceChildren(
      ...files.map(item => {
        const line = element('li')
        const name = element('span', '', item.file.name)
        name.title = item.file.name
        line.append(name, createRemoval(item))
        return line
      }),
    )
    attached.hidden = !files.length
  }

  /** All of them or none. */
  function addFiles(files: readonly File[], inline: boolean): void {
    if (!enabled || isDisabled || !files.length) return
    const present = draft.files.map(({ file }) => file)
    const problem = findProblem(present, files, inline)
    showFeedback(status, t(problem))
    if (problem) return
    const items = files.map((file): SupportFile => ({ file, id: crypto.randomUUID(), inline }))
    draft.files.push(...items)
    if (inline) {
      for (const item of items) {
        pictures.set(item.id, item)
        field.append(createPicture(item, createRemoval(item)), supportParagraph([]))
      }
    }
    drawAttached()
    applyChange()
    if (!inline) return
    field.focus()
    getSelection()?.collapse(field.lastElementChild, 0)
  }

  function chooseFiles(endings: readonly string[], inline: boolean): void {
    const input = element('input')
    input.type = 'file'
    input.multiple = true
    input.accept = endings.join()
    input.addEventListener('change', () => addFiles([...(input.files ?? [])], inline))
    chooser = input
    chooser.click()
  }

  // The field's events

  function paste(event: ClipboardEvent): void {
    event.preventDefault()
    if (!event.clipboardData) return
    const screenshots = nameScreenshots(event.clipboardData.files, new Date())
    if (screenshots.length && !enabled) showFeedback(status, t('附件上传暂不可用，可先发送文字。'))
    else if (screenshots.length) addFiles(screenshots, true)
    else insertPlainText(cutText(event.clipboardData.getData('text/plain'), pastedUnits))
  }

  field.addEventListener('input', () => {
    followPictures()
    applyChange()
  })
  field.addEventListener('paste', paste)
  for (const name of ['dragover', 'drop'] as const) {
    field.addEventListener(name, event => {
      // Else the window would open a dropped file.
      event.preventDefault()
      if (event.dataTransfer) event.dataTransfer.dropEffect = 'none'
    })
  }

  // The editor itself

  const insertPicture = actionIcon(
    button(t('插入图片'), () => chooseFiles(pictureNames, true), 'text'),
    'image',
  )
  const attachFile = actionIcon(
    button(t('添加附件'), () => chooseFiles(attachmentNames, false), 'text'),
    'plus',
  )

  function setDisabled(value: boolean): void {
    isDisabled = value
    field.contentEditable = String(!value)
    field.ariaDisabled = String(value)
    for (const control of container.querySelectorAll('button')) control.disabled = value
    insertPicture.disabled = attachFile.disabled = value || !enabled
  }

  const tools = element('div', 'support-tools')
  tools.role = 'toolbar'
  tools.ariaLabel = t('文本格式')
  tools.append(...createFormatButtons(field, { bold: t('加粗'), italic: t('斜体') }), insertPicture, attachFile)
  field.role = 'textbox'
  field.ariaMultiLine = 'true'
  field.ariaLabel = label
  field.ariaPlaceholder = field.dataset.placeholder = placeholder
  attached.ariaLabel = t('待发送的附件')
  status.role = 'status'
  showFeedback(status)
  for (const block of draft.blocks) {
    const picture = block.type === 'image' ? pictures.get(block.attachment) : undefined
    if (block.type === 'paragraph') field.append(supportParagraph(block.runs))
    else if (picture) field.append(createPicture(picture, createRemoval(picture)))
  }
  drawAttached()
  showPlaceholder()
  container.append(element('span', 'support-caption', label), tools, field, attached, status)
  setDisabled(false)
  return { container, field, setDisabled }
}

/** What goes to the service: a picture in the text names its file by the place among the attachments. */
export async function encodeSupportDraft(
  blocks: readonly SupportBlock[],
  files: readonly SupportFile[],
): Promise<Pick<SupportSending, 'attachments' | 'blocks'>> {
  const attachments = await Promise.all(
    files.map(async ({ file }) => ({ name: file.name, content: await readBase64(file) })),
  )
  return {
    attachments,
    blocks: blocks.map(block =>
      block.type === 'image' ? { ...block, attachment: files.findIndex(({ id }) => id === block.attachment) } : block,
    ),
  }
}

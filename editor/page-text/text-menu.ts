// The context menu of a page's title and body on the canvas.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import type { TextRegion } from '../../slides/slide-objects.ts'
import type { FontWeight, SlideObject } from '../../slides/types.ts'
import { session } from '../given.ts'
import { addObject, canPaste, copyToClipboard, pasteObject, showMenu } from '../object-editor.ts'
import type { PageTextField, ScreenPoint } from '../types.ts'
import { selectBase } from './base-selection.ts'

/**
 * Moves a duplicate right and down, so that it doesn't lie exactly over the text it was made from.
 */
const copyOffset = 24

/** Through the page's own field, so that the text is stored as if it had been typed there. */
function writePageText(field: PageTextField, text?: string): void {
  const control = $<HTMLInputElement>(`#slide-${field}`)
  if (text !== undefined) control.value = text
  // Assigning a value fires no event, so it is sent by hand; the listener on the field then stores
  // the text and redraws the preview.
  control.dispatchEvent(new InputEvent('input', { bubbles: true }))
}

/**
 * Turns the title or body into a free text object with the place and look the region had when the
 * menu was opened. The text is read from the page only when the action runs. Letters with a look
 * of their own are flattened, since only plain text and one style are taken over.
 */
function textBox(region: TextRegion, name: string): SlideObject {
  const { field, x, y, width, height, size, color, align, weight, lineHeight } = region
  return {
    kind: 'text',
    name,
    text: session.slide()?.[field] ?? '',
    x,
    y,
    width,
    height,
    rotation: 0,
    style: { size, color, align, weight: weight as FontWeight, lineHeight },
  }
}

/** `edit` goes on with the text; `input` is where it is written already. */
export function openBaseMenu(
  region: TextRegion,
  point: ScreenPoint,
  edit: () => void,
  input?: HTMLTextAreaElement,
): void {
  if (!session.isReady()) return
  // With an `input` the text is being edited already, so it isn't selected again.
  if (!input) selectBase(region)
  const isTitle = region.field === 'title'
  const name = isTitle ? t('标题') : t('正文')
  showMenu(
    [
      {
        label: t('编辑文字'),
        icon: 'edit',
        keepEditing: true,
        action: edit,
      },
      {
        label: t('复制文本框'),
        icon: 'copy',
        action: () => copyToClipboard(textBox(region, name)),
      },
      {
        label: t('粘贴对象'),
        icon: 'paste',
        disabled: !canPaste(),
        action: pasteObject,
      },
      'separator',
      {
        label: t('复制为文本框'),
        icon: 'text',
        // Builds the object first and adds it inside session.change. A title at x 100 and y 60
        // gets its copy at 124 and 84.
        action() {
          const copy = textBox(region, isTitle ? t('标题副本') : t('正文副本'))
          session.change(() => addObject({ ...copy, x: copy.x + copyOffset, y: copy.y + copyOffset }))
        },
      },
      {
        label: isTitle ? t('删除标题') : t('删除正文'),
        icon: 'trash',
        // Deleting means emptying the field. The usual input listener clears the text on the page,
        // while the style of the title or body stays for whatever is typed next.
        action: () => void session.change(() => writePageText(region.field, '')),
      },
    ],
    point,
    { name, region, ...(input && { editor: input }) },
  )
}

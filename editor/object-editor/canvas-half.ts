// Selecting, moving, resizing, writing and arranging objects on the canvas.

import { t } from '../../common/i18n.ts'
import type { ObjectCanvas, ObjectEditing } from '../types.ts'
import { createCanvasText } from './canvas-half/canvas-text.ts'
import { createCells } from './canvas-half/cells.ts'
import { createChanges } from './canvas-half/changes.ts'
import { createClipboard } from './canvas-half/clipboard.ts'
import { setupDragging } from './canvas-half/dragging.ts'
import { createFrame } from './canvas-half/frame.ts'
import { createKeys } from './canvas-half/keys.ts'
import { createMenu } from './canvas-half/menu.ts'
import { setupRightClick } from './canvas-half/object-menu.ts'
import { createResizing } from './canvas-half/resizing.ts'
import { createSelection } from './canvas-half/selection.ts'
import { createTextFormat } from './canvas-half/text-format.ts'

export function createObjectCanvas(editing: ObjectEditing): ObjectCanvas {
  const { canvas } = editing.options
  canvas.tabIndex = 0
  canvas.ariaLabel = t(
    '画布。点击选择元素，拖动四角调整大小，Shift 保持比例。右键打开图层菜单。方向键移动，Ctrl 或 Command 加 D 复制，Delete 删除。',
  )
  const dragging = setupDragging(editing)
  const resizing = createResizing(editing)
  setupRightClick(editing)

  const operations: ObjectCanvas = {
    ...createSelection(editing),
    ...createChanges(editing),
    ...createFrame(editing, resizing.handles),
    ...createCells(editing),
    ...createMenu(editing),
    ...createClipboard(editing),
    ...createKeys(editing),
    ...createCanvasText(editing),
    ...createTextFormat(editing),
    load() {
      operations.closeMenu()
      editing.options.finishText()
      editing.selection.multiSelect = false
      dragging.forget()
      resizing.forget()
      operations.clear()
    },
    checkOverflow: () => editing.panel.checkOverflow(),
  }
  return operations
}

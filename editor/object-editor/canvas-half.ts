// Selecting, moving, resizing, writing and arranging objects on the canvas.

import { t } from '../../common/i18n.ts'
import { setupClipboard } from './canvas-half/clipboard.ts'
import { setupDragging } from './canvas-half/dragging.ts'
import { setupFrame } from './canvas-half/frame.ts'
import { setupMenu } from './canvas-half/menu.ts'
import { createResizeHandles } from './canvas-half/resizing.ts'
import { setupRightClick } from './canvas-half/right-click.ts'
import { options } from './given.ts'

/**
 * Needs the options to be given before, as it reads the canvas from them. The tabIndex lets the
 * canvas take the focus and so hear keys. The resize handles are made first because the frame is
 * set up with them.
 */
export function setupObjectCanvas(): void {
  const { canvas } = options
  canvas.tabIndex = 0
  canvas.ariaLabel = t(
    '画布。点击选择元素，拖动四角调整大小，Shift 保持比例。右键打开图层菜单。方向键移动，Ctrl 或 Command 加 D 复制，Delete 删除。',
  )
  setupDragging()
  setupRightClick()
  setupFrame(createResizeHandles())
  setupMenu()
  setupClipboard()
}

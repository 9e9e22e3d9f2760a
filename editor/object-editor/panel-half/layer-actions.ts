// The row of icons below the layer list, for the selected object.

import { t } from '../../../common/i18n.ts'
import { element, focusFirst, iconButton, isFocusLost, writeIcon } from '../../../common/ui-actions.ts'
import type { SlideObject } from '../../../slides/types.ts'
import type { LayerAction } from '../../types.ts'
import { removeObject, reorderObject, toggleLock } from '../canvas-half/changes.ts'
import { copyObject } from '../canvas-half/clipboard.ts'
import { selectedObject } from '../canvas-half/selected.ts'
import { options } from '../given.ts'

export interface LayerActions {
  readonly toolbar: HTMLElement
  /** The objects of the page, front to back. */
  sync(objects: readonly SlideObject[]): void
}

/**
 * The order counts: `sync` tells the direction by the index. Even places move forward, odd ones
 * backward.
 */
const orders: readonly (readonly [LayerAction, label: string, icon: string])[] = [
  ['up', '上移一层', 'up'],
  ['down', '下移一层', 'down'],
  ['front', '置于顶层', 'toTop'],
  ['back', '置于底层', 'toBottom'],
]

/** `nextFocus` answers who takes the focus when the pressed button can't keep it. */
export function createLayerActions(nextFocus: () => HTMLElement): LayerActions {
  // Whether the editor is busy is asked at the press, not when the button is made. The focus is
  // checked after `run`, since the action may have disabled or removed the pressed button.
  function action(label: string, icon: string, run: () => void): HTMLButtonElement {
    return iconButton(t(label), icon, () => {
      if (options.isBusy()) return
      run()
      if (isFocusLost()) focusFirst(nextFocus())
    })
  }

  const copy = action('复制图层', 'copy', () => {
    copyObject()
    // Takes the focus back explicitly, so that copying can be repeated from the keyboard; the page
    // doesn't scroll for it.
    copy.focus({ preventScroll: true })
  })
  const remove = action('删除图层', 'trash', removeObject)
  remove.classList.add('slide-layer-delete', 'danger')
  const lock = action('锁定', 'lock', toggleLock)
  const ordering = orders.map(([order, label, icon]) => action(label, icon, () => reorderObject(order)))
  const edit = element('div')
  edit.append(copy, remove, lock)
  const order = element('div')
  order.append(...ordering)
  const toolbar = element('div', 'slide-layer-actions')
  toolbar.role = 'toolbar'
  toolbar.ariaLabel = t('图层快捷操作')
  toolbar.append(edit, order)

  return {
    toolbar,
    // Without a single selected object the whole row is hidden and its buttons keep their former
    // state. On a locked object everything but the lock button is disabled.
    sync(objects) {
      const object = selectedObject()
      toolbar.hidden = !object
      if (!object) return
      const isLocked = object.locked === true
      lock.ariaLabel = lock.title = isLocked ? t('解锁') : t('锁定')
      writeIcon(lock.querySelector('span')!, isLocked ? 'unlock' : 'lock')
      copy.disabled = remove.disabled = isLocked
      // The list runs front to back, so its first object can't go further up. With two shapes and
      // the front one selected, places 0 and 2 are disabled, 1 and 3 stay usable. For texts the
      // position in the list disables nothing.
      const isFront = object.kind !== 'text' && objects[0] === object
      const isBack = object.kind !== 'text' && objects.at(-1) === object
      for (const [index, button] of ordering.entries()) button.disabled = isLocked || (index % 2 ? isBack : isFront)
    },
  }
}

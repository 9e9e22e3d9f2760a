// The entries of the context menu for an object.

import { t } from '../../../common/i18n.ts'
import { activeObjects } from '../../../slides/slide-geometry.ts'
import type { Slide, SlideObject } from '../../../slides/types.ts'
import type { MenuItem } from '../../types.ts'
import { options } from '../given.ts'
import { removeObject, reorderObject, toggleLock } from './changes.ts'
import { canPaste, copyObject, copyToClipboard, pasteObject } from './clipboard.ts'
import { selectObject } from './selection.ts'

/**
 * Builds the entries as plain data. Whether one is disabled is worked out when the list is built,
 * while its action runs only once it is chosen, so each opening needs a fresh list. Copying,
 * reordering, locking and removing are called without the object; the right click therefore
 * selects its target before it opens the menu.
 */
export const pasteEntry = (): MenuItem => ({
  label: t('粘贴对象'),
  icon: 'paste',
  disabled: !canPaste(),
  action: pasteObject,
})

export function objectMenu(slide: Slide, object: SlideObject, overlapping: readonly SlideObject[] = []): MenuItem[] {
  const order = activeObjects(slide)
  const isLocked = object.locked === true
  // Compared by identity, so the object has to be the very one that the slide holds. An object
  // that is alone is both first and last, which disables all four moves.
  const isFront = isLocked || order.at(-1) === object
  const isBack = isLocked || order[0] === object
  const place = overlapping.indexOf(object)
  // With [a, b, c] and b the entry selects c; with c there is none. An object that isn't in the
  // list gives -1, and without the check -1 + 1 would offer the first one.
  const lower = place < 0 ? undefined : overlapping[place + 1]

  const items: MenuItem[] = []
  if (lower) {
    items.push({ label: t('选择下层对象'), icon: 'down', action: () => selectObject(lower.id) }, 'separator')
  }
  items.push(
    { label: t('复制对象'), icon: 'copy', action: () => copyToClipboard() },
    pasteEntry(),
    { label: t('创建副本'), icon: 'copy', action: copyObject },
    'separator',
    { label: t('上移一层'), icon: 'up', disabled: isFront, action: () => reorderObject('up') },
    { label: t('下移一层'), icon: 'down', disabled: isBack, action: () => reorderObject('down') },
    { label: t('置于顶层'), icon: 'toTop', disabled: isFront, action: () => reorderObject('front') },
    { label: t('置于底层'), icon: 'toBottom', disabled: isBack, action: () => reorderObject('back') },
    'separator',
  )
  if (object.kind === 'image') {
    items.push({
      label: t('设置为背景'),
      icon: 'image',
      disabled: isLocked || slide.sourceMode !== undefined,
      action: () => options.setBackground(object),
    })
  }
  items.push(
    isLocked
      ? { label: t('解锁对象'), icon: 'unlock', action: toggleLock }
      : { label: t('锁定对象'), icon: 'lock', action: toggleLock },
    { label: t('删除图层'), icon: 'trash', disabled: isLocked, action: removeObject },
  )
  return items
}

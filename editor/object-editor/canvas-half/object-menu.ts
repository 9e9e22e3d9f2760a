// The entries for an object, and the right click on the canvas.

import { t } from '../../../common/i18n.ts'
import { activeObjects } from '../../../slides/slide-geometry.ts'
import type { SlideCanvas } from '../../../slides/slide-objects.ts'
import type { Slide, SlideObject } from '../../../slides/types.ts'
import type { MenuItem, ObjectEditing } from '../../types.ts'
import { objectsAt, regionAt } from './hit-test.ts'
import { pagePoint } from './place.ts'

const pasteEntry = ({ canvas }: ObjectEditing): MenuItem => ({
  label: t('粘贴对象'),
  icon: 'paste',
  disabled: !canvas.canPaste(),
  action: canvas.paste,
})

export function objectMenu(
  editing: ObjectEditing,
  slide: Slide,
  object: SlideObject,
  overlapping: readonly SlideObject[] = [],
): MenuItem[] {
  const { options, canvas } = editing
  const order = activeObjects(slide)
  const isLocked = object.locked === true
  const isFront = isLocked || order.at(-1) === object
  const isBack = isLocked || order[0] === object
  const place = overlapping.indexOf(object)
  const lower = place < 0 ? undefined : overlapping[place + 1]

  const items: MenuItem[] = []
  if (lower) {
    items.push({ label: t('选择下层对象'), icon: 'down', action: () => canvas.select(lower.id) }, 'separator')
  }
  items.push(
    { label: t('复制对象'), icon: 'copy', action: () => canvas.copyToClipboard() },
    pasteEntry(editing),
    { label: t('创建副本'), icon: 'copy', action: canvas.copy },
    'separator',
    { label: t('上移一层'), icon: 'up', disabled: isFront, action: () => canvas.reorder('up') },
    { label: t('下移一层'), icon: 'down', disabled: isBack, action: () => canvas.reorder('down') },
    { label: t('置于顶层'), icon: 'toTop', disabled: isFront, action: () => canvas.reorder('front') },
    { label: t('置于底层'), icon: 'toBottom', disabled: isBack, action: () => canvas.reorder('back') },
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
      ? { label: t('解锁对象'), icon: 'unlock', action: canvas.toggleLock }
      : { label: t('锁定对象'), icon: 'lock', action: canvas.toggleLock },
    { label: t('删除图层'), icon: 'trash', disabled: isLocked, action: canvas.remove },
  )
  return items
}

export function setupRightClick(editing: ObjectEditing): void {
  const { options } = editing
  const canvas: SlideCanvas = options.canvas
  canvas.addEventListener('contextmenu', event => {
    event.preventDefault()
    const slide = options.getSlide()
    // Without a button it comes from the keyboard, which has a rule of its own.
    if (event.button < 0 || options.isBusy() || !slide) return
    const point = pagePoint(canvas, slide, event)
    const overlapping = objectsAt(slide, point)
    const current = editing.canvas.current()
    const target = overlapping.find(object => object === current) ?? overlapping[0]
    editing.canvas.select(target?.id)
    const { clientX, clientY } = event
    if (target) return editing.canvas.openMenu(clientX, clientY, undefined, { overlapping })
    editing.canvas.closeMenu()
    const region = regionAt(canvas.editableRegions, point)
    if (region) options.baseMenu(region, event)
    else editing.canvas.openMenu(clientX, clientY, [pasteEntry(editing)], { name: t('画布') })
  })
}

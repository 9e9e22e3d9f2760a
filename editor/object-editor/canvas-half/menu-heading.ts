// What stands above the entries of the context menu: what it is about, and the words that are selected there.

import { t } from '../../../common/i18n.ts'
import { cutText, element } from '../../../common/ui-actions.ts'
import type { SlideObject } from '../../../slides/types.ts'
import type { MenuItem, MenuOptions } from '../../types.ts'
import { options } from '../given.ts'
import { copyCanvasText } from './text-copy.ts'

const excerptUnits = 80

const selectedText = (editor: HTMLTextAreaElement | undefined): string =>
  editor?.value.slice(editor.selectionStart, editor.selectionEnd) ?? ''

function objectTitle({ name, kind }: SlideObject): string {
  if (name?.trim()) return name.trim()
  if (kind === 'image') return t('图片')
  return kind === 'shape' ? t('形状') : t('文本框')
}

/**
 * Runs of white space, line breaks included, become one space. The ellipsis comes only if cutText
 * shortened the words, and a selection of nothing but white space gets a placeholder.
 */
function excerptOf(text: string): string {
  const words = text.replace(/\s+/g, ' ').trim()
  const excerpt = cutText(words, excerptUnits)
  return excerpt === words ? words || t('空白文字') : `${excerpt}…`
}

export function menuHeading(
  menu: HTMLElement,
  { name, editor }: MenuOptions,
  object: SlideObject | undefined,
): HTMLElement[] {
  const title = name ?? (object ? objectTitle(object) : '')
  // Set before the early return, so the reused menu element does not keep the label of an earlier
  // opening.
  menu.ariaLabel = title
  if (!title) return []
  const heading = element('div', 'slide-context-heading', title)
  heading.title = title
  const text = selectedText(editor)
  return text ? [heading, element('div', 'slide-context-excerpt', excerptOf(text))] : [heading]
}

export function selectedTextItems(editor: HTMLTextAreaElement | undefined): MenuItem[] {
  // Read when the menu is built, so a later change of the selection does not alter what is copied.
  const text = selectedText(editor)
  if (!editor || !text) return []
  async function copy(): Promise<void> {
    try {
      await copyCanvasText(text, editor)
      options.reportText(t('已复制选中文字。'))
    } catch {
      options.reportText(t('无法复制文字，请重试。'))
    }
  }
  // With keepEditing the menu does not finish the text being written. A failed copy is caught
  // inside copy, so its promise can be dropped.
  return [{ label: t('复制选中文字'), icon: 'copy', keepEditing: true, action: () => void copy() }, 'separator']
}

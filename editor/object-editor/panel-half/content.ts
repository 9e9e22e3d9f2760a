// What the selected object holds: its text, its data, or the length of its timer.

import { t } from '../../../common/i18n.ts'
import { actionIcon, button, captionedField, element } from '../../../common/ui-actions.ts'
import { rememberTextSelection } from '../canvas-half/text-format.ts'
import { writeWords } from '../canvas-half/words.ts'
import { options } from '../given.ts'
import type { ObjectFields } from './fields.ts'

/**
 * Ten minutes, shown when a timer has no length yet; the limit below is 24 hours.
 */
const defaultSeconds = 600
const longestSeconds = 86_400

/**
 * Field and object can both change the text: typing writes into the object, and the follower
 * brings changes made elsewhere back into the field.
 */
export function textField({ object, followers, bind }: ObjectFields): HTMLElement {
  const slide = options.getSlide()
  const input = element('textarea')
  input.rows = 3
  input.value = object.text ?? ''
  bind('text', input, () => {
    // What stays of the text keeps its look.
    if (slide) writeWords(object, input.value, slide)
    options.setLetters()
  })
  followers.push(() => {
    const text = object.text ?? ''
    // Setting the value would move the cursor to the end, so it is left alone when the text is the
    // same, as it is after ordinary typing.
    if (input.value !== text) input.value = text
  })
  const remember = () => {
    const { selectionStart: start, selectionEnd: end } = input
    if (slide) rememberTextSelection(object, slide, { start, end })
  }
  // No single event reports every move of the cursor by keys, pointer and typing. With blur the
  // last range is kept when the focus goes to another control.
  for (const type of ['select', 'keyup', 'pointerup', 'blur', 'input']) {
    input.addEventListener(type, remember)
  }
  return captionedField(t('文字内容'), input)
}

/**
 * The default is only displayed. `object.duration` stays unset until a valid number is typed.
 */
function timerField({ object, number }: ObjectFields): HTMLElement {
  const limits = { min: 1, max: longestSeconds }
  const { input } = number('duration', object.duration ?? defaultSeconds, limits, value => {
    object.duration = value
  })
  return captionedField(t('倒计时秒数（上屏后开始）'), input)
}

/** The text or data of everything but pictures. */
export function contentField(fields: ObjectFields): HTMLElement {
  const { object } = fields
  const editData = () => options.editData(object)
  if (object.kind === 'table') return actionIcon(button(t('编辑表格'), editData), 'table')
  if (object.kind === 'chart') return actionIcon(button(t('编辑图表数据'), editData), 'chart')
  if (object.widget === 'timer') return timerField(fields)
  if (object.widget === 'clock') return element('small', undefined, t('时钟随系统时间更新，可设置字体和位置。'))
  return textField(fields)
}

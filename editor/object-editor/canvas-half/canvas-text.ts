// Writing an object's text on the canvas, in a text area that lies over the object. The object follows every letter.

import { copyRecord } from '../../../slides/slide-geometry.ts'
import type { SlideObject } from '../../../slides/types.ts'
import type { ObjectCanvas, ObjectEditing, ScreenPoint } from '../../types.ts'
import { placeCanvasCaret } from './caret.ts'
import { objectsAt } from './hit-test.ts'
import { alignTextArea, createTextArea, fitTextArea } from './object-text-area.ts'
import { pagePoint } from './place.ts'
import { bindCanvasTextMenu, bindWritingEnd, followCanvasSize } from './text-area.ts'
import { writeWords } from './words.ts'

/** Everything as it was in the copy, also what wasn't there. */
function restore(object: SlideObject, original: SlideObject): void {
  for (const key of Object.keys(object) as (keyof SlideObject)[]) if (!(key in original)) delete object[key]
  Object.assign(object, original)
}

export function createCanvasText(editing: ObjectEditing): Pick<ObjectCanvas, 'editText' | 'finishInline'> {
  const { options } = editing
  const { canvas } = options
  let open: { input: HTMLTextAreaElement; end(): void } | undefined

  function finishInline(): void {
    const ending = open
    ending?.input.blur()
    // A window in the background raises no event.
    ending?.end()
  }

  function editText(object = editing.canvas.current(), point?: ScreenPoint): void {
    const slide = options.getSlide()
    if (!slide || !object || options.isBusy() || object.locked || object.widget) return
    if (object.kind !== 'text' && object.kind !== 'shape') return
    finishInline()
    const original = copyRecord(object)
    const input = createTextArea(object, slide)
    const remember = () => editing.canvas.rememberTextSelection(object, slide, input)
    const isHere = () => options.getSlide() === slide && !options.isBusy()

    function end(): void {
      if (open?.input !== input) return
      remember()
      // First, since removing the text area makes it lose the focus once more.
      open = undefined
      stopFollowing()
      // The inspector follows each letter. Built anew here, it would lose the press that ended the editing.
      input.remove()
      // The canvas offers no empty places while somebody writes on it.
      options.changed()
    }
    open = { input, end }

    input.addEventListener('input', () => {
      if (!isHere()) return
      writeWords(object, input.value, slide)
      alignTextArea(input, object)
      remember()
      editing.canvas.notify()
    })
    for (const type of ['select', 'keyup', 'pointerup']) input.addEventListener(type, remember)
    bindWritingEnd(input, canvas, {
      end,
      takeBack() {
        if (!isHere()) return
        // The key may have been a slip: undo brings the last words back.
        options.beforeChange()
        restore(object, original)
        editing.canvas.notify()
      },
    })
    bindCanvasTextMenu(input, event => {
      if (!isHere() || editing.canvas.current() !== object) return
      const overlapping = objectsAt(slide, pagePoint(canvas, slide, event))
      editing.canvas.openMenu(event.clientX, event.clientY, undefined, { editor: input, overlapping })
    })

    canvas.parentElement!.append(input)
    const stopFollowing = followCanvasSize(canvas, () => fitTextArea(input, canvas, object))
    input.focus({ preventScroll: true })
    if (point) placeCanvasCaret(input, point)
    else input.select()
    remember()
  }

  return { editText, finishInline }
}

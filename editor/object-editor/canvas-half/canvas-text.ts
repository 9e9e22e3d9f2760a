// Writing an object's text on the canvas. The object follows every letter.

import { t } from '../../../common/i18n.ts'
import { activeObjects, carriesText, copyRecord } from '../../../slides/slide-geometry.ts'
import type { SlideObject } from '../../../slides/types.ts'
import type { ScreenPoint, TextRange } from '../../types.ts'
import { options } from '../given.ts'
import { objectsAt } from './hit-test.ts'
import { openMenu } from './menu.ts'
import { objectTextLook } from './object-letters.ts'
import { pagePoint } from './place.ts'
import { selectedObject } from './selected.ts'
import { objectChanged, selectObject } from './selection.ts'
import { rememberTextSelection } from './text-format.ts'
import { writeWords } from './words.ts'

/** Everything as it was in the copy, also what wasn't there. */
function restore(object: SlideObject, original: SlideObject): void {
  // Assigning alone would leave fields that were added since, such as paragraphs in a text that
  // had none.
  for (const key of Object.keys(object) as (keyof SlideObject)[]) if (!(key in original)) delete object[key]
  // Assigns a copy, so that later writing can't change the original and it can be restored again.
  Object.assign(object, copyRecord(original))
}

/**
 * Does nothing if the object can't be written. A point puts the caret at the letter that was hit,
 * a range selects letters, and without a place all are selected.
 */
export function editText(object = selectedObject(), place?: ScreenPoint | TextRange): void {
  const slide = options.getSlide()
  if (!slide || !object || options.isBusy() || object.locked || object.widget) return
  if (!carriesText(object)) return
  options.openText(
    {
      label: t('直接编辑画布文字'),
      read: () => object.text ?? '',
      write(text) {
        // Changes the object in place, then reports it, so the page is never behind the text
        // field.
        writeWords(object, text, slide)
        objectChanged()
      },
      look: () => objectTextLook(object),
      selected: letters => rememberTextSelection(object, slide, letters),
      // The copy is taken when this is called, and the function it returns goes back to exactly
      // that state.
      keep() {
        const original = copyRecord(object)
        return () => {
          restore(object, original)
          objectChanged()
        }
      },
      openAgain(choose) {
        const page = options.getSlide()
        // The page may hold another record for the same object by now, so it is looked up by its
        // id. If it is gone, the text stays closed.
        const same = page && activeObjects(page).find(({ id }) => id === object.id)
        if (!same) return
        selectObject(same.id)
        editText(same, choose(same.text ?? ''))
      },
      openMenu(editor, point) {
        // The menu acts on the selected object, so it opens only while that is the one being
        // written.
        if (selectedObject() !== object) return
        const overlapping = objectsAt(slide, pagePoint(options.canvas, slide, point))
        openMenu(point.clientX, point.clientY, undefined, { editor, overlapping })
      },
      // The inspector follows each letter. Built anew here, it would lose the press that ended the editing.
      ended: options.changed,
    },
    place,
  )
}

// The look of the selected object's text, or of the chosen cells of a table. Settings of single letters go to those that
// are selected, all others to the whole text.

import { t } from '../../../common/i18n.ts'
import { tableCells } from '../../../slides/slide-data-objects.ts'
import { carriesText } from '../../../slides/slide-geometry.ts'
import {
  clearImportedListMarkers,
  formatTextRange,
  objectListStyle,
  objectTextRuns,
  writeObjectRuns,
} from '../../../slides/slide-text.ts'
import type { Slide, SlideObject, TextFields, TextStyle } from '../../../slides/types.ts'
import type { TextChanges, TextLook, TextRange } from '../../types.ts'
import { options } from '../given.ts'
import { showPlace } from '../inspected.ts'
import { mutateTable } from './cells.ts'
import { readTable, selectedObject } from './selected.ts'
import { objectChanged } from './selection.ts'

/**
 * Reads and writes text style at three levels: the object, its paragraphs and their runs, where
 * the inner one wins. An update goes to the chosen table cells if there are any, else to the
 * selected letters, else to the whole text. Whole-text changes remove the same setting from
 * paragraphs and runs, so that the new one shows; letter changes are written into the runs. The
 * remembered letters count only while their object and slide are the current ones. A setting named
 * in this list can't apply to single letters.
 */
const paragraphWide: readonly string[] = ['align', 'lineHeight', 'verticalAlign', 'list', 'paragraphIndent']

/** Older settings that would win over a new one. */
const outranked: { readonly [Key in keyof TextStyle]?: keyof TextStyle } = {
  lineHeight: 'lineHeightPx',
  color: 'textGradient',
}

/**
 * An empty string removes the property; other values, null included, are stored.
 */
type Change = [property: keyof TextStyle, value: TextStyle[keyof TextStyle] | '']

function setProperty(style: TextStyle, [property, value]: Change): void {
  if (value === '') delete style[property]
  else Object.assign(style, { [property]: value })
}

/** Answers whether the text itself changed. */
function formatText(object: TextFields, changes: TextChanges): boolean {
  // Vertical alignment lives on the object itself, not in its style. Left out of the changes, it
  // stays as it is.
  const { verticalAlign, ...styleChanges } = changes
  if (verticalAlign === '') delete object.verticalAlign
  else if (verticalAlign) object.verticalAlign = verticalAlign

  // A copy, so whoever still holds the former style object sees no change in it.
  const style = { ...object.style }
  object.style = style
  let isTextChanged = false
  for (const change of Object.entries(styleChanges) as Change[]) {
    const [property] = change
    if (property === 'list') isTextChanged = clearImportedListMarkers(object) || isTextChanged
    setProperty(style, change)
    // Removed even when the new setting is itself being cleared: an emptied colour takes the
    // gradient with it.
    const older = outranked[property]
    if (older) delete style[older]
    const parts = object.paragraphs?.flatMap(paragraph => [paragraph, ...paragraph.runs]) ?? []
    for (const { style: own } of parts) {
      if (!own) continue
      delete own[property]
      if (older) delete own[older]
    }
  }
  return isTextChanged
}

/** The box of a text from a PDF grows with its letters. */
function formatWhole(object: SlideObject, changes: TextChanges): boolean {
  // Read before the formatting, which overwrites it.
  const { size: before = 0 } = object.style ?? {}
  const isTextChanged = formatText(object, changes)
  const { size = 0 } = object.style ?? {}
  if (object.pdfBaseline !== undefined && before > 0 && size > 0) {
    // From size 20 to 30 the scale is 1.5: a box of 200 by 40 becomes 300 by 60, and its baseline
    // moves from 16 to 24. Without a size before and after, the box stays.
    const scale = size / before
    object.pdfBaseline *= scale
    object.width *= scale
    object.height *= scale
  }
  return isTextChanged
}

function formatLetters(object: SlideObject, { start, end }: TextRange, changes: TextChanges): void {
  // Only the pieces between start and end get the changes, each on a copy of its style.
  const runs = formatTextRange(objectTextRuns(object), start, end, piece => {
    const style = { ...piece.style }
    for (const change of Object.entries(changes) as Change[]) setProperty(style, change)
    // Nothing instead of no gradient: else that of the paragraph would show.
    if (changes.color !== undefined) style.textGradient = null
    return { ...piece, style }
  })
  writeObjectRuns(object, runs)
}

function selectedLetters(element: SlideObject | undefined): TextRange | undefined {
  const letters = options.getLetters()
  // Compared by identity, so letters remembered for another object or page don't count. A mere
  // caret, where start equals end, doesn't either.
  const isHere = element !== undefined && letters?.text === element && letters.slide === options.getSlide()
  return isHere && letters.end > letters.start ? letters : undefined
}

export function rememberTextSelection(text: SlideObject, slide: Slide, letters: TextRange): void {
  // Letters that arrive after the page or the selection has changed are dropped.
  if (options.getSlide() === slide && selectedObject() === text) {
    options.setLetters({ slide, text, ...letters })
  }
}

export const hasTextSelection = (element = selectedObject()): boolean => selectedLetters(element) !== undefined

export function textStyle(): TextLook | undefined {
  const object = selectedObject()
  if (!object) return undefined
  const { data, range } = readTable()
  // The first chosen cell speaks for all of them.
  const text = (data && range && tableCells(data, range)[0]) ?? object
  const { verticalAlign } = text
  const look = { ...text.style, list: objectListStyle(text), ...(verticalAlign && { verticalAlign }) }
  const letters = selectedLetters(object)
  if (!letters) return look
  let end = 0
  const run = objectTextRuns(object).find(({ text }) => {
    end += text.length
    // Finds the run that holds the first selected letter. With runs "ab" and "cde" and a start of
    // 2, the ends are 2 and 5; 2 is not beyond 2, so the second run answers.
    return end > letters.start
  })
  return { ...look, ...run?._paragraph?.style, ...run?.style }
}

/** False when no text or shape object is selected; an empty text removes the property. */
export function updateStyles(changes: TextChanges, { whole = false }: { whole?: boolean } = {}): boolean {
  const object = selectedObject()
  // Cells come first: the lock and the kind of the object aren't looked at here.
  if (readTable().range) {
    return mutateTable((data, range) => {
      for (const cell of tableCells(data, range)) formatText(cell, changes)
    })
  }
  if (!object || !carriesText(object)) return false
  // True although nothing changes: the answer tells that the selection can carry text, not that it
  // was altered.
  if (object.locked) return true
  options.beforeChange()
  const letters = selectedLetters(object)
  // One paragraph-wide setting sends all the changes to the whole text. If that removes list
  // markers from the text, the remembered letters are forgotten, as their positions no longer fit.
  if (letters && !whole && !Object.keys(changes).some(property => paragraphWide.includes(property))) {
    formatLetters(object, letters, changes)
  } else if (formatWhole(object, changes)) options.setLetters()
  // The box of a text from a PDF grows with it.
  showPlace()
  objectChanged()
  options.beforeChange()
  options.report(t('已更新选中对象的文字格式。'))
  return true
}

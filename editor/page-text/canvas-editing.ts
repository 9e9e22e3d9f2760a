// Writing a page's title or body on the canvas, in a text area that lies over it. The page gets the text when the writing
// ends, the draft while it goes on.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import type { TextRegion } from '../../slides/slide-objects.ts'
import { joinRuns, replaceTextRuns } from '../../slides/slide-text.ts'
import type { Slide } from '../../slides/types.ts'
import {
  bindCanvasTextMenu,
  bindWritingEnd,
  canvasTextArea,
  followCanvasSize,
  placeCanvasCaret,
  sizeLetters,
} from '../object-editor.ts'
import type { Editor, PageTextOperations } from '../types.ts'
import { blockRuns } from './blocks.ts'
import { alignLetters } from './letter-place.ts'
import { writePageText } from './text-menu.ts'

function createTextArea(region: TextRegion, text: string): HTMLTextAreaElement {
  if (region.field === 'body') return canvasTextArea(t('直接编辑正文'), text, region)
  const input = canvasTextArea(t('直接编辑标题'), text, region)
  input.maxLength = $<HTMLInputElement>('#slide-title').maxLength
  return input
}

export function createCanvasEditing(editor: Editor): Pick<PageTextOperations, 'editBaseText'> {
  const { session } = editor
  const canvas = $('#slide-editor-preview')

  function store(slide: Slide, field: TextRegion['field'], text: string): void {
    if (field === 'title') writePageText(field, text)
    else {
      editor.operations.richBody.load(joinRuns(replaceTextRuns(blockRuns(slide, field), text)))
      writePageText(field)
    }
  }

  /** What was written stays a step of its own: the key may have been a slip, and undo brings the words back. */
  function takeBack(slide: Slide, field: TextRegion['field'], text: string): void {
    const { operations } = editor
    const runs = `${field}Runs` as const
    const { [field]: formerText, [runs]: formerRuns } = slide
    store(slide, field, text)
    session.captureCheckpoint()
    slide[field] = formerText
    if (formerRuns) slide[runs] = formerRuns
    else delete slide[runs]
    operations.syncPageFields(slide)
    operations.syncPageLabel()
    operations.refreshPreview()
  }

  return {
    editBaseText(region, point) {
      const slide = session.slide()
      const { operations } = editor
      if (!slide || !session.isReady()) return
      operations.finishCanvasText()
      operations.selectBase(region)
      const { field } = region
      const start = slide[field]
      const input = createTextArea(region, start)
      const isHere = () => session.slide() === slide && !session.busy
      // The title's own field has one line: words on two lines would join there.
      const written = () => (field === 'title' ? input.value.replaceAll('\n', ' ') : input.value)
      let isOpen = true
      let isDrafted = false

      function keepDraft(): void {
        if (!isHere()) return
        isDrafted = true
        const text = written()
        session.draftText({ [field]: text, [`${field}Runs`]: replaceTextRuns(blockRuns(slide!, field), text) })
      }

      const fitLetters = () => {
        sizeLetters(input, canvas, region.size)
        operations.positionCanvasOverlay(input, region, slide)
        alignLetters(input)
      }

      function remember(): void {
        if (!isHere()) return
        session.baseTextSelection = { slide: slide!, field, start: input.selectionStart, end: input.selectionEnd }
        operations.refreshFormatScope()
        operations.syncFloatingTools()
      }

      function end(): void {
        if (!isOpen) return
        // First, since removing the text area makes it lose the focus once more.
        isOpen = false
        stopFollowing()
        remember()
        if (isHere() && input.value !== start) store(slide!, field, written())
        // What was taken back goes from the draft as well.
        else if (isDrafted) session.draftText()
        input.remove()
        operations.syncEmptyPlaceholders(slide!)
      }

      for (const type of ['select', 'keyup', 'pointerup']) input.addEventListener(type, remember)
      input.addEventListener('input', keepDraft)
      bindWritingEnd(input, canvas, {
        end,
        takeBack() {
          if (isHere() && input.value !== start) takeBack(slide, field, written())
          input.value = start
        },
      })
      bindCanvasTextMenu(input, menuPoint => {
        if (isHere()) operations.openBaseMenu(region, menuPoint, input)
      })

      canvas.parentElement!.append(input)
      const stopFollowing = followCanvasSize(canvas, fitLetters)
      input.focus({ preventScroll: true })
      placeCanvasCaret(input, point)
      operations.syncEmptyPlaceholders(slide)
    },
  }
}

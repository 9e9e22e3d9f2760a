// Writing a page's title or body on the canvas. The page follows every letter, its fields when the writing ends.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import type { TextRegion } from '../../slides/slide-objects.ts'
import { joinRuns, replaceTextRuns, validTextRuns } from '../../slides/slide-text.ts'
import type { Slide } from '../../slides/types.ts'
import { finishCanvasText } from '../canvas-text/writing.ts'
import { writeOnCanvas } from '../canvas-text.ts'
import { syncPageLabel } from '../pages/navigation.ts'
import type { Editor, EditorCanvas, PageTextField, PageTextOperations } from '../types.ts'
import { blockRuns } from './blocks.ts'
import { pageTextLook } from './page-letters.ts'

const labels = { title: '直接编辑标题', body: '直接编辑正文' }

function writeText(slide: Slide, field: PageTextField, text: string): void {
  const hasRuns = field === 'body' || validTextRuns(slide, field) !== undefined
  if (hasRuns) slide[`${field}Runs`] = joinRuns(replaceTextRuns(blockRuns(slide, field), text))
  slide[field] = text
}

export function createCanvasEditing(editor: Editor): Pick<PageTextOperations, 'editBaseText'> {
  const { session } = editor
  const canvas = $<EditorCanvas>('#slide-editor-preview')

  function changed(field: PageTextField): void {
    if (field === 'title') syncPageLabel()
    editor.operations.refreshPreview()
  }

  const operations: Pick<PageTextOperations, 'editBaseText'> = {
    editBaseText(field, place) {
      const slide = session.slide()
      if (!slide || !session.isReady()) return
      const look = pageTextLook(slide, field)
      if (!look) return
      let lastLook = look
      finishCanvasText()
      editor.operations.selectBase({ field })
      writeOnCanvas(
        {
          label: t(labels[field]),
          ...(field === 'title' && { maxLength: $<HTMLInputElement>('#slide-title').maxLength }),
          read: () => slide[field],
          write(text) {
            // The title's own field has one line: words on two lines would join there.
            writeText(slide, field, field === 'title' ? text.replaceAll('\n', ' ') : text)
            changed(field)
          },
          look: () => (lastLook = pageTextLook(slide, field) ?? lastLook),
          selected(letters) {
            session.selectedLetters = { slide, text: field, ...letters }
            editor.operations.refreshFormatScope()
            editor.operations.syncFloatingTools()
          },
          keep() {
            const runs = `${field}Runs` as const
            const { [field]: text, [runs]: formerRuns } = slide
            return () => {
              slide[field] = text
              if (formerRuns) slide[runs] = formerRuns
              else delete slide[runs]
              changed(field)
            }
          },
          openAgain(choose) {
            const same = session.slide()
            if (same?.flowPageId === slide.flowPageId) operations.editBaseText(field, choose(same![field]))
          },
          openMenu(input, point) {
            const region = regionOf(field)
            if (region) editor.operations.openBaseMenu(region, point, input)
          },
          ended() {
            editor.operations.syncPageFields(slide)
            editor.operations.syncEmptyPlaceholders(slide)
          },
        },
        place,
      )
    },
  }

  const regionOf = (field: PageTextField): TextRegion | undefined =>
    [...(canvas.editableRegions ?? []), ...(canvas.placeholderRegions ?? [])].find(
      (region): region is TextRegion => region.field === field,
    )

  canvas.addEventListener('keydown', event => {
    const { selectedBaseField: field } = session
    if (event.key !== 'Enter' || event.defaultPrevented || event.ctrlKey || event.metaKey) return
    if (!field || editor.operations.objectEditor.current()) return
    event.preventDefault()
    operations.editBaseText(field)
  })
  return operations
}

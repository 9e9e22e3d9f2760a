// Writing a page's title or body on the canvas. The page follows every letter, its fields when the writing ends.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import type { TextRegion } from '../../slides/slide-objects.ts'
import { joinRuns, replaceTextRuns, validTextRuns } from '../../slides/slide-text.ts'
import type { Slide } from '../../slides/types.ts'
import { findCanvas } from '../canvas/find-canvas.ts'
import { missingAt, syncEmptyPlaceholders } from '../canvas/overlays.ts'
import { refreshPreview } from '../canvas/preview.ts'
import { finishCanvasText } from '../canvas-text/writing.ts'
import { writeOnCanvas } from '../canvas-text.ts'
import { session } from '../given.ts'
import { syncFloatingTools } from '../inspector/floating-tools.ts'
import { selectedObject } from '../object-editor.ts'
import { syncPageLabel } from '../pages/navigation.ts'
import type { PageTextField, ScreenPoint, TextRange } from '../types.ts'
import { selectBase } from './base-selection.ts'
import { blockRuns } from './blocks.ts'
import { refreshFormatScope } from './format-state.ts'
import { syncPageFields } from './page-fields.ts'
import { pageTextLook } from './page-letters.ts'
import { openBaseMenu } from './text-menu.ts'

/**
 * Keys for translation, looked up when the writing starts.
 */
const labels = { title: '直接编辑标题', body: '直接编辑正文' }

/**
 * The body gets runs in any case, a title only if it has valid ones already: a plain title stays
 * without them.
 */
function writeText(slide: Slide, field: PageTextField, text: string): void {
  const hasRuns = field === 'body' || validTextRuns(slide, field) !== undefined
  // Has to come before the text is replaced. The runs are checked against the old text, and once
  // that is gone they would no longer match and their look would be lost.
  if (hasRuns) slide[`${field}Runs`] = joinRuns(replaceTextRuns(blockRuns(slide, field), text))
  slide[field] = text
}

function changed(field: PageTextField): void {
  if (field === 'title') syncPageLabel()
  refreshPreview()
}

/**
 * Opens the editor over a text of the current page, with the caret at a point or with a range
 * selected. Does nothing while the session isn't ready or the text has no look to take over.
 */
export function editBaseText(field: PageTextField, place?: ScreenPoint | TextRange): void {
  const slide = session.slide()
  if (!slide || !session.isReady()) return
  const look = pageTextLook(slide, field)
  if (!look) return
  let lastLook = look
  finishCanvasText()
  // Selecting the text also forgets the selected letters, so it must precede the editor, which
  // reports its own.
  selectBase({ field })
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
      // While no look can be found, the last known one goes on serving.
      look: () => (lastLook = pageTextLook(slide, field) ?? lastLook),
      selected(letters) {
        session.selectedLetters = { slide, text: field, ...letters }
        refreshFormatScope()
        syncFloatingTools()
      },
      // Remembers text and runs together and returns the function that puts both back. Where there
      // were no runs the property is deleted, so the record has the same shape as before.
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
      // After an undo the page may be another record, so it is recognised by its id. Writing
      // resumes only if that page is still the current one, and the range is chosen from its
      // present text.
      openAgain(choose) {
        const same = session.slide()
        if (same?.flowPageId === slide.flowPageId) editBaseText(field, choose(same![field]))
      },
      openMenu(input, point) {
        const region = regionOf(field)
        if (region) openBaseMenu(region, point, () => input.focus({ preventScroll: true }), input)
      },
      ended() {
        // The fields beside the canvas are brought up to date only here, not with every letter.
        syncPageFields(slide)
        syncEmptyPlaceholders(slide)
      },
    },
    place,
  )
}

/**
 * Drawn texts come before placeholders. Placeholders can also stand for an image, which the
 * comparison with the field leaves out.
 */
function regionOf(field: PageTextField): TextRegion | undefined {
  const { editableRegions = [], placeholderRegions = [] } = findCanvas()
  const isWanted = (region: (typeof placeholderRegions)[number]): region is TextRegion => region.field === field
  return [...editableRegions, ...placeholderRegions].find(isWanted)
}

export function setupCanvasEditing(): void {
  const canvas = findCanvas()
  // On the parent, so that clicks on elements beside the canvas arrive too.
  canvas.parentElement!.addEventListener('click', ({ target }) => {
    const missing = missingAt(target)
    if (missing === 'image') $('#slide-layout-image-file').click()
    else if (missing) editBaseText(missing)
  })
  canvas.addEventListener('keydown', event => {
    const { selectedBaseField: field } = session
    if (event.key !== 'Enter' || event.defaultPrevented || event.ctrlKey || event.metaKey) return
    if (!field || selectedObject()) return
    // The editor takes the focus during this key press. Without this, the same Enter would go on
    // to break a line in it.
    event.preventDefault()
    editBaseText(field)
  })
}

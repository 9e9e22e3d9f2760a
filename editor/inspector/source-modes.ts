// What an imported document keeps of its file: the file itself, and pictures of pages that could not be taken over
// whole.

import { $, element } from '../../common/ui-actions.ts'
import type { Slide } from '../../slides/types.ts'
import { refreshPreview } from '../canvas/preview.ts'
import { session } from '../given.ts'
import { loadObjects } from '../object-editor.ts'
import { showTools } from './modes.ts'

/**
 * The browser may read the address only after the click has returned, so it isn't revoked at once.
 */
const addressLifeMs = 10_000

interface SourceFile {
  file: Blob
  filename: string
}

/**
 * The source comes in as unknown. Object() turns undefined and null into an empty object, so
 * taking it apart can't throw. Only a Blob counts as a file, and a missing name becomes ''.
 */
function sourceFile(importSource: unknown): SourceFile | undefined {
  const { file, filename } = Object(importSource)
  return file instanceof Blob ? { file, filename: String(filename ?? '') } : undefined
}

function download({ file, filename }: SourceFile): void {
  const link = element('a')
  link.href = URL.createObjectURL(file)
  link.download = filename
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), addressLifeMs)
}

/**
 * The keys are the values of sourceMode: they are compared with it and written into it.
 */
const findModes = () => ({ original: $('#slide-source-original'), elements: $('#slide-source-elements') })

/**
 * The download depends on the document, the choice of modes on the page. Must be called again
 * whenever either changes.
 */
export function syncSlideSourceControls({ needsOriginal, referenceImage, elements, sourceMode }: Slide): void {
  $('#slide-source-download').hidden = !sourceFile(session.model?.importSource)
  $('#slide-source-modes').hidden = !(needsOriginal && referenceImage && elements)
  for (const [name, control] of Object.entries(findModes())) control.ariaPressed = String(name === sourceMode)
  $('#slide-page-tools-note').hidden = sourceMode !== 'elements'
}

export function setupSourceModes(): void {
  const group = $('#slide-source-modes')
  const downloadButton = $('#slide-source-download')

  downloadButton.addEventListener('click', () => {
    const source = sourceFile(session.model?.importSource)
    if (source) download(source)
  })

  for (const [name, control] of Object.entries(findModes())) {
    const mode = name as keyof ReturnType<typeof findModes>
    control.addEventListener('click', () => {
      const slide = session.slide()
      // Choosing the mode that is already on would otherwise become a change without effect.
      if (!slide || group.hidden || slide.sourceMode === mode) return
      const isChanged = session.change(() => {
        slide.sourceMode = mode
        loadObjects()
        syncSlideSourceControls(slide)
        refreshPreview()
        showTools('page')
      })
      // Only after a change that took place, since showing the page anew may have moved the focus
      // away.
      if (isChanged) control.focus()
    })
  }
}

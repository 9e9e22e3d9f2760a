// What an imported document keeps of its file: the file itself, and pictures of pages that could not be taken over
// whole.

import { $, element } from '../../common/ui-actions.ts'
import type { Editor, InspectorOperations } from '../types.ts'

const addressLifeMs = 10_000

interface SourceFile {
  file: Blob
  filename: string
}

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

export function createSourceModes(editor: Editor): Pick<InspectorOperations, 'syncSlideSourceControls'> {
  const { session } = editor
  const group = $('#slide-source-modes')
  const modes = { original: $('#slide-source-original'), elements: $('#slide-source-elements') }
  const downloadButton = $('#slide-source-download')

  downloadButton.addEventListener('click', () => {
    const source = sourceFile(session.model?.importSource)
    if (source) download(source)
  })

  for (const [name, control] of Object.entries(modes)) {
    const mode = name as keyof typeof modes
    control.addEventListener('click', () => {
      const slide = session.slide()
      if (!slide || group.hidden || slide.sourceMode === mode) return
      const isChanged = session.change(() => {
        slide.sourceMode = mode
        editor.operations.objectEditor.load()
        editor.operations.syncSlideSourceControls(slide)
        editor.operations.refreshPreview()
        editor.operations.showTools('page')
      })
      if (isChanged) control.focus()
    })
  }

  return {
    syncSlideSourceControls({ needsOriginal, referenceImage, elements, sourceMode }) {
      downloadButton.hidden = !sourceFile(session.model?.importSource)
      group.hidden = !(needsOriginal && referenceImage && elements)
      for (const [name, control] of Object.entries(modes)) control.ariaPressed = String(name === sourceMode)
      $('#slide-page-tools-note').hidden = sourceMode !== 'elements'
    },
  }
}

// The four fields of a page's own: title, body, layout and theme. The last two are written by their pickers.

import { $ } from '../../common/ui-actions.ts'
import { clearSlideBackgroundAsset } from '../../slides/slide-style.ts'
import { joinRuns, replaceTextRuns, validTextRuns } from '../../slides/slide-text.ts'
import type { Slide } from '../../slides/types.ts'
import { assignLayout } from '../page-commands.ts'
import { syncPageLabel } from '../pages/navigation.ts'
import type { Editor, PageTextOperations } from '../types.ts'
import { blockRuns } from './blocks.ts'
import { readBodyRuns } from './body-runs.ts'
import type { RichBodyField } from './rich-body.ts'

const names = ['title', 'body', 'layout', 'theme'] as const
type FieldName = (typeof names)[number]

export function createPageFields(editor: Editor): Pick<PageTextOperations, 'syncPageFields'> {
  const { session } = editor
  const body = $<RichBodyField>('#slide-body')
  const fields: Readonly<Record<FieldName, { value: string } & HTMLElement>> = {
    title: $<HTMLInputElement>('#slide-title'),
    body,
    layout: $<HTMLSelectElement>('#slide-layout'),
    theme: $<HTMLSelectElement>('#slide-theme'),
  }

  /** What follows from the new value, which the page has not yet. */
  const prepare: Readonly<Record<FieldName, (slide: Slide, value: string) => void>> = {
    title(slide, value) {
      const runs = validTextRuns(slide, 'title')
      if (runs) slide.titleRuns = joinRuns(replaceTextRuns(runs, value))
    },
    body(slide) {
      slide.bodyRuns = readBodyRuns(body)
    },
    layout: assignLayout,
    theme(slide) {
      editor.operations.supersedeBackground()
      clearSlideBackgroundAsset(slide)
      delete slide.backgroundColor
    },
  }

  function follow(name: FieldName, slide: Slide): void {
    const { operations } = editor
    if (name === 'title') syncPageLabel()
    if (name === 'theme') operations.syncBackground()
    if (name === 'layout') operations.syncLayoutCard(slide)
    if (name === 'theme' || name === 'layout') operations.syncTextFormat()
    operations.refreshPreview()
  }

  for (const name of names) {
    fields[name].addEventListener('input', () => {
      const slide = session.slide()
      if (!slide || !session.isReady()) return
      const { value } = fields[name]
      prepare[name](slide, value)
      slide[name] = value
      follow(name, slide)
    })
  }

  return {
    syncPageFields(slide) {
      for (const name of ['title', 'layout', 'theme'] as const) {
        if (fields[name].value !== slide[name]) fields[name].value = slide[name]
      }
      editor.operations.richBody.load(slide.body ? blockRuns(slide, 'body') : [])
    },
  }
}

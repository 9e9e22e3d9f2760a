// The four fields of a page's own: title, body, layout and theme. The last two are written by their pickers.

import { $ } from '../../common/ui-actions.ts'
import { clearSlideBackgroundAsset } from '../../slides/slide-style.ts'
import { joinRuns, replaceTextRuns, validTextRuns } from '../../slides/slide-text.ts'
import type { Slide } from '../../slides/types.ts'
import { supersedeBackground } from '../backgrounds/loading.ts'
import { syncBackground } from '../backgrounds.ts'
import { refreshPreview } from '../canvas/preview.ts'
import { session } from '../given.ts'
import { assignLayout } from '../page-commands/page-background.ts'
import { syncPageLabel } from '../pages/navigation.ts'
import { syncLayoutCard } from '../templates/layout-card.ts'
import { blockRuns } from './blocks.ts'
import { readBodyRuns } from './body-runs.ts'
import { syncTextFormat } from './format-state.ts'
import { type RichBodyField, richBody } from './rich-body.ts'

const names = ['title', 'body', 'layout', 'theme'] as const
type FieldName = (typeof names)[number]

/** What follows from the new value, which the page has not yet. */
const prepare: Readonly<Record<FieldName, (slide: Slide, value: string) => void>> = {
  title(slide, value) {
    // Runs exist only where the title has letters with their own look. They are matched against
    // the title the page still has, so this must happen before the new value is assigned.
    const runs = validTextRuns(slide, 'title')
    if (runs) slide.titleRuns = joinRuns(replaceTextRuns(runs, value))
  },
  body(slide) {
    // Takes the runs from the editor's elements, which hold the new text already, because the
    // plain value has lost the looks of the letters.
    slide.bodyRuns = readBodyRuns($('#slide-body'))
  },
  layout: assignLayout,
  // A new theme takes away the page's own background, both image and colour, so that those of the
  // theme can show.
  theme(slide) {
    supersedeBackground()
    clearSlideBackgroundAsset(slide)
    delete slide.backgroundColor
  },
}

function follow(name: FieldName, slide: Slide): void {
  if (name === 'title') syncPageLabel()
  if (name === 'theme') syncBackground()
  if (name === 'layout') syncLayoutCard(slide)
  // Both can alter the automatic colours, and the layout also decides whether the body is aligned
  // left or centred by default. The format fields and the body editor therefore follow.
  if (name === 'theme' || name === 'layout') syncTextFormat()
  refreshPreview()
}

/** Fills the four fields for title, body, layout and theme. */
export function syncPageFields(slide: Slide): void {
  for (const name of ['title', 'layout', 'theme'] as const) {
    const field = $<HTMLInputElement>(`#slide-${name}`)
    if (field.value !== slide[name]) field.value = slide[name]
  }
  // An empty body is loaded as no runs at all, which leaves the editor without children. Every
  // call also starts the editor's undo steps afresh.
  richBody.load(slide.body ? blockRuns(slide, 'body') : [])
}

export function setupPageFields(): void {
  for (const name of names) {
    const field = $<RichBodyField | HTMLInputElement>(`#slide-${name}`)
    field.addEventListener('input', () => {
      const slide = session.slide()
      if (!slide || !session.isReady()) return
      const { value } = field
      // The order is fixed: prepare works with the old value still on the page, then the value is
      // stored, and follow reads the finished page.
      prepare[name](slide, value)
      slide[name] = value
      follow(name, slide)
    })
  }
}

// The contact sheets of slides, shown one at a time in a page for developers.
import { chartSheet } from './charts.ts'
import { importedSheet } from './imported.ts'
import { layoutSheet, textSheet } from './layouts.ts'
import { effectSheet, morphSheet, transitionSheet } from './motion.ts'
import { objectSheet, shapeSheet } from './objects.ts'
import type { Sheet } from './sheet.ts'
import { tableSheet } from './tables.ts'
import { templateSheet } from './templates.ts'

/**
 * Maps the name of each sheet to the function that builds it, and puts the tiles of one sheet into
 * the page. The keys double as the names a caller may ask for, and their order is the order of the
 * list.
 */
export const sheets: Record<string, Sheet> = {
  layouts: layoutSheet,
  text: textSheet,
  imported: importedSheet,
  objects: objectSheet,
  tables: tableSheet,
  charts: chartSheet,
  shapes: shapeSheet,
  effects: effectSheet,
  transitions: transitionSheet,
  morph: morphSheet,
  templates: templateSheet,
}

export async function showSheet(name: string): Promise<void> {
  // An unknown name throws here, before the body is touched, so the sheet shown before stays.
  const tiles = await sheets[name]!()
  // Clears the whole body, and moves elements that a sheet had already attached to it into their
  // figures.
  document.body.replaceChildren(
    ...tiles.map(({ label, element }) => {
      const figure = document.createElement('figure')
      const caption = document.createElement('figcaption')
      caption.textContent = label
      figure.append(element, caption)
      return figure
    }),
  )
}

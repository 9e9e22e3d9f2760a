// The hymn library: its panes, the selected song, and what the rest of the program asks of them.

import { t } from '../common/i18n.ts'
import { $, writeText } from '../common/ui-actions.ts'
import type { HymnWorkspaceOptions } from './library/area.ts'
import { createCatalog } from './library/catalog.ts'
import { createLibraryPane } from './library/library-pane.ts'
import { setupOwnHymnals } from './library/own-hymnals.ts'
import { setupOwnHymns } from './library/own-hymns.ts'
import { createReadingPane } from './library/reading-pane.ts'
import { createRequests, type HymnRequests } from './library/requests.ts'
import { createSelection } from './library/selection.ts'
import { createHymnState } from './library/state.ts'

export type {
  HymnWorkspaceOptions,
  SongCatalog,
  SongMatch,
  SongMaterial,
} from './library/area.ts'

export interface HymnWorkspace extends HymnRequests {
  /** With `selectFirst` the only hit is selected. */
  search(text: string, selectFirst?: boolean): void
}

export function createHymnWorkspace(options: HymnWorkspaceOptions): HymnWorkspace {
  const state = createHymnState()
  // `render` is hoisted, so it can be handed out here, but it reads `libraryPane` and
  // `readingPane`, which get their values further down. No factory in between may call it while it
  // is still setting up: that would throw.
  const selection = createSelection({ options, state, render })
  const area = { options, state, render, ...selection }
  const catalog = createCatalog(area)
  const libraryPane = createLibraryPane({ ...area, ...catalog })
  const { clearQuery } = libraryPane
  const readingPane = createReadingPane({ ...area, ...setupOwnHymns({ ...area, clearQuery }) })
  const requests = createRequests({ ...area, ...catalog })
  setupOwnHymnals({ ...area, ...catalog, clearQuery })

  function render(): void {
    // While the library is hidden nothing is drawn, the reading pane included, so whoever shows
    // the library has to call `render` afterwards.
    if (!libraryPane.isShown()) return
    libraryPane.renderPicker()
    libraryPane.renderCatalog()
    // One song at most is selected, so the number is a fixed 1, and `sections` only decides
    // between it and the dash.
    writeText($('#selection-count'), state.sections.length ? t('已选 {0} 首', [1]) : '—')
    readingPane.renderDetail()
  }

  return {
    ...requests,
    search: (text, selectFirst = false) => libraryPane.search(text, selectFirst),
    // Stands after the spread and so replaces the `open` of `requests`, which it still calls once
    // the panes are drawn.
    open() {
      // The hymnals may take a moment.
      render()
      return requests.open()
    },
  }
}

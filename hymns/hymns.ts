// The hymn library: its panes, the selected song, and what the rest of the program asks of them.

import { t } from '../common/i18n.ts'
import { $, writeText } from '../common/ui-actions.ts'
import type { HymnWorkspaceOptions } from './hymns/area.ts'
import { createCatalog } from './hymns/catalog.ts'
import { createLibraryPane } from './hymns/library-pane.ts'
import { setupOwnHymnals } from './hymns/own-hymnals.ts'
import { setupOwnHymns } from './hymns/own-hymns.ts'
import { createReadingPane } from './hymns/reading-pane.ts'
import { createRequests, type HymnRequests } from './hymns/requests.ts'
import { createSelection } from './hymns/selection.ts'
import { createHymnState } from './hymns/state.ts'

export type {
  HymnWorkspaceOptions,
  SongCatalog,
  SongMatch,
  SongMaterial,
} from './hymns/area.ts'

export interface HymnWorkspace extends HymnRequests {
  /** With `selectFirst` the only hit is selected. */
  search(text: string, selectFirst?: boolean): void
}

export function createHymnWorkspace(options: HymnWorkspaceOptions): HymnWorkspace {
  const state = createHymnState()
  const selection = createSelection({ options, state, render })
  // `render` is hoisted and can be handed out here, but it reads `libraryPane` and `readingPane`,
  // so a call while the parts are still being created can throw.
  const area = { options, state, render, ...selection }
  const catalog = createCatalog(area)
  const libraryPane = createLibraryPane({ ...area, ...catalog })
  // Both setups below need `clearQuery`, so the library pane has to be created before them.
  const { clearQuery } = libraryPane
  const readingPane = createReadingPane({ ...area, ...setupOwnHymns({ ...area, clearQuery }) })
  const requests = createRequests({ ...area, ...catalog })
  setupOwnHymnals({ ...area, ...catalog, clearQuery })

  function render(): void {
    // Changes made while the library is hidden are not drawn; `open` calls `render` to catch up.
    if (!libraryPane.isShown()) return
    libraryPane.renderPicker()
    libraryPane.renderCatalog()
    // Sections are not counted: a song with three of them still shows 1, and none at all shows the
    // dash.
    writeText($('#selection-count'), state.sections.length ? t('已选 {0} 首', [1]) : '—')
    readingPane.renderDetail()
  }

  return {
    ...requests,
    search: (text, selectFirst = false) => libraryPane.search(text, selectFirst),
    // Stands after the spread, so it replaces the `open` of `requests`, which it calls once the
    // present state is drawn.
    open() {
      // The hymnals may take a moment.
      render()
      return requests.open()
    },
  }
}

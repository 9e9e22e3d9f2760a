// The hymn library: its panes, the selected song, and what the rest of the program asks of them.

import { t } from '../common/i18n.ts'
import { $, writeText } from '../common/ui-actions.ts'
import type { HymnArea, HymnCalls, HymnWorkspaceOptions } from './hymns/area.ts'
import { createCatalog } from './hymns/catalog.ts'
import { createLibraryPane } from './hymns/library-pane.ts'
import { setupOwnHymnals } from './hymns/own-hymnals.ts'
import { setupOwnHymns } from './hymns/own-hymns.ts'
import { createReadingPane } from './hymns/reading-pane.ts'
import { createRequests, type HymnRequests } from './hymns/requests.ts'
import { createSelection } from './hymns/selection.ts'
import { createHymnState } from './hymns/state.ts'

export type {
  HymnCue,
  HymnWorkspaceOptions,
  SavedHymn,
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
  const area = { options, state } as HymnArea
  const selection = createSelection(area)
  const libraryPane = createLibraryPane(area)
  const readingPane = createReadingPane(area)
  const requests = createRequests(area)

  function renderPanes(): void {
    libraryPane.renderPicker()
    libraryPane.renderCatalog()
    writeText($('#selection-count'), state.sections.length ? t('已选 {0} 首', [1]) : '—')
    readingPane.renderDetail()
  }

  const calls: HymnCalls = {
    ...createCatalog(area),
    ...selection,
    render() {
      if (libraryPane.isShown()) renderPanes()
    },
    renderCatalog: libraryPane.renderCatalog,
    clearQuery: libraryPane.clearQuery,
    renderDetail: readingPane.renderDetail,
    ...setupOwnHymns(area),
  }
  Object.assign(area, calls)
  setupOwnHymnals(area)

  return {
    ...requests,
    search: (text, selectFirst = false) => libraryPane.search(text, selectFirst),
    open() {
      // The hymnals may take a moment.
      renderPanes()
      return requests.open()
    },
  }
}

// Starts the parts of the assistant, in the order in which they are drawn.

import { setupDialog } from './dialog.ts'
import { setupFlowManager } from './flow-manager/flow-manager.ts'
import { give } from './given.ts'
import { setupLibrary } from './library/library.ts'
import { setupDocuments } from './list/documents.ts'
import { setupPlayedPages } from './list/played-pages.ts'
import { setupLookup } from './lookup/lookup.ts'
import type { AssistantOptions } from './options.ts'
import { setupFollow } from './play/follow.ts'
import { setupReadiness } from './readiness/readiness.ts'
import { setupBackgroundAudio } from './section/background-audio.ts'
import { setupBooth } from './section/booth.ts'
import { setupFormerLists } from './section/former-lists.ts'
import { setupListView } from './section/list-view.ts'
import { setupLiveStrip } from './section/live-strip.ts'
import { setupMoreBelow } from './section/more-below.ts'
import { setupPanel } from './section/panel.ts'
import { setupPinnedBar } from './section/pinned-bar.ts'
import { setupPreview } from './section/preview.ts'
import { setupRecovery } from './section/recovery-box.ts'
import { setupReturnBox } from './section/return-box.ts'
import { setupViews } from './section/views.ts'

/**
 * Starts the assistant by calling the setup of one part after another. The options are handed over
 * first, through `give`, and none of the setup calls receives them or anything else as an
 * argument. Nothing is returned or waited for, so the sequence of the calls is the only thing that
 * ties the parts together here.
 */
export function setupParts(options: AssistantOptions): void {
  // Has to stay ahead of the calls below: this is the one place in the sequence where the options
  // are passed on.
  give(options)
  setupDialog()
  setupDocuments()
  setupPlayedPages()
  setupFollow()
  setupViews()
  setupPreview()
  setupBooth()
  setupLiveStrip()
  setupRecovery()
  setupPinnedBar()
  setupPanel()
  setupMoreBelow()
  setupReturnBox()
  setupLibrary()
  setupLookup()
  setupListView()
  setupFormerLists()
  setupBackgroundAudio()
  setupReadiness()
  setupFlowManager()
}

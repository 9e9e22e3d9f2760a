// Starts the parts of the assistant, in the order in which they are drawn.

import { setupDialog } from './dialog.ts'
import { setupFlowManager } from './flow-manager/flow-manager.ts'
import { give } from './given.ts'
import { setupLibrary } from './library/library.ts'
import { setupDocuments } from './list/documents.ts'
import { setupPlayedPages } from './list/played-pages.ts'
import { setupLookup } from './lookup/lookup.ts'
import type { AssistantOptions } from './options.ts'
import { setupBackgroundAudio } from './panel/background-audio.ts'
import { setupBooth } from './panel/booth.ts'
import { setupFormerLists } from './panel/former-lists.ts'
import { setupKeptFocus } from './panel/kept-focus.ts'
import { setupListView } from './panel/list-view.ts'
import { setupLiveStrip, setupMoreBelow } from './panel/live-strip.ts'
import { setupPanel } from './panel/panel.ts'
import { setupPinnedBar } from './panel/pinned-bar.ts'
import { setupPreview } from './panel/preview.ts'
import { setupRecovery } from './panel/recovery-box.ts'
import { setupReturnBox } from './panel/return-box.ts'
import { setupViews } from './panel/views.ts'
import { setupFollow } from './play/follow.ts'
import { setupReadiness } from './readiness/readiness.ts'

/**
 * The calls follow the order of drawing, so a new part goes in at the place where it is to be
 * drawn, not at the end.
 */
export function setupParts(options: AssistantOptions): void {
  // The setup functions below take no arguments: the options are handed over here, before the
  // first of them runs.
  give(options)
  setupDialog()
  setupDocuments()
  setupPlayedPages()
  setupFollow()
  setupKeptFocus()
  setupViews()
  setupPreview()
  setupBooth()
  setupLiveStrip()
  setupRecovery()
  setupPinnedBar()
  setupPanel()
  // `live-strip.ts` has two parts with separate places. This one comes after the recovery box, the
  // pinned bar and the panel, so it can't be joined with `setupLiveStrip` without changing the
  // order.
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

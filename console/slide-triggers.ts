// Triggers of slide animations: somebody presses an object, and the animations that wait for it run.

import type { LiveSlide } from '../common/frames/live-state.ts'
import { storage } from '../common/storage.ts'
import { publish } from '../output/delivery.ts'
import { screens } from '../output/screens.ts'
import { readSlide } from '../slides/slide-geometry.ts'
import { consoleState } from './state.ts'

/** From an output window, or from the preview while it shows the live slide. */
export async function activateLiveSlideTrigger(live: LiveSlide, id: string): Promise<void> {
  const active = live.activeAnimationTriggers ?? []
  const { deckId, revision, page } = live
  if (!revision || active.includes(id)) return
  const slide = readSlide(await storage.presentationPage(deckId, revision, page, { files: false }).catch(() => null))
  const isTrigger = slide?.animations?.some(animation => animation.triggerObject === id)
  if (!isTrigger || screens.sent()?.frameId !== live.frameId) return
  if (!publish({ ...live, activeAnimationTriggers: [...active, id] })) return
  // What has appeared on the screens stands in the preview, too.
  consoleState.presentation.followLiveProgress(live, screens.sent() as LiveSlide)
}

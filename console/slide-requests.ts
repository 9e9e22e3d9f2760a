// What somebody does on a slide of an output window: steps, links, triggers and media change the live frame.

import type { LiveSlide } from '../common/frames/live-state.ts'
import type { PresentationFrame, SlideMediaState } from '../common/frames/presentation.ts'
import { whenChanged } from '../common/signals.ts'
import { publish } from '../output/delivery.ts'
import { screens } from '../output/screens.ts'
import { outputState, type SlideRequest } from '../output/state.ts'
import { findNewestPage, resolveSlideLink } from '../presentations/pages.ts'
import { nextPresentationStep } from '../slides/sermon-outline.ts'
import { showLiveSelection } from './preview/follow.ts'
import { turnPage } from './project.ts'
import { activateLiveSlideTrigger } from './slide-triggers.ts'
import { consoleState } from './state.ts'

const startedNow = (): SlideMediaState => ({ mediaPlaying: true, mediaTime: 0, mediaStartedAt: Date.now() })

/** Acts on the live slide, which the sender has confirmed. What cannot be done changes nothing. */
function handleSlideRequest(live: LiveSlide, request: SlideRequest): void {
  switch (request.type) {
    case 'slide-step':
      step(live, request.direction)
      break
    case 'slide-link':
      void followLink(live, request.target)
      break
    case 'slide-trigger':
      void activateLiveSlideTrigger(live, request.id)
      break
    case 'slide-media-play':
      publish({ ...live, ...startedNow(), mediaTriggered: true })
      break
    default:
      request satisfies never
  }
}

const isStillLive = (live: LiveSlide): boolean => screens.sent()?.frameId === live.frameId

/** While the library is asked for the next page. */
let turning: Promise<boolean> | undefined

/** A second press meanwhile waits, and then goes one page further. */
function step(live: LiveSlide, direction: 1 | -1): void {
  if (!turning) {
    stepLiveSlide(live, direction)
    return
  }
  void turning.then(isTurned => {
    const sent = screens.sent()
    if (isTurned && sent?.kind === 'presentation') step(sent, direction)
  })
}

function stepLiveSlide(live: LiveSlide, direction: 1 | -1): void {
  const next = nextPresentationStep(live, direction)
  const staysOnPage = next?.page === live.page && next.showPosition === live.showPosition
  // The assistant's own cue list goes before the document's page order, and waits for its page that is on its way.
  const isForList = !live.showPages && (!staysOnPage || screens.isBusy())
  const isTaken = isForList && consoleState.liveAssistant.advanceDocument(live, direction, { fromOutput: true })
  if (isTaken || !next || screens.isBusy()) return
  if (staysOnPage) turnPage(next)
  else {
    turning = turnToNewest(live, next).finally(() => {
      turning = undefined
    })
  }
}

/** Another page comes as it has been corrected since. */
async function turnToNewest(live: LiveSlide, next: PresentationFrame): Promise<boolean> {
  const newest = await findNewestPage(next).catch(console.error)
  return isStillLive(live) && turnPage(newest?.state ?? next)
}

async function followLink(live: LiveSlide, target: string): Promise<void> {
  const page = await resolveSlideLink(live, target).catch(() => 0)
  if (!page || !isStillLive(live) || page > live.pages || page === live.page) return
  const { showPosition: _position, activeAnimationTriggers: _triggers, ...kept } = live
  const linked = { ...kept, ...startedNow(), page, step: 1, mediaIndex: 0, mediaTriggered: false }
  if (await turnToNewest(live, linked)) await showLiveSelection()
}

export function followSlideRequests(): void {
  whenChanged(
    () => outputState.slideRequest,
    asked => {
      if (asked) handleSlideRequest(asked.live, asked.request)
    },
  )
}

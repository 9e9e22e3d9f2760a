// What an output page tells of a text that is longer than its screen: how much is hidden, and where turns would lead.

import { hiddenText, stageViewport, turnedPlace, turnsLeft } from '../../stage/stage.ts'
import type { OutputMessage } from '../messages.ts'

type Answer = Extract<OutputMessage, { type: 'applied' }>
type Turns = Pick<Answer, 'previousPlace' | 'nextPlace'>

/** Whoever scrolls by hand must not wait for it with every frame. */
const restMs = 150

/**
 * The pictures of a score are read to turn it, and a long text is measured from its beginning to turn it back. No frame
 * waits for that: `found` is called when there is more to tell.
 */
export function createTextPlaces(
  stage: HTMLElement,
  found: () => void,
): () => Turns & Pick<Answer, 'screensAbove' | 'screensBelow'> {
  let known: { viewport?: HTMLElement; above: number; below: number; turns: Turns } | undefined
  let search: ReturnType<typeof setTimeout> | undefined

  function look(): void {
    const { above, below } = hiddenText(stage)
    const turns = {
      previousPlace: above > 1 ? turnedPlace(stage, -1) : undefined,
      nextPlace: below > 1 ? turnedPlace(stage, 1) : undefined,
    }
    known = { viewport: stageViewport(stage), above, below, turns }
    found()
  }

  return () => {
    const { above, below } = hiddenText(stage)
    const hidden = { screensAbove: above > 1 ? above / stage.clientHeight : 0, screensBelow: turnsLeft(stage) }
    if (!hidden.screensAbove && !hidden.screensBelow) return hidden
    const isKnown = known?.viewport === stageViewport(stage) && known?.above === above && known.below === below
    if (isKnown) return { ...hidden, ...known?.turns }
    clearTimeout(search)
    search = setTimeout(look, restMs)
    return hidden
  }
}

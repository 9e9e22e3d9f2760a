// Backgrounds that take time to load, and so race with each other. The last choice wins, also when it takes an earlier
// one back, and none lands on another page than its own.

import { interfaceErrorMessage } from '../../common/i18n.ts'
import { $, type FeedbackState, setFeedbackState } from '../../common/ui-actions.ts'
import { session } from '../given.ts'
import { backgroundSnapshot, sameBackground } from '../page-commands/page-background.ts'
import { type BackgroundSource, replaceBackground, showBackground } from './source.ts'

const idleCheckMs = 50

interface BackgroundRequest {
  /** Rests meanwhile. It keeps the focus, so that the next one is an arrow key away. */
  button: HTMLButtonElement
  /** Tells how it goes. */
  line: HTMLElement
  working: string
  done: string
  /** Said when the failure has no words of its own. */
  failed: string
  load(): Promise<BackgroundSource>
}

const findLines = () => [$('#slide-image-background-status'), $('#slide-motion-status')]

/** Goes up with every choice of a background. */
let backgroundSelection = 0

/** The background is chosen in another way: what still loads is dropped, and its message goes. */
export function supersedeBackground(): void {
  backgroundSelection += 1
  for (const line of findLines()) setFeedbackState(line, '')
}

async function idle(): Promise<void> {
  while (session.busy) await new Promise(done => setTimeout(done, idleCheckMs))
}

/** Another page shows, or the background has been taken back: what was applied last is no news of it. */
export function forgetSuccess(): void {
  for (const line of findLines()) if (line.dataset.feedback === 'success') setFeedbackState(line, '')
}

/** Puts the background onto the current page once it is there. */
export async function chooseBackground({
  button,
  line,
  working,
  done,
  failed,
  load,
}: BackgroundRequest): Promise<void> {
  const slide = session.slide()
  if (!slide || slide.sourceMode || !session.isReady() || button.ariaDisabled) return
  supersedeBackground()
  const selection = backgroundSelection
  const background = backgroundSnapshot(slide)
  const isCurrent = () => session.slide() === slide
  /** Another shading is no other background: it lies over whatever picture comes. */
  const isUnchanged = () => sameBackground(slide, { ...background, backgroundGradient: slide.backgroundGradient })
  /** A newer choice has the lines for itself, and another page nothing to hear of this one. */
  function report(text: string, state: FeedbackState): void {
    if (selection !== backgroundSelection) return
    if (isCurrent()) setFeedbackState(line, text, state)
    else setFeedbackState(line, '')
  }

  button.ariaDisabled = 'true'
  report(working, 'working')
  try {
    const source = await load()
    await idle()
    if (selection !== backgroundSelection || !isCurrent() || !isUnchanged()) return report('', '')
    session.captureCheckpoint()
    replaceBackground(slide, source)
    showBackground()
    session.captureCheckpoint()
    report(done, 'success')
  } catch (error) {
    report(interfaceErrorMessage(error, failed), 'error')
  } finally {
    button.ariaDisabled = null
  }
}

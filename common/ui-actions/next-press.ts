// A press that comes while something else holds the screens or the list is not lost: it waits until they are free.

import { whenChanged } from '../signals.ts'

let forget = () => {}

/** What it was meant for is over. */
export function forgetPress(): void {
  forget()
  forget = () => {}
}

/**
 * Acts at once, or as soon as nothing is in the way. Of several presses that wait only the last one counts. Whoever has
 * waited may find done what a second press was to do.
 */
export function pressWhenFree(isBusy: () => boolean, act: (hasWaited: boolean) => void): void {
  forgetPress()
  if (!isBusy()) {
    act(false)
    return
  }
  forget = whenChanged(isBusy, () => {
    forgetPress()
    act(true)
  })
}

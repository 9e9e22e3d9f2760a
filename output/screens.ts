// The output's answer to what the areas ask of the screens.

import type { Screens } from '../common/screens.ts'
import { publish, sendFrame } from './delivery.ts'
import { controlDesktop } from './desktop-windows.ts'
import { isFormerSession } from './session.ts'
import { outputBusy, outputState } from './state.ts'

export const screens: Screens = {
  shown: () => outputState.shown,
  // With no frame shown, the last one sent still counts as live, but only while the scene record
  // is active and the session is not a former one; otherwise the answer is undefined.
  live: () =>
    outputState.shown ?? (outputState.sceneRecord.active && !isFormerSession() ? outputState.sent : undefined),
  sent: () => outputState.sent,
  isBusy: outputBusy,
  publish: frame => publish(frame),
  send: sendFrame,
  async show() {
    await controlDesktop('show')
  },
}

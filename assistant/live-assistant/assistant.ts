// What every part of the assistant is given, and how they keep out of each other's way while one of them writes.

import { $ } from '../../common/ui-actions.ts'
import { failureReason } from './named-failure.ts'
import type { BusyOperations, Operations } from './operations.ts'
import type { AssistantOptions } from './options.ts'
import { sameControl } from './row-focus.ts'
import type { AssistantState } from './state.ts'

export interface Assistant {
  readonly options: AssistantOptions
  readonly state: AssistantState
  /** Filled when all parts are created. None of them calls one before that. */
  readonly operations: Operations
}

type Control = HTMLButtonElement | HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement

export function createBusy({ options, state, operations }: Assistant): BusyOperations {
  const dialog = $('#assistant-dialog')
  const manager = $('#flow-manager-screen')
  /** Of the dialog, while a write holds them. */
  let held: Control[] = []
  let focused: HTMLElement | undefined

  function hold(): void {
    focused = document.activeElement instanceof HTMLElement ? document.activeElement : undefined
    held = [...dialog.querySelectorAll<Control>('button, input, select, textarea')].filter(({ disabled }) => !disabled)
    for (const control of held) control.disabled = true
    manager.inert = true
    operations.render()
  }

  function release(): void {
    for (const control of held) control.disabled = false
    held = []
    manager.inert = false
    operations.renderNow()
    // The browser has dropped the focus of what could not be used meanwhile.
    const isLost = document.activeElement === document.body || document.activeElement === null
    if (isLost && focused) {
      const control = focused.isConnected ? focused : sameControl(focused)
      control?.focus({ preventScroll: true })
    }
    focused = undefined
  }

  return {
    controlsBusy: () =>
      state.saving || state.playing || state.contextLoading || !state.queueLoaded || options.screens.isBusy(),
    setBusy(saving) {
      if (saving === state.saving) return
      state.saving = saving
      if (saving) hold()
      else release()
    },
    async guarded(action) {
      try {
        await action()
        return true
      } catch (error) {
        operations.feedback(failureReason(error))
        return false
      }
    },
    ownerId: () => state.owner.id,
  }
}

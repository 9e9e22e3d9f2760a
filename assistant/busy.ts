// The lock of the assistant: while one of its parts writes, nothing else that changes lists or screens may begin. And
// how the operator is told.

import { drawNow, whenChanged } from '../common/signals.ts'
import { $, focusFirst, isFocusLost, writeText, writeTitle } from '../common/ui-actions.ts'
import { isSilent } from '../media/clips.ts'
import { given } from './given.ts'
import { failureReason } from './named-failure.ts'
import { sameControl } from './row-focus.ts'
import { state } from './state.ts'

type Control = HTMLButtonElement | HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement

const status = $('#assistant-status')
const dialog = $<HTMLDialogElement>('#assistant-dialog')
const manager = $('#flow-manager-screen')
const editor = $('#slide-editor')
/** Shown for a page that is made for the moment. */
const quickProject = $('#slide-quick-project')
/** The dialog's controls that are disabled during a write. */
let held: Control[] = []
let focused: HTMLElement | undefined

function hold(): void {
  focused = document.activeElement instanceof HTMLElement ? document.activeElement : undefined
  held = [...dialog.querySelectorAll<Control>('button, input, select, textarea')].filter(({ disabled }) => !disabled)
  for (const control of held) control.disabled = true
  manager.inert = true
}

function release(): void {
  for (const control of held) control.disabled = false
  held = []
  manager.inert = false
  drawNow()
  if (focused && isFocusLost()) focusFirst(focused.isConnected ? focused : sameControl(focused))
  focused = undefined
}

/** No other list may be opened. It may in place of one that could not be read. */
export const isWorking = (): boolean => state.saving || state.playing || state.contextLoading || given.screens.isBusy()

/** Nothing that changes lists or screens may begin. */
export const controlsBusy = (): boolean => isWorking() || !state.queueLoaded

/** A write begins or has ended. The focus comes back to where it was. */
export function setBusy(saving: boolean): void {
  if (saving === state.saving) return
  state.saving = saving
  if (saving) hold()
  else release()
}

function ended(isUnderWay: () => boolean): Promise<void> {
  if (!isUnderWay()) return Promise.resolve()
  return new Promise(resolve => {
    const end = whenChanged(isUnderWay, () => {
      end()
      resolve()
    })
  })
}

/** Ends when nothing is being written any more, so that keys which follow each other quickly are all heard. */
export const written = (): Promise<void> => ended(() => state.saving)

/** Ends when lists and screens may be changed again. */
export const controlsFree = (): Promise<void> => ended(controlsBusy)

/** The same for work that nobody presses at that moment: a step of the speaker that has waited beside it goes first. */
export async function controlsLeft(): Promise<void> {
  while (controlsBusy()) {
    await controlsFree()
    await new Promise(resolve => setTimeout(resolve))
  }
}

/** A cue goes onto the screens, or the position moves. Whatever comes of it, the controls are free again afterwards. */
export async function whilePlaying<T>(action: () => Promise<T>): Promise<T> {
  state.playing = true
  try {
    return await action()
  } finally {
    state.playing = false
  }
}

/** Where the operator looks while something covers the panel. */
function coveringStatus(): HTMLElement | null {
  if (dialog.open) return dialog.querySelector<HTMLElement>('.assistant-dialog-feedback')
  if (!editor.hidden && !quickProject.hidden) return $('#slide-editor-status')
  return state.managing ? $('#flow-manager-status') : null
}

/**
 * The status line, and its likes in dialogs and rooms that cover it. An empty message clears it. `elsewhere` is for
 * what the panel itself tells in another place.
 */
export function feedback(message = '', elsewhere = message): void {
  writeText(status, message)
  writeTitle(status, message)
  const covering = coveringStatus()
  if (!covering) return
  covering.textContent = elsewhere
  if (covering.id === 'flow-manager-status') covering.hidden = !elsewhere
}

/** Tells of something that is over as soon as the answer is another one. */
export function reportWhile(message: string, read: () => unknown): void {
  feedback(message)
  const end = whenChanged(read, () => {
    end()
    if (status.textContent === message) feedback()
  })
}

/** The picture, and the screens that are there and have it. */
function picture(): string {
  const { screens, missingScreens, outputChecks } = given
  const shown = screens.shown()
  return JSON.stringify([shown?.frameId, shown && missingScreens(shown), outputChecks.revision()])
}

/** Tells of what the screens show. */
export const reportShown = (message: string): void => reportWhile(message, picture)

function pictureAndSound(): string {
  const { id, paused, ended, ...sound } = given.audio.state() ?? {}
  return JSON.stringify([picture(), id, paused, ended, isSilent(sound)])
}

/** Tells of what sounds in the console while the screens keep their picture. */
export const reportSounding = (message: string): void => reportWhile(message, pictureAndSound)

/** Whatever an operator's action fails with is told in the status line. Answers whether it ended well. */
export async function guarded(action: () => unknown): Promise<boolean> {
  try {
    await action()
    return true
  } catch (error) {
    feedback(failureReason(error))
    return false
  }
}

/** The key of the list that is open. Kept by an action before it waits. */
export const ownerId = (): string => state.owner.id

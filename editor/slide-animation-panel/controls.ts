// The controls that the panel is made of. Each is made once, and writes only what has changed.

import { t } from '../../common/i18n.ts'
import { actionIcon, button, captionedField, element } from '../../common/ui-actions.ts'

type Labels<Key extends string> = Readonly<Record<Key, string>>

const entriesOf = <Key extends string>(labels: Labels<Key>) => Object.entries(labels) as [Key, string][]

export interface Choices<Key extends string> {
  element: HTMLElement
  sync(chosen: Key | undefined, isDisabled?: boolean): void
}

/**
 * Translates the labels itself, so callers pass them untranslated. The returned pairs keep each
 * key with its button, which is how the sync methods find the button to mark.
 */
function choiceButtons<Key extends string>(
  group: HTMLElement,
  labels: Labels<Key>,
  choose: (key: Key) => void,
): [Key, HTMLButtonElement][] {
  const buttons = entriesOf(labels).map(([key, label]): [Key, HTMLButtonElement] => [
    key,
    button(t(label), () => choose(key)),
  ])
  group.role = 'group'
  group.append(...buttons.map(([, made]) => made))
  return buttons
}

/** One of a few, side by side. */
export function switcher<Key extends string>(
  name: string,
  labels: Labels<Key>,
  choose: (key: Key) => void,
): Choices<Key> {
  const group = element('div', 'segmented')
  group.ariaLabel = name
  const buttons = choiceButtons(group, labels, choose)
  return {
    element: group,
    // Leaves out the second parameter of Choices, so a switcher can't be disabled this way. With
    // undefined every button reads as not pressed.
    sync(chosen) {
      for (const [key, made] of buttons) made.ariaPressed = String(key === chosen)
    },
  }
}

const effectIcons: Readonly<Record<string, string>> = {
  appear: 'plus',
  fade: 'eye',
  fly: 'send',
  float: 'up',
  zoom: 'fullscreen',
  wipe: 'viewSplit',
  spin: 'reset',
  pulse: 'bolt',
  sway: 'redo',
  none: 'stop',
  black: 'ellipse',
  push: 'right',
  cover: 'copy',
  reveal: 'panel',
  morph: 'viewSplit',
}

/** Effects as tiles; without a chosen one each is a command. */
export function effectTiles<Key extends string>(
  name: string,
  labels: Labels<Key>,
  choose: (key: Key) => void,
): Choices<Key> {
  const grid = element('div', 'choice-grid slide-effects')
  grid.ariaLabel = name
  const tiles = choiceButtons(grid, labels, choose)
  for (const [key, tile] of tiles) actionIcon(tile, effectIcons[key] ?? '')
  return {
    element: grid,
    sync(chosen, isDisabled = false) {
      for (const [key, tile] of tiles) {
        tile.disabled = isDisabled
        // The catalogue passes undefined and its tiles stay plain commands. The page transition
        // passes 'none' when there is none, which is a key like the others and marks its tile.
        if (chosen) tile.ariaPressed = String(key === chosen)
      }
    },
  }
}

/** As options of a choice. */
export const translated = (labels: Readonly<Record<string, string>>) =>
  Object.entries(labels).map(([value, label]) => [value, t(label)] as const)

export interface ChoiceField {
  element: HTMLElement
  select: HTMLSelectElement
  sync(options: readonly (readonly [value: string, label: string])[], value: string): void
}

export function choiceField(caption: string, choose: (value: string) => void): ChoiceField {
  const select = element('select')
  // The browser sends 'change' for a choice made by the user, not when sync sets the value, so a
  // redraw doesn't call choose again.
  select.addEventListener('change', () => choose(select.value))
  let known = ''
  return {
    element: captionedField(caption, select),
    select,
    sync(options, value) {
      // The options are compared as text because callers build a new array for every sync. Equal
      // text leaves the existing options, and a list that may be open, untouched.
      const text = JSON.stringify(options)
      if (text !== known) select.replaceChildren(...options.map(([value, label]) => new Option(label, value)))
      known = text
      // This has to follow the replacement of the options: a select can only take a value that one
      // of its options has, and new options lose the earlier choice.
      if (select.value !== value) select.value = value
    },
  }
}

const mostSeconds = 5
const arrowSeconds = 0.05

export interface SecondsField {
  element: HTMLElement
  sync(milliseconds: number): void
}

/** Takes seconds and gives whole milliseconds. */
export function secondsField(
  caption: string,
  leastSeconds: number,
  change: (milliseconds: number) => void,
): SecondsField {
  const input = element('input')
  // Stored times lie between the steps of the arrows, and a number field takes those for faults.
  Object.assign(input, { type: 'number', min: leastSeconds, max: mostSeconds, step: 'any' })
  // The milliseconds given by the last sync. What stands in the input may differ while somebody is
  // typing.
  let stored = 0
  const restore = () => {
    input.value = String(stored / 1000)
  }

  function commit(seconds: number): void {
    // Limits first, then rounds. With a least of 0.05, an input of 0.01 gives 50 and one of 7
    // gives 5000; 0.4804 becomes 480.
    const milliseconds = Math.round(Math.min(Math.max(seconds, leastSeconds), mostSeconds) * 1000)
    // An empty field yields NaN. That, or a number which comes out as the stored one, only puts
    // the stored text back, so no change is made for nothing. Otherwise the field waits for the
    // next sync to show the result.
    if (Number.isNaN(seconds) || milliseconds === stored) restore()
    else change(milliseconds)
  }
  input.addEventListener('change', () => commit(input.valueAsNumber))
  input.addEventListener('keydown', event => {
    // The position in the list less one gives -1 for down and 1 for up. A key that isn't listed
    // gives -2 and is left to the browser.
    const direction = ['ArrowDown', '', 'ArrowUp'].indexOf(event.key) - 1
    if (Math.abs(direction) !== 1) return
    // Otherwise the browser would add its own step for a number field on top.
    event.preventDefault()
    // Starts from what is typed, not from what is stored: 0.48 and ArrowUp give 0.53, thus 530 ms.
    // An empty field counts as 0.
    commit((input.valueAsNumber || 0) + direction * arrowSeconds)
  })
  return {
    element: captionedField(caption, input),
    sync(milliseconds) {
      stored = milliseconds
      restore()
    },
  }
}

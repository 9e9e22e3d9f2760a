// Tells a display that comes back from one that is new. Most systems give it the number that it had; some give it
// another one, or its number to the next display. Then its name tells, and among several of one model their place.
//
//   away                    comes               the one that comes is
//   Hall 2                  Hall 2              the same, of whatever size and in whatever place
//   Hall 2                  Hall 9              the same, until a Hall 2 comes after all: then that one is
//   Hall 2                  TV 2                a stranger; the hall waits under a number that no display has
//   Hall 2, full HD         Hall 9, 4K          a stranger: several models can share a name
//   Hall 2, chosen          Hall 9, console     a stranger: no picture comes before the operator by itself
//
// Two of one model, TV 2 on the left and TV 3 on the right. They serve the same if they have one role, and both or
// neither of them is chosen:
//
//   both, serving the same  TV 9 on the right   TV 3; in a new place it is the first one
//   both, serving others    TV 9 alone          neither, until its twin is back as well and both stand where they stood
//   TV 2, saved with twin   TV 9 on the right   a stranger; on the left it is TV 2
//   both                    TV 2 on the right   TV 2, but it may be the other one: TV 3 is known on the right alone
import type { SelectedDisplay } from '../common/projection-status.ts'
import { type DisplayChoice, displayLabel, isMadeUp, pixelsOf, roleOf, type Translate } from './displays.ts'
import type { Display } from './shell/api.ts'

interface KnownDisplay {
  id: number
  /** Empty while nothing but the number is known. */
  label: string
  pixels?: string | undefined
  /** Its corner on the desktop while all of its model were there. */
  place?: string | undefined
  isConnected: boolean
  /** The number that it had before its name led to the present one. */
  former?: number | undefined
  /** Another of its model could come as well, so that it is known again only there. */
  needsPlace?: boolean
}

/** What was known under the first number has the second one now. */
export type Renumbering = readonly [from: number, to: number]

/** Takes the name apart that the choice of a display was saved with. */
function readSaved({ id, name }: SelectedDisplay): KnownDisplay {
  const [, label = '', pixels, place] = /^(.+)（(\d+ × \d+)）(?: · .*?(-?\d+, -?\d+))?$/s.exec(name) ?? []
  return { id, label, pixels, place, isConnected: false }
}

export function renumber({ selection, roles }: DisplayChoice, [from, to]: Renumbering): DisplayChoice {
  const replace = (id: number) => (id === from ? to : id)
  return {
    selection: selection?.map(({ id, name }) => ({ id: replace(id), name })) ?? null,
    roles: Object.fromEntries(Object.entries(roles).map(([id, role]) => [replace(Number(id)), role])),
  }
}

const isChosen = (id: number, { selection }: DisplayChoice): boolean =>
  selection?.some(display => display.id === id) === true

/** Only among displays that serve the same may one be taken for another. */
const purposeOf = (id: number, choice: DisplayChoice): string =>
  `${roleOf(choice.roles, { id })} ${isChosen(id, choice)}`

/**
 * Begins with the choice that was saved. Each call takes the connected displays and the choice of the moment, and
 * answers which numbers have changed, to be replaced in this order. The operator sits at the console's display.
 */
export function followDisplays(
  { selection, roles }: DisplayChoice,
  text: Translate,
): (displays: readonly Display[], choice: DisplayChoice, isConsole: (id: number) => boolean) => Renumbering[] {
  const isNamed = ({ label }: KnownDisplay) => label !== '' && !isMadeUp(label, text)
  /** Displays of several models can share a name: of another size it is a stranger. */
  const isOfModel = (one: KnownDisplay, other: KnownDisplay) => one.label === other.label && one.pixels === other.pixels
  const isInPlace = (gone: KnownDisplay, display: KnownDisplay) =>
    isOfModel(gone, display) && gone.place === display.place

  const saved = (selection ?? []).map(readSaved)
  for (const display of saved) {
    // Its twin was there and was not chosen.
    display.needsPlace = display.place !== undefined && saved.filter(other => isOfModel(other, display)).length === 1
  }
  const unseen = Object.keys(roles)
    .map(Number)
    .filter(id => !saved.some(display => display.id === id))
  let known: KnownDisplay[] = [...saved, ...unseen.map(id => ({ id, label: '', isConnected: false }))]

  const find = (id: number) => known.find(display => display.id === id)

  /** Another display has come with the number of one that is away. */
  function isImpostor(display: KnownDisplay): boolean {
    const away = find(display.id)
    return away !== undefined && !away.isConnected && isNamed(away) && isNamed(display) && away.label !== display.label
  }

  return (displays, choiceBefore, isConsole) => {
    const changed: Renumbering[] = []
    let choice = choiceBefore
    const move = (display: KnownDisplay, id: number) => {
      const change = [display.id, id] as const
      changed.push(change)
      choice = renumber(choice, change)
      display.id = id
    }
    const seen = displays.map(display => ({
      id: display.id,
      label: displayLabel(display, text),
      pixels: pixelsOf(display),
      place: `${display.bounds.x}, ${display.bounds.y}`,
      isConnected: true,
    }))
    const missing = () => known.filter(({ id }) => !seen.some(display => display.id === id))

    // The one that is away waits under a number that no display has.
    for (const display of seen.filter(isImpostor)) {
      move(find(display.id)!, Math.min(0, ...known.map(({ id }) => id)) - 1)
    }
    // One that comes back in the place of its twin may have the twin's number.
    for (const display of seen) {
      const before = find(display.id)
      if (!before?.place || before.isConnected || before.place === display.place) continue
      for (const twin of known) if (isInPlace(twin, display)) twin.needsPlace = true
    }
    // Whoever comes under its own number is the true one: another of its model had been taken for it.
    for (const display of seen.filter(({ id }) => !find(id))) {
      const mistaken = known.find(({ former, label }) => former === display.id && label === display.label)
      if (mistaken) move(mistaken, display.id)
    }
    const arrived = seen.filter(({ id }) => !find(id))
    /** Speaker notes must not come before the congregation, and no picture to a display that nobody has chosen. */
    const recognise = (display: KnownDisplay) => {
      const likely = missing().filter(gone => isOfModel(gone, display))
      const found = likely.find(gone => isInPlace(gone, display))
      const [first] = likely
      const purposes = new Set(likely.map(({ id }) => purposeOf(id, choice)))
      if (purposes.size < 2) return found ?? (first?.needsPlace ? undefined : first)
      const areAllInPlace = likely.every(gone => arrived.some(other => isInPlace(gone, other)))
      return areAllInPlace ? found : undefined
    }
    const inPlace = arrived.filter(display => missing().some(gone => isInPlace(gone, display)))
    for (const display of new Set([...inPlace, ...arrived])) {
      const found = recognise(display)
      if (!found || (isConsole(display.id) && isChosen(found.id, choice))) continue
      found.former = found.id
      move(found, display.id)
    }

    const away = missing().map(display => ({ ...display, isConnected: false }))
    const hasTwinAway = (display: KnownDisplay) => away.some(gone => isOfModel(gone, display))
    // One that could be any of several that are away is looked at again when the others are back.
    const isDecided = (id: number) => find(id) || isChosen(id, choice) || id in choice.roles || isConsole(id)
    const present = seen
      .filter(display => isDecided(display.id) || !hasTwinAway(display))
      .map(display => {
        const before = find(display.id)
        return {
          ...display,
          label: isNamed(display) ? display.label : before?.label || display.label,
          // While one of its model is away, the system may have moved it.
          place: (hasTwinAway(display) && before?.place) || display.place,
          former: before?.former,
        }
      })
    known = [...away, ...present]
    return changed
  }
}

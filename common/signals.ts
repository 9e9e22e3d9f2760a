// Reactive state (signals): a drawing follows what it has read, and nobody has to remember to redraw. One served file,
// since two copies of it in a page would not hear each other.

import { batch, effect, computed as followedComputed, signal, untracked } from '@preact/signals-core'

/**
 * A record whose fields can be followed, all of them named here. It is read and written like any other record. Only a
 * field that is replaced tells its readers, never one that is changed inside.
 */
export function followed<T extends object>(fields: T & { [Field in keyof Required<T>]: unknown }): T {
  const record = {}
  for (const [name, first] of Object.entries(fields)) {
    const field = signal<unknown>(first)
    Object.defineProperty(record, name, {
      enumerable: true,
      get: () => field.value,
      set(value: unknown) {
        field.value = value
        act()
      },
    })
  }
  return Object.seal(record) as T
}

/** Depth of nested `change` calls. */
let changes = 0
/** Followers to run after a change, once all drawings that it concerns are marked: a follower may draw at once. */
const acts: (() => void)[] = []
let isActing = false

/** One after another, also when one of them changes something itself. */
function act(): void {
  if (changes || isActing) return
  isActing = true
  for (let next = acts.shift(); next; next = acts.shift()) apart(next)
  isActing = false
}

/** Several fields at once: nobody sees half of it. */
export function change<T extends object>(state: T, fields: Partial<T>): void {
  changes += 1
  try {
    batch(() => Object.assign(state, fields))
  } finally {
    changes -= 1
    act()
  }
}

/** Worked out once for all drawings that ask, and again after something that it has read has changed. */
export function computed<T>(read: () => T): () => T {
  const result = followedComputed(read)
  return () => result.value
}

/** Throws a failure later, so that it stops neither the other drawings nor whoever has changed the state. */
function apart(action: () => void): void {
  try {
    action()
  } catch (error) {
    queueMicrotask(() => {
      throw error
    })
  }
}

/** The drawings that something has changed for, by their place in the order in which they were set up. */
const outdated = new Map<number, () => void>()
let drawings = 0
let isAsked = false
/** The work that goes before all drawing. */
let urgent: Promise<void> | undefined

/**
 * Draws now, and again in the next turn after anything that it has read has changed: not before a frame that is on its
 * way has gone out. Answers what ends it.
 */
export function drawn(draw: () => void): () => void {
  const place = drawings++
  let unfollow = () => {}

  function follow(): void {
    unfollow()
    let isDrawn = false
    unfollow = effect(() => {
      // Something has changed. Nothing is read here, so it is told only once.
      if (isDrawn) return ask()
      isDrawn = true
      apart(draw)
    })
  }

  function ask(): void {
    outdated.set(place, follow)
    askToDraw()
  }

  follow()
  return () => {
    unfollow()
    outdated.delete(place)
  }
}

function askToDraw(): void {
  if (isAsked || urgent) return
  isAsked = true
  setTimeout(() => {
    isAsked = false
    if (!urgent) drawNow()
  })
}

/** Postpones drawing until the work is done, since both need the main thread. Only `drawNow` still draws. */
export function drawAfter(work: Promise<void>): void {
  urgent = work
  void work.then(() => {
    if (urgent !== work) return
    urgent = undefined
    if (outdated.size) askToDraw()
  })
}

/** For who is about to measure, scroll or focus what is drawn. */
export function drawNow(): void {
  const places = [...outdated.keys()].sort((one, other) => one - other)
  for (const place of places) {
    const draw = outdated.get(place)
    outdated.delete(place)
    draw?.()
  }
}

/** Acts at once when `read` answers something else than before. Answers what ends it. */
export function whenChanged<T>(read: () => T, follow: (value: T) => void): () => void {
  let last = untracked(read)
  return effect(() => {
    const value = read()
    if (Object.is(value, last)) return
    last = value
    acts.push(() => follow(value))
  })
}

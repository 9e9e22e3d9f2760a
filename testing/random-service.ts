// An operator who presses anything at any time. After each action what the panel says must be true of the screens, and
// there must be a way on.

import { controlsBusy, guarded } from '../assistant/busy.ts'
import { isBackground } from '../assistant/list/cues.ts'
import { moveBy, remove } from '../assistant/panel/cue-edits.ts'
import { endService } from '../assistant/play/follow.ts'
import { type Cue, type CueContent, readListRecord } from '../common/flow-records.ts'
import { type Frame, uncovered } from '../common/frames/live-state.ts'
import { whenChanged } from '../common/signals.ts'
import { storage } from '../common/storage.ts'
import { frameOf, operations, scene, show, state } from './assistant-part.ts'

export * from './assistant-part.ts'

/** No action takes longer, also on a busy machine. */
const latestMs = 10_000
const toldActions = 15

/** What is wrong; nothing when all is well. */
type Fault = string | undefined
/** Undefined when it isn't possible now; else what tells a fault of its outcome once everything is at rest. */
type Action = () => (() => Fault) | undefined

/** What outlives a reload of the console, which is an action as well. */
export interface Walk {
  seed: number
  /** The actions so far. */
  told: readonly string[]
  /** The last actions with what is wrong. */
  faults: readonly string[]
  /** The console is to be loaded anew. */
  reload?: {
    /** The program was closed. */
    start?: 'second service' | 'another day'
    screens: Pick<typeof scene, 'live' | 'lastPage' | 'isOpen' | 'hasEnded'>
    keptFrame?: string
    /** Null when the list begins anew; nothing when it has yet to follow the screens. */
    position?: string | null
  }
}

const isFine = () => undefined
const find = (selector: string) => document.querySelector<HTMLButtonElement>(selector)

/** What no button has begun. */
let running = 0

async function run(work: () => unknown): Promise<void> {
  running += 1
  await guarded(work)
  running -= 1
}

function press(selector: string): boolean {
  const control = find(selector)
  if (!control?.checkVisibility() || control.disabled) return false
  control.click()
  return true
}

/** Which page, song, film or passage it is. */
function subject(frame: Frame | undefined): string {
  const { kind = 'black', deckId, page, songId, mediaId, cueId, ranges, id } = (frame ?? {}) as Record<string, unknown>
  return JSON.stringify([kind, deckId, page, songId, mediaId, cueId, ranges, id])
}

/** With the lines that a page shows. */
const look = (frame: Frame | undefined) =>
  subject(frame) + (frame?.kind === 'presentation' ? `, step ${frame.step ?? 1}` : '')

const isOnScreens = (cue: Cue) => !isBackground(cue) && subject(frameOf(cue)) === subject(scene.live)

/** The cue is where the panel has promised it, or the recovery box names it. */
function expectPlayed(cue: Cue): () => Fault {
  const wanted = isBackground(cue) ? look(scene.live) : look(frameOf(cue))
  return () => {
    const { retryOutput, lastPlayed } = state
    // A sound leaves the box to what it names already.
    if (retryOutput)
      return isBackground(cue) || retryOutput.item.id === cue.id ? undefined : 'the box names another item'
    if (look(scene.live) !== wanted) return `${look(scene.live)} in place of ${wanted}`
    if (isBackground(cue)) keepFrame()
    return lastPlayed === cue.id ? undefined : `the list stands at ${lastPlayed}`
  }
}

/**
 * The frame that stayed on the screens when the position left its cue: for a sound, past what can't be shown, or because
 * the cue was removed.
 */
let keptFrame: string | undefined
const keepFrame = () => {
  keptFrame = scene.live?.frameId
}

/** The picture is the same again, under another id. */
function showAgain(frame: Frame): void {
  const wasKept = scene.live?.frameId === keptFrame
  show(frame)
  if (wasKept) keepFrame()
}

/** What must hold at any time. */
async function findFault(): Promise<Fault> {
  operations.drawNow()
  const { items, lastPlayed, retryOutput, owner, removed } = state
  const ids = items.map(({ id }) => id)
  const rows = [...document.querySelectorAll<HTMLElement>('#assistant-list .cue-row')]
  const listed = rows.map(({ dataset }) => dataset.itemId!)
  if (listed.join() !== ids.filter(id => listed.includes(id)).join()) return `rows ${listed}, but the list is ${ids}`

  const live = rows.filter(({ dataset }) => dataset.state === 'live').map(({ dataset }) => dataset.itemId)
  if (live.length > 1) return `marked as live: ${live}`
  // The list follows once every screen that counts shows the frame.
  const isPartial = scene.silent.some(id => !state.waivedScreens.has(id))
  const isRemoved = removed?.wasPosition && subject(frameOf(removed.item)) === subject(scene.live)
  const isBehind = isPartial || isRemoved || retryOutput !== undefined || scene.live?.frameId === keptFrame
  if (live.length && live[0] !== lastPlayed && !isBehind) return `live is ${live}, the position ${lastPlayed}`

  const [, named] = find('#assistant-on-air:not([hidden])')?.textContent.split('正在上屏 · ') ?? []
  if (named && !items.some(cue => cue.title === named && isOnScreens(cue))) return `the strip names ${named}`

  const isHeld = retryOutput?.queued === true
  const isOver = !items.slice(ids.indexOf(lastPlayed!) + 1).some(cue => cue.missingPageAnchor === undefined)
  const wayOn = isHeld ? '#assistant-recovery .text' : '#assistant-next'
  if ((isHeld || !isOver) && !find(`${wayOn}:enabled`)?.checkVisibility()) return `no way on: ${wayOn}`

  const stored = readListRecord(await storage.get('preferences', owner.id, { files: false }))
  if (stored.liveQueue.map(({ id }) => id).join() !== ids.join()) return 'another list is stored'
  return stored.cursor === lastPlayed ? undefined : `stored is ${stored.cursor}, the position ${lastPlayed}`
}

function describePanel(): string {
  const titles = state.items.map(({ id, title }) => (id === state.lastPlayed ? `[${title}]` : title))
  return `${titles.join(', ')} · ${find('#assistant-status')!.textContent}`
}

async function atRest(outcome: () => Fault): Promise<Fault> {
  const end = performance.now() + latestMs
  for (;;) {
    const fault = controlsBusy() || running ? 'still busy' : (outcome() ?? (await findFault()))
    if (!fault || performance.now() > end) return fault
    await new Promise(resolve => setTimeout(resolve, 5))
  }
}

/** The console as it begins after the reload. Answers what has become of the position. */
async function beginAgain(reload: NonNullable<Walk['reload']>): Promise<() => Fault> {
  const { start, screens, position } = reload
  keptFrame = reload.keptFrame
  Object.assign(scene, screens)
  await operations.initialize()
  if (start) await operations.leaveEnd()
  // The section waits hidden for its drawer, which this page lacks.
  document.querySelector<HTMLElement>('#workbench-panels')!.hidden = false
  return () =>
    position === undefined || (state.lastPlayed ?? null) === position ? undefined : `not at ${position} any more`
}

function endConsole(): Walk['reload'] {
  const { live, lastPage, isOpen, hasEnded, silent } = scene
  const { retryOutput, removed, lastPlayed } = state
  const isBehind = silent.length || retryOutput || removed?.wasPosition || live?.frameId === keptFrame
  return { screens: { live, lastPage, isOpen, hasEnded }, keptFrame, position: isBehind ? undefined : lastPlayed }
}

/** The output was ended, and the program closed. */
function endProgram(start: 'second service' | 'another day'): Walk['reload'] {
  const { live, lastPage, isOpen, hasEnded } = scene
  const position = start === 'another day' ? null : (state.lastPlayed ?? null)
  return { start, screens: { live, lastPage, isOpen, hasEnded }, keptFrame, position }
}

/** Goes on until there are so many actions, something is wrong, or the console is to be loaded anew. */
export async function playRandomly(walk: Walk, count: number, others: readonly CueContent[]): Promise<Walk> {
  let last = walk.seed
  const random = (limit: number) => {
    last = (last * 48_271) % 2_147_483_647
    return last % limit
  }
  const anyOf = <T>(list: readonly T[]): T => list[random(list.length)]!
  /** Before the first of the interruptions that go on. */
  let original = ''
  let details = ''

  function step(direction: 1 | -1): ReturnType<Action> {
    const target = operations.flowTarget(direction)
    const promised = find('#assistant-next-target')!.textContent
    if (!press(direction > 0 ? '#assistant-next' : '#assistant-previous')) return undefined
    details = target!.title
    if (direction > 0 && ![details, `显示本页第 ${look(frameOf(target!)).split('step ')[1]} 步`].includes(promised)) {
      return () => `promised was ${promised}`
    }
    return expectPlayed(target!)
  }

  const actions = {
    next: () => step(1),
    previous: () => step(-1),
    row() {
      const cue = anyOf(state.items)
      details = cue.title
      return press(`.cue-row[data-item-id="${CSS.escape(cue.id)}"] [data-acts]`) ? expectPlayed(cue) : undefined
    },
    'for a moment'() {
      const cue = anyOf(others)
      details = cue.title
      if (!state.returnState) original = look(scene.live)
      void run(() => operations.start(cue))
      return () => (state.retryOutput || look(scene.live) === look(frameOf(cue)) ? undefined : 'it is not shown')
    },
    back() {
      if (!press('#assistant-return')) return undefined
      return () => {
        // The list stays where it was, at a sound perhaps.
        keepFrame()
        return state.returnState || look(scene.live) === original ? undefined : `not ${original}`
      }
    },
    'by hand'() {
      const cue = anyOf([...state.items, ...others])
      if (isBackground(cue)) return undefined
      details = cue.title
      show(frameOf(cue))
      return isFine
    },
    black() {
      const { live } = scene
      if (!live || scene.hasEnded) return undefined
      const { assistantInterruption } = live
      const { lastPlayed } = state
      const isCovered = uncovered(live) !== live
      showAgain(isCovered ? uncovered(live)! : { kind: 'black', covered: live, assistantInterruption })
      // A screen that has been silent until then may show what the list has yet to follow.
      const isPartial = scene.silent.length > 0 || state.retryOutput !== undefined
      return () => (isPartial || state.lastPlayed === lastPlayed ? undefined : 'black has moved the position')
    },
    move() {
      const cue = anyOf(state.items)
      details = cue.title
      void run(() => moveBy(cue, anyOf([1, -1])))
      return isFine
    },
    'add as next'() {
      const cue = anyOf([...state.items, ...others])
      details = cue.title
      void run(() => operations.add(cue, undefined, { position: 'next' }))
      press('#assistant-dialog .primary')
      // What the screens show already is the position itself.
      return () => {
        const position = state.items.findIndex(({ id }) => id === state.lastPlayed)
        const near = state.items.slice(Math.max(position, 0), position + 2)
        return near.some(({ title }) => title === cue.title) ? undefined : 'it is not the next one'
      }
    },
    remove() {
      const index = random(state.items.length)
      details = state.items[index]!.title
      if (state.items[index]!.id === state.lastPlayed) keepFrame()
      void run(() => remove(state.items[index]!, index))
      return isFine
    },
    undo: () => (press(anyOf(['#assistant-undo-insert', '#assistant-undo-remove'])) ? isFine : undefined),
    'silent screens'() {
      scene.silent = anyOf([[], [], [2], [1, 2]])
      details = scene.silent.join()
      return isFine
    },
    'next, which fails'() {
      scene.failure = '素材无法播放。'
      return step(1)
    },
    'try again': () => (press('#assistant-recovery button') ? isFine : undefined),
    'go on'() {
      if (!press('#assistant-recovery .text')) return undefined
      keepFrame()
      return isFine
    },
    end() {
      const expected = operations.flowTarget(1) && state.lastPlayed
      Object.assign(scene, { isOpen: false, hasEnded: true })
      void endService()
      return () => (state.lastPlayed === expected ? undefined : 'the end has moved the position')
    },
  } satisfies Record<string, Action>
  const weights: Record<keyof typeof actions | 'reload' | 'second service' | 'another day', number> = {
    next: 14,
    previous: 4,
    row: 3,
    'for a moment': 3,
    back: 4,
    'by hand': 2,
    black: 2,
    move: 2,
    'add as next': 2,
    remove: 2,
    undo: 2,
    'silent screens': 2,
    'next, which fails': 1,
    'try again': 3,
    'go on': 6,
    end: 1,
    reload: 1,
    'second service': 1,
    'another day': 1,
  }
  const names = Object.keys(weights) as (keyof typeof weights)[]
  const weighted = names.flatMap(name => Array<typeof name>(weights[name]).fill(name))
  const told = [...walk.told]
  const end = (fault: string) => [
    ...told.slice(-toldActions),
    `after ${told.length} actions: ${fault}`,
    describePanel(),
  ]
  const fault = walk.reload && (await atRest(await beginAgain(walk.reload)))
  if (fault) return { seed: last, told, faults: end(fault) }
  // Whatever is sent opens the screens again.
  whenChanged(
    () => scene.live,
    () => Object.assign(scene, { isOpen: true, hasEnded: false }),
  )
  while (told.length < count) {
    const name = anyOf(weighted)
    details = ''
    if (name === 'reload') {
      told.push(name)
      return { seed: last, told, faults: [], reload: endConsole() }
    }
    if (name === 'second service' || name === 'another day') {
      told.push(name)
      const fault = await atRest(actions.end())
      if (fault) return { seed: last, told, faults: end(fault) }
      return { seed: last, told, faults: [], reload: endProgram(name) }
    }
    const outcome = actions[name]()
    if (outcome) {
      told.push(`${name} ${details}`.trim())
      const fault = await atRest(outcome)
      if (fault) return { seed: last, told, faults: end(fault) }
    }
    scene.failure = ''
  }
  return { seed: last, told, faults: [] }
}

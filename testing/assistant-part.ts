// The assistant by itself: its lists lie in the page's library, and the test plays the console and its screens.

import * as busy from '../assistant/busy.ts'
import * as adding from '../assistant/list/adding.ts'
import * as choice from '../assistant/list/choice.ts'
import * as documents from '../assistant/list/documents.ts'
import * as flows from '../assistant/list/flows.ts'
import * as managing from '../assistant/list/managing.ts'
import * as outdated from '../assistant/list/outdated.ts'
import * as position from '../assistant/list/position.ts'
import * as reordering from '../assistant/list/reordering.ts'
import * as shortcuts from '../assistant/list/shortcuts.ts'
import * as store from '../assistant/list/store.ts'
import * as undo from '../assistant/list/undo.ts'
import * as lookup from '../assistant/lookup/lookup.ts'
import type { OutputChecks, OutputReadiness, ScriptureCue } from '../assistant/options.ts'
import { showDocumentSources } from '../assistant/panel/document-picker.ts'
import * as flowUpdates from '../assistant/panel/flow-updates.ts'
import * as preview from '../assistant/panel/preview.ts'
import * as steps from '../assistant/panel/steps.ts'
import * as follow from '../assistant/play/follow.ts'
import * as returning from '../assistant/play/return.ts'
import * as runner from '../assistant/play/runner.ts'
import { setupParts } from '../assistant/setup.ts'
import type { CueContent } from '../common/flow-records.ts'
import type { Frame, LiveState } from '../common/frames/live-state.ts'
import type { DeckDetails, PresentationFrame } from '../common/frames/presentation.ts'
import type { DeliveryResult } from '../common/screens.ts'
import { drawNow, followed } from '../common/signals.ts'
import type { VerseDirectory } from '../common/ui-actions.ts'
import type { BackgroundAudio } from '../media/records.ts'

export { state } from '../assistant/state.ts'
export { storage } from '../common/storage.ts'
export { recentDocumentIds, rememberDocument } from '../presentations/pages.ts'

/** What the tests call. */
export const operations = {
  ...adding,
  ...busy,
  ...choice,
  ...documents,
  ...flows,
  ...flowUpdates,
  ...follow,
  ...lookup,
  ...managing,
  ...outdated,
  ...position,
  ...preview,
  ...reordering,
  ...returning,
  ...runner,
  ...shortcuts,
  ...steps,
  ...store,
  ...undo,
  drawNow,
  showDocumentSources,
}

/** What the test sets and reads. */
export const scene = followed({
  live: undefined as LiveState | undefined,
  isOpen: true,
  isBusy: false,
  isWorkbenchOpen: false,
  hasEnded: false,
  lostScreens: '',
  lastPage: undefined as PresentationFrame | undefined,
  /** Displays that don't answer. */
  silent: [] as number[],
  setup: 'first',
  /** One screen shows a cue at once; the last one answers with this. */
  lastAnswer: undefined as Promise<void> | undefined,
  /** What the next cue fails with. */
  failure: '',
  /** The check of a cue before the service. Fails with the reason. */
  check: (async () => {}) as OutputChecks['checkItem'],
  readiness: { screens: '外接屏幕', onAir: false, blocking: 0, testing: false, canTest: true } as OutputReadiness,
  audio: undefined as BackgroundAudio | undefined,
  presentation: undefined as PresentationFrame | undefined,
  /** The presentation workspace goes along with the list. */
  select: async (_page: PresentationFrame) => {},
  played: [] as string[],
  /** Previews that are not drawn yet, by their titles. */
  previews: new Map<string, PromiseWithResolvers<void>>(),
  /** The passages that the lookup finds. */
  search: (_query: string): ScriptureCue[] => [],
  recent: [] as ScriptureCue[],
  /** The document that comes of a file which is imported for the list. */
  imported: undefined as DeckDetails | undefined,
  /** The songs that the library of contents finds. */
  songs: (_query: string): Extract<CueContent, { kind: 'hymn' }>[] => [],
  directory: ((_book, _chapter) => ({ choices: [] })) as VerseDirectory,
})

/**
 * The ids of the two displays that the test pretends to have. `scene.silent` names those among
 * them that fail.
 */
const targets = [1, 2]

/** Puts a frame onto the screens, whoever has sent it. */
export function show(frame: Frame): DeliveryResult {
  const frameId = crypto.randomUUID()
  // With display 2 silent, 1 of 2 confirms and the message is "1/2". The subtraction expects
  // `scene.silent` to hold only ids from `targets`, each once.
  const confirmed = targets.length - scene.silent.length
  // One confirming display is enough for the frame to become live. When both are silent, the
  // earlier live frame stays, and so does the last page.
  if (confirmed) scene.live = { ...frame, frameId }
  if (confirmed && frame.kind === 'presentation') scene.lastPage = frame
  // A retry exists only while a display is missing. It calls `show` again and so reads
  // `scene.silent` anew: a test can empty that list first and then see 2 of 2, under a new frame
  // id.
  return {
    confirmed,
    expected: targets.length,
    message: `${confirmed}/${targets.length}`,
    missing: scene.silent.map(id => `屏幕 ${id}`),
    frameId,
    retry: confirmed === targets.length ? undefined : async () => show(frame),
  }
}

/** What the screens get for the cue. */
export function frameOf(cue: CueContent & { id?: string }): Frame {
  // A countdown keeps its fields in `task`. `kind` is set after the spread, so it wins over a
  // field of the same name there.
  if (cue.kind === 'countdown') return { ...cue.task, kind: 'countdown' } as unknown as Frame
  // Checked before the general case below, since a cue with a media file is shown as a video by
  // its id and not by a `state`.
  if ('mediaId' in cue) return { kind: 'video', mediaId: cue.mediaId, title: cue.title }
  // For other kinds than `quick-page` the condition is false, and spreading false adds no field.
  return { ...cue.state, kind: cue.kind, ...(cue.kind === 'quick-page' && { cueId: cue.id }) } as Frame
}

const nothing = () => {}
/**
 * Rejects instead of returning something, so a test that gets here unprepared fails with a
 * message. Its type fits wherever a result is expected.
 */
const never = async (): Promise<never> => {
  throw new Error('not in this test')
}

// Runs when the module loads, before a test can call an operation. The functions read `scene` at
// each call, so a test can change their answers between two steps.
setupParts({
  screens: {
    // The next three differ in when they hide the live frame: `shown` while the screens are
    // closed, `live` after the session has ended, and `sent` in neither case.
    shown: () => (scene.isOpen ? scene.live : undefined),
    sent: () => scene.live,
    live: () => (scene.hasEnded ? undefined : scene.live),
    isBusy: () => scene.isBusy,
    publish: () => false,
    send: async frame => show(frame),
    show: async () => {},
  },
  outputChecks: {
    inspect: async () => scene.readiness,
    // A test changes `scene.setup` to make the screens' setup count as a different one.
    revision: () => scene.setup,
    // Wrapped in a function so that a check which the test puts into `scene` later is used, and
    // not the one from loading time.
    checkItem: (...item) => scene.check(...item),
    async test() {
      // Replaces the whole object and keeps the other fields. The test run stays on until
      // `stopTest`, although this call returns its result at once.
      scene.readiness = { ...scene.readiness, testing: true }
      return '2/2'
    },
    async stopTest() {
      scene.readiness = { ...scene.readiness, testing: false }
    },
    chooseDisplay: async () => {},
  },
  missingScreens: () => scene.silent,
  isTextLong: () => false,
  goesOnBelow: () => false,
  showTextBelow() {},
  lostScreens: () => scene.lostScreens,
  lastPage: () => scene.lastPage,
  sessionActive: () => !scene.hasEnded,
  hasEnded: () => scene.hasEnded,
  describe: frame => frame.title ?? '',
  searchScripture: query => scene.search(query),
  recentScripture: () => scene.recent,
  adjustScripture: () => undefined,
  scriptureDirectory: (...place) => scene.directory(...place),
  // Cuts the songs to the limit here, so a test's `songs` can return more than was asked for. The
  // format plays no part.
  searchHymns: async (query, _format, limit) => scene.songs(query).slice(0, limit),
  async play(cue, { interruption } = {}) {
    // Comes before the cue is noted, so a failed cue is missing from `scene.played`.
    if (scene.failure) throw new Error(scene.failure)
    // A cue whose state has a step is noted with it, for example "Title/2", so that a test can
    // tell the steps of one cue apart.
    scene.played.push('state' in cue && 'step' in cue.state ? `${cue.title}/${cue.state.step}` : cue.title)
    // A background cue counts as played but leaves the screens alone, so there is no delivery
    // result.
    if ('runMode' in cue && cue.runMode === 'background') return undefined
    // The frame is live before the wait below. While `scene.lastAnswer` is pending, a test can see
    // the cue on the screens although the caller has no result yet.
    const result = show({ ...frameOf(cue), assistantInterruption: interruption })
    await scene.lastAnswer
    return result
  },
  // Drops `task` and clears the interruption mark, so the restored frame doesn't count as an
  // interruption itself. `scene.failure` makes this fail just as it does `play`.
  async restore({ task: _, ...frame }) {
    if (scene.failure) throw new Error(scene.failure)
    return show({ ...frame, assistantInterruption: undefined } as Frame)
  },
  // A copy, so later changes to the live frame don't reach what was captured. Before anything is
  // shown, it is a black frame.
  captureLive: async () => structuredClone(scene.live ?? { kind: 'black' }),
  async preview({ title }, host) {
    const drawing = Promise.withResolvers<void>()
    // The test finds the drawing by its title and resolves it, and only then does the host get its
    // text. A second preview with the same title takes the place of the first in the map.
    scene.previews.set(title, drawing)
    await drawing.promise
    host.textContent = title
  },
  releasePreview: nothing,
  getPresentation: () => scene.presentation,
  selectPresentation: page => scene.select(page),
  // Fails unless the test has set `scene.imported`.
  importPresentation: async () => scene.imported ?? never(),
  openQuickPage: nothing,
  projectedDocuments: () => [],
  audio: { state: () => scene.audio, toggle: async () => {}, stop: nothing, mute: nothing, volume: nothing },
  openWorkbench() {
    scene.isWorkbenchOpen = true
  },
  refreshMediaLibrary: async () => {},
  refreshLibraries: async () => {},
})

// Lists of the playback assistant in a test's library, cues to fill them with, and the console that shows them.
// For a whole program, `storeInProgram` of `documents.ts` hands out its library.

import { expect, onTestFinished } from 'vitest'
import {
  type Cue,
  type CueContent,
  type CueOf,
  defaultFlowKey,
  type FlowEntry,
  flowIndexKey,
  inUseKey,
  type ListRecord,
  type Shortcut,
  shortcutKey,
  withCursor,
} from '../common/flow-records.ts'
import type { HymnFormat } from '../common/frames/hymn.ts'
import type { PresentationFrame } from '../common/frames/presentation.ts'
import type { LibraryHandle } from '../common/storage-types.ts'
import type * as assistantPart from './assistant-part.ts'
import { openPart, type PartOptions, type PartPage } from './browser.ts'
import { type ConsoleOptions, consoleMarkup, openConsole } from './console-page.ts'
import { createTestLibrary } from './library.ts'
import { pageStyles } from './page-styles.ts'

declare const part: typeof assistantPart

type More = Partial<Cue>

const cue = <Content extends CueContent>(id: string, content: Content, more: More = {}) =>
  ({ id, temporary: false, ...content, ...more }) as CueOf<Content['kind']>

/** A song with the lines as its only screen. */
export const hymnCue = (id: string, title: string, lines = [title], more?: More) =>
  cue(
    id,
    {
      kind: 'hymn',
      title,
      state: {
        kind: 'hymn',
        songId: `songs:${id}`,
        songRevision: 'first',
        title,
        book: '自建诗歌',
        format: 'lyrics' satisfies HymnFormat,
        sections: [{ lines }],
      },
    },
    more,
  )

/** Verses before the third chapter of John. */
const versesBefore = 26053

/** A verse that carries its own text, so that no edition is needed. */
export function passageCue(id: string, number: number, text: string, more?: More) {
  const index = versesBefore + number
  const edition = { bibleVersion: 'cuvs', scriptureRevision: 6 }
  const verse = {
    id: 'JOH',
    chapter: 3,
    number,
    text,
    index,
    key: text,
    bookName: '约翰福音',
    language: 'zh-CN' as const,
  }
  const state = { ranges: [{ from: index, to: index }], groups: [[{ ...verse, ...edition }]], queue: false, ...edition }
  return cue(
    id,
    { kind: 'scripture', title: `约翰福音 3:${number}`, state: { ...state, scroll: 0, textZoom: 100 } },
    more,
  )
}

/** The file lies under `mediaId` among the media files, unless the test is about its absence. */
export const mediaCue = (id: string, kind: 'audio' | 'video', title: string, mediaId = id, more?: More) =>
  cue(id, { kind, title, mediaId, runMode: kind === 'audio' ? 'background' : 'screen' }, more)

/** A page of a stored document, as a saved flow holds it. */
export const pageCue = (state: PresentationFrame, page: number, more?: More) =>
  cue(
    `${state.deckId}-${page}`,
    { kind: 'presentation', title: `第 ${page} 页`, pageKey: `page-${page}`, state: { ...state, page, step: 1 } },
    more,
  )

export function countdownCue(id: string, title: string, seconds: number, more?: More) {
  const task = {
    id: `task-${id}`,
    revision: 'first',
    updated: 0,
    title,
    text: '',
    finish: '活动开始',
    timing: 'duration' as const,
    seconds,
    clock: '10:10',
    showReminder: false,
    background: 'navy',
    music: 'none',
    volume: 50,
  }
  return cue(id, { kind: 'countdown', title, duration: seconds, task }, more)
}

/** A document as `storeDocument` stores it. */
export const deckState = (pages: number, more: Partial<PresentationFrame> = {}): PresentationFrame => ({
  kind: 'presentation',
  deckId: 'deck',
  revision: 'first',
  title: '活水的江河',
  page: 1,
  pages,
  ...more,
})

/** By default the list that is open after the start. A saved one has a name, and comes into the index. */
export function storeFlow(
  library: LibraryHandle,
  liveQueue: Cue[],
  { id = defaultFlowKey, name, ...more }: Partial<ListRecord & FlowEntry> = {},
): void {
  const record = withCursor({ liveQueue, liveQueueVersion: 1, ...more }, more.cursor)
  library.commit([{ space: 'preferences', key: id, type: 'put', value: record }])
  if (name === undefined) return
  const index = (library.get('preferences', flowIndexKey) ?? {
    flows: [{ id: defaultFlowKey, name: '本场流程' }],
    activeId: defaultFlowKey,
  }) as { flows: FlowEntry[] }
  const value = { ...index, flows: [...index.flows, { id, name }] }
  library.commit([{ space: 'preferences', key: flowIndexKey, type: 'put', value }])
}

/** All that the lists know of was so many days earlier. */
export function passDays(library: LibraryHandle, days: number): void {
  const put = (key: string, value: unknown) => library.commit([{ space: 'preferences', key, type: 'put', value }])
  const lists = library.execute({ action: 'list', space: 'preferences', prefix: 'hanxing-assistant-' })
  for (const { key, value } of (lists as { rows: { key: string; value: ListRecord }[] }).rows) {
    if (value.cursorDay) put(key, { ...value, cursorDay: value.cursorDay - days })
  }
  const inUse = JSON.parse(library.get('preferences', inUseKey) as string)
  for (const list of inUse.lists) list.day -= days
  put(inUseKey, JSON.stringify(inUse))
}

export function storeShortcuts(library: LibraryHandle, items: Shortcut[]): void {
  library.commit([{ space: 'preferences', key: shortcutKey, type: 'put', value: items }])
}

export interface AssistantPage extends PartPage {
  library: LibraryHandle
}

/** On a library that `store` has filled. The page closes with its test, which must have left no errors in it. */
async function openOnLibrary(
  store: (library: LibraryHandle) => void,
  open: (handle: PartOptions['handle']) => Promise<PartPage>,
): Promise<AssistantPage> {
  const { library, remove } = createTestLibrary()
  onTestFinished(remove)
  store(library)
  const opened = await open(request =>
    new URL(request.url).pathname.startsWith('/storage') ? library.handle(request) : undefined,
  )
  onTestFinished(async () => {
    await opened.close()
    expect(opened.errors).toEqual([])
  })
  return { ...opened, library }
}

/** The console with its workbench open. Its screens never answer. */
export async function openAssistant(
  store: (library: LibraryHandle) => void,
  options: Omit<ConsoleOptions, 'handle'> = {},
): Promise<AssistantPage> {
  const opened = await openOnLibrary(store, handle => openConsole({ width: 1600, ...options, handle }))
  await opened.page.waitForSelector('#operator-monitor-shell #live-assistant')
  return opened
}

/**
 * The assistant without the console. The global `part` has its state, its operations and the stage of the test, and what
 * another source adds to them.
 */
export async function openLists(
  store: (library: LibraryHandle) => void = () => {},
  source = 'testing/assistant-part.ts',
  css = pageStyles,
): Promise<AssistantPage> {
  const opened = await openOnLibrary(store, handle => openPart(source, { html: consoleMarkup(), css, handle }))
  await opened.page.evaluate(async () => {
    const { operations } = part
    await operations.initialize()
    // The section waits hidden for its drawer, which this page lacks.
    document.querySelector<HTMLElement>('#workbench-panels')!.hidden = false
    operations.drawNow()
  })
  return opened
}

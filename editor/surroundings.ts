// What the slide editor is given by the document library that opens it, and through it by the console.

import type { Verse } from '../common/frames/scripture.ts'
import type { SongCatalog, SongMaterial } from '../hymns/library.ts'
import type { PresentationDocument, Slide } from '../slides/types.ts'

/** A book of the installed edition, with the chapters that it has. */
export interface BookContent {
  id: string
  title: string
  /** The edition's id. */
  bibleVersion: string
  testament: 'old' | 'new'
  chapters: { number: number; verses: { number: number; label: string; text: string }[] }[]
}

interface SongContent {
  query: { songId: string }
  library: SongCatalog
}

/** What pages can be made from: how one passage or song is asked for, and the library to choose it from. */
export interface Content extends Record<SongMaterial, SongContent> {
  scripture: { query: string; library: { books: BookContent[] } }
}

export type ContentKind = keyof Content

/** What a page made from content begins with. */
export type ContentPage = Pick<Slide, 'title' | 'body' | 'layout'> &
  Partial<Pick<Slide, 'image' | 'theme' | 'scriptureReference' | 'bodyStyle'>>

export interface ContentMatch {
  title: string
  pages: ContentPage[] | (() => Promise<ContentPage[]>)
  preview?(): Promise<{ text: string } | { canvas: HTMLCanvasElement; caption: string }>
}

export interface PassageMatch {
  start: Verse
  end: Verse
  title: string
}

/** The list of the playback assistant that a quick page belongs to, and the cue it is to follow. */
export interface QuickFlow {
  owner: string
  anchor?: string
}

export type QuickAction = 'project' | 'queue' | 'selected'

/** Where a single page can go without a document. Each answers whether it got there. */
export interface QuickActions
  extends Record<QuickAction, (slide: Slide, title: string, flow?: QuickFlow) => Promise<boolean>> {
  returnToWorkbench(): void
  chooseDisplay?(): void
}

/** Plays pages that need not be saved yet. */
export interface DraftPreview {
  open(slides: Slide[], page: number, title: string, opener: HTMLElement): void
  close(): void
}

/** Stores the document; `page` is the one that the editor stands on. Fails with a message for the operator. */
export type SaveDocument = (document: PresentationDocument, page: number) => Promise<void>

export interface SlideEditorOptions {
  findContent?<K extends ContentKind>(kind: K, query: Content[K]['query']): Promise<ContentMatch[]>
  contentLibrary?<K extends ContentKind>(kind: K): Promise<Content[K]['library']>
  searchScripture?(query: string): Promise<PassageMatch[]>
  /** Without them there is no quick use. */
  quickActions?: QuickActions
  draftPreview?: DraftPreview
  /** The editor has closed, and its templates with it. */
  closed?(): void
}

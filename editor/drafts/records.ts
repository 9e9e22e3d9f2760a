// Drafts as the library gives them back.

import { fieldsOf, isRecord, type Unchecked } from '../../common/unchecked.ts'
import { readSlide } from '../../slides/slide-geometry.ts'
import type { PresentationDocument } from '../../slides/types.ts'
import type { EditorDraft, OutlineDraft } from '../types.ts'

/**
 * `readDraftHead` refuses a key that doesn't begin with this, so changing it would hide the drafts
 * already stored.
 */
export const draftPrefix = 'editor:'
export const newDraftKey = (): string => draftPrefix + crypto.randomUUID()

const readText = (value: unknown): string => (typeof value === 'string' ? value : '')

/** What a draft is offered by. */
export interface DraftHead {
  key: string
  title: string
  updated: number
}

/**
 * Without a proper key or time there is no head, since drafts are found by the one and compared by
 * the other. A missing title only becomes empty.
 */
export function readDraftHead(value: unknown): DraftHead | undefined {
  if (!isRecord(value)) return undefined
  const { key, title, updated }: Unchecked<DraftHead> = value
  if (typeof key !== 'string' || !key.startsWith(draftPrefix) || typeof updated !== 'number') return undefined
  return { key, title: readText(title), updated }
}

function readModel(value: unknown): PresentationDocument | undefined {
  if (!isRecord(value) || !Array.isArray(value.slides)) return undefined
  // Pages that can't be read are left out and the others keep their order. If none remains, the
  // whole model counts as unreadable.
  const slides = value.slides.map(readSlide).filter(slide => slide !== undefined)
  return slides.length ? { ...value, title: readText(value.title), slides } : undefined
}

/**
 * Unknown values fall back to `reveal` and to an overview; only a stored `false` turns the
 * overview off.
 */
function readOutlineDraft(value: unknown): OutlineDraft | undefined {
  if (!isRecord(value)) return undefined
  const { title, text, mode, overview }: Unchecked<OutlineDraft> = value
  return {
    title: readText(title),
    text: readText(text),
    mode: mode === 'detail' ? 'detail' : 'reveal',
    overview: overview !== false,
  }
}

export type StoredDraft = Omit<EditorDraft, 'outline'> & { outline: OutlineDraft | undefined }

/**
 * Gives undefined without a head or a readable page, which `recover` reports as an error. The page
 * number is at least 1: 3.7 becomes 3, while 0, -2 or a missing one becomes 1.
 */
export function readDraft(value: unknown): StoredDraft | undefined {
  const head = readDraftHead(value)
  if (!head || !isRecord(value)) return undefined
  const draft: Unchecked<EditorDraft> = value
  const model = readModel(draft.model)
  if (!model) return undefined
  // The flow is kept only with an owner; an anchor alone is dropped.
  const quickFlow = fieldsOf(draft.quickFlow)
  const [owner, anchor] = [readText(quickFlow.owner), readText(quickFlow.anchor)]
  return {
    ...head,
    model,
    page: Math.max(1, Math.trunc(Number(draft.page)) || 1),
    groupId: readText(draft.groupId),
    quick: draft.quick === true,
    ...(owner && { quickFlow: { owner, ...(anchor && { anchor }) } }),
    speaker: readText(draft.speaker),
    chapter: readText(draft.chapter),
    outline: readOutlineDraft(draft.outline),
  }
}

// What writer and reader of slide document packages agree on.

import type { PresentationDocument } from '../../slides/types.ts'

export const packageExtension = '.hxslides'
export const packageFormat = 'hanxing-slides'
export const packageVersion = 1

/** The document with its files replaced by references. */
export const documentEntry = 'document.json'
export const assetEntry = (hash: string): string => `assets/${hash}.bin`
export const assetPattern = /^assets\/([a-f0-9]{64})\.bin$/

const megabyte = 1024 * 1024
export const packageLimits = {
  bytes: 512 * megabyte,
  documentBytes: 8 * megabyte,
  assetBytes: 100 * megabyte,
  assets: 10_000,
}

/** In the place of a file. Name and date are there only for files that had them. */
export interface PackedAsset {
  $hxAsset: string
  type: string
  name?: string
  lastModified?: number
}

/** Keys that would change what a record is, in place of what it holds. */
export const unsafeKeys: ReadonlySet<string> = new Set(['__proto__', 'prototype', 'constructor'])

const nodeLimit = 250_000
const depthLimit = 40

/** Counts what is walked through, from the document itself on; false once that is too much. */
export function createNodeCounter(): (depth: number) => boolean {
  let nodes = 0
  return depth => ++nodes <= nodeLimit && depth <= depthLimit
}

export interface PackageOptions {
  /** Gets each step as a translated sentence. */
  progress?(text: string): void
}

/** The document has an identity in one library only. */
export function withoutIdentity(
  document: PresentationDocument,
): Omit<PresentationDocument, 'deckId' | 'revision' | 'sourceHash'> {
  const { deckId: _id, revision: _revision, sourceHash: _hash, ...content } = document
  return content
}

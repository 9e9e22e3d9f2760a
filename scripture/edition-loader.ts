// Loads the texts of editions and puts one of them into the page's table of books.

import type { Verse } from '../common/frames/scripture.ts'
import { t } from '../common/i18n.ts'
import { sha256Hex } from '../common/ui-actions.ts'
import { bibleEditions } from './bible-editions.ts'
import type { EditionContext } from './comparison.ts'
import { bookById, parseBible } from './scripture.ts'

export interface LoadOptions {
  signal?: AbortSignal
}

const loaded = new Map<string, EditionContext>()

/** Reads an edition once in the life of the page; a failed load leaves nothing behind. */
export async function loadBibleEdition(id: string, { signal }: LoadOptions = {}): Promise<EditionContext> {
  const edition = bibleEditions.find(edition => edition.id === id)
  if (!edition) throw new Error(t('经文版本不可用，请重新选择。'))
  signal?.throwIfAborted()
  const known = loaded.get(id)
  if (known) return known

  const response = await fetch(`./${edition.file}`, { signal })
  if (!response.ok) throw new Error(t('经文数据读取失败'))
  // By way of a blob the browser hands several megabytes over in half the time.
  const bytes = await (await response.blob()).arrayBuffer()
  const sha256 = await sha256Hex(bytes)
  signal?.throwIfAborted()
  if (sha256 !== edition.sha256) throw new Error(t('经文文件校验失败，请重新安装或恢复原始资料。'))

  const context = { ...parseBible(new TextDecoder().decode(bytes), edition), edition }
  loaded.set(id, context)
  return context
}

/** From now on references are read and resolved in this edition. Returns its verses. */
export function installBibleEdition({ books, verses }: Pick<EditionContext, 'books' | 'verses'>): Verse[] {
  for (const { id, chapters } of books) bookById.get(id)!.chapters = chapters
  return verses
}

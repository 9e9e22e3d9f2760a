// A page with one stage and the real styles, for tests of what is drawn on it.
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Verse } from '../common/frames/scripture.ts'
import { openPart, type PartOptions, type PartPage } from './browser.ts'

const styles = ['tokens', 'base', 'stage', 'stage-hymns', 'output']
  .map(name => readFileSync(resolve(import.meta.dirname, `../pages/styles/${name}.css`), 'utf8'))
  .join('\n')

export async function openStage(options: PartOptions = {}): Promise<PartPage> {
  const part = await openPart('testing/stage-part.ts', {
    html: '<div id="stage" class="stage"></div>',
    isPainted: true,
    ...options,
    css: `${styles} .stage { width: 1280px; height: 720px } ${options.css ?? ''}`,
  })
  await part.page.evaluate('window.stage = document.querySelector("#stage")')
  return part
}

/** What the functions that run in such a page find there. */
export interface StagePage {
  part: typeof import('./stage-part.ts')
  stage: HTMLElement
}

/** Verses of one chapter, each with the text `repeat` times. */
export function makeVerses(first: number, last: number, options: Partial<Verse> & { repeat?: number } = {}): Verse[] {
  const { repeat = 1, text = '太初有道，道与神同在。', ...fields } = options
  return Array.from({ length: last - first + 1 }, (_, index) => ({
    id: 'JOH',
    chapter: 1,
    number: first + index,
    text: text.repeat(repeat),
    index,
    key: '',
    bibleVersion: 'cuvs',
    scriptureRevision: 6,
    bookName: '约翰福音',
    language: 'zh-CN',
    ...fields,
  }))
}

// What every document that comes from outside must hold, be it in a package, a cloud copy or a service bundle. Pages
// and the host ask, so nothing here needs a page.
import { fieldsOf, isRecord } from '../common/unchecked.ts'
import { pageLimit } from './slide-geometry.ts'

const titleLimit = 80
export const groupLimit = 500
export const groupNameLimit = 50

/** The first thing that is wrong; a faulty page is counted from 1. */
export interface DocumentFault {
  part: 'name' | 'ratio' | 'groups' | 'page'
  page?: number
}

/** Older documents leave an empty text or nothing where the usual ratio is meant. */
const isRatio = (value: unknown) => [undefined, null, '', '16:9', '4:3'].includes(value as string)

function areGroups(groups: unknown): boolean {
  if (groups === undefined) return true
  if (!Array.isArray(groups) || groups.length > groupLimit) return false
  const isGroup = (group: unknown) => {
    const { id, name } = fieldsOf(group)
    const isNamed = typeof name === 'string' && name.trim() !== '' && name.length <= groupNameLimit
    return isNamed && typeof id === 'string' && id !== ''
  }
  return groups.every(isGroup) && new Set(groups.map(({ id }) => id)).size === groups.length
}

function hasTexts(slide: unknown): boolean {
  const { title, body, theme, layout } = fieldsOf(slide)
  return [title, body, theme, layout].every(text => typeof text === 'string')
}

export function documentFault(document: unknown): DocumentFault | undefined {
  const { title, slides, aspectRatio, groups } = fieldsOf(document)
  const isNamed = typeof title === 'string' && title.trim() !== '' && title.length <= titleLimit
  if (!isNamed || !Array.isArray(slides) || slides.length < 1 || slides.length > pageLimit) return { part: 'name' }
  if (!isRatio(aspectRatio)) return { part: 'ratio' }
  if (!areGroups(groups)) return { part: 'groups' }
  const page = slides.findIndex(slide => !isRecord(slide) || !hasTexts(slide)) + 1
  return page ? { part: 'page', page } : undefined
}

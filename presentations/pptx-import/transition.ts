// The way in which a page follows the one before it.
import type { AnimationDirection, PageEffect, PageTransition } from '../../slides/animation-types.ts'
import { childOf, childrenOf, clamp, parseNumber, textAttribute } from './xml.ts'

export interface TransitionRead {
  transition?: PageTransition
  /** Something was left out. */
  isPartial: boolean
}

const types: readonly PageEffect[] = ['morph', 'wipe', 'push', 'fade']
const speeds = new Map([
  ['fast', 350],
  ['med', 600],
  ['slow', 1000],
])
const defaultMs = 600
const morphMs = { slow: 1800, default: 1500 }
const shortestMs = 100
const longestMs = 5000

function findEffect(candidate: Element): { type: PageEffect; element: Element } | undefined {
  for (const type of types) {
    const element = childOf(candidate, type)
    const isKnown = type !== 'morph' || (textAttribute(element, 'option') ?? 'byObject') === 'byObject'
    if (element && isKnown) return { type, element }
  }
  return undefined
}

/** Newer programs write the exact time under a prefix of their own. */
function readMilliseconds(candidate: Element, type: PageEffect): number {
  const exact = [...candidate.attributes].find(({ localName }) => localName === 'dur')
  if (exact) return clamp(parseNumber(exact.value) ?? defaultMs, shortestMs, longestMs)
  const speed = textAttribute(candidate, 'spd')
  if (type === 'morph' && speed === 'slow') return morphMs.slow
  return speeds.get(speed ?? '') ?? (type === 'morph' ? morphMs.default : defaultMs)
}

const directions = ['l', 'r', 'u', 'd']

export function readPptxTransition(root: Element): TransitionRead {
  const own = childOf(root, 'transition')
  const alternatives = childrenOf(root, 'AlternateContent').flatMap(element => [...element.children])
  const candidates = own ? [own] : alternatives.flatMap(element => childrenOf(element, 'transition').slice(0, 1))
  for (const [index, candidate] of candidates.entries()) {
    const found = findEffect(candidate)
    if (!found) continue
    const { type, element } = found
    const direction = textAttribute(element, 'dir') ?? ''
    const isDirected = type === 'wipe' || type === 'push'
    return {
      transition: {
        type,
        ...(isDirected && { direction: (directions.includes(direction) ? direction : 'l') as AnimationDirection }),
        milliseconds: readMilliseconds(candidate, type),
      },
      isPartial: index > 0 || childOf(candidate, 'sndAc') !== undefined,
    }
  }
  return {
    isPartial: candidates.some(({ children }) => [...children].some(({ localName }) => localName !== 'extLst')),
  }
}

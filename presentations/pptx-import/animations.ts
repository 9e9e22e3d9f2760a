// Turns a page's timing tree into animations, as far as they can play the same way here.
import type {
  AnimationDirection,
  AnimationPhase,
  AnimationTrigger,
  ElementAnimation,
  ElementEffect,
} from '../../slides/animation-types.ts'
import { maxSlideAnimations } from '../../slides/slide-animation.ts'
import { allOf, childOf, childrenOf, clamp, firstBelow, numberAttribute, textAttribute } from './xml.ts'

export interface AnimationsRead {
  animations: ElementAnimation[]
  /** Something was left out. */
  isPartial: boolean
}

const longestMs = 5000
const defaultMs = 450
const behaviourNames = ['set', 'animEffect', 'anim', 'animMotion', 'animClr', 'animScale', 'animRot']

const phases = new Map<string | undefined, AnimationPhase>([
  ['entr', 'enter'],
  ['exit', 'exit'],
])
const triggers = new Map<string | undefined, AnimationTrigger>([
  ['clickEffect', 'click'],
  ['withEffect', 'with'],
  ['afterEffect', 'after'],
])
/** By number, with what the one behaviour beside the visibility has to be. */
const effects = new Map<string | undefined, { effect: ElementEffect; filter?: RegExp }>([
  ['1', { effect: 'appear' }],
  ['10', { effect: 'fade', filter: /^fade$/ }],
  ['22', { effect: 'wipe', filter: /^wipe\((left|right|up|down)\)$/ }],
])

/** A file names the side from which a wipe comes; ours is named by where it goes. */
const wipeDirections = new Map<string | undefined, AnimationDirection>([
  ['left', 'r'],
  ['right', 'l'],
  ['up', 'd'],
  ['down', 'u'],
])

const behavioursBelow = (node: Element | undefined) =>
  node ? [...node.getElementsByTagNameNS('*', '*')].filter(({ localName }) => behaviourNames.includes(localName)) : []

const targetOf = (behaviour: Element) => textAttribute(firstBelow(behaviour, 'spTgt'), 'spid')

/** What turns an object on or off; anything else is an effect that can't be played. */
function isVisibility(set: Element, phase: AnimationPhase): boolean {
  const value = textAttribute(firstBelow(childOf(set, 'to'), 'strVal'), 'val')
  return (
    firstBelow(set, 'attrName')?.textContent?.trim() === 'style.visibility' &&
    value === (phase === 'enter' ? 'visible' : 'hidden')
  )
}

const startDelay = (node: Element) => numberAttribute(childOf(node, 'stCondLst', 'cond'), 'delay')

interface Sequence {
  /** The object whose click starts its effects. */
  triggerObject?: string
}

/** Nothing for effects that would play differently here. */
function readEffect(
  node: Element,
  behaviours: readonly Element[],
  { triggerObject }: Sequence,
  objectIds: ReadonlyMap<string, string>,
): ElementAnimation | undefined {
  const phase = phases.get(textAttribute(node, 'presetClass'))
  const trigger = triggers.get(textAttribute(node, 'nodeType'))
  const known = effects.get(textAttribute(node, 'presetID'))
  if (!phase || !trigger || !known || behaviours.length === 0) return undefined
  const { effect, filter } = known
  const change = behaviours.find(({ localName }) => localName === 'animEffect')
  const match = filter?.exec(textAttribute(change, 'filter') ?? '')
  if (filter ? !match : change) return undefined
  if (!behaviours.every(item => item === change || (item.localName === 'set' && isVisibility(item, phase)))) {
    return undefined
  }
  const targets = new Set(behaviours.map(targetOf))
  const target = targets.size === 1 ? objectIds.get([...targets][0] ?? '') : undefined
  if (target === undefined) return undefined
  const delay = startDelay(node)
  if (triggerObject !== undefined && (trigger !== 'click' || effect !== 'appear' || delay !== 0)) return undefined
  const duration = numberAttribute(childOf(change ?? behaviours[0], 'cBhvr', 'cTn'), 'dur') || defaultMs
  return {
    id: crypto.randomUUID(),
    target,
    phase,
    effect,
    trigger,
    direction: wipeDirections.get(match?.[1]) ?? 'l',
    duration: effect === 'appear' ? 0 : clamp(duration, 0, longestMs),
    delay: clamp(delay, 0, longestMs),
    ...(triggerObject !== undefined && { triggerObject }),
  }
}

/** Nothing for sequences that wait for more than a click on one object. */
function readSequence(node: Element, objectIds: ReadonlyMap<string, string>): Sequence | undefined {
  if (node.getAttribute('nodeType') === 'mainSeq') return {}
  const [condition, ...others] = childrenOf(childOf(node, 'stCondLst'), 'cond')
  const isClick = condition?.getAttribute('evt') === 'onClick' && numberAttribute(condition, 'delay') === 0
  const triggerObject = condition && objectIds.get(targetOf(condition) ?? '')
  return isClick && others.length === 0 && triggerObject !== undefined ? { triggerObject } : undefined
}

/** `objectIds` are the new ids by the page's own. */
export function readPptxAnimations(
  timing: Element | undefined,
  objectIds: ReadonlyMap<string, string>,
): AnimationsRead {
  const animations: ElementAnimation[] = []
  const left = new Set(behavioursBelow(timing))
  const nodes = allOf(timing, 'presentation', 'cTn')
  for (const root of nodes.filter(node => /^(?:main|interactive)Seq$/.test(node.getAttribute('nodeType') ?? ''))) {
    const sequence = readSequence(root, objectIds)
    if (!sequence) continue
    const lastPhases = new Map<string, AnimationPhase>()
    let hasOpenClick = false
    for (const node of allOf(root, 'presentation', 'cTn')) {
      if (!triggers.has(textAttribute(node, 'nodeType')) || animations.length >= maxSlideAnimations) continue
      const behaviours = behavioursBelow(node)
      const effect = readEffect(node, behaviours, sequence, objectIds)
      const isClick = node.getAttribute('nodeType') === 'clickEffect'
      // A text that comes or goes paragraph by paragraph is one object here, and does so with the first of them.
      if (!effect || lastPhases.get(effect.target) === effect.phase) {
        hasOpenClick ||= isClick
        continue
      }
      // What joined an effect that was left out waits for the same click, or it would come too early.
      if (hasOpenClick && !isClick && !sequence.triggerObject) effect.trigger = 'click'
      hasOpenClick = false
      lastPhases.set(effect.target, effect.phase)
      for (const behaviour of behaviours) left.delete(behaviour)
      animations.push(effect)
    }
  }
  return { animations, isPartial: left.size > 0 }
}

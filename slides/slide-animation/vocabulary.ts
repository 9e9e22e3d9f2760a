// The words that animations and page transitions are made of, with their labels, and the checks of both records.
import { isRecord } from '../../common/unchecked.ts'
import type {
  AnimationDirection,
  AnimationPhase,
  AnimationTrigger,
  ElementAnimation,
  PageEffect,
  PageTransition,
} from '../animation-types.ts'

type Labels<Key extends string = string> = Readonly<Record<Key, string>>

/** Entries of a page that count. */
export const maxSlideAnimations = 100
/**
 * The longest time, inclusive, for an element's duration or delay and for a page transition.
 */
const maxMilliseconds = 5000
const minTransitionMilliseconds = 100
const triggerIdLimit = 200

/**
 * The nesting is also the rule for what may be stored: an effect counts only under its phase, so
 * `pulse` passes as an emphasis and is refused as an entrance. A key added here is valid at once,
 * but `elementTransform` draws it with a default case until it has its own.
 */
export const elementEffects: Readonly<Record<AnimationPhase, Labels>> = {
  enter: {
    appear: '出现',
    fade: '淡入',
    fly: '飞入',
    float: '浮入',
    zoom: '缩放进入',
    wipe: '展开',
    spin: '旋转进入',
  },
  emphasis: { pulse: '脉冲', zoom: '放大回弹', spin: '旋转', fade: '透明', sway: '摇摆' },
  exit: {
    appear: '消失',
    fade: '淡出',
    fly: '飞出',
    float: '浮出',
    zoom: '缩放退出',
    wipe: '收缩',
    spin: '旋转退出',
  },
}

/**
 * `none` has a label, yet `validPageTransition` refuses it, so `animatePageTransition` plays
 * nothing for it.
 */
export const pageEffects: Labels<PageEffect | 'none'> = {
  none: '无切换',
  fade: '淡入淡出',
  black: '经黑场淡入',
  wipe: '擦除',
  cover: '覆盖',
  push: '推入',
  reveal: '揭开',
  zoom: '缩放切换',
  morph: '平滑切换',
}

export const animationTriggers: Labels<AnimationTrigger> = {
  click: '单击时',
  with: '与上一动画同时',
  after: '上一动画之后',
}

export const animationDirections: Labels<AnimationDirection> = { r: '向右', l: '向左', u: '向上', d: '向下' }

/** Unit vectors; y grows downwards. */
export const shifts: Readonly<Record<AnimationDirection, readonly [x: number, y: number]>> = {
  r: [1, 0],
  l: [-1, 0],
  u: [0, -1],
  d: [0, 1],
}

/**
 * The effects for which `elementTransform` uses the direction; a stored entry needs a valid one
 * with the others too.
 */
export const directionalElementEffect = (effect: string): boolean => ['fly', 'float', 'wipe'].includes(effect)
export const directionalPageEffect = (type: string): boolean => ['wipe', 'cover', 'push', 'reveal'].includes(type)

/** Stored words are looked up among the table's own keys only: `constructor` is no effect. */
const isKeyOf = <T extends object>(table: T, key: unknown): key is keyof T =>
  typeof key === 'string' && Object.hasOwn(table, key)

/**
 * `NaN` fails the comparisons and `Infinity` the upper one, so a time that passes can go straight
 * into sums.
 */
const isTime = (value: unknown, least = 0): value is number =>
  typeof value === 'number' && value >= least && value <= maxMilliseconds

export function validElementAnimation(entry: unknown): entry is ElementAnimation {
  if (!isRecord(entry)) return false
  const { id, target, phase, effect, trigger, direction, duration, delay, triggerObject } = entry
  if (typeof id !== 'string' || typeof target !== 'string') return false
  if (!isKeyOf(elementEffects, phase) || !isKeyOf(elementEffects[phase], effect)) return false
  if (!isKeyOf(animationTriggers, trigger) || !isKeyOf(shifts, direction)) return false
  if (!isTime(duration) || !isTime(delay)) return false
  if (triggerObject === undefined) return true
  const isNamed = typeof triggerObject === 'string' && triggerObject !== '' && triggerObject.length <= triggerIdLimit
  // `elementAnimationFrame` switches a triggered target to opacity 1 or 0 at once, whatever its
  // times and effect, so only an undelayed `appear` may have a trigger object.
  return isNamed && effect === 'appear' && trigger === 'click' && phase !== 'emphasis' && delay === 0
}

export function validPageTransition(entry: unknown): entry is PageTransition {
  if (!isRecord(entry)) return false
  const { type, milliseconds, direction } = entry
  // A transition of 99 ms is refused, one of 100 passes. The direction may be left out, as
  // `pageMovement` then takes `l`.
  return (
    isKeyOf(pageEffects, type) &&
    type !== 'none' &&
    isTime(milliseconds, minTransitionMilliseconds) &&
    (direction === undefined || isKeyOf(shifts, direction))
  )
}

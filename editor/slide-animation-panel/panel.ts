// What the sections of the panel share: what they show, and how they change the page.

import { t } from '../../common/i18n.ts'
import { cutText } from '../../common/ui-actions.ts'
import type { AnimationPhase, ElementAnimation } from '../../slides/animation-types.ts'
import { type AnimationTarget, animationTargets } from '../../slides/slide-animation.ts'
import { objectKindName } from '../../slides/slide-geometry.ts'
import type { Slide } from '../../slides/types.ts'
import type { AnimationPanelOptions } from '../types.ts'

export interface PanelState {
  mode: 'elements' | 'page'
  phase: AnimationPhase
  /** The object that new animations are for. */
  target: string | undefined
  /** The animation whose fields show. */
  selected: string | undefined
}

export interface PanelTools {
  readonly options: AnimationPanelOptions
  readonly state: PanelState
  /** One step on the current page; a preview ends first. Draws the panel anew. */
  change(action: (slide: Slide) => void): void
  /** Changes what the panel shows; a preview ends first. */
  show(state: Partial<PanelState>): void
}

export interface PageView {
  slide: Slide
  targets: AnimationTarget[]
  /** The page's animations in their order, without those whose object is gone or hidden. */
  sequence: ElementAnimation[]
}

export interface PanelSection {
  element: HTMLElement
  sync(view: PageView): void
}

export function readPage(slide: Slide): PageView {
  const targets = animationTargets(slide)
  const ids = new Set(targets.map(({ id }) => id))
  return { slide, targets, sequence: (slide.animations ?? []).filter(({ target }) => ids.has(target)) }
}

const nameLength = 35

/** What people know the object by. */
export function targetName(target: AnimationTarget | undefined): string {
  if (!target) return t('元素')
  if ('base' in target) return t(target.name)
  const text = cutText((target.text ?? '').trim().replace(/\s+/g, ' '), nameLength)
  return text || target.name || t(target.kind ? objectKindName(target) : '元素')
}

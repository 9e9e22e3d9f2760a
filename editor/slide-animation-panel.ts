// The panel in which a page's texts, pictures and objects get their order and effects, and the page its transition.

import type { AnimationPanel, AnimationPanelOptions } from './types.ts'

export function setupAnimationPanel(_root: HTMLElement, _options: AnimationPanelOptions): AnimationPanel {
  return { refresh() {}, stopPreview() {}, dismiss() {} }
}

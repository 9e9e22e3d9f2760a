// The panel in which a page's texts, pictures and objects get their order and effects, and the page its transition.

import { t } from '../common/i18n.ts'
import { element } from '../common/ui-actions.ts'
import type { Slide } from '../slides/types.ts'
import { createCatalogue } from './slide-animation-panel/catalogue.ts'
import { switcher } from './slide-animation-panel/controls.ts'
import { createOrder } from './slide-animation-panel/order.ts'
import { type PanelState, type PanelTools, readPage } from './slide-animation-panel/panel.ts'
import { createPreviewControl } from './slide-animation-panel/steps.ts'
import { createTransition } from './slide-animation-panel/transition.ts'
import type { AnimationPanel, AnimationPanelOptions } from './types.ts'

/** Undo brings a changed page back as another object. */
const identityOf = (slide: Slide): unknown => slide.flowPageId ?? slide

/** The panel of this page. */
export let animationPanel: AnimationPanel

/**
 * Has to run before anything uses the exported panel, which has no value until the end of this
 * function.
 */
export function setupAnimationPanel(root: HTMLElement, options: AnimationPanelOptions): void {
  // The parts of the panel share this one object, so its fields are changed in place and it is
  // never replaced.
  const state: PanelState = { mode: 'elements', phase: 'enter', target: undefined, selected: undefined }
  let shownPage: unknown

  // Both tools use the preview and the status made further down, so the parts may call them only
  // once the setup is done.
  const tools: PanelTools = {
    options,
    state,
    change(action) {
      preview.stop()
      status.textContent = ''
      // The page is asked for inside the mutation, and without one the action is skipped.
      options.mutate(() => {
        const slide = options.getSlide()
        if (slide) action(slide)
      })
      redraw()
    },
    show(changes) {
      preview.stop()
      status.textContent = ''
      Object.assign(state, changes)
      redraw()
    },
  }

  const modes = switcher(t('动画设置'), { elements: '元素动画', page: '页面切换' }, mode => tools.show({ mode }))
  const preview = createPreviewControl(options, state, redraw)
  const heading = element('div', 'slide-section-heading')
  const title = element('h4')
  heading.append(title, preview.button)
  const status = element('p')
  status.role = 'status'
  const order = createOrder(tools)
  const transition = createTransition(tools, message => {
    status.textContent = message
  })
  const catalogue = createCatalogue(tools)
  const main = element('div', 'slide-inspector-section')
  main.append(modes.element, heading, preview.steps, order.element, transition.element, status)

  // Brings everything in line with the current page; without a page the panel is emptied.
  function redraw(selection?: string): void {
    const slide = options.getSlide()
    if (!slide) {
      root.replaceChildren()
      return
    }
    // Undo may bring the page back as a new object with the same id. That counts as the same page,
    // so the target and the selected animation survive.
    if (shownPage !== identityOf(slide)) {
      shownPage = identityOf(slide)
      preview.stop()
      state.target = state.selected = undefined
      status.textContent = ''
    }
    const view = readPage(slide)
    // The selection on the canvas comes first, then the former target, then the first one on the
    // page. An id the page doesn't have is passed over.
    const wanted = [selection, state.target].find(id => view.targets.some(target => target.id === id))
    state.target = wanted ?? view.targets[0]?.id

    const isPage = state.mode === 'page'
    modes.sync(state.mode)
    title.textContent = isPage ? t('切换效果') : t('播放顺序')
    preview.sync(view)
    order.element.hidden = catalogue.element.hidden = isPage
    transition.element.hidden = !isPage
    if (isPage) transition.sync(view)
    else {
      order.sync(view)
      catalogue.sync(view)
    }
    // The parts are put in once, and again only after a time without a page had emptied the panel.
    if (!root.hasChildNodes()) root.append(main, catalogue.element)
  }

  animationPanel = {
    refresh: () => redraw(options.getSelection()),
    // A hidden panel is left undrawn, so whoever shows it has to refresh it.
    stopPreview() {
      preview.stop()
      if (!root.hidden) redraw()
    },
    dismiss() {
      preview.stop()
      root.hidden = true
    },
  }
}

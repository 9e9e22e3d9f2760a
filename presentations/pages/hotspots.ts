// What can be clicked on a drawn page: links, objects that start animations, and films that wait for a click.

import { t } from '../../common/i18n.ts'
import { button, element } from '../../common/ui-actions.ts'
import { bodyRevealCount } from '../../slides/sermon-outline.ts'
import { animationTimeline, elementAnimationFrame } from '../../slides/slide-animation.ts'
import type { SlideCanvas } from '../../slides/slide-objects.ts'
import type { Box, SlideMediaItem, SlideObject, SteppedSlide } from '../../slides/types.ts'
import { webAddress } from '../web-address.ts'
import { coverOf, createPageLayer, placeOnPage } from './page-layer.ts'

type Place = Box & { rotation?: number }

const layerClass = 'presentation-links'

/** Later pages of a show must not learn where the reader came from. */
function createWebLink(address: string, text: string | undefined): HTMLAnchorElement {
  const link = element('a')
  link.href = address
  link.target = '_blank'
  link.rel = 'noopener noreferrer'
  link.ariaLabel = text?.trim() || link.host
  return link
}

function createAction(label: string, act: () => void): HTMLButtonElement {
  const action = button('', act)
  action.ariaLabel = label
  return action
}

/**
 * Lays the hotspots over the canvas in `frame`, in place of earlier ones. Without an action there are none of its
 * kind. The slide is drawn at the end of its step.
 */
export function renderSlideLinks(
  frame: HTMLElement,
  canvas: SlideCanvas,
  slide: SteppedSlide | undefined,
  follow?: (target: string) => void,
  playMedia?: { media: SlideMediaItem; play(): void },
  trigger?: (id: string) => void,
  allowWebLinks = false,
): void {
  frame.querySelector(`:scope > .${layerClass}`)?.remove()
  frame.classList.remove('has-slide-links')
  if (!slide) return
  const hotspots: HTMLElement[] = []
  function add(hotspot: HTMLElement, action: 'link' | 'trigger' | 'media', place: Place): void {
    hotspot.dataset.slideAction = action
    hotspot.title = hotspot.ariaLabel ?? ''
    placeOnPage(hotspot, canvas, place)
    hotspots.push(hotspot)
  }

  const timeline = animationTimeline(slide, bodyRevealCount(slide))
  const activeTriggers = slide.activeAnimationTriggers ?? []
  const states = elementAnimationFrame(timeline, slide.animationStep ?? 1, undefined, activeTriggers)
  const isVisible = ({ id, hidden }: SlideObject) => !hidden && (id === undefined || states.get(id)?.opacity !== 0)
  // The picture of an imported page brings the links of all that is on it.
  const imported = slide.sourceMode && !canvas.hasReferenceWebLinks ? slide.elements : undefined
  const objects = [...(imported ?? []), ...(slide.overlays ?? [])].filter(isVisible)

  for (const place of [...objects, ...(canvas.slideLinkRegions ?? [])]) {
    const { text, slideLink, webLink } = place
    if (follow && slideLink) {
      add(
        createAction(text?.trim() || t('跳转到幻灯片'), () => follow(slideLink)),
        'link',
        place,
      )
      continue
    }
    const address = allowWebLinks ? webAddress(webLink) : undefined
    if (address) add(createWebLink(address, text), 'link', place)
  }

  const waiting = new Set(timeline.triggered?.map(({ triggerObject }) => triggerObject))
  for (const object of objects) {
    const { id, text, name } = object
    if (!trigger || id === undefined || !waiting.has(id) || activeTriggers.includes(id)) continue
    add(
      createAction(text?.trim() || name || t('触发动画'), () => trigger(id)),
      'trigger',
      object,
    )
  }

  const place = playMedia && (coverOf(slide, playMedia.media) ?? playMedia.media.placement)
  if (place) add(createAction(t('播放幻灯片视频'), playMedia.play), 'media', place)

  if (!hotspots.length) return
  const layer = createPageLayer(layerClass, canvas)
  layer.append(...hotspots)
  frame.classList.add('has-slide-links')
  frame.append(layer)
}

/** A film that plays no longer waits for a click. */
export function showMediaHotspot(frame: HTMLElement, isShown: boolean): void {
  const hotspot = frame.querySelector<HTMLElement>('[data-slide-action="media"]')
  if (hotspot) hotspot.hidden = !isShown
}

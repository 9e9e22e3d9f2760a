// What can be clicked on a drawn page: links, objects that start animations, and films that wait for a click.

import type { SlideCanvas } from '../../slides/slide-objects.ts'
import type { SlideMediaItem, SteppedSlide } from '../../slides/types.ts'

/** Lays the hotspots over the canvas in `frame`, in place of earlier ones. Without an action there are none of its kind. */
export function renderSlideLinks(
  _frame: HTMLElement,
  _canvas: SlideCanvas,
  _slide: SteppedSlide | undefined,
  _follow?: (target: string) => void,
  _playMedia?: { media: SlideMediaItem; play(): void },
  _trigger?: (id: string) => void,
  _allowWebLinks = false,
): void {}

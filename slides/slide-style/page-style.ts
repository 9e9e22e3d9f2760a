// The part of a page that carries its look, so that it can be compared and passed on.
import { copyRecord } from '../slide-geometry.ts'
import type { Slide } from '../types.ts'

/** The fields that make the background. */
export const backgroundKeys = [
  'theme',
  'backgroundColor',
  'backgroundImage',
  'backgroundVideo',
  'backgroundMotionId',
  'backgroundName',
  'backgroundGradient',
] as const

const styleKeys = [...backgroundKeys, 'layout', 'titleStyle', 'bodyStyle'] as const

export type SlideStyle = Partial<Pick<Slide, (typeof styleKeys)[number]>>

export function readSlideStyle(slide: Partial<Slide>): SlideStyle {
  const given = styleKeys.filter(key => slide[key] !== undefined)
  return Object.fromEntries(given.map(key => [key, copyRecord(slide[key])]))
}

/** What the style lacks goes from the page too. */
export function applySlideStyle(slide: Slide, style: SlideStyle): void {
  for (const key of styleKeys) {
    if (Object.hasOwn(style, key)) Object.assign(slide, { [key]: copyRecord(style[key]) })
    else delete slide[key as keyof SlideStyle]
  }
}

/** Files are compared as objects: reading them would take too long for every page of a document. */
export function sameSlideStyle(first: SlideStyle, second: SlideStyle): boolean {
  const { backgroundImage, backgroundVideo, ...plain } = first
  const { backgroundImage: otherImage, backgroundVideo: otherVideo, ...otherPlain } = second
  return (
    backgroundImage === otherImage &&
    backgroundVideo === otherVideo &&
    JSON.stringify(plain) === JSON.stringify(otherPlain)
  )
}

export function clearSlideBackgroundAsset(slide: Slide): void {
  delete slide.backgroundVideo
  delete slide.backgroundMotionId
  delete slide.backgroundImage
  delete slide.backgroundName
}

/** An empty page that continues the look of the given one; it has no group and no identity yet. */
export function blankSlideAfter(slide: Slide): Slide {
  const style = slide.sourceMode ? { theme: slide.theme || 'light', layout: 'center' } : readSlideStyle(slide)
  const { theme = 'night', layout = 'center', ...look } = style as SlideStyle
  return { title: '', body: '', image: null, theme, layout: layout === 'cover' ? 'center' : layout, ...look }
}

// The page of a slide and its objects: sizes, limits, places and layers.
export { copyRecord } from './slide-geometry/copy.ts'
export { carriesData, carriesText, kindOf, objectKindName } from './slide-geometry/kinds.ts'
export { activeObjects, moveSlideLayer, slideLayerItems } from './slide-geometry/layers.ts'
export {
  bodyLineLimit,
  imageTypes,
  importedSlideAspectRatio,
  newSlide,
  pageLimit,
  readSlide,
  slidePageSize,
} from './slide-geometry/page.ts'
export {
  alignSlideElement,
  type ElementAlignment,
  type ElementCorner,
  resizeSlideElement,
} from './slide-geometry/place.ts'
export { changeSlideRatio } from './slide-geometry/ratio.ts'
export { scaleFields } from './slide-geometry/scale.ts'

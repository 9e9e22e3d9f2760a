// How a page looks: its tones and layouts, and the style that one page can hand to another.

export {
  applySlideStyle,
  backgroundKeys,
  blankSlideAfter,
  clearSlideBackgroundAsset,
  readSlideStyle,
  type SlideStyle,
  sameSlideStyle,
} from './slide-style/page-style.ts'
export {
  addedTextColor,
  featureTone,
  layoutNames,
  leftAlignedLayouts,
  photoTone,
  readSlideBackgroundColor,
  solidSlideTone,
  themeNames,
  themes,
} from './slide-style/tones.ts'

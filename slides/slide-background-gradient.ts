// Gradients and patterns: the shading over a background picture, and the fills of imported objects.
export {
  defaultGradientCenter,
  gradientDirections,
  maxGradientStops,
  readBackgroundGradient,
  sameBackgroundGradient,
} from './slide-background-gradient/background.ts'
export {
  drawImportedGradient,
  drawImportedPattern,
  importedGradientPaint,
  importedPatternPresets,
  validImportedGradient,
  validImportedPattern,
} from './slide-background-gradient/imported.ts'
export { gradientPresets, initialGradient } from './slide-background-gradient/presets.ts'
export { drawBackgroundGradient, gradientSwatch, newGradientStop } from './slide-background-gradient/shading.ts'

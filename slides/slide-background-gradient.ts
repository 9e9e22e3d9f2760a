// Gradients: the shading over a background picture, and the fills of imported objects.
export {
  defaultGradientCenter,
  gradientDirections,
  maxGradientStops,
  readBackgroundGradient,
} from './slide-background-gradient/background.ts'
export { validImportedGradient } from './slide-background-gradient/imported.ts'

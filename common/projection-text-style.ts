// The text appearance of projected text, and the form fields in which the operator picks one.
export {
  defaultScriptureTextStyle,
  normalizeProjectionFont,
  projectionFont,
  projectionPalettes,
  projectionTextContrast,
  projectionTextStyle,
  scriptureTextStyle,
} from './projection-text-style/appearance.ts'
export {
  mountProjectionTextFields,
  type ProjectionTextFields,
  type ProjectionTextFieldsOptions,
} from './projection-text-style/fields.ts'

// The text appearance of projected text, and the form fields in which the operator picks one.
export {
  colorRoles,
  defaultScriptureTextStyle,
  fontOptions,
  normalizeProjectionFont,
  projectionFont,
  projectionPalettes,
  projectionTextContrast,
  projectionTextStyle,
  scriptureBackgroundSample,
  scriptureTextStyle,
  textRoles,
} from './projection-text-style/appearance.ts'
export {
  mountProjectionTextFields,
  type ProjectionTextFields,
  type ProjectionTextFieldsOptions,
} from './projection-text-style/fields.ts'

// Icons, popovers, status lines and the small page helpers. Every page module reaches them here.
export { $, button, element, setFeedback } from './ui-actions/dom.ts'

// The stage as one module for tests, with a renderer that only frames ask for elsewhere.
export { renderQuickPage } from '../stage/quick-page.ts'
export * from '../stage/stage.ts'

// The objects of a page, and the check of whole documents.
export { validateSlideDocument } from './slide-objects/document-check.ts'
export { fitImportedTableRows } from './slide-objects/table-rows.ts'

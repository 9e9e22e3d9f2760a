// The catalog and the writes of the hymn library as one module for tests.
export { createCatalog } from '../hymns/library/catalog.ts'
export { createHymnState } from '../hymns/library/state.ts'
export { writeCustomHymn, writeOverride } from '../hymns/library/store.ts'

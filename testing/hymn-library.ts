// The catalog and the writes of the hymn library as one module for tests.
export { createCatalog } from '../hymns/hymns/catalog.ts'
export { writeCustomHymn, writeOverride } from '../hymns/hymns/library.ts'
export { createHymnState } from '../hymns/hymns/state.ts'

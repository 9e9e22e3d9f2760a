// Service-flow bundles: a whole flow with its documents and media in one file.

export { readBundle, writeBundle } from './flow-backup/bundle-file.ts'
export { importFlow } from './flow-backup/flow-import.ts'
export { inspectFlow } from './flow-backup/flow-inspection.ts'

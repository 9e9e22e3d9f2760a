// Service-flow bundles: a whole flow with its documents and media in one file.

export { readBundle, writeBundle } from './flow-bundle/bundle-file.ts'
export { importFlow } from './flow-bundle/flow-import.ts'
export { inspectFlow } from './flow-bundle/flow-inspection.ts'

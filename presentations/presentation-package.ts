// Slide document packages: one file with a document and everything that it shows.

export { packageExtension } from './presentation-package/format.ts'
export { importSlidePackage } from './presentation-package/read.ts'
export { exportSlidePackage } from './presentation-package/write.ts'

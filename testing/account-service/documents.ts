// Cloud copies of documents.
import type { Routes } from './exchange.ts'

export function createDocuments(): { routes: Routes } {
  return { routes: {} }
}

// Tickets of the help-and-feedback page.
import type { Routes } from './exchange.ts'

export function createSupport(): { routes: Routes } {
  return { routes: {} }
}

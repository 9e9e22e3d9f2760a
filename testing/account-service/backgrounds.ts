// Moving backgrounds, which need no account.
import type { Routes } from './exchange.ts'

export function createBackgrounds(): { routes: Routes } {
  return { routes: {} }
}

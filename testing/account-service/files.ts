// The cloud file library.
import type { Routes } from './exchange.ts'

export function createFiles(): { routes: Routes } {
  return { routes: {} }
}

// What the console gives the assistant, set once before anything else of it runs.

import type { AssistantOptions } from './options.ts'

export let given: AssistantOptions

export function give(options: AssistantOptions): void {
  given = options
}

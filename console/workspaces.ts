// Creates the areas of content in their order. What each is given stands in its file in `workspaces/`.

import { createAssistant } from './workspaces/assistant.ts'
import { createHymns } from './workspaces/hymns.ts'
import { createCountdowns, createMedia } from './workspaces/media.ts'
import { createPresentations } from './workspaces/presentations.ts'

/** The scripture panel and the state of the output come first: the others ask for both. */
export function createWorkspaces(): void {
  createHymns()
  createPresentations()
  createMedia()
  createCountdowns()
  createAssistant()
}

// Ties the list to the document that the operator has opened.

import { type Assistant, later } from './assistant.ts'
import type { DocumentOperations } from './operations.ts'

/**
 * Builds the set of document operations that other parts call, such as the picker's
 * `chooseDocument`, with each entry bound to the shared `later` from the assistant module.
 */
export function createDocuments(_assistant: Assistant): DocumentOperations {
  return {
    sameDocument: later,
    queuedDocument: later,
    documentContext: later,
    chooseDocument: later,
    activateDocument: later,
    activateRequested: later,
    prepareDocument: later,
    addDocumentToFlow: later,
    documentAddedMessage: later,
    listLocalDocuments: later,
    recentDocumentIds: later,
    rememberDocument: later,
  }
}

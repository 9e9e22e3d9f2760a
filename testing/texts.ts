// The scripture texts for a test that opens a single part.
import { readFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { testProgram } from '../scripts/build-state.mjs'
import { hasCurrentTexts } from '../scripts/text-state.mjs'
import { writeTexts } from '../scripts/texts.ts'

/** Answers the requests for texts. Call it before the page is opened, since the page's code holds their digests. */
export function serveTexts(): (request: Request) => Response | undefined {
  const { texts } = testProgram
  if (!hasCurrentTexts(texts)) writeTexts(texts)
  return ({ url }) => {
    const { pathname } = new URL(url)
    if (!/^\/data\/\w+\.txt$/.test(pathname)) return undefined
    return new Response(readFileSync(join(texts.written, basename(pathname))))
  }
}

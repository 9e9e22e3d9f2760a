/*
 * Runs addHymnToFlow inside a browser page with stubbed workspaces and compares what reaches the
 * assistant with the song that was previewed.
 */
import { expect, test } from 'vitest'
import { openPart } from '../../testing/browser.ts'
import type * as earlyConsole from '../../testing/early-console.ts'

/**
 * Only a type here: the name is looked up in the page, where the evaluated callback runs.
 */
declare const part: typeof earlyConsole

test('a song joins the flow once, also before the drawer stands', async () => {
  const { page } = await openPart('testing/early-console.ts')
  const added = await page.evaluate(async () => {
    const cues: unknown[] = []
    const song = { kind: 'hymn', songId: 's:1', title: '晨光颂', format: 'lyrics', lyricPage: 2, lyricTitlePage: true }
    Object.assign(part.consoleState, {
      hymnWorkspace: { current: () => song },
      hymnLive: { decorate: (frame: object) => frame },
      liveAssistant: { addHymn: async (...cue: unknown[]) => void cues.push(cue) },
    })
    await part.addHymnToFlow('next')
    return cues
  })
  // Both lyric page fields are gone, and the destination follows as a second argument.
  const state = { kind: 'hymn', songId: 's:1', title: '晨光颂', format: 'lyrics' }
  expect(added).toEqual([[{ kind: 'hymn', title: '晨光颂', state }, 'next']])
})

// Finds what no single case does: hundreds of steps, changes and failures in any order. SEED plays another service.
import { expect, test } from 'vitest'
import {
  countdownCue,
  deckState,
  hymnCue,
  mediaCue,
  openLists,
  pageCue,
  passageCue,
  passDays,
  storeFlow,
} from '../../testing/flows.ts'
import type * as randomService from '../../testing/random-service.ts'

/**
 * It exists only in the browser page, where the functions given to `evaluate` use it. A reload
 * wipes it, which is why the loop below imports it again.
 */
declare const part: typeof randomService

const deck = deckState(9, { revealCounts: [1, 3, 2, 1, 4, 1, 2, 1, 3] })
const songs = ['晨光颂', '阿们颂', '三一颂', '普天颂赞', '以马内利', '奇异恩典']

/**
 * Songs, film and verses are there for their clashes: `song-0` and `film` return under other ids,
 * so equal content has to be told apart by position.
 */
const service = [
  countdownCue('opening', '会前倒计时', 600),
  ...songs.map((title, index) => hymnCue(`song-${index}`, title)),
  { ...hymnCue('song-0', '晨光颂'), id: 'song-again' },
  pageCue(deck, 1),
  pageCue(deck, 2),
  mediaCue('film', 'video', '宣教短片'),
  pageCue(deck, 3),
  passageCue('verse-16', 16, '神爱世人'),
  pageCue(deck, 4),
  pageCue(deck, 5),
  mediaCue('film-again', 'video', '宣教短片', 'film'),
  mediaCue('music', 'audio', '安静等候'),
  pageCue(deck, 6),
  passageCue('verse-17', 17, '因为神差他的儿子降世'),
  pageCue(deck, 7),
  hymnCue('lost', '颂主圣名', [], { missingPageAnchor: 'page-20' }),
  pageCue(deck, 8),
  mediaCue('scenery', 'video', '会后风景', 'scenery', { runMode: 'background' }),
  countdownCue('silence', '默祷', 60),
  pageCue(deck, 9),
  hymnCue('blessing', '祝福颂'),
]
/**
 * Without an id, `start` would give each of these a fresh one, so none can pass for a cue of the
 * list.
 */
const others = [
  passageCue('other-18', 18, '信他的人，不被定罪'),
  hymnCue('other', '平安夜'),
  mediaCue('other-film', 'video', '见证短片'),
].map(({ id: _, ...content }) => content)

test('whatever the operator presses, the panel says what the screens show, and the service goes on', async () => {
  const { page, library } = await openLists(library => storeFlow(library, service), 'testing/random-service.ts')
  // The walk is kept out here because a reload empties the page's memory; each round hands it back
  // in.
  let walk: randomService.Walk = { seed: Number(process.env.SEED ?? 2027), told: [], faults: [] }
  do {
    if (walk.reload) {
      // Storage and day change before the reload, so that the new page already starts with them.
      if (walk.reload.start) await page.evaluate(() => sessionStorage.clear())
      if (walk.reload.start === 'another day') passDays(library, 1)
      await page.reload()
      await page.evaluate("import('/part.js').then(part => { window.part = part })")
    }
    walk = await page.evaluate(([walk, others]) => part.playRandomly(walk, 250, others), [walk, others] as const)
  } while (walk.reload)
  // Compared as a list, so that a failing run prints its faults.
  expect(walk.faults).toEqual([])
}, 240_000)

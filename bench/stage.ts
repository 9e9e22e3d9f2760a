// How long a full-HD screen takes to show a long passage in three languages.
import type { ScriptureFrame, Verse } from '../common/frames/scripture.ts'
import { closeBrowser } from '../testing/browser.ts'
import { makeVerses, openStage, type StagePage } from '../testing/stage.ts'
import { type Measure, median } from './measure.ts'

/**
 * Renders forty verses in Chinese, English and Korean on one stage, round after round, and times
 * each from the call until after its frame. The first round is reported by itself and without a
 * limit; the median covers the other nineteen, so the cost of a fresh page does not colour it.
 */
const verses = 40
const rounds = 20

function passage(bibleVersion: string, language: Verse['language'], text: string): Verse[] {
  return makeVerses(1, verses, { bibleVersion, language, text, repeat: 3 })
}

export async function measureStage(): Promise<Measure[]> {
  // The stage gets the size of the window by a rule of its own, so the full 1920 by 1080 is laid
  // out.
  const { page } = await openStage({
    width: 1920,
    height: 1080,
    css: 'body > .stage { width: 1920px; height: 1080px }',
  })
  const groups = [passage('cuvs', 'zh-CN', '清晨的光照亮山岗，')]
  const translations: ScriptureFrame['scriptureTranslations'] = [
    { version: 'niv', language: 'en', groups: [passage('niv', 'en', 'The morning light is on the hills. ')] },
    { version: 'nkrv', language: 'ko', groups: [passage('nkrv', 'ko', '아침 빛이 산을 비추고 ')] },
  ]
  const times = await page.evaluate(
    async ([groups, scriptureTranslations, rounds]) => {
      const { part, stage } = window as unknown as StagePage
      const times: number[] = []
      for (let round = 0; round < rounds; round++) {
        const start = performance.now()
        // Another pattern is another frame: nothing of the last one is kept.
        part.renderStage(stage, groups, { scriptureTranslations, pattern: round % 2 ? 'prism' : 'orbit' })
        // Layout and painting may follow only after the call has returned; waiting for the frame
        // brings them into the time.
        await new Promise(painted => requestAnimationFrame(() => setTimeout(painted)))
        times.push(performance.now() - start)
      }
      return times
    },
    [groups, translations, rounds] as const,
  )
  await closeBrowser()
  return [
    { name: `${verses} verses in three editions, first frame of a page`, ms: times[0]! },
    { name: `${verses} verses in three editions`, ms: median(times.slice(1)), limit: 100 },
  ]
}

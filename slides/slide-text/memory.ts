// A cache of text measurements. Pages are drawn again for every frame of an animation and every second of a clock, and
// fitting a long text anew takes longer than drawing the rest of the page.
import { loadedSlideFonts } from '../../common/slide-fonts.ts'
import type { TextContext } from './text-style.ts'

/** Characters of all keys together: some hundred pages of text. */
const maxKeyCharacters = 400_000

/** Results by what was measured, while the fonts stay the same. They are shared, so nobody may change them. */
export function createTextMemory<T extends object>() {
  /** Contexts that measure in another way have their own results. */
  let results = new WeakMap<TextContext['measureText'], Map<string, T>>()
  let fonts = 0
  let keyCharacters = 0
  return (ctx: Pick<TextContext, 'measureText'>, key: string, measure: () => T): T => {
    if (fonts !== loadedSlideFonts() || keyCharacters > maxKeyCharacters) {
      results = new WeakMap()
      fonts = loadedSlideFonts()
      keyCharacters = 0
    }
    const known = results.get(ctx.measureText) ?? new Map<string, T>()
    results.set(ctx.measureText, known)
    let result = known.get(key)
    if (!result) {
      result = measure()
      known.set(key, result)
      keyCharacters += key.length
    }
    return result
  }
}

// An input method as the browser hears it, since keys alone write only what stands on them.
import type { Page } from 'playwright-core'

export interface InputMethod {
  /** What stands in the focused field as not decided yet. */
  compose(text: string): Promise<unknown>
  /** Puts the decided text in its place. */
  decide(text: string): Promise<unknown>
}

export async function inputMethod(page: Page): Promise<InputMethod> {
  const session = await page.context().newCDPSession(page)
  return {
    compose: text =>
      session.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length }),
    decide: text => session.send('Input.insertText', { text }),
  }
}

// How soon the slide editor shows its templates, its layouts and the verses of a long psalm.
import type * as browsers from '../editor/insertion/scripture-browser.ts'
import type { BookContent, InsertState, ScriptureChoice } from '../editor/types.ts'
import { closeBrowser, openPart } from '../testing/browser.ts'
import { type EditorParts, openEditor } from '../testing/editor-page.ts'
import { pageStyles } from '../testing/page-styles.ts'
import { type Measure, median } from './measure.ts'

/**
 * Passed into the page as an argument, because a callback of page.evaluate cannot reach the
 * variables of this module. The scripture measure also clicks verse round + 2, so 20 rounds touch
 * verses 2 to 21; with 176 verses made per chapter, rounds may not go above 175.
 */
const rounds = 20
/** Three frames still feel immediate. */
const clickLimit = 50

const browserHost = '<div id="host" class="scripture-browser"></div><p id="slide-insert-status"></p>'

/**
 * Exists only inside the opened page. Here it gives types to the callbacks that run there; using
 * it outside page.evaluate would throw.
 */
declare const part: EditorParts & typeof browsers

/**
 * Opens and leaves the layout picker and the template chooser by turns in one page, and reports
 * the median of each, so that a single slow round does not decide the result.
 */
export async function measureTemplates(): Promise<Measure[]> {
  const { page, close } = await openEditor()
  const times = await page.evaluate(async rounds => {
    // A frame callback runs before the browser paints that frame. The timeout set inside it runs
    // afterwards, so the promise settles after the painting rather than before it.
    const paint = () => new Promise(painted => requestAnimationFrame(() => setTimeout(painted)))
    const find = (selector: string) => document.querySelector<HTMLElement>(selector)!
    async function time(open: () => void, leave: () => void): Promise<number> {
      // Starting just after a frame makes each time include the whole wait for the next one,
      // instead of a random part of it.
      await paint()
      const start = performance.now()
      open()
      await paint()
      const taken = performance.now() - start
      leave()
      // The pictures follow.
      await new Promise(resolve => setTimeout(resolve, 100))
      return taken
    }
    const taken: { chooser: number; picker: number }[] = []
    for (let round = 0; round < rounds; round++) {
      // The properties are evaluated in the order written, so the picker is opened, timed and left
      // before the chooser starts.
      taken.push({
        picker: await time(
          () => find('.slide-page-create-layout').click(),
          () => find('#slide-layout-cancel').click(),
        ),
        chooser: await time(
          () => part.choose(),
          () => {
            find('#slide-templates').hidden = true
          },
        ),
      })
    }
    return taken
  }, rounds)
  await close()
  await closeBrowser()
  return [
    { name: 'Painting the templates', ms: median(times.map(({ chooser }) => chooser)), limit: clickLimit },
    { name: 'Painting the layouts', ms: median(times.map(({ picker }) => picker)), limit: clickLimit },
  ]
}

export async function measureScriptureBrowser(): Promise<Measure[]> {
  const { page, close } = await openPart('editor/insertion/scripture-browser.ts', {
    css: pageStyles,
    html: browserHost,
  })
  const times = await page.evaluate(async rounds => {
    const host = document.querySelector<HTMLElement>('#host')!
    const verses = (count: number) =>
      Array.from({ length: count }, (_, index) => ({ number: index + 1, label: String(index + 1), text: '耶和华啊' }))
    // Every chapter gets 176 verses, as many as Psalm 119 has, so the book is larger than the real
    // one.
    const psalms: BookContent = {
      id: 'PSA',
      title: '诗篇',
      bibleVersion: 'cuvs',
      testament: 'old',
      chapters: Array.from({ length: 150 }, (_, index) => ({ number: index + 1, verses: verses(176) })),
    }
    // The empty chapters come after the spread and replace those of the psalms. With these 38 the
    // library lists 39 books, but only one has content.
    const others = Array.from({ length: 38 }, (_, index) => ({ ...psalms, id: `B${index}`, chapters: [] }))
    const insertSelection = { book: 'PSA', chapter: 119, verse: 1, endChapter: 119, endVerse: 1 }
    const state = { insertSelection, insertLibrary: { kind: 'scripture', books: [psalms, ...others] } }
    const choice = { fields: [] } as unknown as ScriptureChoice
    // The callback names render before it is assigned. That works as long as it is called only
    // after createScriptureBrowser has returned; an earlier call would throw.
    const render = part.createScriptureBrowser(state as unknown as InsertState, host, () => render(choice))
    function time(run: () => void): number {
      const start = performance.now()
      run()
      // Reading a box forces style and layout at once, so the time covers them as well as the
      // changes to the elements, but no painting.
      host.getBoundingClientRect()
      return performance.now() - start
    }
    // The yardstick: 540 plain buttons built by hand in the same host and laid out under the same
    // styles.
    const bare = () => {
      const list = document.createElement('div')
      list.className = 'scripture-numbers'
      for (let number = 1; number <= 540; number++) {
        const made = document.createElement('button')
        made.type = 'button'
        made.textContent = String(number)
        list.append(made)
      }
      host.replaceChildren(list)
    }
    const taken: { browser: number; bare: number }[] = []
    for (let round = 0; round < rounds; round++) {
      // The bare list replaces what the host holds, so the browser has to be rendered again before
      // its click. That rendering and its layout are finished outside the timing; otherwise the
      // click would pay for them.
      const bareTime = time(bare)
      render(choice)
      host.getBoundingClientRect()
      taken.push({
        bare: bareTime,
        browser: time(() => document.getElementById(`slide-scripture-verse-${round + 2}`)!.click()),
      })
      await new Promise(resolve => setTimeout(resolve, 20))
    }
    return taken
  }, rounds)
  await close()
  await closeBrowser()
  return [
    {
      name: 'Choosing a verse of Psalm 119',
      ms: median(times.map(({ browser }) => browser)),
      bareMs: median(times.map(({ bare }) => bare)),
      limit: 2,
    },
  ]
}

/**
 * Compares what one input event costs in the browser with a plain pass over the same 31,000 texts.
 * No styles are loaded, as neither side waits for a painted frame.
 */
export async function measureWordSearch(): Promise<Measure[]> {
  const { page, close } = await openPart('editor/insertion/scripture-browser.ts', { html: browserHost })
  const times = await page.evaluate(async rounds => {
    const text = '神爱世人甚至将他的独生子赐给他们叫一切信他的不至灭亡反得永生'
    // The index at the end makes each text different, so no two verses can share a result.
    const verses = Array.from({ length: 31_000 }, (_, index) => ({
      number: index + 1,
      label: String(index + 1),
      text: `${text}${index}`,
    }))
    const book = { id: 'JOH', title: '约翰福音', testament: 'new', chapters: [{ number: 1, verses }] }
    const insertSelection = { book: 'JOH', chapter: 2, endChapter: 2 }
    const state = { insertSelection, insertLibrary: { kind: 'scripture', books: [book] } } as unknown as InsertState
    const host = document.querySelector<HTMLElement>('#host')!
    // The returned function is called at once, because the search field is looked up in the host
    // on the next line.
    part.createScriptureBrowser(state, host, () => {})({ fields: [] } as unknown as ScriptureChoice)
    const input = host.querySelector('input')!
    const keys = verses.map(verse => verse.text)
    const taken: { search: number; bare: number }[] = []
    // The first key makes what the others search in.
    for (let round = 0; round <= rounds; round++) {
      // The number changes the words each round. No verse contains 永生的道, since 永生 is followed
      // there by the index, so every comparison runs through the whole text and finds nothing.
      const words = `永生的道${round}`
      const bareStart = performance.now()
      const found = keys.filter(key => key.includes(words))
      const start = performance.now()
      // Setting the value by script raises no event, so one is dispatched. Its listeners run
      // before dispatchEvent returns, which puts their work before the end time.
      input.value = words
      input.dispatchEvent(new InputEvent('input', { bubbles: true }))
      const end = performance.now()
      // Round 0 is dropped, which leaves 20 times from 21 turns. Reading found also keeps the
      // plain pass from being work without a use.
      if (!found.length && round > 0) taken.push({ search: end - start, bare: start - bareStart })
      await new Promise(resolve => setTimeout(resolve, 20))
    }
    return taken
  }, rounds)
  await close()
  await closeBrowser()
  return [
    {
      name: 'The next key of a search for words in 31,000 verses',
      ms: median(times.map(({ search }) => search)),
      bareMs: median(times.map(({ bare }) => bare)),
      limit: 3,
    },
  ]
}

// What the section shows of the list and of the screens, and how it is worked with, on screens that the test plays.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { Cue, Shortcut } from '../../common/flow-records.ts'
import { languages } from '../../common/i18n.ts'
import type * as assistantPart from '../../testing/assistant-part.ts'
import type * as consoleEntry from '../../testing/console-entry.ts'
import {
  type AssistantPage,
  deckState,
  hymnCue,
  mediaCue,
  openAssistant,
  openLists,
  pageCue,
  passageCue,
  storeFlow,
  storeShortcuts,
} from '../../testing/flows.ts'
import { speakInPage } from '../../testing/language.ts'

/**
 * The callbacks given to evaluate run inside the page, where this name must exist as a global. The
 * declaration gives it a type here and no value, so code outside such a callback can't use it.
 */
declare const part: typeof assistantPart

/**
 * Set by open() and shared by the helpers below, so a test has to await open() before it calls
 * strip, press or texts.
 */
let opened: AssistantPage

/**
 * Page 1 takes three presses to show in full. Callbacks in the page can't reach this constant, so
 * tests hand it over as an argument.
 */
const deck = deckState(1, { revealCounts: [3] })

/**
 * Both lists are stored through the callback of openLists. A test that leaves the pinned items out
 * starts without them.
 */
async function open(cues: Cue[], shortcuts: Shortcut[] = []): Promise<void> {
  opened = await openLists(library => {
    storeFlow(library, cues)
    storeShortcuts(library, shortcuts)
  })
}

/**
 * All four texts are read in one call, so they belong to the same moment. Separate reads could mix
 * the strip before a step with the strip after it.
 */
const strip = () =>
  opened.page.evaluate(() => {
    const [previous, next, target] = ['previous', 'next', 'next-target'].map(
      name => document.querySelector<HTMLElement>(`#assistant-${name}`)!,
    )
    // The expected rows below depend on this order: hint of the step back, label of the next
    // button, name of the target, hint of the next button.
    return [previous!.title, next!.textContent, target!.textContent, next!.title]
  })

/**
 * A click waits until its element is visible and enabled, so a press that follows another one
 * waits while the button is held.
 */
const press = (selector: string) => opened.page.click(selector)
/**
 * This reads at once, takes in hidden elements and gives an empty array when nothing matches.
 * After a step it therefore has to be polled.
 */
const texts = (selector: string) => opened.page.locator(selector).allTextContents()

// Each way through nextStep has its row. After the first press the target is still the page that
// was played last, so the label speaks of step 2 and then step 3. With its lines used up the
// target is the music, which is played and not put on the screens, then the song, then nothing.
test('the strip names the next line, sound or picture, and the buttons lead there', async () => {
  await open([pageCue(deck, 1), mediaCue('m', 'audio', '奉献音乐'), hymnCue('a', '晨光颂')])
  // The step back changes its words as well: within the page it takes a line back, and from the
  // music on it names the item that it would return to.
  const steps = [
    ['现场上一步 (Alt+Shift+←)', '上屏下一项', '第 1 页', '上屏 第 1 页 (Alt+Shift+→)'],
    ['现场上一步 (Alt+Shift+←)', '显示下一步', '显示本页第 2 步', '显示本页第 2 步 (Alt+Shift+→)'],
    ['收回上一项 (Alt+Shift+←)', '显示下一步', '显示本页第 3 步', '显示本页第 3 步 (Alt+Shift+→)'],
    ['收回上一项 (Alt+Shift+←)', '播放下一项', '奉献音乐', '播放 奉献音乐 (Alt+Shift+→)'],
    ['现场上一步 · 第 1 页 (Alt+Shift+←)', '上屏下一项', '晨光颂', '上屏 晨光颂 (Alt+Shift+→)'],
    ['现场上一步 · 奉献音乐 (Alt+Shift+←)', '现场下一步', '流程已结束', '流程已结束 (Alt+Shift+→)'],
  ]
  // Six rows need five presses: the row with index 0 is the strip before anything was played.
  for (const [index, step] of steps.entries()) {
    if (index) await press('#assistant-next')
    await expect.poll(strip).toEqual(step)
  }
  // Without a target the button is disabled, although the list still has items. Going back to the
  // music makes the song the next one again.
  await opened.page.waitForSelector('#assistant-next:disabled')
  expect(await texts('#assistant-on-air')).toEqual(['正在上屏 · 晨光颂'])
  await press('#assistant-previous')
  await expect.poll(() => texts('#assistant-next-target')).toEqual(['晨光颂'])
})

// An empty list gives another text than a list that has come to its end. The text is written even
// while the strip is hidden, and strip() reads it all the same.
test('an empty list has nothing next, and says how it is filled', async () => {
  await open([])
  expect((await strip())[2]).toBe('暂无下一项')
  expect(await opened.page.isVisible('#assistant-live-strip')).toBe(false)
  await opened.page.getByText('点「添加内容」').waitFor()
})

// A disabled button can't keep the focus. After the third song there is no target, so the focus
// has to go elsewhere, and Enter on the tab of the list sends nothing.
test('a step by keyboard leaves the focus on its button, and the last one where nothing is sent', async () => {
  await open([hymnCue('a', '晨光颂'), hymnCue('b', '三一颂'), hymnCue('c', '阿们颂')])
  await opened.page.focus('#assistant-next')
  for (const title of ['三一颂', '阿们颂']) {
    await opened.page.keyboard.press('Enter')
    await expect.poll(() => texts('#assistant-next-target')).toEqual([title])
    // Focus and enabled are asked for together, since the button is held while a step runs. An
    // Enter pressed before both are true would be lost.
    await opened.page.waitForSelector('#assistant-next:focus:enabled')
  }
  await opened.page.keyboard.press('Enter')
  await opened.page.waitForSelector('#assistant-flow-view:focus')
})

// The detail of a click counts the clicks that quickly follow each other. The second one is left
// out, the third counts again.
test('a double click is one step, in the panel as in the booth, and who clicks on goes on', async () => {
  await open([hymnCue('a', '晨光颂'), hymnCue('b', '三一颂'), hymnCue('c', '阿们颂'), pageCue(deck, 1)])
  await opened.page.dblclick('#assistant-next')
  await expect.poll(() => texts('#assistant-next-target')).toEqual(['三一颂'])
  // The double click has played the first song. In the booth detail 1 plays the second, detail 2
  // plays nothing and detail 3 plays the third, so three titles stand in the list and the page is
  // not reached.
  const played = await opened.page.evaluate(async deck => {
    document.querySelector<HTMLElement>('#presentation-booth')!.hidden = false
    part.scene.presentation = deck
    const next = document.querySelector<HTMLButtonElement>('#booth-play-next')!
    for (const detail of [1, 2, 3]) {
      // Drawing first and waiting last keeps the rounds apart: a click that plays nothing is then
      // left out for its detail and not because the step before it was still under way.
      part.operations.drawNow()
      next.dispatchEvent(new MouseEvent('click', { detail }))
      await part.operations.controlsFree()
    }
    return part.scene.played
  }, deck)
  expect(played).toEqual(['晨光颂', '三一颂', '阿们颂'])

  // The second half may land on what the first one has brought beneath the pointer.
  const playedMore = await opened.page.evaluate(async () => {
    // The row is chosen first, so that there is something to execute. Each of the three buttons
    // then gets only a second click, and nothing may be added to the three titles played before.
    const rows = document.querySelectorAll<HTMLElement>('.cue-select')
    rows[1]!.click()
    for (const selector of ['#assistant-execute', '#assistant-previous', '.cue-row [data-acts]']) {
      part.operations.drawNow()
      document.querySelector(selector)!.dispatchEvent(new MouseEvent('click', { detail: 2 }))
      await part.operations.controlsFree()
    }
    return part.scene.played.slice(3)
  })
  expect(playedMore).toEqual([])
})

// Both rounds lose the focus in the same way, when the button is disabled under it. Pressing the
// button itself while it is held keeps the claim to the focus; pressing the text beside it gives
// the claim up.
test('a step that the unplugged screens forbid has the focus again with them, unless something else was pressed', async () => {
  await open([hymnCue('a', '晨光颂')])
  // A text here stands for screens that are gone and holds both steps, whatever their targets. The
  // second call takes it away again.
  const plug = (lostScreens: string) =>
    opened.page.evaluate(lostScreens => void Object.assign(part.scene, { lostScreens }), lostScreens)
  for (const pressed of ['#assistant-next', '#assistant-next-target']) {
    await opened.page.focus('#assistant-next')
    await plug('已断开：Projector')
    await opened.page.waitForSelector('#assistant-next:disabled')
    // Without force the click would wait for the button to be enabled, which happens only after
    // the screens are back.
    await opened.page.click(pressed, { force: true })
    await plug('')
    await opened.page.waitForSelector('#assistant-next:enabled')
    // The count doesn't wait, so it has to come after the button is enabled. Waiting for the focus
    // would not do for the round that expects none.
    const hasFocus = await opened.page.locator('#assistant-next:focus').count()
    expect(hasFocus, pressed).toBe(pressed === '#assistant-next' ? 1 : 0)
  }
})

// The page is started at its first step. The first Enter shows step 2 and leaves step 3, the
// second uses the page up and names the first song, the third plays that song and names the
// second.
test('a step by keyboard leaves the focus on the button of the booth, which names what is no page of it', async () => {
  await open([pageCue(deck, 1), hymnCue('a', '晨光颂'), hymnCue('b', '三一颂')])
  await opened.page.evaluate(deck => {
    document.querySelector<HTMLElement>('#presentation-booth')!.hidden = false
    part.scene.presentation = deck
    part.state.usingSavedFlow = true
    return part.operations.start(part.state.items[0]!)
  }, deck)
  await opened.page.focus('#booth-play-next:enabled')
  for (const [label, target] of [
    ['下一步', '显示本页第 3 步'],
    ['下一项 · 晨光颂', '晨光颂'],
    ['下一项 · 三一颂', '三一颂'],
  ]) {
    await opened.page.keyboard.press('Enter')
    // One selector list gives its matches in the order of the document, not of the selectors. The
    // pair fits only while the button of the booth stands before the strip in the page.
    await expect.poll(() => texts('#booth-play-next, #assistant-next-target')).toEqual([label, target])
    await opened.page.waitForSelector('#booth-play-next:focus:enabled')
  }
  await opened.page.keyboard.press('Enter')
  // The fourth Enter plays the last song, and the focus moves to the title. Attached asks only
  // that the focused element is there, not that it can be seen.
  await opened.page.waitForSelector('#booth-title:focus', { state: 'attached' })
})

// One selector asks for both results at once: the view is the list again, yet the focus is on the
// tab for passages and not on that of the list.
test('the way back from a passage leaves the focus where the next one is looked up', async () => {
  await open([hymnCue('a', '晨光颂')])
  await opened.page.evaluate(
    async passage => {
      part.operations.switchTab('scripture')
      await part.operations.start(passage)
    },
    passageCue('p', 16, '神爱世人'),
  )
  await opened.page.focus('#assistant-return:enabled')
  await opened.page.keyboard.press('Enter')
  await opened.page.waitForSelector('#live-assistant[data-view="queue"] #assistant-find-scripture:focus')
})

// Two buttons vanish with their own work: the way back and the undo of an insertion. The first
// hands the focus to the tab of the view, the second to the row that is left in the list.
test('the keyboard goes on beside a button that has done its work', async () => {
  await open([hymnCue('a', '晨光颂')], [hymnCue('s', '主祷文')] as Shortcut[])
  await press('#assistant-shortcuts-view')
  await press('.shortcut-start:enabled')
  // With its title the row has its focus back, which would else leave the button again.
  await opened.page.focus('#assistant-return[title]:enabled')
  await opened.page.keyboard.press('Enter')
  await opened.page.waitForSelector('#assistant-shortcuts-view:focus')

  await press('#assistant-flow-view')
  await opened.page.evaluate(song => part.operations.add(song), hymnCue('b', '三一颂'))
  await opened.page.focus('#assistant-undo-insert')
  await opened.page.keyboard.press('Enter')
  await opened.page.waitForSelector('[data-item-id="a"] .cue-select:focus')
})

// The name is 90 characters long, three repeated 30 times, so a button that grew with it would
// push past its place. Its right edge has to meet that of the caption, and its left edge has to
// lie right of where the preview begins.
test('the way back lies beside the buttons under the preview, however long the name of what it leads to', async () => {
  await open([hymnCue('a', '晨光颂'.repeat(30))], [hymnCue('s', '主祷文')] as Shortcut[])
  await press('#assistant-next')
  await press('#assistant-shortcuts-view')
  await press('.shortcut-start:enabled')
  await opened.page.waitForSelector('#assistant-return-quick:enabled')
  const [preview, caption, back] = await opened.page.evaluate(() => {
    document.querySelector<HTMLElement>('#preview-zoom')!.hidden = false
    return ['#console-projection', '.preview-text', '#assistant-return-quick'].map(part => {
      const { left, right } = document.querySelector(part)!.getBoundingClientRect()
      return { left, right }
    })
  })
  expect(back!.left).toBeGreaterThan(preview!.left)
  expect(back!.right).toBeCloseTo(caption!.right)
  // With the panels hidden, their tabs can't take the focus when the way back has been used. It
  // has to land on a button outside them.
  await opened.page.evaluate(() => {
    document.querySelector<HTMLElement>('#workbench-panels')!.hidden = true
  })
  await opened.page.focus('#assistant-return-quick')
  await opened.page.keyboard.press('Enter')
  await opened.page.waitForSelector('#show-live:focus')
})

// Rows are known by the id of their cue. The rename makes new cue objects with the same ids, and
// the reversal moves the row, but in both cases the focus has to find the row with id b again.
test('the focus stays on the same control of its row when the list is drawn anew', async () => {
  await open([hymnCue('a', '晨光颂'), hymnCue('b', '三一颂')])
  const more = '[data-item-id="b"] button[aria-label^="更多操作"]'
  const rename = (title: string) =>
    opened.page.evaluate(title => part.operations.mutate(list => list.map(cue => ({ ...cue, title }))), title)
  await opened.page.focus('[data-item-id="b"] .cue-select')
  await rename('阿们颂')
  // The new title in the selector makes sure that the focus is looked at after the redraw and not
  // on the old row.
  await opened.page.waitForSelector('[data-item-id="b"] .cue-select:focus:has-text("阿们颂")')

  await opened.page.focus(more)
  await opened.page.keyboard.press('Enter')
  const focused = '[role="menu"]:popover-open [role="menuitem"]:focus'
  await opened.page.waitForSelector(focused)
  await opened.page.keyboard.press('ArrowDown')
  await opened.page.waitForSelector(`${focused}:text("重命名")`)
  // The menu is open with its second entry in focus when the row moves from last to first. Both
  // the open menu and the place within it have to survive the move.
  await opened.page.evaluate(() => part.operations.mutate(list => list.toReversed()))
  await opened.page.waitForSelector(`[data-item-id="b"]:first-child ${focused}:text("重命名")`)
})

// Two ways lead to the menu, the button and the right click, and both have to be closed while an
// item is starting. The held round comes first, when no menu has been opened yet.
test('what else can be done with a row rests while the next item takes its time', async () => {
  await open([hymnCue('a', '晨光颂')])
  const more = '[data-item-id="a"] [aria-haspopup="menu"]'
  for (const [playing, state] of [
    [true, 'disabled'],
    [false, 'enabled'],
  ] as const) {
    await opened.page.evaluate(playing => void Object.assign(part.state, { playing }), playing)
    await opened.page.waitForSelector(`${more}:${state}`, { state: 'attached' })
    await opened.page.click('[data-item-id="a"] .cue-select', { button: 'right' })
    expect(await opened.page.isVisible('[role="menu"]:popover-open')).toBe(!playing)
  }
})

// Enter opens the menu on its first entry and a second Enter takes it. Three rounds carry e
// upwards: abced, abecd, aebcd. Each round relies on the focus being back on the button of the
// moved row.
test('keys that follow each other at once move a row through the list', async () => {
  await open(['a', 'b', 'c', 'd', 'e'].map(id => hymnCue(id, id)))
  await opened.page.focus('[data-item-id="e"] button[aria-label^="更多操作"]')
  for (let count = 0; count < 3; count++) {
    await opened.page.keyboard.press('Enter')
    await opened.page.waitForSelector('[role="menu"]:popover-open [role="menuitem"]:focus')
    await opened.page.keyboard.press('Enter')
  }
  await expect.poll(() => opened.page.evaluate(() => part.state.items.map(({ id }) => id).join(''))).toBe('aebcd')
})

// The failed output is kept for a retry, and while it is queued drawSteps holds both buttons.
// Removing the cue from the list has to drop it too, or the steps would stay held with nothing
// left to retry.
test('a failed cue holds the steps until it has left the list', async () => {
  await open([hymnCue('a', '晨光颂'), hymnCue('b', '三一颂')])
  await opened.page.evaluate(() => {
    part.scene.failure = '找不到诗歌'
  })
  await opened.page.focus('#assistant-next')
  await opened.page.keyboard.press('Enter')
  await opened.page.getByText('晨光颂 · 找不到诗歌').waitFor()
  await opened.page.waitForSelector('#assistant-next:disabled')
  await opened.page.waitForSelector('#assistant-recovery button:focus:has-text("重试本项")')
  await opened.page.evaluate(() => part.operations.mutate(list => list.slice(1)))
  await opened.page.waitForSelector('#assistant-next:enabled')
  await opened.page.waitForSelector('#assistant-recovery', { state: 'hidden' })
})

// The rounds go on from each other: the first plays song one after a question and leaves song two
// as next, the second fails on song two, retries it and leaves song three.
test('the keyboard that has answered for a step which was held goes on with the next one', async () => {
  await open(['晨光颂', '三一颂', '阿们颂'].map(title => hymnCue(title, title)))
  for (const [answer, trouble, next] of [
    ['仍然继续', { silent: [1] }, '三一颂'],
    ['重试本项', { failure: '找不到诗歌' }, '阿们颂'],
  ] as const) {
    await opened.page.evaluate(trouble => Object.assign(part.scene, trouble), trouble)
    await opened.page.focus('#assistant-next')
    await opened.page.keyboard.press('Enter')
    await opened.page.waitForSelector('#assistant-recovery button:focus')
    // The failure is cleared only once the recovery buttons are there. Earlier, the step would not
    // fail; later, the retry would fail again.
    await opened.page.evaluate(() => {
      part.scene.failure = ''
    })
    await opened.page.focus(`#assistant-recovery button:has-text("${answer}")`)
    await opened.page.keyboard.press('Enter')
    await expect.poll(() => texts('#assistant-next-target')).toEqual([next])
    await opened.page.waitForSelector('#assistant-next:focus:enabled')
  }
})

// Both previews are asked for before either is ready, and the test decides when each one ends. The
// older one ends first and must not fill the stage that already waits for the newer.
test('only the newest preview is shown', async () => {
  const cues = [pageCue(deck, 1), pageCue({ ...deck, deckId: 'other' }, 2)]
  await open(cues)
  const finish = (title: string) => opened.page.evaluate(title => part.scene.previews.get(title)!.resolve(), title)
  await opened.page.evaluate(cues => cues.forEach(part.operations.pickItem), cues)
  await finish('第 1 页')
  expect(await texts('#assistant-preview-stage')).toEqual(['正在读取…'])
  expect(await opened.page.isDisabled('#assistant-preview-expand')).toBe(true)
  await finish('第 2 页')
  await opened.page.waitForSelector('#assistant-preview-expand:enabled')
  expect(await texts('#assistant-preview-stage')).toEqual(['第 2 页'])

  // The large preview is read anew and this time is left unfinished, so closing it has to remove
  // its stage while the reading is still pending.
  await press('#assistant-preview-expand')
  await opened.page.waitForSelector('#assistant-expanded-preview .stage:has-text("正在读取…")')
  await opened.page.keyboard.press('Escape')
  await expect.poll(() => opened.page.locator('#assistant-expanded-preview .stage').count()).toBe(0)
})

// From the first tab the left arrow wraps to the last one, then goes on to the middle one; Home
// leads back to the first. The view changes with the focus, without Enter.
test('arrow keys lead round the views', async () => {
  await open([hymnCue('a', '晨光颂')], [hymnCue('s', '主祷文')])
  await opened.page.focus('#assistant-flow-view')
  for (const [key, id, view] of [
    ['ArrowLeft', 'assistant-shortcuts-view', 'shortcuts'],
    ['ArrowLeft', 'assistant-find-scripture', 'scripture'],
    ['Home', 'assistant-flow-view', 'queue'],
  ]) {
    await opened.page.keyboard.press(key!)
    await opened.page.waitForSelector(`#live-assistant[data-view="${view}"] #${id}:focus`)
  }
})

/** Where the service is, and whether it is in sight; then the list is scrolled to its top. */
const seePlace = (page: Page) =>
  page.evaluate(() => {
    const area = document.querySelector('#assistant-viewport')!
    const row = area.querySelector('[data-item-id="20"]')!.getBoundingClientRect()
    const { top, bottom } = area.getBoundingClientRect()
    // The places were measured before this line, so the answer is not changed by it. Later checks
    // can't pass on a scroll position left over from an earlier one: the list has to be scrolled
    // to the row again.
    area.scrollTop = 0
    return row.top >= top && row.bottom <= bottom
  })
/**
 * Forty rows are meant to be more than the list can show at once, with row 20 in the middle, away
 * from both ends.
 */
const longList = Array.from({ length: 40 }, (_, index) => hymnCue(`${index}`, `诗歌 ${index}`))

// Each round leaves the list by another button and comes back by another. In the round with the
// add view, row 5 is played before and row 20 while the list is away, so coming back has to show
// the present place and not the remembered one.
test('the list shows where the service is, whichever way one comes back to it', async () => {
  await open(longList)
  const { page } = opened
  const play = (id: string) =>
    page.evaluate(id => part.operations.start(part.state.items.find(cue => cue.id === id)!), id)
  // The key goes straight to the button, which must be enabled and in sight. A control that is
  // still held makes the call wait.
  const choose = (button: string) => page.press(`#assistant-${button}:enabled:visible`, 'Enter')
  const showVerse = () => page.evaluate(verse => part.operations.start(verse), passageCue('p', 16, '神爱世人'))
  for (const [leave, meanwhile, comeBack] of [
    ['shortcuts-view', () => {}, 'flow-view'],
    ['add', () => play('20'), 'back'],
    ['find-scripture', showVerse, 'return'],
  ] as const) {
    await play(leave === 'add' ? '5' : '20')
    await choose(leave)
    await meanwhile()
    await choose(comeBack)
    await expect.poll(() => seePlace(page), { message: comeBack }).toBe(true)
  }
  // Who fills the list goes on where it was scrolled to.
  const scroll = (top?: number) =>
    page.evaluate(top => {
      const area = document.querySelector('#assistant-viewport')!
      if (top !== undefined) area.scrollTop = top
      return area.scrollTop
    }, top)
  await scroll(200)
  await choose('add')
  await choose('back')
  await expect.poll(() => scroll()).toBe(200)
  // So does, after the service, who prepares the next one.
  await page.evaluate(() => void Object.assign(part.scene, { hasEnded: true }))
  // With the service over, both other tabs have to keep the 200 pixels, although an item was
  // played and the rounds above scrolled to it.
  for (const leave of ['shortcuts-view', 'find-scripture']) {
    await choose(leave)
    await choose('flow-view')
    await expect.poll(() => scroll(), { message: leave }).toBe(200)
  }
})

// The stored place is row 20, and nothing is played in this test before the first look. Closing
// and opening the workbench has to scroll there again, since the first look has put the list back
// to its top.
test('the workbench opens where the service is, also right after a start', async () => {
  const { page } = await openAssistant(library => storeFlow(library, longList, { cursor: '20' }))
  await expect.poll(() => seePlace(page)).toBe(true)
  await page.click('#monitor-close')
  await page.click('#workbench-toggle')
  await expect.poll(() => seePlace(page)).toBe(true)

  // A song that its room adds opens the workbench, too, and is what one looks for there.
  await page.click('#monitor-close')
  // This page holds another set of parts under the same global name, hence the cast. The room is
  // made to answer with the new song, which is then added as the room would do it.
  await page.evaluate(async song => {
    const { consoleState, addHymnToFlow } = (window as unknown as { part: typeof consoleEntry }).part
    consoleState.hymnWorkspace!.current = () => song
    await addHymnToFlow('flow')
  }, hymnCue('new', '新歌').state)
  const added = page.locator('#assistant-list .cue-row', { hasText: '新歌' })
  await expect.poll(() => added.evaluate(row => row.getBoundingClientRect().bottom <= innerHeight)).toBe(true)
})

// The search takes full-width letters for plain ones, ignores case and finds the title although
// the space stands elsewhere. With the sound filter added nothing is left, and Escape empties the
// search but keeps the filter, which leaves the one sound.
test('pinned items are found by title and kind', async () => {
  await open([], [hymnCue('s', 'Amazing Grace'), mediaCue('m', 'audio', '安静等候')] as Shortcut[])
  await press('#assistant-shortcuts-view')
  const rows = '#assistant-list li'
  await expect.poll(() => opened.page.locator(rows).count()).toBe(2)
  await press('[data-item-id="m"] .cue-select')
  await opened.page.waitForSelector('#assistant-cue-preview')
  await opened.page.fill('#assistant-search', 'ｇｒ ace')
  await expect.poll(() => opened.page.locator(rows).count()).toBe(1)
  // The previewed sound is no longer among the rows found, so its preview has to go with it.
  await opened.page.waitForSelector('#assistant-cue-preview', { state: 'hidden' })
  await press('[data-filter="audio"]')
  await opened.page.getByText('没有匹配的素材。').waitFor()
  await opened.page.press('#assistant-search', 'Escape')
  await expect.poll(() => opened.page.locator(rows).count()).toBe(1)
  await press('[data-filter="video"]')
  await opened.page.getByText('此分类暂无固定素材。').waitFor()

  // Managing shows both items again in spite of the chosen filter. Escape ends it and gives the
  // focus back to the button that began it.
  await press('#assistant-manage-shortcuts')
  await opened.page.waitForSelector('#assistant-done-shortcuts:focus')
  await expect.poll(() => opened.page.locator(rows).count()).toBe(2)
  await opened.page.keyboard.press('Escape')
  await opened.page.waitForSelector('#assistant-manage-shortcuts:focus')
})

// Nine presses are one more than the way needs: from 400 down to 40 it is 360, and with steps of
// 50 the eighth press arrives. The ninth shows that the limit holds.
test('the list keeps a height that it can be worked with, in each view that has one', async () => {
  await open([hymnCue('a', '晨光颂')], [hymnCue('s', '主祷文')] as Shortcut[])
  const height = () =>
    opened.page.locator('#assistant-viewport').evaluate(({ offsetHeight }: HTMLElement) => offsetHeight)
  await opened.page.evaluate(() => part.operations.feedback('已播放'))
  for (const [button, limit] of [
    ['#assistant-height-more', 400],
    ['#assistant-height-less', 40],
  ] as const) {
    for (let press = 0; press < 9; press++) await opened.page.click(button)
    expect(await height()).toBe(limit)
  }
  // A step of somebody else may come in the middle of a press.
  await opened.page.hover('#assistant-height-more')
  // A click comes about only if press and release meet the same element. The list changes and is
  // drawn between the two, so the button has to be kept and not replaced; one step then leads from
  // 40 to 90.
  await opened.page.mouse.down()
  await opened.page.evaluate(async () => {
    await part.operations.mutate(list => [...list, { ...list[0]!, id: 'b' }])
    part.operations.drawNow()
  })
  await opened.page.mouse.up()
  expect(await height()).toBe(90)
  for (const [view, isShown] of [
    ['shortcuts', true],
    ['scripture', false],
    ['add', false],
    ['queue', true],
  ] as const) {
    await opened.page.evaluate(view => part.operations.switchTab(view), view)
    await expect.poll(() => opened.page.isVisible('#assistant-height-more'), { message: view }).toBe(isShown)
  }
})

// A drawn value must not pull the slider from under the hand: with the focus on it, it stays at
// 0.5 while the music reports 1. When the music is gone, its open panel and its button go too, and
// the focus needs another place.
test('the panel of the background music goes with it, and the slider belongs to the hand that moves it', async () => {
  await open([])
  const play = (volume: number | undefined) =>
    opened.page.evaluate(volume => {
      const sound = { id: 'm', title: '安静等候', paused: false, ended: false, muted: false }
      part.scene.audio = volume === undefined ? undefined : { ...sound, volume }
      part.operations.drawNow()
    }, volume)
  await play(0.5)
  await press('#assistant-background-music')
  await opened.page.getByText('安静等候 · 播放中').waitFor()
  await opened.page.focus('#assistant-audio-volume')
  await play(1)
  expect(await opened.page.inputValue('#assistant-audio-volume')).toBe('0.5')
  await play(undefined)
  await opened.page.waitForSelector('#show-live:focus')
  await opened.page.waitForSelector('#assistant-background-music', { state: 'hidden' })
})

// Muted at full volume and unmuted at volume 0 are both silence, and the row, the status, the
// track line and the crossed-out button have to agree on it.
test('music that plays but is silent says so wherever it is said to play', async () => {
  const cue = mediaCue('m', 'audio', '安静等候')
  await open([cue])
  const play = (fields: object) =>
    opened.page.evaluate(
      async ([cue, fields]) => {
        part.scene.audio = {
          id: 'm',
          title: '安静等候',
          paused: false,
          ended: false,
          volume: 1,
          muted: false,
          ...fields,
        }
        // The item is started again for each case, because the status line tells of a start. The
        // sound is set before that, so the message already knows whether it can be heard.
        await part.operations.start(cue)
        part.operations.drawNow()
        const [row, status, track] = ['#assistant-list .tag', '#assistant-status', '#assistant-audio-track'].map(
          part => document.querySelector(part)!.textContent,
        )
        const isCrossedOut = document.querySelector('#assistant-background-music')!.matches('.silent')
        return [row, status, track, isCrossedOut]
      },
      [cue, fields] as const,
    )
  expect(await play({})).toEqual(['播放中', '正在后台播放，大屏保持原画面。', '安静等候 · 播放中', false])
  for (const silence of [{ muted: true }, { volume: 0 }]) {
    expect(await play(silence)).toEqual(['已静音', '正在播放 · 已静音', '安静等候 · 已静音', true])
  }
})

// A text is cut when its button's content is wider than the button. The findings of all languages
// are gathered first, so one failure lists every word that doesn't fit.
test('the buttons of the background music hold their words in every language', async () => {
  await open([])
  const cut: (string | null)[] = []
  for (const { id } of languages) {
    await opened.page.evaluate(speakInPage(id))
    // Paused and muted are switched together, so that each button is measured with both of its
    // wordings in only two rounds.
    for (const isOff of [false, true]) {
      await opened.page.evaluate(isOff => {
        part.scene.audio = { id: 'm', title: '安静等候', paused: isOff, ended: false, muted: isOff, volume: 1 }
        part.operations.drawNow()
        // The panel has to be open while it is measured: closed, its buttons have no width, and no
        // text would count as cut.
        document.querySelector<HTMLElement>('#assistant-audio')!.showPopover()
      }, isOff)
      const found = await opened.page
        .locator('#assistant-audio-actions > button')
        .evaluateAll(buttons =>
          buttons.filter(button => button.scrollWidth > button.clientWidth).map(button => button.textContent),
        )
      cut.push(...found)
    }
  }
  expect(cut).toEqual([])
})

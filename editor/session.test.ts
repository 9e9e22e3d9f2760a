/*
 * Drives a real editor page through its history: steps are made by direct model changes, dragging,
 * typing and an input method, then undone and redone, and the result is compared with what stood
 * before. Callbacks given to page.evaluate run in the browser, so they return plain data and the
 * assertions stay on the test's side. Where timing decides, performance.now is replaced in the
 * page and put back afterwards. Pages are opened anew before each test, and the last test covers
 * busy state and focus instead of steps.
 */
import { beforeEach, expect, test } from 'vitest'
import type { EditorParts } from '../testing/editor-page.ts'
import { openPages, page, shareEditor } from '../testing/shared-editor.ts'

/**
 * Exists in the browser page alone, so it can be used inside functions handed to page.evaluate and
 * nowhere else.
 */
declare const part: EditorParts

shareEditor()
beforeEach(() => openPages([{ title: '人若渴了', body: '渴，是一份邀请' }]))

test('undo and redo lead through every state, whatever was changed and in which order', async () => {
  const faults = await page.evaluate(() => {
    const { session, edit, copyRecord, newSlide } = part
    // A fixed seed makes the choices repeat, so a failure comes back on the next run. The first
    // draw is 7 * 48271 = 337897, and random(10) would give 7. Products stay far below 2^53, so
    // the remainder is exact.
    let seed = 7
    const random = (below: number) => {
      seed = (seed * 48271) % 2147483647
      return seed % below
    }
    const files = [1, 2, 3].map(number => new Blob([String(number)]))
    const object = () => ({ id: crypto.randomUUID(), kind: 'shape' as const, x: 0, y: 0, width: 9, height: 9 })
    edit(Array.from({ length: 8 }, (_, page) => ({ title: `${page}`, overlays: [object()] })))

    const slides = () => session.model!.slides
    const anyPage = () => slides()[random(slides().length)]!
    // These run inside session.change and rely on at least one page, a valid index and a first
    // overlay on whatever page they pick. New pages therefore get an object too.
    const changes: (() => void)[] = [
      () => Object.assign(session.slide()!, { title: `${random(1000)}` }),
      () => Object.assign(session.slide()!.overlays![0]!, { x: random(1000) }),
      () => {
        const slide = anyPage()
        Object.assign(slide.overlays![0]!, { y: random(1000) })
        session.touched(slide)
      },
      () => Object.assign(anyPage(), { backgroundImage: files[random(3)] }),
      () => void delete (anyPage() as { groupId?: string }).groupId,
      () => Object.assign(session, { index: random(slides().length) }),
      () =>
        void slides().splice(random(slides().length), 0, {
          ...copyRecord(newSlide()),
          overlays: [object()],
          flowPageId: crypto.randomUUID(),
        }),
      () => {
        // The last page is never removed, and the index is pulled back when it would point past
        // the end: with four pages and index 3, a removal leaves index 2.
        if (slides().length > 1) slides().splice(random(slides().length), 1)
        session.index = Math.min(session.index, slides().length - 1)
      },
      () => void slides().push(slides().shift()!),
      () => void session.model!.groups!.push({ id: crypto.randomUUID(), name: `${random(1000)}` }),
      () => session.deckFields.write({ ...session.deckFields.read(), title: `${random(1000)}` }),
    ]
    // The page index is left out, so merely going to another page does not count as a new state.
    const whole = () => {
      // JSON turns any Blob into {}, which would hide a swapped background. Its position in files
      // stands for it instead.
      const number = (file: unknown) => (file instanceof Blob ? files.indexOf(file) : file)
      const { slides, ...document } = session.model!
      return JSON.stringify([document, slides, session.deckFields.read()], (_, value) => number(value))
    }

    const states = [whole()]
    const faults: string[] = []
    const go = (steps: number, to: number) => {
      // Walks one step at a time but compares at the end of the walk, so go(-3, 6) undoes three
      // times and then expects states[6].
      for (let step = 0; step < Math.abs(steps); step += 1) session.travelHistory(steps < 0 ? -1 : 1)
      if (whole() !== states[to]) faults.push(`state ${to} of ${states.length}`)
    }
    for (let round = 0; round < 150; round += 1) {
      const change = changes[random(changes.length)]!
      session.change(() => {
        change()
        part.renderPage()
      })
      const now = whole()
      // A change may have no effect, such as deleting a groupId that is absent. The history adds
      // no step for an equal signature, so the list must not grow either.
      if (now !== states.at(-1)) states.push(now)
      // About one round in six goes on to undo and redo; the others let steps pile up.
      if (random(6)) continue
      const last = states.length - 1
      // Never goes further back than the first state: with last = 3 and a draw of 5 steps, back is
      // 3 and the walk ends at state 0.
      const back = Math.min(last, 1 + random(5))
      go(-back, last - back)
      go(back, last)
      if (random(2)) {
        go(-back, last - back)
        // Stays back and forgets the states ahead, so the next change branches off here. With 10
        // states and back = 3, the walk ends at state 6 and 7 states remain.
        states.length -= back
      }
    }
    return faults
  })
  expect(faults).toEqual([])
})

test('a step back shows the page that it changes, and leaves the others as they are', async () => {
  await openPages([{ title: '一' }, { title: '二' }, { title: '三' }])
  const found = await page.evaluate(() => {
    const { session } = part
    const [first] = session.model!.slides
    session.index = 2
    // Nothing has changed yet, so no step is added; the current one just notes page 3 as the place
    // undo should return to.
    session.captureCheckpoint()
    session.change(() => Object.assign(session.slide()!, { title: '别的' }))
    // Moves away first, so that index 2 in the result can come only from the step's own draft.
    session.index = 0
    session.travelHistory(-1)
    return { index: session.index, title: session.slide()?.title, isSame: session.model!.slides[0] === first }
  })
  expect(found).toEqual({ index: 2, title: '三', isSame: true })
})

test('one drag is one step, also when its end is never told', async () => {
  const undo = page.locator('#slide-edit-undo')
  await page.evaluate(() => {
    const slider = document.createElement('input')
    slider.id = 'test-slider'
    slider.type = 'range'
    slider.addEventListener('input', () => {
      // Both calls must record nothing while the pointer is held, or the drag would fall apart
      // into many steps.
      part.session.captureCheckpoint()
      part.session.slide()!.title = slider.value
      part.session.captureCheckpoint()
    })
    document.querySelector('#slide-inspector')!.prepend(slider)
  })
  const title = () => page.evaluate(() => part.session.slide()?.title)
  const box = (await page.locator('#test-slider').boundingBox())!
  await page.mouse.move(box.x + 10, box.y + 5)
  await page.mouse.down()
  for (let x = 10; x < 200; x += 10) await page.mouse.move(box.x + x, box.y + 5)
  // Longer than two ticks.
  await page.waitForTimeout(900)
  await page.mouse.up()
  await expect.poll(() => undo.isEnabled()).toBe(true)
  await undo.click()
  expect(await title()).toBe('人若渴了')
  // With no step left to undo, the whole drag was a single one.
  expect(await undo.isEnabled()).toBe(false)

  await page.mouse.move(box.x + 10, box.y + 5)
  await page.mouse.down()
  await page.evaluate(() => {
    // Takes the place of a release that the page never hears of. The draft must be stored while
    // the mouse button is still down.
    window.dispatchEvent(new Event('blur'))
    part.session.slide()!.title = '后来'
  })
  await expect.poll(() => page.locator('#slide-draft-state').textContent()).toBe('草稿已自动保存')
  await page.mouse.up()
  await page.locator('#test-slider').evaluate(slider => slider.remove())
})

test('a verse that is typed without a pause is one step, and what was deleted before it comes back', async () => {
  const box = { id: 'box', kind: 'text' as const, x: 200, y: 200, width: 900, height: 400, text: '' }
  await openPages([{ overlays: [{ ...box, id: 'gone', y: 700 }, box] }])
  const ids = () => page.evaluate(() => part.session.slide()!.overlays!.map(({ id, text }) => `${id}${text}`))
  await page.evaluate(() => {
    part.selectObject('gone')
    document.querySelector<HTMLElement>('#slide-editor-preview')!.focus()
  })
  await page.keyboard.press('Delete')
  await page.evaluate(() => {
    part.selectObject('box')
    part.editText()
    // A busy machine may keep one letter back for longer than a pause lasts.
    const now = performance.now.bind(performance)
    const start = now()
    // Time runs at a twentieth of its speed: a 40 ms gap counts as 2 ms, so a real delay would
    // need 20 seconds to pass for a pause.
    performance.now = () => start + (now() - start) / 20
  })
  // Longer than two ticks.
  for (let letter = 0; letter < 30; letter += 1) await page.keyboard.type('a', { delay: 40 })
  await page.keyboard.press('Control+Enter')
  await page.evaluate(() => Reflect.deleteProperty(performance, 'now'))
  expect(await ids()).toEqual([`box${'a'.repeat(30)}`])
  await page.keyboard.press('Control+z')
  expect(await ids()).toEqual(['box'])
  await page.keyboard.press('Control+z')
  // The deletion kept a step of its own, although typing followed it directly.
  expect(await ids()).toEqual(['gone', 'box'])
})

test('a step ends with a line, at a pause and after five seconds of typing, also between the words of an input method', async () => {
  const box = { id: 'box', kind: 'text' as const, x: 200, y: 200, width: 900, height: 400, text: '' }
  await openPages([{ overlays: [box] }])
  await page.evaluate(() => {
    part.selectObject('box')
    part.editText()
    // The clock stands still from here, and goOn alone moves it, so real delays cannot end a step.
    performance.now = () => 0
  })
  const keyboard = await page.context().newCDPSession(page)
  const goOn = (ms: number) =>
    page.evaluate(ms => {
      // Read before the function is replaced, since the new one returns this fixed value.
      const now = performance.now() + ms
      performance.now = () => now
    }, ms)
  async function compose(letters: string, word: string): Promise<void> {
    // Sends s, sh, shu and shui with 900 ms after each, so a word takes 3600 ms without a gap that
    // reaches the 1000 ms of a pause.
    for (const end of letters.split('').keys()) {
      const text = letters.slice(0, end + 1)
      await keyboard.send('Input.imeSetComposition', { text, selectionStart: end + 1, selectionEnd: end + 1 })
      await goOn(900)
    }
    await keyboard.send('Input.insertText', { text: word })
  }
  await page.keyboard.type('ab')
  await page.keyboard.press('Enter')
  await page.keyboard.type('cd')
  await goOn(1100)
  await page.keyboard.type('ef')
  await goOn(1100)
  // The sixth second falls into the second word.
  for (const word of ['活', '水', '江', '河']) await compose('shui', word)
  const texts: string[] = []
  for (let step = 0; step < 6; step += 1) {
    texts.push(await page.evaluate(() => part.session.slide()!.overlays![0]!.text!))
    await page.keyboard.press('Control+z')
  }
  await page.evaluate(() => Reflect.deleteProperty(performance, 'now'))
  // Composing starts at 2200 ms, so five seconds are up at 7200, inside the second word, which
  // lasts from 5800 to 9400. The step waits for that word to end, hence 活水 together and 江河 after
  // it. A line break belongs to the step it opens.
  expect(texts).toEqual(['ab\ncdef活水江河', 'ab\ncdef活水', 'ab\ncdef', 'ab\ncd', 'ab', ''])
})

test('what an input method writes is one step, however long it takes', async () => {
  const undo = page.locator('#slide-edit-undo')
  const name = page.locator('#slide-deck-title')
  await name.fill('')
  // Makes the empty name a step, which the single undo below has to reach.
  await page.evaluate(() => part.session.captureCheckpoint())
  const keyboard = await page.context().newCDPSession(page)
  for (const text of ['h', 'huo', 'huo shui']) {
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
    // Records in the middle of the word, as a tick could. None of these spellings may remain as a
    // step of its own.
    await page.evaluate(() => part.session.captureCheckpoint())
  }
  await keyboard.send('Input.insertText', { text: '活水' })
  await page.evaluate(() => part.session.captureCheckpoint())
  await undo.click()
  expect(await name.inputValue()).toBe('')
  await page.locator('#slide-edit-redo').click()
  expect(await name.inputValue()).toBe('活水')
})

test('long work rests every control, and gives the focus back however it ends', async () => {
  await page.locator('#slide-deck-title').focus()
  const during = await page.evaluate(async () => {
    const { session } = part
    let isDisabled = false
    await session
      .whileBusy(async () => {
        await new Promise(requestAnimationFrame)
        // The :disabled selector also matches a button inside a disabled fieldset, where the
        // button's own attribute would tell nothing.
        isDisabled = document.querySelector('#slide-editor-save')!.matches(':disabled')
        // A failure has to lift the busy state and return the focus just as success does.
        throw new Error('failed')
      })
      .catch(() => {})
    return isDisabled
  })
  expect(during).toBe(true)
  await expect.poll(() => page.evaluate(() => document.activeElement?.id)).toBe('slide-deck-title')

  // A command whose own button goes leaves the keys to the canvas.
  await page.evaluate(() => {
    const button = document.querySelector<HTMLElement>('#slide-format-reset')!
    button.focus()
    // The focused button vanishes during the action, so the focus cannot go back to it and falls
    // to the canvas.
    part.session.change(() => button.setAttribute('hidden', ''))
  })
  await expect.poll(() => page.evaluate(() => document.activeElement?.id)).toBe('slide-editor-preview')
  const next = page.locator('#slide-next-page')
  // The button disables itself before the click bubbles up to the panel, whose listener then finds
  // the focus lost.
  await next.evaluate(button =>
    button.addEventListener('click', () => button.setAttribute('disabled', ''), { once: true }),
  )
  await next.press('Enter')
  await expect.poll(() => page.evaluate(() => document.activeElement?.id)).toBe('slide-editor-preview')
})

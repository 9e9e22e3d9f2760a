// Steps through a list, with screens that the test plays.
import { expect, test } from 'vitest'
import type { Cue } from '../../common/flow-records.ts'
import { serviceDay } from '../../common/service-day.ts'
import type * as assistantPart from '../../testing/assistant-part.ts'
import {
  type AssistantPage,
  deckState,
  hymnCue,
  mediaCue,
  openLists,
  pageCue,
  passageCue,
  storeFlow,
} from '../../testing/flows.ts'

/**
 * Known here only as a type: the value lives in the browser page, so it can be used inside
 * functions given to `evaluate` and nowhere else.
 */
declare const part: typeof assistantPart

/**
 * The helpers below read this, so a test has to open its page before it steps or asks for the
 * stored position.
 */
let opened: AssistantPage

/**
 * Page 1 has three lines and page 2 has two, so a walk through both takes five steps.
 */
const deck = deckState(2, { revealCounts: [3, 2] })

/** Most of these tests ask only what is played and told. A page that is never drawn takes half of the time. */
const open = async (...cues: Cue[]) => {
  // Text can still be read from a page that isn't drawn, but nothing on it counts as visible. A
  // test that asks for visibility has to call `openLists` itself.
  opened = await openLists(library => storeFlow(library, cues), undefined, 'body { display: none }')
}

/** Steps, and tells what was played since the start and where the list stands. */
const step = (...directions: (1 | -1)[]) =>
  opened.page.evaluate(async directions => {
    // Each step is awaited, because one that is pressed while another is on its way would do
    // nothing.
    for (const direction of directions) await part.operations.moveFlow(direction)
    // `played` grows over the whole test and isn't emptied between calls, so later calls return
    // the earlier entries as well.
    return { played: part.scene.played, position: part.state.lastPlayed }
  }, directions)

/**
 * Reads what has been stored, whereas `step` tells the position in the page's memory. The two can
 * differ when storing fails.
 */
const storedPosition = () => {
  const { cursor } = opened.library.get('preferences', 'hanxing-assistant-run-v2:unbound') as { cursor?: string }
  return cursor
}

test('steps go line by line through a page, then on, and back to the last line', async () => {
  await open(
    pageCue(deck, 1),
    passageCue('lost', 3, '…', { missingPageAnchor: 'x' }),
    pageCue(deck, 2),
    hymnCue('a', '晨光颂'),
  )
  expect(await step(1, 1, 1, 1)).toEqual({
    played: ['第 1 页/1', '第 1 页/2', '第 1 页/3', '第 2 页/1'],
    position: 'deck-2',
  })
  // The first four entries are from the steps above. Going back from page 2 enters page 1 at its
  // last line, 3, and not at its first.
  expect((await step(-1, -1)).played.slice(4)).toEqual(['第 1 页/3', '第 1 页/2'])
  expect(await step(1, 1, 1, 1, 1)).toMatchObject({ position: 'a' })
  expect(storedPosition()).toBe('a')
})

test('the outcome of a step is told until the screens show something else, or the music has ended', async () => {
  await open(hymnCue('a', '晨光颂'), mediaCue('m', 'audio', '默祷'))
  await step(1)
  const status = opened.page.locator('#assistant-status')
  // This counts screens and not cues: both of two have confirmed. With one of them silent it would
  // begin with 1/2.
  expect(await status.textContent()).toBe('2/2')
  await opened.page.evaluate(() => void part.show({ kind: 'black' }))
  // Polled, because the text is cleared in answer to a change of the screens and not by a call
  // that could be awaited.
  await expect.poll(() => status.textContent()).toBe('')
  const sound = { id: 'm', title: '默祷', paused: false, ended: false, volume: 1, muted: false }
  // The sound has to be there before the step: `settle` picks its message by whether the audio is
  // silent, and this one is at full volume and not muted.
  await opened.page.evaluate(sound => void Object.assign(part.scene, { audio: sound }), sound)
  await step(1)
  expect(await status.textContent()).toBe('正在后台播放，大屏保持原画面。')
  await opened.page.evaluate(sound => void Object.assign(part.scene, { audio: { ...sound, ended: true } }), sound)
  await expect.poll(() => status.textContent()).toBe('')
})

test('what only interrupts leaves the position, and the way back leads before the first interruption', async () => {
  await open(pageCue(deck, 1), hymnCue('a', '晨光颂'))
  await step(1, 1)
  const result = await opened.page.evaluate(
    async ([song, passage]) => {
      const { operations, scene, state } = part
      // An insertion that could be undone is put there by hand, to see that interruptions don't
      // take the offer away.
      state.undoInsert = { id: 'a', owner: operations.ownerId() }
      await operations.start(song!)
      await operations.start(passage!)
      const next = operations.flowTarget(1)
      const { insertion } = operations.undoState(false)
      const during = { label: operations.returnLabel(), next, insertion, live: scene.live?.kind }
      await operations.goBack(true)
      return { ...during, back: scene.live, offered: state.returnState, position: state.lastPlayed }
    },
    [hymnCue('b', '阿们颂'), passageCue('c', 16, '神爱世人')],
  )
  expect(result).toMatchObject({
    label: '返回第 1 页 · 活水的江河',
    next: { id: 'deck-1', state: { step: 3 } },
    insertion: 'enabled',
    live: 'scripture',
    back: { kind: 'presentation', page: 1, step: 2 },
    position: 'deck-1',
  })
  expect(result.offered).toBeUndefined()
})

test('a way back that is barred opens the drawer, which says why', async () => {
  await open(pageCue(deck, 1))
  await step(1)
  const isOpen = await opened.page.evaluate(
    async song => {
      const { operations, scene } = part
      await operations.start(song)
      // The failure is set only now, because the song has to be shown first: without an
      // interruption that reached the screens there would be no way back to bar.
      scene.failure = '原文档已更新或移除，无法返回原画面。'
      // Closed by hand, so that only `goBack` can have opened it. It does so because the failed
      // return leaves `returnState` in place.
      scene.isWorkbenchOpen = false
      await operations.goBack(true)
      return scene.isWorkbenchOpen
    },
    hymnCue('b', '阿们颂'),
  )
  expect(isOpen).toBe(true)
  expect(await opened.page.textContent('#assistant-status')).toContain('无法返回原画面')
})

// The sound has the id of a cue in the list, so it moves the position to `m`. Being in the
// background, it leaves the way back alone, although a cue with a picture would end it.
test('a frame from elsewhere ends the way back; sound in the background does not', async () => {
  await open(hymnCue('a', '晨光颂'), mediaCue('m', 'audio', '安静等候'))
  await step(1)
  const offers = await opened.page.evaluate(
    async ([song, passage, sound]) => {
      const { operations, show, state } = part
      await operations.start(song!)
      await operations.start(sound!)
      const afterSound = state.returnState !== undefined
      // This frame carries no mark of the interruption, so `dropOvertaken` ends the way back. The
      // passage isn't in the list, and the position stays at the sound.
      show({ ...(passage as Extract<Cue, { kind: 'scripture' }>).state, kind: 'scripture' })
      return [afterSound, state.returnState !== undefined, state.lastPlayed]
    },
    [hymnCue('b', '阿们颂'), passageCue('c', 16, '神爱世人'), mediaCue('m', 'audio', '安静等候')],
  )
  expect(offers).toEqual([true, false, 'm'])
})

// The picture belongs to `a` while the position is already at the sound behind it. Were the
// position taken from the picture again, the next step would repeat the sound instead of leading
// to `b`.
test('a sound keeps its place while the picture under it is black, is enlarged or comes back after a reload', async () => {
  const [a, sound, b] = [hymnCue('a', '晨光颂'), mediaCue('m', 'audio', '默祷'), hymnCue('b', '阿们颂')]
  await open(a, sound, b, mediaCue('last', 'audio', '殿乐'), hymnCue('c', '三一颂'))
  // Black comes and goes, then the same picture is sent once more, as when its text is enlarged.
  // What the list would play next shows whether the position has moved.
  const afterBlack = () =>
    opened.page.evaluate(() => {
      const { operations, scene, show } = part
      const { live } = scene
      show({ kind: 'black', covered: live })
      show(live!)
      show(live!)
      return operations.flowTarget(1)?.title
    })
  await step(1, 1)
  expect(await afterBlack()).toBe('阿们颂')
  const live = await opened.page.evaluate(() => part.scene.live)
  await opened.page.reload()
  await opened.page.evaluate("import('/part.js').then(part => { window.part = part })")
  // The reloaded page has an empty scene, so the former picture is put back before `initialize`
  // runs. The position itself has to come from storage.
  await opened.page.evaluate(live => {
    Object.assign(part.scene, { live })
    return part.operations.initialize()
  }, live)
  expect(await afterBlack()).toBe('阿们颂')
  // Not the one behind the picture.
  await opened.page.evaluate(() => part.operations.start(part.state.items[3]!))
  // The fourth cue is a sound too and moves the position to itself, so the fifth follows. Counted
  // from the picture, which is still the first song, it would have been the second cue.
  expect(await afterBlack()).toBe('三一颂')
})

test('without its screens the list waits, and goes on from what they show again', async () => {
  // Opened without the hiding style of `open`, because this test asks what is visible.
  opened = await openLists(library => storeFlow(library, [hymnCue('a', '晨光颂'), hymnCue('b', '阿们颂')]))
  await step(1)
  // Gives 1 while the button for the next step can be pressed and 0 while it is disabled.
  const steps = () => opened.page.locator('#assistant-next:enabled').count()
  await opened.page.evaluate(async () => {
    const { operations, scene } = part
    // First a plain failure: no screen has shown the second song, so it is offered again and the
    // list is held.
    scene.failure = '投影窗口未打开，请检查屏幕连接后重试。'
    await operations.moveFlow(1)
    scene.failure = ''
  })
  expect([await opened.page.isVisible('#assistant-recovery'), await steps()]).toEqual([true, 0])
  const plug = (isOpen: boolean, lostScreens: string) =>
    opened.page.evaluate(changes => void Object.assign(part.scene, changes), { isOpen, lostScreens })
  await plug(false, '已断开：Projector')
  // With a screen lost the step is refused before anything is sent, and the position stays at the
  // first song.
  expect(await step(1)).toMatchObject({ position: 'a' })
  await opened.page.locator('#assistant-next-target', { hasText: '已断开：Projector' }).waitFor()
  expect(await steps()).toBe(0)
  await plug(true, '')
  // Nobody has pressed a button here. A retry that no screen has confirmed is dropped by
  // `forgetUnshown` when the screens change, and that frees the list.
  await opened.page.waitForSelector('#assistant-recovery', { state: 'hidden' })
  expect(await step(1)).toMatchObject({ position: 'b' })
})

test('a screen that does not answer holds the list until the operator goes on without it', async () => {
  await open(hymnCue('a', '晨光颂'), hymnCue('b', '阿们颂'), hymnCue('c', '三一颂'))
  const result = await opened.page.evaluate(async () => {
    const { operations, scene, state } = part
    const host = document.querySelector<HTMLElement>('#assistant-recovery')!
    // Draws at once, so that the text read belongs to the present state and not to the last
    // drawing.
    const box = () => {
      operations.drawNow()
      return host.hidden ? '' : host.textContent
    }
    scene.silent = [2]
    await operations.moveFlow(1)
    // One screen of two has the song, which is not enough to store the position: it is still
    // undefined, and the drawer has opened to say why.
    const held = [box(), state.lastPlayed, scene.isWorkbenchOpen]
    // Pressed while the list is held, this plays nothing: the first song appears only once in
    // `played`.
    await operations.moveFlow(1)
    // The first button retries, the second goes on without the silent screen.
    const [, proceed] = [...host.querySelectorAll('button')].slice(0, 2)
    proceed!.click()
    // A click returns no promise to await, so the state is watched until `goOn` has finished.
    while (state.retryOutput || state.playing) await new Promise(resolve => setTimeout(resolve, 5))
    await operations.moveFlow(1)
    const without = [box(), state.lastPlayed]
    // It answers again, and counts again.
    scene.silent = []
    // In the moment between, the screen had the frame, and `updateWaived` took it off the waived
    // ones. Silent again, it holds the third song, so the position stays at `b`.
    scene.silent = [2]
    await operations.moveFlow(1)
    const again = [box() !== '', state.lastPlayed]
    // Late, but after all.
    scene.silent = []
    // The late answer alone moves the position to `c`. Nothing is sent again, as the three entries
    // in `played` show.
    return { held, without, again, late: [box(), state.lastPlayed], played: scene.played }
  })
  expect(result).toEqual({
    held: ['晨光颂 · 1/2 · 未确认屏幕：屏幕 2重试本项仍然继续', undefined, true],
    without: ['', 'b'],
    again: [true, 'b'],
    late: ['', 'c'],
    played: ['晨光颂', '阿们颂', '三一颂'],
  })
})

// Starting a cue normally clears the offered retry. A background sound does so only when it is the
// very cue that failed, so the last step here still plays nothing.
test('music that is played meanwhile frees no list that a screen holds', async () => {
  await open(hymnCue('a', '晨光颂'), hymnCue('b', '阿们颂'))
  const played = await opened.page.evaluate(
    async sound => {
      const { operations, scene } = part
      scene.silent = [2]
      await operations.moveFlow(1)
      await operations.start(sound)
      await operations.moveFlow(1)
      return scene.played
    },
    mediaCue('m', 'audio', '安静等候'),
  )
  expect(played).toEqual(['晨光颂', '安静等候'])
})

test('an item that can not be shown is passed over, and the screens keep their picture', async () => {
  await open(hymnCue('a', '晨光颂'), mediaCue('m', 'audio', '安静等候'), hymnCue('c', '三一颂'))
  const result = await opened.page.evaluate(async () => {
    const { operations, scene, state } = part
    await operations.moveFlow(1)
    // This strikes a sound of the list. Although it would have run in the background, it holds the
    // list like a picture, so that the operator learns of it.
    scene.failure = '找不到音频文件，请重新导入。'
    await operations.moveFlow(1)
    scene.failure = ''
    operations.drawNow()
    // The second button again, but with another name than after a partial delivery, since here
    // there is no screen to go on without.
    const [, skip] = document.querySelectorAll<HTMLElement>('#assistant-recovery button')
    const name = skip!.textContent
    skip!.click()
    while (state.retryOutput || state.playing) await new Promise(resolve => setTimeout(resolve, 5))
    return [name, scene.live?.title, state.lastPlayed, operations.flowTarget(1)?.title]
  })
  // Skipping stores `m` as the position although it was not played. That is what makes the third
  // cue the next one, while the first song stays on the screens.
  expect(result).toEqual(['跳过本项', '晨光颂', 'm', '三一颂'])
})

test('a step that is pressed while something is on its way does nothing', async () => {
  await open(hymnCue('a', '晨光颂'), hymnCue('b', '阿们颂'), hymnCue('c', '三一颂'))
  await step(1, 1)
  const played = await opened.page.evaluate(async () => {
    const { operations, scene, state } = part
    scene.isBusy = true
    for (const direction of [-1, 1, 1] as const) operations.pressStep(direction)
    // Counted while the screens are busy, then compared with the list after they are free. A step
    // that was merely put off would show up in the second value.
    const before = scene.played.length
    scene.isBusy = false
    while (state.playing) await new Promise(resolve => setTimeout(resolve, 5))
    return [before, scene.played]
  })
  expect(played).toEqual([2, ['晨光颂', '阿们颂']])
})

// Without `revealCounts` each page here is a single step, so one press leads from page to page.
test('a speaker who presses while a step is on its way goes on from its page, and takes off no film', async () => {
  const pages = deckState(2)
  await open(pageCue(pages, 1), pageCue(pages, 2), mediaCue('m', 'video', '宣教短片'), hymnCue('a', '晨光颂'))
  await step(1)
  const played = await opened.page.evaluate(async pages => {
    const { operations, scene, state } = part
    state.usingSavedFlow = true
    const pressDuringStep = async () => {
      const stepped = operations.moveFlow(1)
      // Pressed before the step to page 2 has ended. It has to wait and then go on from page 2 to
      // the film, not send page 2 a second time.
      operations.advanceDocument(pages, 1, { fromOutput: true })
      await stepped
      // The press isn't awaited by anyone, so it gets a moment to begin before the test waits for
      // the controls to be free.
      await new Promise(resolve => setTimeout(resolve, 50))
      await operations.controlsFree()
      // Takes the entries out and leaves the list empty. The first result therefore still holds
      // page 1 from the step before.
      return scene.played.splice(0)
    }
    const afterPage = await pressDuringStep()
    // Back to page 2, so that the second round steps onto the film. There the speaker's press
    // comes from a page that the film has replaced, and must not lead on to the song.
    await operations.moveFlow(-1)
    scene.played = []
    return [afterPage, await pressDuringStep()]
  }, pages)
  expect(played).toEqual([['第 1 页/1', '第 2 页/1', '宣教短片'], ['宣教短片']])
})

test('a step that some screens lack is held up no longer once black has followed it', async () => {
  await open(hymnCue('a', '晨光颂'), hymnCue('b', '阿们颂'))
  await step(1)
  const outcome = await opened.page.evaluate(async () => {
    const { operations, scene, state } = part
    const answer = Promise.withResolvers<void>()
    // Screen 2 stays silent, and the delivery ends only when `answer` is resolved, which lets the
    // test choose the moment.
    Object.assign(scene, { silent: [2], lastAnswer: answer.promise })
    const stepped = operations.moveFlow(1)
    answer.resolve()
    // Set only now, since `start` refuses while the screens are busy. Resolving a promise runs
    // nothing at once, so `settle` finds the screens busy, as if black were being sent, and offers
    // no retry.
    scene.isBusy = true
    await stepped
    return [state.retryOutput, scene.isWorkbenchOpen, state.lastPlayed]
  })
  // The second song was not confirmed everywhere, so the position stays at `a`, but nothing is
  // held and the drawer stays closed.
  expect(outcome).toEqual([undefined, false, 'a'])
})

test('a verse sent by hand between two lines of a page loses neither', async () => {
  await open(pageCue(deck, 1), hymnCue('a', '晨光颂'))
  await step(1, 1)
  const targets = await opened.page.evaluate(
    ({ state }) => {
      part.show({ ...state, kind: 'scripture' })
      return ([1, -1] as const).map(direction => part.operations.flowTarget(direction))
    },
    passageCue('p', 16, '神爱世人'),
  )
  expect(targets).toMatchObject([3, 2].map(step => ({ id: 'deck-1', state: { step } })))
})

test('a screen that answers while the list is being changed moves the position all the same', async () => {
  await open(hymnCue('a', '晨光颂'), hymnCue('b', '阿们颂'))
  const position = await opened.page.evaluate(async () => {
    const { operations, scene, state } = part
    scene.silent = [2]
    await operations.moveFlow(1)
    // Not awaited yet: the screen has to answer while the change is being saved. `follow` puts the
    // position off until then, and runs again because `saving` is part of `occasion`.
    const change = operations.mutate(list => list.toReversed())
    scene.silent = []
    await change
    // The late confirmation stores the position in a run of its own, which may outlast the change.
    while (state.playing) await new Promise(resolve => setTimeout(resolve, 5))
    return state.lastPlayed
  })
  expect([position, storedPosition()]).toEqual(['a', 'a'])
})

test('a failure is told with a retry that keeps the mark and the way back of the first attempt', async () => {
  await open(hymnCue('a', '晨光颂'))
  await step(1)
  const result = await opened.page.evaluate(
    async song => {
      const { operations, scene, state } = part
      scene.failure = '找不到媒体文件。'
      const isPlayed = await operations.start(song)
      // Kept aside, because the next `start` clears `state.retryOutput`. Passed back in, it
      // supplies the same interruption mark and the same original frame.
      const attempt = state.retryOutput!
      scene.failure = ''
      await operations.start(attempt.item, attempt)
      return {
        isPlayed,
        message: attempt.message,
        isSame: attempt.interruption === scene.live?.assistantInterruption,
        original: state.returnState?.original.title,
        retry: state.retryOutput,
      }
    },
    hymnCue('b', '阿们颂'),
  )
  // `toEqual` disregards undefined properties, so leaving out `retry` here asserts that no retry
  // is offered any more.
  expect(result).toEqual({ isPlayed: false, message: '找不到媒体文件。', isSame: true, original: '晨光颂' })
})

test('of a song that stands twice the one that was played keeps the position when the screens change', async () => {
  await open(
    hymnCue('a', '晨光颂'),
    passageCue('p', 16, '神爱世人'),
    hymnCue('b', '晨光颂', [], { state: hymnCue('a', '晨光颂').state }),
  )
  const positions = await opened.page.evaluate(async cursorDay => {
    const { operations, show, scene, state } = part
    // Three steps lead over `a` and `p` to `b`, which has the same state as `a`. Content alone
    // can't tell the two apart from here on.
    for (let count = 0; count < 3; count++) await operations.moveFlow(1)
    const song = scene.live!
    show(song)
    const zoomed = [state.lastPlayed, [...operations.liveCues()]]
    show({ ...(state.items[1] as Extract<Cue, { kind: 'scripture' }>).state, kind: 'scripture' })
    const passage = state.lastPlayed
    await new Promise(resolve => setTimeout(resolve, 50))
    // The song comes back after the passage at `p`, and must be taken for `b` and not for `a`,
    // which lies before it.
    show(song)
    const { owner, items: liveQueue, lastPlayed } = state
    // The same list is set once more with the cursor it had. Only `b` may count as live
    // afterwards, although `a` matches the screens as well.
    operations.setFlow(owner, { liveQueue, cursor: lastPlayed, cursorDay })
    return [zoomed, passage, lastPlayed, [...operations.liveCues()]]
  }, serviceDay())
  expect(positions).toEqual([['b', ['b']], 'p', 'b', ['b']])
})

test('what stands twice and is sent by hand when it is due goes on with the service, else it takes the list back', async () => {
  const verse = passageCue('opening', 16, '神爱世人')
  await open(verse, hymnCue('a', '晨光颂'), hymnCue('b', '阿们颂'), { ...verse, id: 'closing' }, hymnCue('c', '三一颂'))
  await step(1, 1)
  const positions = await opened.page.evaluate(async verse => {
    const { operations, show, state } = part
    const send = () => {
      show({ ...verse.state, kind: 'scripture' })
      return state.lastPlayed
    }
    // The position is at `a` and `b` would be next, so the verse isn't due: it takes the list back
    // to `opening`.
    const early = send()
    for (let count = 0; count < 2; count++) await operations.moveFlow(1)
    // Two steps have led over `a` to `b`. Now `closing` is next, and the same verse goes on to it.
    return [early, send()]
  }, verse)
  expect(positions).toEqual(['opening', 'closing'])
})

test('a song that is taken out of the list while it is sung does not lead on to where it stands again', async () => {
  const song = hymnCue('a', '晨光颂')
  await open(song, hymnCue('b', '阿们颂'), { ...song, id: 'again' }, hymnCue('c', '三一颂'))
  await step(1)
  const next = await opened.page.evaluate(async () => {
    const { operations, show, scene, state } = part
    // The song stays on the screens after its cue has gone. `followFrame` remembers the removed
    // cue and doesn't move to `again`, from where the next song would be the last one.
    await operations.removeCue(state.items[0]!, 0)
    // The operator enlarges its words.
    show(scene.live!)
    return operations.flowTarget(1)?.title
  })
  expect(next).toBe('阿们颂')
})

test('a position that can not be stored still moves, so that the next step is another one', async () => {
  await open(hymnCue('a', '晨光颂'), hymnCue('b', '阿们颂'))
  // Only the requests with a batch are refused, as by a full disk; the others still reach the
  // library.
  await opened.page.route('**/storage**', route =>
    route.request().postData()?.includes('"batch"')
      ? route.fulfill({ status: 507, json: { error: '磁盘已满。', name: 'QuotaExceededError' } })
      : route.fallback(),
  )
  // If the position waited for the storage, the second step would play the first song again.
  expect(await step(1, 1)).toEqual({ played: ['晨光颂', '阿们颂'], position: 'b' })
  // A position that could not be stored is no failed delivery: a retry offered for it would hold
  // the list.
  expect(await opened.page.evaluate(() => part.state.retryOutput)).toBeUndefined()
})

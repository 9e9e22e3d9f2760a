/*
 * Runs the projection windows against a fake host and checks, for many orders of plugging,
 * minimising, crashing and loading, which display holds a picture, which window sounds and what
 * the status record says. openOutputs builds a fresh host and manager for a test. The test then
 * changes the connected displays or acts on a fake window, and reads the result from
 * projectionState and from the fake windows. Because windows open, load and move asynchronously, a
 * test has to wait for a turn, an event or a poll before it checks the outcome. Where holdLoads is
 * set, pages stay loading until finishLoad is called, so the states in between can be checked too.
 */
import { once } from 'node:events'
import { expect, onTestFinished, test, vi } from 'vitest'
import { nextTurn, openFakeHost, pretendPlatform } from '../testing/fake-host.ts'
import { fakeDisplay } from '../testing/fake-shell.ts'
import { createProjectionWindows } from './projection-windows.ts'
import type { Display } from './shell/api.ts'

/**
 * The last argument is the left edge of the display. The edges must differ, because the helper
 * below finds a window by comparing its x with that of the display.
 */
const booth = fakeDisplay(1, 'Booth', 0)
const left = fakeDisplay(2, 'Left', 1920)
const right = fakeDisplay(3, 'Right', 3840)
const stage = fakeDisplay(4, 'Stage', 5760)

/**
 * Hooks displayChanged to the fake screen here, since createProjectionWindows does not subscribe
 * in its own body. With no saved selection and no roles, the displays are chosen automatically
 * until a test saves a choice.
 */
function openOutputs(displays: Display[] = [booth, left, right, stage]) {
  const opened = openFakeHost(displays)
  const outputs = createProjectionWindows(opened.host, { selection: null, roles: {} })
  const { fake } = opened
  fake.screen.on('display-metrics-changed', outputs.displayChanged)
  return {
    ...opened,
    outputs,
    /** The living output window on a display. */
    on: (display: Display) => fake.windows.find(window => !window.destroyed && window.bounds.x === display.bounds.x)!,
    status: () => outputs.projectionState().status,
    // Takes the full list of displays that are connected from now on, not a difference: a display
    // that is left out has been unplugged. The turn that follows lets the windows opened by the
    // change get ahead before the test checks them.
    plug(...connected: Display[]) {
      fake.connect(connected)
      return nextTurn()
    },
  }
}

test('without a selection the first display beside the console gets the window', async () => {
  const { outputs, on, consoleWindow } = openOutputs([booth, left])
  await outputs.showProjection()
  expect(on(left).covers(left)).toBe(true)
  expect(on(left)).toMatchObject({ focused: false, page: { muted: false } })

  // Moving the console onto Left changes the target to display 1 at once, because targets are
  // worked out on each call. The picture stays on 2 until the next showProjection closes the
  // windows that are no longer targets.
  consoleWindow.setBounds({ x: left.bounds.x + 10 })
  expect(outputs.projectionState()).toMatchObject({ targetIds: [1], visible: [{ id: 2 }] })
  await outputs.showProjection()
  expect(outputs.projectionState().visible).toMatchObject([{ id: 1 }])
})

test('on the only display the output covers the console and takes the focus', async () => {
  const { outputs, on } = openOutputs([booth])
  await outputs.showProjection()
  expect(on(booth)).toMatchObject({ visible: true, focused: true, fullScreen: true })
})

test('only the first audience target plays sound, also after a recovery', async () => {
  const { outputs, on } = openOutputs()
  // The ids come in reverse, yet the targets are reported as 2, 3, 4. Display 2 is a stage window
  // and can't sound, so 3 is the first audience window and 4 stays muted.
  await outputs.saveSelection([4, 3, 2], { 2: 'stage' })
  await outputs.showProjection()
  expect(outputs.projectionState().targetIds).toEqual([2, 3, 4])
  // While the new window of 3 loads, the sound may pass to 4, which is loaded. It has to return to
  // 3 afterwards, and recovering 4 must not draw it away again.
  await outputs.recoverProjectionScreen(3)
  await outputs.recoverProjectionScreen(4)
  expect([left, right, stage].map(display => on(display).page.muted)).toEqual([true, false, true])
  // Without an audience window there is nothing to choose, so chooseSound mutes them all instead
  // of falling back to another role.
  await outputs.saveSelection([2, 3], { 2: 'stage', 3: 'broadcast' })
  expect([left, right].map(display => on(display).page.muted)).toEqual([true, true])
})

test('a changed role opens a new window with the new role and another receipt id', async () => {
  const { outputs, on } = openOutputs()
  await outputs.saveSelection([2, 3], {})
  await outputs.showProjection()
  const [oldLeft, oldRight] = [on(left), on(right)]
  // Only the role of 2 differs from that of its open window, so showProjection reopens that one
  // and keeps the window of 3. The same object on Right shows that its picture was not
  // interrupted.
  expect(await outputs.saveSelection([2, 3], { 2: 'stage' })).toBe(true)
  expect(on(right)).toBe(oldRight)
  expect(oldLeft.destroyed).toBe(true)
  const address = new URL(on(left).page.url)
  expect(address.search).toBe('?role=stage')
  expect(address.hash.slice(1)).toBe(outputs.projectionState().visible.find(({ id }) => id === 2)?.receiptId)
  expect(on(left).page.url).not.toContain(oldLeft.page.url.split('#')[1])
})

test('a page is drawn in time, also while another window covers it', async () => {
  const { outputs, on } = openOutputs()
  await outputs.showProjection()
  expect(on(left).options.webPreferences).toMatchObject({ backgroundThrottling: false })
})

test.each(['linux', 'win32', 'darwin'] as const)(
  'on %s Escape or a minimise in one window puts all away, a restore brings all back',
  async platform => {
    pretendPlatform(platform)
    const { host, outputs, on, status } = openOutputs()
    const value = '{"mode":"transparent"}'
    host.library.commit([{ space: 'preferences', key: 'hanxing-broadcast-background-v1', type: 'put', value }])
    await outputs.saveSelection([2, 3], { 3: 'broadcast' })
    await outputs.showProjection()
    const areAway = () => [on(left), on(right)].map(window => window.minimized && !window.fullScreen)
    const areCovered = () => [left, right].map(display => on(display).covers(display))
    // An ordinary key must reach the page. Escape is held back from it and puts the windows away
    // instead.
    expect(on(right).page.prevented('before-input-event', {}, { type: 'keyDown', key: 'a' })).toBe(false)
    expect(on(right).page.prevented('before-input-event', {}, { type: 'keyDown', key: 'Escape' })).toBe(true)
    // The status changes with the order, before the windows have moved. Leaving full screen and
    // minimising can take longer, which is why the windows themselves are polled.
    expect(status()).toBe('minimized')
    await expect.poll(areAway).toEqual([true, true])

    on(left).restore()
    await expect.poll(areCovered).toEqual([true, true])
    expect(outputs.projectionState()).toMatchObject({ status: 'visible', visible: [{ id: 2 }, { id: 3 }] })

    on(left).minimize()
    await expect.poll(() => on(right).minimized).toBe(true)
    on(left).restore()
    await expect.poll(areCovered).toEqual([true, true])
  },
)

test('on a Mac the last order holds, also when it comes while the windows still move', async () => {
  pretendPlatform('darwin')
  const { outputs, on, status } = openOutputs([booth, left])
  await outputs.showProjection()
  // The second order comes before the first has finished. The restore event is awaited first,
  // since checking the window any earlier could see it halfway.
  outputs.minimizeProjection()
  await outputs.showProjection()
  await once(on(left), 'restore')
  expect(on(left).covers(left)).toBe(true)

  outputs.minimizeProjection()
  await once(on(left), 'minimize')
  // Now the other way round: the restore is still under way when the minimise is ordered. Both
  // events have to arrive in this sequence, and the window must end minimised.
  await outputs.showProjection()
  outputs.minimizeProjection()
  await once(on(left), 'restore')
  await once(on(left), 'minimize')
  expect(status()).toBe('minimized')
})

test.each(['before', 'after'] as const)(
  'the screens that Windows 11 minimises %s it tells of a changed display come back, and no other goes',
  async moment => {
    pretendPlatform('win32')
    const { fake, outputs, on } = openOutputs([booth, left, right])
    await outputs.saveSelection([2, 3], {})
    await outputs.showProjection()
    const smaller = { ...left, bounds: { ...left.bounds, width: 1280, height: 720 } }
    // Left first shrinks to 1280 × 720, then goes, then returns at full size. It keeps its x
    // throughout, so it can be found by place, and the expected number of pictures is 2, 1 and 2.
    // The optional call is needed because a returning display has no window at first.
    for (const connected of [[smaller, right], [right], [left, right]]) {
      fake.connect([booth, ...connected], moment)
      await expect.poll(() => connected.map(display => on(display)?.covers(display))).not.toContain(false)
      expect(outputs.projectionState().visible).toHaveLength(connected.length)
    }
  },
)

test('a screen that is minimised by mistake, or by Windows 11 seconds after a cable has gone, takes no other away', async () => {
  pretendPlatform('win32')
  // The clock must be faked before the windows are made, because displayChanged notes the time
  // with Date.now and the test moves that same clock forward. The real timers come back even if
  // the test fails.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const { fake, outputs, on, status } = openOutputs([booth, left, right, stage])
  await outputs.saveSelection([2, 3, 4], {})
  await outputs.showProjection()
  const areCovered = () => [left, right].every(display => on(display).covers(display))
  // A minimise that is undone straight away must not be passed on to the other windows. Two
  // seconds go by so that a delayed reaction would show.
  on(left).minimize()
  on(left).restore()
  await vi.advanceTimersByTimeAsync(2000)
  expect(areCovered()).toBe(true)

  // The minimise 4 seconds after the cable has gone is undone, and Right stays as it was. The next
  // one comes 6 seconds after the change and counts as the operator's wish, so all windows are put
  // away.
  fake.connect([booth, left, right])
  await vi.advanceTimersByTimeAsync(4000)
  on(left).minimize()
  await vi.advanceTimersByTimeAsync(2000)
  expect(areCovered()).toBe(true)
  on(left).minimize()
  await vi.advanceTimersByTimeAsync(2000)
  expect(status()).toBe('minimized')
})

test('whoever minimises the picture in front of the console gets the console, whatever the displays do', async () => {
  pretendPlatform('win32')
  const { fake, outputs, on, status } = openOutputs([booth])
  await outputs.showProjection()
  // The order matters: the minimise comes before the display change, so it is a wish to see the
  // console. The change that follows must not bring the picture back over it.
  on(booth).minimize()
  fake.connect([{ ...booth, scaleFactor: 2 }])
  await expect.poll(status).toBe('minimized')
  expect(on(booth).minimized).toBe(true)
})

test('on Windows the keyboard stays with the console when the screens come back, unless one covers it', async () => {
  pretendPlatform('win32')
  const { outputs, consoleWindow } = openOutputs([booth, left])
  // With only 2 selected the console is uncovered, so tookKeyboard hands the focus back to it.
  // With 1 and 2 selected a window covers the console, and focusing it would bring it in front of
  // the picture.
  for (const [ids, isTyping] of [
    [[2], true],
    [[1, 2], false],
  ] as const) {
    await outputs.saveSelection(ids, {})
    await outputs.showProjection()
    outputs.minimizeProjection()
    consoleWindow.focus()
    await outputs.showProjection()
    expect(consoleWindow.focused).toBe(isTyping)
  }
})

test('on Windows a transparent window covers its display once', async () => {
  pretendPlatform('win32')
  const { host, outputs, on } = openOutputs([booth, left])
  const value = '{"mode":"transparent"}'
  host.library.commit([{ space: 'preferences', key: 'hanxing-broadcast-background-v1', type: 'put', value }])
  await outputs.saveSelection([2], { 2: 'broadcast' })
  // Not awaited yet: showProjection opens its windows before its first await, so the window
  // already exists and the listener is in place before the show is complete. The extra turn at the
  // end catches a second, late entry into full screen.
  const shown = outputs.showProjection()
  const covered = vi.fn()
  on(left).on('enter-full-screen', covered)
  await shown
  await nextTurn()
  expect(covered).toHaveBeenCalledOnce()
})

test('an unplugged display loses only its window, its sound goes to the next, and both come back with it', async () => {
  const { fake, plug, outputs, on } = openOutputs([booth, left, right])
  const muted = () => [left, right].map(display => on(display).page.muted)
  await outputs.saveSelection([2, 3], {})
  await outputs.showProjection()
  await plug(booth, right)
  expect(outputs.projectionState()).toMatchObject({ targetIds: [3], visible: [{ id: 3 }] })
  expect(on(right).page.muted).toBe(false)
  fake.holdLoads = true
  // Left comes first in display order but is still loading, so Right keeps the sound: muted is
  // true for Left and false for Right. Once Left has loaded, the two swap.
  await plug(booth, left, right)
  // Until its page is there, nobody would hear anything.
  expect(muted()).toEqual([true, false])
  on(left).finishLoad()
  await nextTurn()
  // The order is that of the outputs map: the entry of 2 was deleted when the display went and
  // added again behind 3. It says nothing about which window sounds.
  expect(outputs.projectionState().visible).toMatchObject([{ id: 3 }, { id: 2 }])
  expect(muted()).toEqual([false, true])
})

test('only a display that went away with its picture gets one when it is there', async () => {
  const { plug, outputs, status } = openOutputs([booth, left])
  await outputs.showProjection()
  // Both ways of putting away must clear the list of unplugged displays, even though no window is
  // left when they are called. Otherwise 2 would still be on it and would get a picture on its
  // return.
  for (const putAway of [outputs.minimizeProjection, outputs.closeAll]) {
    await outputs.showProjection()
    await plug(booth)
    putAway()
    await plug(booth, left)
    expect(status()).toBe('closed')
  }
  // Display 3 is neither connected nor saved, so this choice is refused and the automatic one
  // stays. Hence Right gets nothing when it appears later: it had no picture to lose, and the
  // console isn't covered.
  await outputs.saveSelection([2, 3], {}).catch(() => {})
  await outputs.showProjection()
  await plug(booth, left, right)
  expect(outputs.projectionState().visible).toMatchObject([{ id: 2 }])
})

test('a loose cable brings back no picture that was put away', async () => {
  const { plug, outputs, status } = openOutputs([booth, left])
  await outputs.showProjection()
  // Minimising first means that the window is no longer wanted when the cable goes, so
  // displayChanged doesn't note its display for a return.
  outputs.minimizeProjection()
  await plug(booth)
  await plug(booth, left)
  expect(status()).toBe('closed')
})

test('a display that comes back under another number is known by its name', async () => {
  const { plug, outputs } = openOutputs([booth, left])
  await outputs.showProjection()
  await plug(booth)
  // The list of unplugged displays holds 2, and the update reports that 2 has become 9. That entry
  // has to be renumbered before the new display is looked up in it.
  await plug(booth, { ...left, id: 9 })
  expect(outputs.projectionState().visible).toMatchObject([{ id: 9 }])
})

test('a chosen display keeps its place and its role under another number, when its name is clear', async () => {
  const { plug, outputs } = openOutputs([booth, left, right])
  await outputs.saveSelection([2, 3], { 3: 'stage' })
  await outputs.showProjection()
  await plug(booth, left)
  await plug(booth, left, { ...right, id: 9 })
  expect(outputs.projectionState()).toMatchObject({
    selection: [{ id: 2 }, { id: 9 }],
    roles: { 9: 'stage' },
    visible: [{ id: 2 }, { id: 9 }],
  })
  // Two of one name have gone: notes for the speaker must not come before the congregation.
  const twin = { ...left, id: 5, bounds: { ...left.bounds, x: 5760 } }
  await plug(booth, left, twin)
  await outputs.saveSelection([2, 5], { 5: 'stage' })
  // Displays 2 and 5 share the name Left and differ in role. When a Left returns as 7 it could be
  // either, so it becomes no target at all instead of taking a guessed role.
  await plug(booth)
  await plug(booth, { ...left, id: 7 })
  expect(outputs.projectionState().targetIds).toEqual([])
})

test('of two displays of one model each gets its picture back, in whatever order and under whatever number', async () => {
  const { plug, outputs, host } = openOutputs()
  const twin = { ...right, label: left.label }
  await plug(booth, left, twin)
  await outputs.saveSelection([2, 3], { 3: 'stage' })
  await outputs.showProjection()
  const shown = () => {
    const { visible, selection, roles } = outputs.projectionState()
    return [visible.map(({ id }) => id), selection?.map(({ id }) => id), roles]
  }
  await plug(booth)
  await plug(booth, left)
  await plug(booth, left, twin)
  expect(shown()).toEqual([[2, 3], [2, 3], { 3: 'stage' }])
  await plug(booth)
  await plug(booth, { ...twin, id: 8 })
  // It could be either, and speaker notes must not come before the congregation.
  expect(shown()).toEqual([[], [2, 3], { 3: 'stage' }])
  // With both present the places decide: 9 stands where 2 stood, and 8 stands where 3 stood and
  // takes its stage role. Matching by order or by rising number would swap them, since 8 is listed
  // first and is the lower number.
  await plug(booth, { ...twin, id: 8 }, { ...left, id: 9 })
  expect(shown()).toEqual([[8, 9], [9, 8], { 8: 'stage' }])
  // The new numbers must also reach the library, or the next start would load a choice that names
  // 2 and 3.
  expect(host.library.get('preferences', 'projection-displays')).toMatchObject([{ id: 9 }, { id: 8 }])
  expect(host.library.get('preferences', 'projection-display-roles')).toEqual({ 8: 'stage' })
})

test('a chosen display that was away at the start gets its picture beside the others, and no other display does', async () => {
  const { host, fake } = openFakeHost([booth, left])
  const selection = [
    { id: 2, name: 'Left（1920 × 1080）' },
    { id: 3, name: 'Right（1920 × 1080）' },
  ]
  const outputs = createProjectionWindows(host, { selection, roles: { 3: 'broadcast' } })
  await outputs.showProjection()
  // Stage isn't in the selection, so its arrival triggers a show that gives it no window. Right is
  // selected as 3 and returns as 9, and its role moves with it. The displays are set and
  // displayChanged is called by hand, because openOutputs made no subscription here.
  for (const display of [stage, { ...right, id: 9 }]) {
    fake.displays = [...fake.displays, display]
    outputs.displayChanged()
    await nextTurn()
  }
  expect(outputs.projectionState()).toMatchObject({ visible: [{ id: 2 }, { id: 9 }], roles: { 9: 'broadcast' } })
})

test('the display that the operator shows in place of an unplugged one keeps the picture', async () => {
  const { plug, outputs } = openOutputs([booth, left, right])
  await outputs.showProjection()
  await plug(booth, right)
  // This show has a target other than the console's display, which clears the list of unplugged
  // displays. Left therefore finds nothing to claim when it returns.
  await outputs.showProjection()
  await plug(booth, left, right)
  expect(outputs.projectionState().visible).toMatchObject([{ id: 3 }])
})

test("the picture goes back to its display from the operator's own, whether it still covers the console or not", async () => {
  const { plug, outputs, on } = openOutputs([booth, left])
  await outputs.showProjection()
  // After Left has gone, the picture stands on the console's display. Showing it there, and even
  // minimising it, must keep 2 on the list of unplugged displays, so that the picture moves back
  // and the window on Booth closes.
  for (const uncover of [() => {}, () => on(booth).minimize()]) {
    await plug(booth)
    await outputs.showProjection()
    expect(outputs.projectionState().visible).toMatchObject([{ id: 1 }])
    uncover()
    await plug(booth, left)
    expect(outputs.projectionState().visible).toMatchObject([{ id: 2 }])
    expect(on(booth)).toBeUndefined()
  }
})

test('a projector that is plugged in late takes the picture off the console, a new display for the operator does not', async () => {
  const { plug, outputs } = openOutputs([booth])
  await outputs.showProjection()
  // Left is listed first and has to count as the primary display, which is taken for the
  // operator's own. Listed second, as in the later call, it counts as a projector and gets the
  // picture.
  await plug(left, booth)
  expect(outputs.projectionState().visible).toMatchObject([{ id: 1 }])
  await plug(booth)
  await plug(booth, left)
  expect(outputs.projectionState().visible).toMatchObject([{ id: 2 }])
  // Who has put it away gets it back by hand.
  await plug(booth)
  // Left has just gone with its picture and is on the list of unplugged displays. closeAll clears
  // that list, so what follows tests only the minimised window in front of the console.
  outputs.closeAll()
  await outputs.showProjection()
  outputs.minimizeProjection()
  await plug(booth, left)
  expect(outputs.projectionState().status).toBe('minimized')
})

test('whoever shows the output while a projector is plugged in waits for its window', async () => {
  const { fake, outputs, on, plug, status } = openOutputs([booth])
  fake.holdLoads = true
  // The status is read at the very moment the show resolves. The arrival of Left closes the window
  // on Booth that this call was waiting for, so it must go on to wait for the new one; otherwise
  // the status would be opening.
  const shown = outputs.showProjection().then(status)
  await plug(booth, left)
  on(left).finishLoad()
  expect(await shown).toBe('visible')
})

test('the saved name of a missing display stays, whatever else is saved', async () => {
  const { plug, outputs } = openOutputs([booth, left, right])
  await outputs.saveSelection([2, 3], {})
  await plug(booth, right)
  // Display 2 is away but was saved before, so the choice is accepted, and its name comes from the
  // earlier save. Undefined roles leave the roles as they are.
  await outputs.saveSelection([2], undefined)
  expect(outputs.projectionState()).toMatchObject({
    status: 'closed',
    selection: [{ id: 2, name: 'Left（1920 × 1080）' }],
    targetIds: [],
  })
})

test('a page that has crashed is replaced at once, but not over and over', async () => {
  const { fake, outputs, on } = openOutputs([booth, left])
  await outputs.showProjection()
  const living = () => fake.windows.filter(({ destroyed, bounds }) => !destroyed && bounds.x === left.bounds.x)
  const crashed = on(left)
  crashed.page.emit('render-process-gone')
  await expect.poll(living).not.toContain(crashed)
  expect(outputs.projectionState().visible).toMatchObject([{ id: 2 }])
  const [second] = living()
  // The second crash comes within the 10,000 ms of crashPauseMs, so replaceCrashed does nothing
  // and the same window stays for the operator to see.
  second!.page.emit('render-process-gone')
  await nextTurn()
  expect(living()).toEqual([second])
})

test('a page that crashes while it is put away is replaced there, and shows the next push', async () => {
  const { outputs, on } = openOutputs([booth, left])
  await outputs.showProjection()
  outputs.minimizeProjection()
  const crashed = on(left)
  crashed.page.emit('render-process-gone')
  // The replacement is opened and then minimised at once, because the crashed window was not
  // wanted. It loads hidden and is ready for the next show.
  await expect.poll(() => crashed.destroyed).toBe(true)
  expect(on(left)).toMatchObject({ visible: false })
  expect(outputs.projectionState()).toMatchObject({ status: 'minimized', visible: [] })
  await outputs.showProjection()
  expect(on(left).covers(left)).toBe(true)
})

test('a page that has crashed covers the desktop until the new one has loaded', async () => {
  const { fake, outputs, on } = openOutputs([booth, left])
  await outputs.showProjection()
  const crashed = on(left)
  fake.holdLoads = true
  crashed.page.emit('render-process-gone')
  await nextTurn()
  expect(crashed.covers(left)).toBe(true)
  // The newest window is taken from the end of the list, since looking by place would find the
  // crashed one, which still stands on the same display.
  fake.windows.at(-1)!.finishLoad()
  await expect.poll(() => crashed.destroyed).toBe(true)
  expect(on(left).covers(left)).toBe(true)
})

test('a page that has crashed can be put away before the new one has loaded', async () => {
  const { fake, outputs, on } = openOutputs([booth, left])
  await outputs.showProjection()
  const crashed = on(left)
  fake.holdLoads = true
  crashed.page.emit('render-process-gone')
  // The outputs map already holds the replacement, but the crashed window is the one on the screen
  // and must still obey.
  crashed.minimize()
  expect(crashed.minimized).toBe(true)
})

test('a page that fails to load closes its window and fails the show', async () => {
  const { fake, outputs, on, status, host } = openOutputs()
  await outputs.saveSelection([2, 3], {})
  fake.holdLoads = true
  const show = outputs.showProjection()
  // A window appears as soon as its own page is there and doesn't wait for the others. The status
  // stays opening while any wanted window still loads.
  on(right).finishLoad()
  await nextTurn()
  expect(on(right).visible).toBe(true)
  expect(status()).toBe('opening')
  on(left).finishLoad(new Error('no page'))
  await expect(show).rejects.toThrow('no page')
  expect(outputs.projectionState()).toMatchObject({ status: 'visible', visible: [{ id: 3 }] })

  // A saved choice stands even when its windows can't open.
  const saving = outputs.saveSelection([2], { 2: 'stage' })
  // The choice is stored before the windows open, so a failed load makes saveSelection answer
  // false instead of rejecting, and the new role remains in the library.
  on(left).finishLoad(new Error('no page'))
  expect(await saving).toBe(false)
  expect(host.library.get('preferences', 'projection-display-roles')).toEqual({ 2: 'stage' })
})

test('whoever waits for a window that is replaced while loading is answered, and the new window stays', async () => {
  const { fake, outputs, on } = openOutputs([booth, left])
  fake.holdLoads = true
  const show = outputs.showProjection()
  const replaced = on(left)
  const recovery = outputs.recoverProjectionScreen(2)
  // The show has to settle when its window is replaced, although neither page has loaded yet. The
  // late failure of the old page must then leave the new window alone.
  await show
  replaced.finishLoad(new Error('gone'))
  await nextTurn()
  on(left).finishLoad()
  await recovery
  expect(outputs.projectionState().visible).toHaveLength(1)
})

test('a window minimised while it loads stays hidden', async () => {
  const { fake, outputs, on, status } = openOutputs([booth, left])
  fake.holdLoads = true
  const show = outputs.showProjection()
  // The order to minimise comes before the page is there. Finishing the load must not reveal the
  // window, and the show still resolves without an error.
  outputs.minimizeProjection()
  on(left).finishLoad()
  await show
  expect(on(left).visible).toBe(false)
  expect(status()).toBe('minimized')
})

test('a changed broadcast background rebuilds only the broadcast window, as visible as it was', async () => {
  const { host, outputs, on } = openOutputs()
  const setBackground = (value: string) => {
    host.library.commit([{ space: 'preferences', key: 'hanxing-broadcast-background-v1', type: 'put', value }])
    outputs.refreshBroadcastWindows()
    return nextTurn()
  }
  await outputs.saveSelection([2, 3], { 3: 'broadcast' })
  await outputs.showProjection()
  const audience = on(left)
  expect(on(right).options).toMatchObject({ transparent: false, resizable: true, backgroundColor: '#000000' })
  await setBackground('{"mode":"transparent"}')
  expect(on(left)).toBe(audience)
  expect(on(right)).toMatchObject({
    visible: true,
    options: { transparent: true, resizable: false, hasShadow: false, backgroundColor: '#00000000' },
    page: { muted: true },
  })
  outputs.minimizeProjection()
  // The stored value is cut off and can't be parsed. It counts as an opaque background, so the
  // window is rebuilt without transparency, and it stays hidden because it was put away before.
  await setBackground('{"mode":')
  expect(on(right)).toMatchObject({ visible: false, options: { transparent: false } })
})

test('bad choices are refused and change nothing', async () => {
  const { host, outputs } = openOutputs()
  await outputs.saveSelection([3], { 3: 'stage' })
  const before = outputs.projectionState()
  // Refused are an empty list, a duplicate, an unknown number, a number given as text, a missing
  // value and something that is no list.
  for (const ids of [[], [3, 3], [9], ['3'], undefined, 3]) {
    await expect(outputs.saveSelection(ids, undefined)).rejects.toThrow('请选择可用或之前保存的屏幕')
  }
  // The null selection is valid by itself, so these cases also show that a bad role stops the
  // whole choice: the selection of 3 must not be cleared along the way.
  for (const roles of [null, ['stage'], { 9: 'stage' }, { 3: 'choir' }]) {
    await expect(outputs.saveSelection(null, roles)).rejects.toThrow('无效的屏幕用途。')
  }
  expect(outputs.projectionState()).toEqual(before)
  expect(host.library.get('preferences', 'projection-displays')).toEqual(before.selection)
  await outputs.saveSelection(null, undefined)
  expect(outputs.projectionState()).toMatchObject({ selection: null, roles: { 3: 'stage' } })
})

test('displays are told apart by their place when they share a name and their pixels', () => {
  // The bounds are in scaled units: 1280 × 1.5 is 1920 and 720 × 1.5 is 1080. Both TVs thus get
  // the same name and size, and only then is the position added to tell them apart.
  const enlarged = { scaleFactor: 1.5, bounds: { x: 1920, y: 0, width: 1280, height: 720 } }
  const twins = [
    fakeDisplay(1, ' ', 0, { internal: true }),
    fakeDisplay(2, 'TV', 1920, enlarged),
    fakeDisplay(3, 'TV', 3840),
  ]
  const { outputs } = openOutputs(twins)
  expect(outputs.projectionState().displays).toMatchObject([
    { name: '内建屏幕（1920 × 1080）', console: true, primary: true, number: 1 },
    { name: 'TV（1920 × 1080） · 位置 1920, 0', console: false, primary: false, width: 1280 },
    { name: 'TV（1920 × 1080） · 位置 3840, 0', number: 3 },
  ])
})

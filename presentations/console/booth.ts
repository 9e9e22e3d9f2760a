// The slide booth: the pages of one document, the chosen one large, and the button that sends it to the screens.

import { samePage, sameRevision } from '../../common/deck-records.ts'
import type { LiveSlide } from '../../common/frames/live-state.ts'
import type { PresentationFrame, SlideMediaState } from '../../common/frames/presentation.ts'
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { change } from '../../common/signals.ts'
import { storage } from '../../common/storage.ts'
import { $ } from '../../common/ui-actions.ts'
import { nextPresentationStep } from '../../slides/sermon-outline.ts'
import type { Area, Booth, PickOptions } from './area.ts'
import { setupFinder } from './booth/finder.ts'
import { setupGrid } from './booth/grid.ts'
import { setupBoothKeys } from './booth/keys.ts'
import { setupLabels } from './booth/labels.ts'
import { setupMoreMenu } from './booth/more-menu.ts'
import { createBoothMedia } from './booth/page-media.ts'
import { setupBoothPreview } from './booth/preview.ts'
import { setupRanges } from './booth/ranges.ts'
import { createSending, reportInBooth } from './booth/sending.ts'
import { createShown } from './booth/shown.ts'
import { setupViewOptions } from './booth/view-options.ts'
import { samePlace } from './selection.ts'

/**
 * Wires the booth's parts around two pieces of shared state: the frame that `selection` holds, and
 * the `opened` record with the document and its outline. Choices made in the grid, the finder or
 * the arrows end in `pick`, which changes the selection and leaves the screens alone; sending goes
 * through `sendSelected`. `open` waits for the library and the outline before `show` puts them in
 * place, and `close` raises `version` so that a late `open` gives up. The callbacks name parts
 * that are created further down, so they may run only once the setup has got that far.
 */
export function createBooth(area: Area): Booth {
  const { options, selection } = area
  const { screens } = options
  const booth = $('#presentation-booth')
  const sendButton = $('#booth-send')
  const shown = createShown(area)
  const { open: opened, chosen } = shown

  /** Counts openings and closings, so that what began under an earlier one shows nothing any more. */
  let version = 0
  /** The page at which the running session has found the booth. */
  let scene: PresentationFrame | undefined

  const isOpen = () => opened.isOpen
  const openPanel = () => booth.querySelector<HTMLElement>('.command-popover:popover-open')

  function pick(page: number, { focus, scope }: PickOptions = {}): void {
    const state = selection.current()
    if (!state) return
    // These come before `scope` and can be overridden by it: from page 2 at step 3, `pick(5)`
    // gives page 5 at step 1, while a scope with step 4 keeps step 4. `page` is written last and
    // wins over the page in `scope`.
    const beginning = { step: 1, showPosition: undefined, activeAnimationTriggers: undefined }
    selection.select({ ...state, ...beginning, ...scope, page })
    if (focus) grid.focus()
  }

  /** Plays, pauses or seeks on the screens, unless another frame has taken the place. */
  function controlMedia({ frameId }: LiveSlide, media: SlideMediaState): void {
    const sent = screens.sent()
    if (sent?.kind === 'presentation' && sent.frameId === frameId) screens.publish({ ...sent, ...media })
  }

  const sendsOnDoubleClick = setupViewOptions()
  setupMoreMenu()
  const ranges = setupRanges(shown, area, pick)
  const grid = setupGrid(shown, ranges.pages, {
    pick(page) {
      if (chosen()) pick(page)
    },
    send(page) {
      if (!sendsOnDoubleClick() || !chosen()) return
      // The clicks that precede a double click have normally picked the page. If the choice is
      // elsewhere it must be moved first, because the button sends what is chosen and knows
      // nothing of `page`.
      if (chosen()?.page !== page) pick(page)
      sendButton.click()
    },
  })
  setupLabels(shown, grid.focus)
  const media = createBoothMedia({
    selected: chosen,
    page: () => shown.outlineOf(chosen()?.page),
    // Undefined unless the screens show the chosen page, so the media part gets no output that
    // belongs to another page.
    output: () => (samePage(shown.live(), chosen()) ? shown.live() : undefined),
    control: controlMedia,
    report: message => reportInBooth(message, 'error'),
  })
  const preview = setupBoothPreview(shown, {
    advance: () => $('#booth-next').click(),
    follow(flowPageId) {
      // A missing outline and an unknown id both give -1, which becomes 0 and picks nothing; index
      // 2 becomes page 3.
      const page = (opened.outline?.slides.findIndex(slide => slide.flowPageId === flowPageId) ?? -1) + 1
      if (page) pick(page)
    },
    trigger(id) {
      const state = selection.current()
      if (!state) return
      const activeAnimationTriggers = [...(state.activeAnimationTriggers ?? []), id]
      // The whole state goes along as scope, since `pick` would otherwise fall back to step 1 and
      // drop the triggers collected so far.
      pick(state.page, { scope: { ...state, activeAnimationTriggers } })
    },
    playMedia: () => void media.toggle(),
    failed: () => reportInBooth(t('预览读取失败'), 'error'),
  })
  const sending = createSending({
    liveFrame: () => screens.shown()?.frameId,
    isComplete: options.outputComplete,
  })
  const emptyFinder = setupFinder({
    titles: () => opened.outline?.slides.map(({ title }) => title) ?? [],
    pages: () => chosen()?.pages ?? 0,
    found: page => pick(page, { focus: true }),
  })

  async function open({ requireActive = false, isAutomatic = false } = {}): Promise<void> {
    const wasActive = options.isActive()
    await area.library.open()
    const state = selection.current()
    if (!state || area.library.isEditing()) return
    // Taken only after the library has opened, so the latest call to get this far wins. An earlier
    // one finds another number after its own wait and stops without drawing or reporting.
    const own = ++version
    try {
      const outline = state.revision ? await storage.presentationOutline(state.deckId, state.revision) : null
      if (own !== version || !sameRevision(selection.current(), state)) return
      if ((requireActive || wasActive) && !options.isActive()) return
      const wasOpen = isOpen()
      // Read again instead of using `state`: another page of the same revision may have been
      // picked while the outline loaded.
      show(selection.current()!, outline ?? undefined)
      options.onOpenDocument(selection.current()!, isAutomatic)
      // Not the button that sends: another Enter would send the page again.
      if (!wasOpen) $('#booth-title').focus({ preventScroll: true })
    } catch (error) {
      if (own !== version) return
      // An open booth without a chosen page would have nothing to show after the failure, so it is
      // left before the message appears in the library.
      if (isOpen() && !chosen()) leave()
      area.library.report(interfaceErrorMessage(error, '无法打开播控'))
    }
  }

  function show(page: PresentationFrame, outline: typeof opened.outline): void {
    // Only the first page shown during a session is kept; later ones don't replace it until
    // `resetScene`.
    if (options.sessionActive()) scene ??= page
    const isOther = !sameRevision(opened.document, page)
    const wasOpen = isOpen()
    change(opened, { isOpen: true, ...(isOther && { document: page, outline }) })
    // A range that lacks the page would hide the chosen thumbnail, so the ranges start over then,
    // as they do for another document.
    if (isOther || !ranges.pages().includes(page.page)) ranges.reset()
    booth.hidden = false
    document.body.classList.add('ppt-operation')
    if (!wasOpen) options.onBoothVisibility(true)
    sending.clear()
    emptyFinder()
    reportInBooth('')
    if (options.hasFlowUpdate(page)) {
      sending.hint(t('本场流程有较早的版本，点击「更新待播页」核对。'), () => !options.hasFlowUpdate(page))
    }
    area.library.opened(page.deckId)
  }

  function close(): void {
    // Raised even when the booth is closed, because an `open` may still be loading and would
    // otherwise bring it up afterwards.
    version++
    area.library.forgetReturn()
    if (!isOpen()) return
    opened.isOpen = false
    openPanel()?.hidePopover()
    media.release()
    preview.release()
    booth.hidden = true
    document.body.classList.remove('ppt-operation')
    grid.clear()
    options.onBoothVisibility(false)
  }

  function leave(): void {
    close()
    area.library.focus()
  }

  function step(direction: 1 | -1, focus = false): void {
    const next = nextPresentationStep(selection.current(), direction)
    if (next) pick(next.page, { scope: next, focus })
  }

  function sendSelected(): void {
    const state = chosen()
    if (!state) return
    const mediaIndex = media.index()
    // A waiting next line goes first. Otherwise the chosen page is sent, with a media index only
    // when that isn't 0: index 2 is added to the frame, index 0 leaves it as it is.
    const page = shown.nextLine() ?? (mediaIndex ? { ...state, mediaIndex } : state)
    void sending.send(() => options.sendLive(page))
  }

  // The document may also come from outside, from the recent list for instance or with a picture that returns.
  selection.follow(({ state, previous }) => {
    if (!isOpen()) return
    // What `sending` holds belongs to the place it was made for. After that, no selection closes
    // the booth, a page of the open document only has to be within the range, and anything else
    // loads its document anew.
    if (!samePlace(previous, state)) sending.clear()
    if (!state) close()
    else if (chosen()) ranges.include(state.page)
    else void open({ isAutomatic: true })
  })

  $('#booth-exit').addEventListener('click', leave)
  $('#booth-edit').addEventListener('click', () => void area.library.edit(false, { fromBooth: true }))
  $('#booth-edit-page').addEventListener('click', () => {
    void area.library.edit(false, { fromBooth: true, editCurrentPage: true })
  })
  sendButton.addEventListener('click', sendSelected)
  $('#booth-prev').addEventListener('click', () => step(-1))
  $('#booth-next').addEventListener('click', () => step(1))
  $('#booth-locate-live').addEventListener('click', () => {
    const live = shown.live()
    // The live frame is the scope, so its step comes along and not just its page number.
    if (live) pick(live.page, { scope: live, focus: true })
  })
  setupBoothKeys({
    isOpen,
    isCovered: () => openPanel() !== null,
    leave() {
      close()
      $('#presentation-broadcast').focus()
    },
    clearSearch: emptyFinder,
    step(direction) {
      const state = selection.current()
      // A custom show has an order of its own, which the playback assistant doesn't know.
      if (!state || (!state.showPages && options.advanceDocument(state, direction))) return
      step(direction, true)
    },
    send: () => sendButton.click(),
  })

  return {
    open,
    close,
    isOpen,
    pick,
    followLiveProgress(previous, current) {
      // Follows only while the selection still stands where the screens were before; whoever has
      // moved on to look at another page stays there.
      if (!samePlace(selection.current(), previous)) return
      if (isOpen()) pick(current.page, { scope: current })
      else selection.select(current)
    },
    // Undefined means not known, as for a document other than the open one; it doesn't mean that
    // the page has no media.
    pageHasMedia: state => (sameRevision(opened.document, state) ? shown.outlineOf(state.page)?.hasMedia : undefined),
    scene: () => scene,
    resetScene() {
      scene = undefined
    },
  }
}

// The slide booth: the pages of one document, the chosen one large, and the button that sends it to the screens.

import { samePage, sameRevision } from '../../common/deck-records.ts'
import type { LiveSlide } from '../../common/frames/live-state.ts'
import type { PresentationState, SlideMediaState } from '../../common/frames/presentation.ts'
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { drawn } from '../../common/signals.ts'
import { storage } from '../../common/storage.ts'
import type { PresentationOutline } from '../../common/storage-types.ts'
import {
  $,
  actionIcon,
  button,
  element,
  moveInList,
  writeHidden,
  writeIcon,
  writeText,
} from '../../common/ui-actions.ts'
import { nextPresentationStep, presentationStep } from '../../slides/sermon-outline.ts'
import type { Area, Booth, PickOptions } from './area.ts'
import { setupFinder } from './booth/finder.ts'
import { createGrid } from './booth/grid.ts'
import { setupBoothKeys } from './booth/keys.ts'
import { type CustomShow, customShows, type PageGroup, pageGroups } from './booth/outline.ts'
import { createBoothMedia } from './booth/page-media.ts'
import { createSending, reportInBooth } from './booth/sending.ts'
import { createBoothStage } from './booth/stage.ts'
import { setupViewOptions } from './booth/view-options.ts'
import { samePlace } from './selection.ts'

const countPages = (count: number): string => t(count === 1 ? '共 1 页' : '共 {0} 页', [count])
const updateHint = () => t('本场流程有较早的版本，点击「更新待播页」核对。')

export function createBooth(area: Area): Booth {
  const { options, selection } = area
  const { screens } = options
  const booth = $('#presentation-booth')
  const groupNavigation = $('#booth-groups')
  const groupFilter = $<HTMLSelectElement>('#booth-group-filter')
  const showChoice = $<HTMLSelectElement>('#booth-show')
  const sendButton = $('#booth-send')
  const previousButton = $<HTMLButtonElement>('#booth-prev')
  const nextButton = $<HTMLButtonElement>('#booth-next')

  let outline: PresentationOutline | undefined
  /** The document that the outline is of. */
  let opened: PresentationState | undefined
  let groups: PageGroup[] = []
  let filter: string | undefined
  let shows: CustomShow[] = []
  /** Counts openings and closings, so that what began under an earlier one shows nothing any more. */
  let version = 0
  /** The page that the running session showed last. */
  let scene: PresentationState | undefined
  let endFollowing = () => {}

  const isOpen = () => !booth.hidden
  /** While another document is being read, the thumbnails are still those of the one before. */
  const showsChosen = () => sameRevision(opened, selection.current())
  const pageOutline = (state = selection.current()) => (state ? outline?.slides[state.page - 1] : undefined)

  /** What is on the screens, while it is a page of the selected document. */
  function livePage(): LiveSlide | undefined {
    const shown = screens.shown()
    return shown?.kind === 'presentation' && sameRevision(shown, selection.current()) ? shown : undefined
  }

  /** Plays, pauses or seeks on the screens, unless another frame has taken the place. */
  function controlMedia({ frameId }: LiveSlide, media: SlideMediaState): void {
    const sent = screens.sent()
    if (sent?.kind === 'presentation' && sent.frameId === frameId) screens.publish({ ...sent, ...media })
  }

  /** The next line of the page on the screens, while that page and line are the chosen ones. */
  function nextLine(): LiveSlide | undefined {
    const live = livePage()
    if (!live || !samePlace(live, selection.current())) return undefined
    const { step, count } = presentationStep(live)
    return step < count ? { ...live, step: step + 1 } : undefined
  }

  const grid = createGrid({
    pick(page) {
      if (showsChosen()) pick(page)
    },
    send(page) {
      if (!view.sendsOnDoubleClick() || !showsChosen()) return
      if (selection.current()?.page !== page) pick(page)
      sendButton.click()
    },
    titleOf: page => outline?.slides[page - 1]?.title ?? '',
    isHidden: page => outline?.slides[page - 1]?.hiddenInShow === true,
  })
  const media = createBoothMedia({
    selected: selection.current,
    page: pageOutline,
    output: () => (samePage(livePage(), selection.current()) ? livePage() : undefined),
    control: controlMedia,
    report: message => reportInBooth(message, 'error'),
  })
  const stage = createBoothStage({
    isCurrent: state => selection.current() === state,
    canAdvance(state) {
      const { step, count } = presentationStep(state)
      return step < count
    },
    advance: () => nextButton.click(),
    follow(flowPageId) {
      const page = (outline?.slides.findIndex(slide => slide.flowPageId === flowPageId) ?? -1) + 1
      if (page) pick(page)
    },
    trigger(id) {
      const state = selection.current()
      if (!state) return
      const activeAnimationTriggers = [...(state.activeAnimationTriggers ?? []), id]
      pick(state.page, { scope: { ...state, activeAnimationTriggers } })
    },
    playMedia: () => void media.toggle(),
    failed: () => reportInBooth(t('预览读取失败'), 'error'),
  })
  const sending = createSending({
    confirmed(state, prior) {
      const live = livePage()
      if (prior && live && samePlace(live, state)) followLiveProgress(prior, live)
      if (options.sessionActive()) scene = state
    },
    liveFrame: () => screens.shown()?.frameId,
    isComplete: options.outputComplete,
    ended: drawLive,
  })
  const view = setupViewOptions()
  const emptyFinder = setupFinder({
    titles: () => outline?.slides.map(({ title }) => title) ?? [],
    pages: () => selection.current()?.pages ?? 0,
    found: page => pick(page, { focus: true }),
  })

  function drawGroups(): void {
    const pages = selection.current()?.pages ?? 0
    const hasGroups = groups.length > 1
    writeHidden(groupNavigation, !hasGroups)
    writeHidden($('#booth-group-field'), !hasGroups)
    const entries = [{ id: '', name: t('全部页面'), count: pages }].concat(
      groups.map(({ id, name, pages }) => ({ id, name, count: pages.length })),
    )
    groupNavigation.replaceChildren(
      ...entries.map(({ id, name, count }) => {
        const entry = button('', () => chooseGroup(id), 'row booth-group')
        entry.ariaPressed = String(id === (filter ?? ''))
        const label = element('span', 'row-text booth-group-name', name)
        label.title = name
        entry.append(label, element('span', 'booth-group-count', String(count)))
        return entry
      }),
    )
    groupFilter.replaceChildren(
      ...entries.map(({ id, name, count }) => new Option(`${name} · ${countPages(count)}`, id)),
    )
    groupFilter.value = filter ?? ''
  }

  function drawGrid(): void {
    const state = selection.current()
    if (!state) return
    const all = Array.from({ length: state.pages }, (_, index) => index + 1)
    grid.draw(groups.find(({ id }) => id === filter)?.pages ?? all, state)
    grid.markSelected(state.page)
    grid.markLive(livePage()?.page)
  }

  function chooseGroup(id: string): void {
    const next = id || undefined
    if (next === filter) return
    filter = next
    const hadFocus = groupNavigation.contains(document.activeElement)
    drawGroups()
    drawGrid()
    if (hadFocus) groupNavigation.querySelector<HTMLElement>('[aria-pressed="true"]')?.focus({ preventScroll: true })
    const pages = groups.find(group => group.id === filter)?.pages
    const selected = selection.current()?.page ?? 0
    if (pages && !pages.includes(selected)) pick(pages[0]!)
    else grid.reveal()
  }

  /** The chosen page is always among the shown ones. */
  function showGroupOf(page: number): void {
    if (!filter || groups.find(({ id }) => id === filter)?.pages.includes(page)) return
    filter = groups.find(({ pages }) => pages.includes(page))?.id
    drawGroups()
    drawGrid()
  }

  function drawShows(): void {
    const state = selection.current()
    shows = customShows(outline, state?.hiddenPages)
    showChoice.replaceChildren(new Option(t('全部幻灯片'), ''), ...shows.map(({ id, name }) => new Option(name, id)))
    showChoice.value = shows.some(({ id }) => id === state?.showId) ? state!.showId! : ''
    writeHidden($('#booth-show-field'), !shows.length)
  }

  function targetText(state: PresentationState): string {
    const { step, count } = presentationStep(state)
    const steps = count > 1 ? t('第 {0} / {1} 步', [step, count]) : ''
    return [t('第 {0} 页', [state.page]), pageOutline(state)?.title, steps].filter(Boolean).join(' · ')
  }

  function nameStep(step: HTMLButtonElement, isEnabled: boolean, label: string): void {
    const hadFocus = document.activeElement === step
    step.disabled = !isEnabled
    step.ariaLabel = step.title = label
    // Whoever pages on with Enter must not send the last page.
    if (hadFocus && !isEnabled) grid.reveal(true)
  }

  function drawSelection(): void {
    const state = selection.current()
    if (!isOpen() || !state) return
    grid.markSelected(state.page)
    const { step, count } = presentationStep(state)
    nameStep(previousButton, Boolean(nextPresentationStep(state, -1)), t(step > 1 ? '预览上一步' : '预览上一页'))
    nameStep(nextButton, Boolean(nextPresentationStep(state, 1)), t(step < count ? '预览下一步' : '预览下一页'))
    const target = targetText(state)
    const line = $('#booth-selected-page')
    line.textContent = line.title = target
    const warnings = pageOutline(state)?.conversionWarnings?.map(warning => t(warning)) ?? []
    writeText($('#booth-page-warning'), warnings.join(' '))
    writeHidden($('#booth-page-warning'), !warnings.length)
    media.draw()
    drawLive()
    void stage.draw(state, target)
  }

  function drawSendButton(state: PresentationState): void {
    const { step, count } = presentationStep(state)
    const next = nextLine()
    const page = count > 1 && step > 1 ? t('上屏第 {0} 步', [step]) : t('上屏第 {0} 页', [state.page])
    const label = next ? t('显示下一项') : page
    if (sendButton.textContent !== label) {
      sendButton.textContent = label
      actionIcon(sendButton, 'send')
    }
    sendButton.title = next ? label : `${t('上屏')} · ${targetText(state)}`
  }

  /** What depends on the screens. */
  function drawLive(): void {
    const state = selection.current()
    if (!isOpen() || !state) return
    sending.follow()
    const shown = livePage()
    grid.markLive(shown?.page)
    const locate = $<HTMLButtonElement>('#booth-locate-live')
    locate.disabled = !shown
    const isOnAir = shown !== undefined && samePlace(shown, state)
    const tone = isOnAir ? 'live' : 'ready'
    const pill = $('#booth-preview-state')
    writeText(pill, isOnAir ? t('正在上屏') : t('待上屏'))
    pill.dataset.state = tone
    pill.dataset.live = String(isOnAir)
    $('#booth-preview-frame').dataset.state = tone
    booth.toggleAttribute('data-live', isOnAir && !nextLine())
    writeIcon($('#booth-preview-icon'), 'screen')
    drawSendButton(state)
    media.refresh()
  }

  /** The button that it names goes when the list is up to date. */
  function dropUpdateHint(): void {
    const state = selection.current()
    const isShown = isOpen() && $('#booth-feedback').textContent === updateHint()
    if (isShown && state && !options.hasFlowUpdate(state)) reportInBooth('')
  }

  function pick(page: number, { focus, scope }: PickOptions = {}): void {
    const state = selection.current()
    if (!state) return
    sending.clear()
    const beginning = { step: 1, showPosition: undefined, activeAnimationTriggers: undefined }
    selection.select({ ...state, ...beginning, ...scope, page })
    grid.reveal(focus)
  }

  function followLiveProgress(previous: PresentationState, current: PresentationState): void {
    if (!current || !samePlace(selection.current(), previous)) return
    if (!isOpen()) {
      selection.select(current)
      return
    }
    pick(current.page, { scope: current })
  }

  async function open({ requireActive = false } = {}): Promise<void> {
    const wasActive = options.isActive()
    await area.library.open()
    const state = selection.current()
    if (!state || area.library.isEditing()) return
    const own = ++version
    try {
      const read = state.revision ? await storage.presentationOutline(state.deckId, state.revision) : null
      if (own !== version || !sameRevision(selection.current(), state)) return
      if ((requireActive || wasActive) && !options.isActive()) return
      outline = read ?? undefined
    } catch (error) {
      if (own !== version) return
      if (isOpen() && !showsChosen()) leave()
      area.library.report(interfaceErrorMessage(error, '无法打开播控'))
      return
    }
    const selected = selection.current()!
    if (options.sessionActive()) scene ??= selected
    if (!sameRevision(opened, selected)) filter = undefined
    opened = selected
    const wasHidden = booth.hidden
    booth.hidden = false
    document.body.classList.add('ppt-operation')
    if (wasHidden) options.onBoothVisibility(true)
    const title = $('#booth-title')
    title.textContent = title.title = selected.title
    groups = pageGroups(outline, selected.pages)
    if (groups.length < 2 || !groups.find(({ id }) => id === filter)?.pages.includes(selected.page)) filter = undefined
    drawShows()
    sending.clear()
    writeText($('#booth-page-count'), countPages(selected.pages))
    emptyFinder()
    reportInBooth(options.hasFlowUpdate(selected) ? updateHint() : '')
    drawGroups()
    drawGrid()
    drawSelection()
    endFollowing()
    endFollowing = drawn(() => {
      dropUpdateHint()
      drawLive()
    })
    options.onOpenDocument(selected)
    grid.reveal()
    if (wasHidden) title.focus({ preventScroll: true })
  }

  function close(): void {
    version++
    area.library.forgetReturn()
    if (booth.hidden) return
    endFollowing()
    view.close()
    media.release()
    stage.release()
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
    const state = selection.current()
    if (!state || !showsChosen()) return
    const next = nextLine()
    const mediaIndex = media.index()
    const sent = next ?? (mediaIndex ? { ...state, mediaIndex } : state)
    void sending.send(sent, () => options.sendLive(sent), next && state)
  }

  // The document may also be chosen from outside, from the recent list for instance.
  selection.follow(({ state, previous, isOtherDocument }) => {
    if (!isOpen()) return
    if (!samePlace(previous, state)) sending.clear()
    if (!state) close()
    else if (isOtherDocument || !sameRevision(opened, state)) void open()
    else {
      showGroupOf(state.page)
      const isOffered = shows.some(({ id }) => id === state.showId)
      showChoice.value = isOffered ? state.showId! : ''
      drawSelection()
      grid.reveal()
    }
  })

  $('#booth-exit').addEventListener('click', leave)
  $('#booth-edit').addEventListener('click', () => void area.library.edit(false, { fromBooth: true }))
  $('#booth-edit-page').addEventListener('click', () => {
    void area.library.edit(false, { fromBooth: true, editCurrentPage: true })
  })
  sendButton.addEventListener('click', sendSelected)
  previousButton.addEventListener('click', () => step(-1))
  nextButton.addEventListener('click', () => step(1))
  $('#booth-locate-live').addEventListener('click', () => {
    const live = livePage()
    if (live) pick(live.page, { scope: live, focus: true })
  })
  groupFilter.addEventListener('change', () => chooseGroup(groupFilter.value))
  groupNavigation.addEventListener('keydown', event => {
    moveInList(event, [...groupNavigation.querySelectorAll('button')])
  })
  showChoice.addEventListener('change', () => {
    const state = selection.current()
    const show = shows.find(({ id }) => id === showChoice.value)
    if (!state) return
    if (show) {
      const { id, pages, position } = show
      pick(pages[position]!, { scope: { showId: id, showPages: pages, showPosition: position } })
    } else pick(state.page, { scope: { showId: undefined, showPages: undefined } })
  })
  setupBoothKeys({
    isOpen,
    isCovered: view.isOpen,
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
    followLiveProgress,
    pageHasMedia: state => (sameRevision(opened, state) ? outline?.slides[state.page - 1]?.hasMedia : undefined),
    scene: () => scene,
    resetScene() {
      scene = undefined
    },
  }
}

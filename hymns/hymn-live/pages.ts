// The screens of the song: choosing one, stepping from one to the next, and the marks of what is shown where.
import type { HymnFrame } from '../../common/frames/hymn.ts'
import { t } from '../../common/i18n.ts'
import { drawNow, drawn } from '../../common/signals.ts'
import { $, answerKey, button, rescueFocus, writeHidden, writeText } from '../../common/ui-actions.ts'
import type { HymnLiveOptions } from '../hymn-live.ts'
import { type LyricPage, lyricPages, lyricSections, selectedLyricPage } from '../lyrics.ts'
import type { Draft } from './draft.ts'

/**
 * Clicks and keys set the screen in the draft, and drawControls then brings buttons, marks and
 * labels in line with it. Two states are kept apart: the previewed screen, read from the draft,
 * and the live one, read from the screens when they show the same song. A step moves the preview,
 * and also sends it if the preview was live before. Choices made during a delivery are dropped. A
 * whole number in lyricPage means separate screens; without one the song stands as one continuous
 * text.
 */
const isSplit = (song: HymnFrame | undefined): boolean => Number.isInteger(song?.lyricPage)

/**
 * Position alone is not enough: with two lines to a screen instead of four, the same section and
 * part hold other words.
 */
const isSamePage = (one: LyricPage, other: LyricPage): boolean =>
  one.sectionIndex === other.sectionIndex &&
  one.part === other.part &&
  one.lines.length === other.lines.length &&
  one.lines.every((line, index) => line === other.lines[index])

/**
 * Clicks still arrive at a control marked this way, so its handler has to check ariaDisabled
 * itself, as step does.
 */
const setUnavailable = (control: HTMLElement, isUnavailable: boolean) => {
  // It keeps the focus, which every push would take from a disabled button.
  control.ariaDisabled = String(isUnavailable)
}

export function createPages(
  { screens, active, isLive, send, canSend }: HymnLiveOptions,
  draft: Draft,
  isShown: () => boolean,
): { report(message?: string): void } {
  const controls = $('#hymn-live-controls')
  const region = $('#hymn-lyrics-content')
  const reading = $('#hymn-reading')
  const actions = $('#hymn-section-actions')
  const stanzas = $('.hymn-lyrics')
  const pageButtons = $('#hymn-section-pages')
  const modeSelect = $<HTMLSelectElement>('#hymn-lyric-mode')
  const previous = $('#hymn-section-prev')
  const next = $('#hymn-section-next')
  const sendButton = $<HTMLButtonElement>('#hymn-section-send')
  const splitPreview = $<HTMLButtonElement>('#hymn-split-preview')
  const tools = ['#hymn-style-edit', '#hymn-cue-edit', '#hymn-credits-edit'].map(selector => $(selector))
  // The labels that the page buttons were last built from. Their number also serves renderSteps as
  // the number of screens, so renderPageButtons has to run first.
  let labels: string[] = []
  /** To be scrolled into sight. */
  let chosenSection: number | undefined

  const buttons = () => [...pageButtons.children] as HTMLButtonElement[]
  const report = (message = '') => writeText($('#hymn-live-feedback'), message)

  /** What is on the screens, when it is this song in the same form. */
  function liveSong(): HymnFrame | undefined {
    const { song } = draft
    const shown = screens.shown()
    const isSameSong =
      shown?.kind === 'hymn' &&
      shown.songId === song?.songId &&
      shown.songRevision === song.songRevision &&
      shown.format === song.format
    return isSameSong ? shown : undefined
  }

  // Undefined also while the title page is live, since that is no screen of the lyrics. Stepping
  // from a live title page therefore moves the preview without sending.
  function livePage(): LyricPage | undefined {
    const live = liveSong()
    return live && !live.lyricTitlePage ? selectedLyricPage(live) : undefined
  }

  /** The preview shows the very screen that is live, so the next step goes there at once. */
  const isSteppingLive = () => livePage() !== undefined && isLive() && canSend()

  // Moving on empties the feedback line, whose message belonged to the step before.
  function lead(lyricPage: number | undefined): void {
    draft.lead(lyricPage)
    report()
  }

  function revealChosen(): void {
    const stanza = stanzas.querySelector(`[data-section-index="${chosenSection}"]`)
    // Cleared before the early returns below, so that a choice is scrolled to once and later draws
    // leave the operator's own scrolling alone.
    chosenSection = undefined
    // A long song has more buttons than there is room for.
    buttons()[draft.song?.lyricPage ?? 0]?.scrollIntoView({ block: 'nearest' })
    // In a low window the whole song scrolls, below the buttons that lead it.
    const isWhole = region.scrollHeight <= region.clientHeight
    const scroller = isWhole ? reading : region
    if (!stanza || scroller.scrollHeight <= scroller.clientHeight) return
    const [shown, visible] = [stanza.getBoundingClientRect(), scroller.getBoundingClientRect()]
    // When the outer pane scrolls, a stanza behind the row of buttons counts as out of sight, so
    // the visible part begins below that row.
    const top = visible.top + (isWhole ? actions.getBoundingClientRect().height : 0)
    if (shown.top >= top && shown.bottom <= visible.bottom) return
    // The console can be zoomed: what lies apart on the screen is further or less far in the pane.
    const scale = visible.height / scroller.offsetHeight || 1
    // A pane with an offsetHeight of 400 that measures 600 gives a scale of 1.5, and a stanza 150
    // too low on the screen then needs 100 of scrolling. A pane without height falls back to 1.
    scroller.scrollTop += (shown.top - top) / scale
  }

  // Tells whether the index led to a screen. One outside the list, such as -1 before the first
  // screen or NaN from a key that is no digit, finds no page and changes nothing.
  function choose(index: number): boolean {
    const page = draft.song && !screens.isBusy() ? lyricPages(draft.song)[index] : undefined
    if (!page) return false
    lead(index)
    chosenSection = page.sectionIndex
    return true
  }

  function step(control: HTMLElement, offset: number): void {
    if (!draft.song || screens.isBusy() || control.ariaDisabled === 'true') return
    // Choosing another screen already ends the stepping on the screens.
    const pushes = isSteppingLive()
    const { lyricTitlePage, lyricPage = 0 } = draft.song
    // From the title page the step leads to the first screen, index 0, and not past it. Otherwise
    // lyricPage 2 with an offset of 1 chooses 3. A step beyond either end chooses nothing and so
    // sends nothing.
    if (choose(lyricTitlePage ? 0 : lyricPage + offset) && pushes) send()
  }

  previous.addEventListener('click', () => step(previous, -1))
  next.addEventListener('click', () => step(next, 1))
  sendButton.addEventListener('click', () => {
    if (!screens.isBusy()) send()
  })
  modeSelect.addEventListener('change', () => {
    // Zero divides the song into screens and begins at the first; undefined joins it into one
    // text.
    if (draft.song && !screens.isBusy()) lead(modeSelect.value === 'sections' ? 0 : undefined)
  })
  splitPreview.addEventListener('click', () => {
    if (!choose(0)) return
    // The page buttons have to be drawn and visible before one can take the focus, and this draw
    // hides the button that was just clicked.
    drawNow()
    buttons()[0]?.focus()
  })
  answerKey('screen', ({ key }) => {
    // Key 1 stands for index 0. The answer 'next row' is given whenever the key has chosen no
    // screen here.
    if (!active() || controls.hidden || !choose(Number(key) - 1)) return 'next row'
  })

  // Moves the mark to the stanza of the page, or takes it away when there is no page. The former
  // holder is found by the attribute itself, so no reference to an element has to be kept.
  function markStanza(mark: 'data-preview' | 'aria-current', page: LyricPage | undefined): void {
    const marked = stanzas.querySelector(`[${mark}]`)
    const stanza = page ? stanzas.querySelector(`[data-section-index="${page.sectionIndex}"]`) : null
    if (marked === stanza) return
    marked?.removeAttribute(mark)
    stanza?.setAttribute(mark, 'true')
  }

  function renderPageButtons(pages: LyricPage[]): void {
    const current = pages.map(({ screenLabel }) => screenLabel)
    // The buttons are replaced only when a label or their number differs. Otherwise the same
    // elements stay, and with them the focus.
    if (labels.length !== current.length || labels.some((label, index) => label !== current[index])) {
      labels = current
      pageButtons.replaceChildren(...current.map((label, index) => button(label, () => void choose(index))))
    }
    const { lyricPage, lyricTitlePage } = draft.song!
    for (const [index, each] of buttons().entries()) {
      each.ariaPressed = String(!lyricTitlePage && index === lyricPage)
    }
  }

  /** The control that a delivery takes the focus from. */
  let held: HTMLElement | undefined

  /** A delivery holds every control. */
  function lock(): void {
    const isBusy = screens.isBusy()
    const focused = document.activeElement
    // Has to come before the loop, because a disabled control can lose the focus. Later draws in
    // the same delivery find the focus outside the controls and leave held as it is, until
    // renderSteps hands it back.
    if (isBusy && focused instanceof HTMLElement && controls.contains(focused)) held = focused
    for (const control of [...buttons(), modeSelect, splitPreview]) {
      if (control.disabled !== isBusy) control.disabled = isBusy
    }
  }

  function renderSteps(song: HymnFrame): void {
    const { lyricTitlePage, lyricPage = 0 } = song
    const isBusy = screens.isBusy()
    const stepsLive = isSteppingLive()
    // With three screens the end is lyricPage 2. A continuous text is at its end from the start,
    // while the title page still has the first screen ahead.
    const isAtEnd = !lyricTitlePage && (!isSplit(song) || lyricPage >= labels.length - 1)
    setUnavailable(previous, isBusy || lyricTitlePage || !isSplit(song) || lyricPage === 0)
    setUnavailable(next, isBusy || labels.length === 0 || isAtEnd)
    writeText(previous, stepsLive ? t('上一屏') : t('预览上一屏'))
    writeText(next, stepsLive ? t('下一屏') : t('预览下一屏'))
    writeText(sendButton, lyricTitlePage ? t('上屏歌名与署名') : t('上屏这一屏'))
    // The emphasis moves between two buttons: to the next step while the preview is live,
    // otherwise to sending. On the last live screen neither has it.
    next.classList.toggle('primary', stepsLive && !isAtEnd)
    sendButton.classList.toggle('primary', !stepsLive)
    // The title page can be sent even when the song has no screens of lyrics.
    sendButton.disabled = isBusy || !canSend() || (!lyricTitlePage && labels.length === 0)
    // Runs after lock and the line above have enabled the controls again, since a disabled one
    // cannot take the focus.
    if (isBusy || !held) return
    rescueFocus(held)
    held = undefined
  }

  function markScreens(song: HymnFrame): void {
    const page = livePage()
    const live = isLive()
    // If the previewed screen is itself live, its stanza carries the live mark alone.
    const isPreviewMarked = !song.lyricTitlePage && !(live && page)
    markStanza('data-preview', isPreviewMarked ? selectedLyricPage(song) : undefined)
    markStanza('aria-current', page)
    writeText($('#hymn-section-on-air'), page ? t('正在上屏 · {0}', [page.screenLabel]) : '')

    let liveIndex = -1
    if (page && isSplit(song)) {
      // While the preview is live, both share one index. Otherwise the live screen is looked up by
      // its words, since another division of the song shifts the indexes; -1 leaves each button
      // unmarked.
      liveIndex = live ? liveSong()!.lyricPage! : lyricPages(song).findIndex(each => isSamePage(each, page))
    }
    for (const [index, each] of buttons().entries()) {
      if (index === liveIndex) each.setAttribute('aria-current', 'true')
      else each.removeAttribute('aria-current')
    }
  }

  function drawControls(): void {
    const song = isShown() ? draft.song : undefined
    for (const control of [controls, modeSelect, ...tools]) writeHidden(control, !song)
    if (!song) {
      held = undefined
      writeHidden(splitPreview, true)
      markStanza('data-preview', undefined)
      markStanza('aria-current', undefined)
      return
    }
    for (const [index, { label }] of lyricSections(song).entries()) {
      const heading = stanzas.querySelector<HTMLElement>(`[data-section-index="${index}"] > h4`)
      if (heading) writeText(heading, label)
    }
    const split = isSplit(song)
    if (split || song.lyricTitlePage) writeHidden(splitPreview, true)
    modeSelect.value = split ? 'sections' : 'continuous'
    writeHidden(pageButtons, !split)
    writeHidden(actions, !split && !song.lyricTitlePage)
    // The order counts: the marks, the lock and the steps all work on the buttons and labels that
    // are set here.
    renderPageButtons(lyricPages(song))
    markScreens(song)
    lock()
    renderSteps(song)
    // Measuring would hold up a screen on its way to the screens.
    if (chosenSection !== undefined && !screens.isBusy()) revealChosen()
  }

  drawn(drawControls)
  return { report }
}

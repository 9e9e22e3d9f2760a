// Plays the pages that are open in the slide editor as they would run on the screens, in a dialog. Nothing is
// stored, and nothing reaches the screens.

import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { t } from '../../common/i18n.ts'
import { $, stepKeys } from '../../common/ui-actions.ts'
import type { DraftPreview } from '../../editor/surroundings.ts'
import { nextPresentationStep, presentationStep, revealMetadata } from '../../slides/sermon-outline.ts'
import { copyRecord } from '../../slides/slide-geometry.ts'
import type { Slide } from '../../slides/types.ts'
import { releasePresentation, renderPresentation } from '../pages.ts'

/**
 * Keeps the frame being played in `current` and moves by deriving a new frame from it. Keys,
 * buttons and clicks on the page go through `move`, which drops them while a drawing runs; links,
 * media and animation triggers call `show` directly. `show` refreshes the controls before and
 * after drawing, and only the latest frame may end the busy state. `open` sets the pages and the
 * opener before it starts, and the dialog's close event clears the stage and gives the focus back.
 */
const keys: Readonly<Record<string, 1 | -1>> = { ...stepKeys, ' ': 1, Enter: 1 }
const fields = 'input, textarea, select, audio, video'

const hasModifier = ({ altKey, ctrlKey, metaKey, shiftKey }: KeyboardEvent | MouseEvent): boolean =>
  altKey || ctrlKey || metaKey || shiftKey

/** Nothing for a key that belongs to a control. */
function stepOf(event: KeyboardEvent): 1 | -1 | undefined {
  const { target, key } = event
  if (event.defaultPrevented || event.isComposing || hasModifier(event) || !(target instanceof HTMLElement)) return
  if (target.isContentEditable || target.closest(fields)) return
  // A focused button or link answers these keys with a click of its own; a step on top would act
  // twice.
  if ((key === ' ' || key === 'Enter') && target.closest('button, a')) return
  return keys[key]
}

export function setupDraftPreview(): DraftPreview {
  const dialog = $<HTMLDialogElement>('#slide-playback-preview')
  const stage = $('#slide-playback-stage')
  const position = $('#slide-playback-position')
  const buttons: [direction: 1 | -1, button: HTMLButtonElement][] = [
    [-1, $('#slide-playback-prev')],
    [1, $('#slide-playback-next')],
  ]
  let pages: Slide[] = []
  let current: PresentationFrame | undefined
  let opener: HTMLElement | undefined
  let isBusy = false

  function refresh(state: PresentationFrame): void {
    const { step, count } = presentationStep(state)
    // Steps are named only where a page has more than one.
    const steps = count > 1 ? ` · ${t('第 {0} / {1} 步', [step, count])}` : ''
    position.textContent = t('第 {0} / {1} 页', [state.page, state.pages]) + steps
    for (const [direction, button] of buttons) {
      // Read before the button is disabled. A disabled button cannot serve the keyboard, so the
      // stage takes over and the step keys go on working.
      const hadFocus = document.activeElement === button
      button.disabled = !nextPresentationStep(state, direction)
      if (hadFocus && button.disabled) stage.focus({ preventScroll: true })
    }
    stage.toggleAttribute('data-can-advance', nextPresentationStep(state, 1) !== undefined)
    stage.ariaBusy = String(isBusy)
  }

  async function show(state: PresentationFrame): Promise<void> {
    current = state
    isBusy = true
    // The hotspot that was pressed goes with its page, and the keys would go with it.
    if (stage.contains(document.activeElement)) stage.focus({ preventScroll: true })
    refresh(state)
    await renderPresentation(stage, state, {
      preview: true,
      draftSlide: pages[state.page - 1],
      navigate(from, target) {
        // An unknown target gives -1 + 1 = 0, and nothing is shown. Hidden pages are searched too,
        // so a link can lead to one.
        const page = pages.findIndex(({ flowPageId }) => flowPageId === target) + 1
        // Triggers and the media click belong to the page being left; kept, they would count as
        // done on the next one.
        const { activeAnimationTriggers: _triggers, mediaTriggered: _triggered, ...kept } = from
        if (page) void show({ ...kept, page, step: 1 })
      },
      activateMedia: from => void show({ ...from, mediaTriggered: true }),
      activateTrigger(from, id) {
        void show({ ...from, activeAnimationTriggers: [...(from.activeAnimationTriggers ?? []), id] })
      },
    })
    // Frames are compared by identity. If another was shown meanwhile, or the dialog closed, this
    // drawing must not clear the busy state.
    if (current !== state) return
    isBusy = false
    refresh(state)
  }

  function move(direction: 1 | -1): void {
    // Steps during a drawing are dropped, not queued.
    const next = isBusy ? undefined : nextPresentationStep(current, direction)
    if (next) void show(next)
  }

  /** Under an id of its own a page is drawn afresh, whatever stands. */
  function start(page: number, title: string): void {
    void show({
      kind: 'presentation',
      deckId: crypto.randomUUID(),
      title,
      page,
      pages: pages.length,
      step: 1,
      ...revealMetadata({ slides: pages }),
    })
  }

  $('#slide-playback-close').addEventListener('click', () => dialog.close())
  $('#slide-playback-restart').addEventListener('click', () => {
    const first = pages.findIndex(({ hiddenInShow }) => !hiddenInShow)
    // With the first page hidden, index 1 gives page 2. If every page is hidden, -1 is raised to 0
    // and page 1 is played.
    start(Math.max(0, first) + 1, current?.title ?? '')
  })
  for (const [direction, button] of buttons) button.addEventListener('click', () => move(direction))
  stage.addEventListener('click', event => {
    const isPage = event.target instanceof Element && event.target.closest('[data-slide-advance]') !== null
    // `detail` counts the clicks of a quick series, so a double click moves only once.
    if (isPage && event.detail === 1 && !hasModifier(event)) move(1)
  })
  dialog.addEventListener('keydown', event => {
    const direction = stepOf(event)
    if (!direction) return
    // Also done for repeats, so that a held key neither scrolls nor presses on, though only its
    // first event moves.
    event.preventDefault()
    if (!event.repeat) move(direction)
  })
  // Comes for Escape, the close button and `close()` alike, so the clearing up stands here once.
  dialog.addEventListener('close', () => {
    releasePresentation(stage)
    stage.replaceChildren()
    pages = []
    current = undefined
    // The opener may have been hidden or removed while the dialog was open.
    if (opener?.checkVisibility()) opener.focus()
  })

  return {
    open(slides, page, title, from) {
      if (dialog.open || !slides.length) return
      pages = copyRecord(slides)
      opener = from
      // Must come before the focus call, since nothing inside a closed dialog can take the focus.
      dialog.showModal()
      stage.focus({ preventScroll: true })
      start(page, title.trim() || t('幻灯片预览'))
    },
    close: () => dialog.close(),
  }
}

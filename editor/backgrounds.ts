// The background of a page: a colour, a picture or a film, and the shading over it; for one page or for many.

import { t } from '../common/i18n.ts'
import { whenChanged } from '../common/signals.ts'
import { $ } from '../common/ui-actions.ts'
import { readSlideBackgroundColor } from '../slides/slide-style.ts'
import type { Slide } from '../slides/types.ts'
import { setupBatchCommands } from './backgrounds/batch-commands.ts'
import { setupBackgroundColors, syncColors } from './backgrounds/colors.ts'
import { clearPictureSearch, resetGallery, setupGallery, syncImageButtons } from './backgrounds/gallery.ts'
import { forgetSuccess, supersedeBackground } from './backgrounds/loading.ts'
import { loadMotionList, setupMotionBackgrounds, syncMotionButtons } from './backgrounds/motion.ts'
import { closeShading, setupShading, syncGradientControls } from './backgrounds/shading.ts'
import { background, replaceBackground, showBackground } from './backgrounds/source.ts'
import { syncSummary } from './backgrounds/summary.ts'
import { backgroundTabFor, setupBackgroundTabs, showBackgroundTab } from './backgrounds/tabs.ts'
import { session } from './given.ts'
import { syncLayoutCard } from './templates/layout-card.ts'

/**
 * Brings the controls of the panel into line with the current page, and leaves them as they are
 * when there is none. setupBackgrounds ties it to background.shown.
 */
export function syncBackground(): void {
  const slide = session.slide()
  if (!slide) return
  forgetSuccess()
  syncColors(slide)
  syncMotionButtons()
  syncImageButtons()
  // A picture, or a colour that readSlideBackgroundColor accepts, gives the button something to
  // remove; with a theme alone it stays hidden.
  $('#slide-remove-background').hidden = !slide.backgroundImage && !readSlideBackgroundColor(slide.backgroundColor)
  syncSummary(slide)
  syncGradientControls(slide)
  syncLayoutCard(slide)
}

/** A document opens: the tab for its page, no search, no messages. */
export function resetBackgroundPanel(slide: Slide): void {
  supersedeBackground()
  $<HTMLDetailsElement>('#slide-background-picker').open = false
  closeShading()
  resetGallery()
  showBackgroundTab(backgroundTabFor(slide))
}

/**
 * Has to run only once: the setup adds buttons and listeners, so a second run would double them.
 */
export function setupBackgrounds(): void {
  const picker = $<HTMLDetailsElement>('#slide-background-picker')
  setupBackgroundColors()
  setupGallery()
  setupMotionBackgrounds()
  setupBackgroundTabs()
  setupShading()
  setupBatchCommands()
  whenChanged(() => background.shown, syncBackground)

  function closePicker(): void {
    picker.open = false
    // Closing can hide the element that had the focus, so the summary takes it and the keyboard
    // keeps its place.
    $('#slide-background-picker > summary').focus({ preventScroll: true })
  }
  picker.addEventListener('toggle', loadMotionList)
  picker.addEventListener('keydown', event => {
    // While text is being composed, Escape belongs to the input method; defaultPrevented means
    // that another handler has already used the key.
    if (event.key !== 'Escape' || event.isComposing || event.defaultPrevented || !picker.open) return
    event.preventDefault()
    const isSearching = event.target instanceof Element && event.target.id === 'slide-image-search'
    // In a filled search field the first Escape clears the text and clearPictureSearch returns
    // true, so the picker stays open; the next one finds nothing to clear and closes it. From
    // anywhere else one Escape closes it and leaves the search alone.
    if (!isSearching || !clearPictureSearch()) closePicker()
  })

  $('#slide-remove-background').addEventListener('click', () => {
    const isRestored = session.change(() => {
      const slide = session.slide()!
      supersedeBackground()
      replaceBackground(slide)
      showBackground()
      // Comes after the replacement, because backgroundTabFor chooses the tab from the page as it
      // is now.
      showBackgroundTab(backgroundTabFor(slide))
    })
    if (!isRestored) return
    session.report(t('已还原内置背景。'))
    closePicker()
  })
}

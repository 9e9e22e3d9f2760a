// The background of a page: a colour, a picture or a film, and the shading over it; for one page or for many.

import { t } from '../common/i18n.ts'
import { $ } from '../common/ui-actions.ts'
import { readSlideBackgroundColor } from '../slides/slide-style.ts'
import type { Slide } from '../slides/types.ts'
import { setupBatchCommands } from './backgrounds/batch-commands.ts'
import { createBackgroundColors } from './backgrounds/colors.ts'
import { createGallery } from './backgrounds/gallery.ts'
import { createBackgroundLoading } from './backgrounds/loading.ts'
import { createMotionBackgrounds, hasMotionLibrary } from './backgrounds/motion.ts'
import { createShading } from './backgrounds/shading.ts'
import { replaceBackground, showBackground } from './backgrounds/source.ts'
import { createBackgroundSummary } from './backgrounds/summary.ts'
import { createBackgroundTabs } from './backgrounds/tabs.ts'
import type { BackgroundOperations, BackgroundTab, Editor } from './types.ts'

export { type BackgroundSource, replaceBackground, showBackground } from './backgrounds/source.ts'

function backgroundTabFor({ backgroundVideo, backgroundImage }: Slide): BackgroundTab {
  if (backgroundVideo && hasMotionLibrary()) return 'motion'
  return backgroundImage ? 'image' : 'solid'
}

export function createBackgrounds(editor: Editor): BackgroundOperations {
  const { session } = editor
  const picker = $<HTMLDetailsElement>('#slide-background-picker')
  const summaryLine = $('#slide-background-picker > summary')
  const restore = $('#slide-remove-background')

  const loading = createBackgroundLoading(editor)
  const colors = createBackgroundColors(editor)
  const gallery = createGallery(editor, loading)
  const motion = createMotionBackgrounds(editor, loading)
  const { showBackgroundTab } = createBackgroundTabs(editor, loadMotionList)
  const summary = createBackgroundSummary(motion.titleOf)
  const shading = createShading(editor)
  setupBatchCommands()

  function loadMotionList(): void {
    const isShown = picker.open && !$('#slide-motion-library').hidden
    if (isShown && !session.slide()?.sourceMode) motion.loadMotionList()
  }

  function closePicker(): void {
    picker.open = false
    summaryLine.focus({ preventScroll: true })
  }

  picker.addEventListener('toggle', loadMotionList)
  picker.addEventListener('keydown', event => {
    if (event.key !== 'Escape' || event.isComposing || event.defaultPrevented || !picker.open) return
    event.preventDefault()
    const isSearching = event.target instanceof Element && event.target.id === 'slide-image-search'
    if (!isSearching || !gallery.clearSearch()) closePicker()
  })

  restore.addEventListener('click', () => {
    const isRestored = session.change(() => {
      const slide = session.slide()!
      loading.supersedeBackground()
      replaceBackground(slide)
      showBackground(editor)
      showBackgroundTab(backgroundTabFor(slide))
    })
    if (!isRestored) return
    session.report(t('已还原内置背景。'))
    closePicker()
  })

  return {
    supersedeBackground: loading.supersedeBackground,
    backgroundPreviewSource: summary.backgroundPreviewSource,
    showBackgroundTab,
    backgroundTabFor,
    loadMotionList,
    syncBackground() {
      const slide = session.slide()
      if (!slide) return
      loading.forgetSuccess()
      colors.syncColors(slide)
      motion.syncMotionButtons()
      gallery.syncImageButtons()
      restore.hidden = !slide.backgroundImage && !readSlideBackgroundColor(slide.backgroundColor)
      summary.syncSummary(slide)
      shading.syncGradientControls(slide)
      editor.operations.syncLayoutCard(slide)
    },
    resetBackgroundPanel(slide) {
      loading.supersedeBackground()
      picker.open = false
      shading.close()
      gallery.reset()
      showBackgroundTab(backgroundTabFor(slide))
    },
  }
}

// What the inspector shows, and whether it shows at all.

import { t } from '../../common/i18n.ts'
import { $, moveAlong, writeIcon } from '../../common/ui-actions.ts'
import { objectKindName } from '../../slides/slide-geometry.ts'
import type { SlideObject } from '../../slides/types.ts'
import { loadMotionList } from '../backgrounds/motion.ts'
import { hideDeckAdd, hideInsertPanel, hideOutline } from '../insertion/hide-panels.ts'
import { animationPanel } from '../slide-animation-panel.ts'
import type { InspectorMode } from '../types.ts'
import { positionFloatingTools } from './floating-tools.ts'

interface Heading {
  title: string
  icon: string
}

/**
 * 'resource' is left out of the type because its heading depends on the chosen insert kind, which
 * headingOf() looks up. The titles stay untranslated here and go through t() only when showTools()
 * writes them.
 */
const headings: Readonly<Record<Exclude<InspectorMode, 'resource'>, Heading>> = {
  text: { title: '文字格式', icon: 'textFormat' },
  page: { title: '页面外观', icon: 'slides' },
  insert: { title: '添加内容', icon: 'plus' },
  object: { title: '图层', icon: 'panel' },
  animation: { title: '动画', icon: 'star' },
  notes: { title: '讲员稿', icon: 'list' },
}

/** The modes with the page's tools, one of three. */
const toolModes: ReadonlySet<InspectorMode> = new Set(['text', 'insert', 'page'])
/**
 * In these modes the insert panel, the outline and the deck adder may stay open. showTools() hides
 * all three in every other mode.
 */
const insertModes: ReadonlySet<InspectorMode> = new Set(['insert', 'resource'])

/**
 * Space kept between the header and a section that was scrolled into view.
 */
const revealGapPx = 6
/**
 * A section whose top is nearer than this to the inspector's lower edge counts as out of sight.
 */
const leastInSightPx = 32

/** Each width remembers its own. */
const shown = { wide: true, compact: false }
/**
 * The limit belongs to the compact side: 900px is compact, 901px is wide.
 */
const compactWindow = matchMedia('(width <= 900px)')
const currentWidth = () => (compactWindow.matches ? 'compact' : 'wide')
export const isInspectorVisible = (): boolean => shown[currentWidth()]

const isContentMode = (mode: string | undefined) => mode === 'resource'

/**
 * A selected object replaces the title with its kind but never the icon. For 'resource' the object
 * is ignored and the insert list decides.
 */
function headingOf(mode: InspectorMode, element: SlideObject | undefined): Heading {
  if (mode !== 'resource') {
    const { title, icon } = headings[mode]
    return { title: element ? objectKindName(element) : title, icon }
  }
  const isScripture = $<HTMLSelectElement>('#slide-insert-kind').value === 'scripture'
  return isScripture ? { title: '插入经文', icon: 'book' } : { title: '插入诗歌', icon: 'audio' }
}

/**
 * While the inspector is hidden the mode counts as undefined, so no button is marked as current
 * although the dataset still holds the mode. It has to run after a change of the mode as well as
 * of the visibility.
 */
function syncInspectorCommands(): void {
  const mode = isInspectorVisible() ? $('#slide-editor').dataset.inspector : undefined
  // Command names on the left, modes on the right: the background button stands for the 'page'
  // mode.
  const commands = { background: 'page', format: 'text', animation: 'animation' }
  for (const [command, own] of Object.entries(commands)) {
    $(`[data-command="${command}"]`).ariaCurrent = String(mode === own)
  }
  $('#slide-insert-menu-toggle').ariaCurrent = String(isContentMode(mode))
  $('#slide-speaker-notes-open').ariaExpanded = String(mode === 'notes')
}

/**
 * Switches the contents but doesn't make a hidden inspector appear; openTools() does both. The
 * dataset is written first because syncInspectorCommands() reads the mode back from it at the end.
 */
export function showTools(mode: InspectorMode, element?: SlideObject): void {
  $('#slide-editor').dataset.inspector = mode
  const { title, icon } = headingOf(mode, element)
  $('#slide-inspector-title').textContent = t(title)
  writeIcon($('#slide-inspector-icon'), icon)

  $('#slide-rich-toolbar').hidden = !toolModes.has(mode)
  // Only the chosen tab can be reached with the Tab key. In a mode that no tab carries, each tab
  // gets -1 and its panel is hidden.
  for (const tab of document.querySelectorAll<HTMLButtonElement>('[data-slide-tool]')) {
    const isChosen = tab.dataset.slideTool === mode
    tab.ariaSelected = String(isChosen)
    tab.tabIndex = isChosen ? 0 : -1
    $(`#slide-tools-${tab.dataset.slideTool}`).hidden = !isChosen
  }
  $('.slide-page-text-fallback').hidden = mode !== 'text'
  $('#slide-speaker-notes').hidden = $('#slide-speaker-notes-cancel').hidden = mode !== 'notes'
  $('#slide-resource-close').hidden = !isContentMode(mode)
  $('#slide-animation-close').hidden = mode !== 'animation'

  if (mode === 'animation') {
    $('#slide-animation-panel').hidden = false
    animationPanel.refresh()
  } else animationPanel.dismiss()
  if (!insertModes.has(mode)) {
    hideInsertPanel()
    hideOutline()
    hideDeckAdd()
  }
  if (mode === 'page') loadMotionList()
  syncInspectorCommands()
}

function updateVisibility(): void {
  const inspector = $('#slide-inspector')
  const toggle = $('#slide-inspector-toggle')
  const isVisible = isInspectorVisible()
  // Read before the inspector is hidden, because a hidden element can't keep the focus and the
  // answer would be lost.
  const hadFocus = inspector.contains(document.activeElement)
  inspector.hidden = !isVisible
  $('#slide-editor').classList.toggle('inspector-folded', !isVisible)
  toggle.ariaExpanded = String(isVisible)
  syncInspectorCommands()
  positionFloatingTools()
  // What follows is for hiding alone: a running preview stops, and focus that was inside moves to
  // the toggle instead of getting lost.
  if (isVisible) return
  animationPanel.stopPreview()
  if (hadFocus) toggle.focus({ preventScroll: true })
}

/**
 * Stores the choice for the present width only. Folding the inspector at 800px leaves the wide
 * entry as it was, and crossing the limit applies the other entry through the listener in
 * setupModes().
 */
export function setInspectorVisible(visible: boolean): void {
  shown[currentWidth()] = visible
  updateVisibility()
}

/** The same from their top, also when the inspector was hidden. */
export function openTools(mode: InspectorMode, element?: SlideObject): void {
  showTools(mode, element)
  setInspectorVisible(true)
  // Comes last, since an element that isn't displayed can't be scrolled.
  $('#slide-inspector').scrollTop = 0
}

export function revealInspectorSection(section: HTMLElement): void {
  const inspector = $('#slide-inspector')
  if (!isInspectorVisible()) return
  const { top } = section.getBoundingClientRect()
  const headerBottom = $('.slide-inspector-header').getBoundingClientRect().bottom
  const { bottom } = inspector.getBoundingClientRect()
  // With the header ending at 100 and the inspector at 800, a top from 100 to 768 stays put. At
  // 769 it scrolls by 769 - 100 - 6 = 663, which leaves the section at 106.
  if (top >= headerBottom && top <= bottom - leastInSightPx) return
  inspector.scrollTop += top - headerBottom - revealGapPx
}

export function setupModes(): void {
  const panel = $('#slide-editor')
  const inspector = $('#slide-inspector')
  const toggle = $('#slide-inspector-toggle')
  toggle.addEventListener('click', () => setInspectorVisible(!isInspectorVisible()))
  compactWindow.addEventListener('change', updateVisibility)
  for (const tab of document.querySelectorAll<HTMLElement>('[data-slide-tool]')) {
    tab.addEventListener('click', () => showTools(tab.dataset.slideTool as InspectorMode))
  }
  moveAlong($('.slide-tool-tabs'))
  // Nothing plays yet that would have to stop.
  inspector.hidden = !isInspectorVisible()
  panel.classList.toggle('inspector-folded', inspector.hidden)
  toggle.ariaExpanded = String(!inspector.hidden)
}

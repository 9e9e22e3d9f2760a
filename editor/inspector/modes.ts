// What the inspector shows, and whether it shows at all.

import { t } from '../../common/i18n.ts'
import { $, moveAlong, writeIcon } from '../../common/ui-actions.ts'
import { objectKindName } from '../../slides/slide-geometry.ts'
import type { SlideObject } from '../../slides/types.ts'
import type { Editor, InspectorMode, InspectorOperations } from '../types.ts'

type ModeOperations = Pick<
  InspectorOperations,
  | 'showTools'
  | 'openTools'
  | 'setInspectorVisible'
  | 'isInspectorVisible'
  | 'revealInspectorSection'
  | 'syncInspectorCommands'
>

interface Heading {
  title: string
  icon: string
}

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
const insertModes: ReadonlySet<InspectorMode> = new Set(['insert', 'resource'])

const revealGapPx = 6
const leastInSightPx = 32

export function createModes(editor: Editor): ModeOperations {
  const panel = $('#slide-editor')
  const inspector = $('#slide-inspector')
  const header = $('.slide-inspector-header')
  const toggle = $('#slide-inspector-toggle')
  const tabs = [...document.querySelectorAll<HTMLButtonElement>('[data-slide-tool]')]
  const isCompact = matchMedia('(width <= 900px)')
  /** Each width remembers its own. */
  const shown = { wide: true, compact: false }

  const currentWidth = () => (isCompact.matches ? 'compact' : 'wide')
  const isInspectorVisible = () => shown[currentWidth()]
  const isContentMode = (mode: string | undefined) => mode === 'resource'

  function headingOf(mode: InspectorMode, element: SlideObject | undefined): Heading {
    if (mode !== 'resource') {
      const { title, icon } = headings[mode]
      return { title: element ? objectKindName(element) : title, icon }
    }
    const isScripture = $<HTMLSelectElement>('#slide-insert-kind').value === 'scripture'
    return isScripture ? { title: '插入经文', icon: 'book' } : { title: '插入诗歌', icon: 'audio' }
  }

  function syncInspectorCommands(): void {
    const mode = isInspectorVisible() ? panel.dataset.inspector : undefined
    const commands = { background: 'page', format: 'text', animation: 'animation' }
    for (const [command, own] of Object.entries(commands)) {
      $(`[data-command="${command}"]`).ariaCurrent = String(mode === own)
    }
    $('#slide-insert-menu-toggle').ariaCurrent = String(isContentMode(mode))
    $('#slide-speaker-notes-open').ariaExpanded = String(mode === 'notes')
  }

  function showTools(mode: InspectorMode, element?: SlideObject): void {
    const { operations } = editor
    panel.dataset.inspector = mode
    const { title, icon } = headingOf(mode, element)
    $('#slide-inspector-title').textContent = t(title)
    writeIcon($('#slide-inspector-icon'), icon)

    $('#slide-rich-toolbar').hidden = !toolModes.has(mode)
    for (const tab of tabs) {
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
      operations.animationPanel.refresh()
    } else operations.animationPanel.dismiss()
    if (!insertModes.has(mode)) {
      operations.closeInsertPanel(false)
      operations.closeOutline(false)
      operations.closeDeckAdd(false)
    }
    if (mode === 'page') operations.loadMotionList()
    syncInspectorCommands()
  }

  function updateVisibility(): void {
    const isVisible = isInspectorVisible()
    const hadFocus = inspector.contains(document.activeElement)
    inspector.hidden = !isVisible
    panel.classList.toggle('inspector-folded', !isVisible)
    toggle.ariaExpanded = String(isVisible)
    syncInspectorCommands()
    editor.operations.positionFloatingTools()
    if (isVisible) return
    editor.operations.animationPanel.stopPreview()
    if (hadFocus) toggle.focus({ preventScroll: true })
  }

  function setInspectorVisible(visible: boolean): void {
    shown[currentWidth()] = visible
    updateVisibility()
  }

  toggle.addEventListener('click', () => setInspectorVisible(!isInspectorVisible()))
  isCompact.addEventListener('change', updateVisibility)
  for (const tab of tabs) {
    tab.addEventListener('click', () => editor.operations.showTools(tab.dataset.slideTool as InspectorMode))
  }
  moveAlong($('.slide-tool-tabs'))
  // Nothing plays yet that would have to stop.
  inspector.hidden = !isInspectorVisible()
  panel.classList.toggle('inspector-folded', inspector.hidden)
  toggle.ariaExpanded = String(!inspector.hidden)

  return {
    showTools,
    openTools(mode, element) {
      showTools(mode, element)
      setInspectorVisible(true)
      inspector.scrollTop = 0
    },
    setInspectorVisible,
    isInspectorVisible,
    syncInspectorCommands,
    revealInspectorSection(section) {
      if (!isInspectorVisible()) return
      const { top } = section.getBoundingClientRect()
      const headerBottom = header.getBoundingClientRect().bottom
      const { bottom } = inspector.getBoundingClientRect()
      if (top >= headerBottom && top <= bottom - leastInSightPx) return
      inspector.scrollTop += top - headerBottom - revealGapPx
    },
  }
}

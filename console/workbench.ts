// The live workbench: a drawer at the right edge that stands beside the content, over it, or, in a
// narrow window, in its place. `setMonitorCollapsed` alone opens and collapses it.
import { t } from '../common/i18n.ts'
import { saveLater } from '../common/storage.ts'
import { $, answerKey } from '../common/ui-actions.ts'
import { outputState } from '../output/state.ts'
import { consoleState, type MonitorSettings } from './state.ts'
import { buildDrawer, type ConsoleView, type DrawerElements, mountViewSwitch, wireResizing } from './workbench/build.ts'
import { defaultWidths, fittingWidth, readDrawerLayout, saveDrawerLayout } from './workbench/layout.ts'

/** What the drawer must leave the content to stand beside it. */
const minDockedContentWidth = 1000
const narrowConsole = window.matchMedia('(max-width: 999px)')
const singleColumn = window.matchMedia('(max-width: 719px)')

let drawer: DrawerElements
/** Until the drawer stands, nothing can be opened, collapsed or placed. */
let isBuilt = false
let showView: (view: ConsoleView) => void

/** What a wide console remembers, and what a narrow one does until the page is closed. */
let wideWorkbenchCollapsed = false
let narrowWorkbenchCollapsed = true

/** The slide booth is shown on a console that is not narrow. */
let wideBooth = false
let workbenchCollapsedBeforeBooth = false
let placeBeforeBooth: string | undefined

/** The open drawer lies over the content. */
let covered = false

/** Where the page stood when the single-column preview view covered its content. */
let narrowContentScroll = 0

const focusQuietly = (element: HTMLElement | null) => element?.focus({ preventScroll: true })
const viewButton = (view: ConsoleView) => $(`#console-view-${view}`)
const boothShown = () => document.querySelector<HTMLElement>('#presentation-booth')?.hidden === false
const isPreviewView = () => document.body.classList.contains('preview-view-open')
const isOverlay = () => document.body.classList.contains('workbench-overlay')

function changeSettings(changed: Partial<MonitorSettings>): void {
  consoleState.monitorSettings = { ...consoleState.monitorSettings, ...changed }
}

/** Of the drawer's density; without one it is the default. */
function setWidth(width?: number): void {
  const { mode, layouts } = consoleState.monitorSettings
  changeSettings({ layouts: { ...layouts, [mode]: { width } } })
}

function saveMonitorSettings(): void {
  saveDrawerLayout({ ...consoleState.monitorSettings, collapsed: wideWorkbenchCollapsed })
}

function canDockWorkbench(): boolean {
  const rail = Number.parseFloat(getComputedStyle(document.body).getPropertyValue('--console-nav-width'))
  return window.innerWidth - rail - drawer.aside.offsetWidth >= minDockedContentWidth
}

/** Docks the open drawer beside the content, or lays it over the content when too little would be left. */
export function syncWorkbenchPlacement(): void {
  if (!isBuilt) return
  const open = !consoleState.monitorSettings.collapsed
  const wide = !narrowConsole.matches
  const docked = open && wide && !wideBooth && canDockWorkbench()
  const overlay = open && wide && !docked
  const content = $('#console-content')
  const footer = $('#console-footer')
  const toggle = $('#workbench-toggle')
  const entersOverlay = overlay && !isOverlay()
  const { activeElement } = document

  document.body.classList.toggle('workbench-docked', docked)
  document.body.classList.toggle('workbench-overlay', overlay)
  if (entersOverlay && [content, footer, toggle].some(region => region.contains(activeElement))) {
    focusQuietly(drawer.close)
  }
  // Only on a change: an open console page holds the same regions inert for itself.
  if (covered === (open && !docked)) return
  covered = !covered
  content.inert = footer.inert = covered
}

export interface CollapseOptions {
  /** Show the preview in place of the content, on a single-column console. */
  preview?: boolean
  remember?: boolean
}

/** Takes the focus out of a region that is about to become inert or to leave the view. */
function moveFocus(collapsed: boolean, preview: boolean): void {
  const { activeElement } = document
  const narrow = narrowConsole.matches
  if (drawer.content.contains(activeElement)) {
    if (!collapsed) return
    if (preview) focusQuietly(viewButton('preview'))
    else focusQuietly(narrow ? viewButton('content') : $('#workbench-toggle'))
    return
  }
  if (!narrow || ![$('#console-content'), $('#console-footer')].some(region => region.contains(activeElement))) return
  const inPreview = $('#console-projection').contains(activeElement)
  if (!collapsed) focusQuietly(viewButton('workbench'))
  else if (preview && !inPreview) focusQuietly(viewButton('preview'))
  else if (!preview && isPreviewView() && inPreview) focusQuietly(viewButton('content'))
}

export function setMonitorCollapsed(
  collapsed: boolean,
  { preview = false, remember = !wideBooth }: CollapseOptions = {},
): void {
  if (!isBuilt) return
  const previewSwitched = preview !== isPreviewView()
  if (singleColumn.matches && preview && previewSwitched) narrowContentScroll = window.scrollY
  moveFocus(collapsed, preview)
  if (remember) {
    if (narrowConsole.matches) narrowWorkbenchCollapsed = collapsed
    else wideWorkbenchCollapsed = collapsed
  }

  changeSettings({ collapsed })
  drawer.aside.dataset.collapsed = String(collapsed)
  drawer.content.inert = collapsed
  drawer.content.ariaHidden = collapsed ? 'true' : null
  document.body.classList.toggle('preview-view-open', preview)
  if (!collapsed) showView('workbench')
  else showView(preview ? 'preview' : 'content')
  syncWorkbenchPlacement()

  const toggle = $('#workbench-toggle')
  toggle.ariaExpanded = String(!collapsed)
  toggle.ariaLabel = toggle.title = collapsed ? t('展开现场工作台') : t('收起现场工作台')
  if (singleColumn.matches && previewSwitched) {
    window.scrollTo({ top: preview ? 0 : narrowContentScroll, behavior: 'instant' })
  }
  if (remember) saveLater(saveMonitorSettings)
}

/** For whoever opens it by hand. After the service, who prepares the next one stays where the list was scrolled to. */
function showPlace(): void {
  const isOpen = !consoleState.monitorSettings.collapsed
  if (isOpen && !outputState.sceneRecord.ended) consoleState.liveAssistant.revealPlace()
}

/** Frees the content from an open drawer that lies over it. */
export function uncoverContent(): void {
  if (covered) setMonitorCollapsed(true)
}

export function showLiveWorkbench(): void {
  setMonitorCollapsed(false)
  $<HTMLDetailsElement>('#live-assistant').open = true
}

/** Writes the drawer's width where the styles read it. */
function applyMonitorLayout(): void {
  const { mode, layouts } = consoleState.monitorSettings
  drawer.aside.dataset.density = mode
  drawer.resetWidth.hidden = layouts[mode].width === undefined
  document.body.style.setProperty('--workbench-width', `${layouts[mode].width ?? defaultWidths[mode]}px`)
  syncWorkbenchPlacement()
}

function setRootStyle(name: string, pixels: number): void {
  const { style } = document.documentElement
  const value = `${pixels}px`
  if (style.getPropertyValue(name) !== value) style.setProperty(name, value)
}

/** Keeps the drawer's upper edge at the top bar's lower one. */
function placeMonitor(): void {
  const header = $('#console-header').getBoundingClientRect()
  setRootStyle('--workbench-top', Math.max(0, Math.round(header.bottom)))
  setRootStyle('--console-header-height', header.height)
}

function resizeMonitor(width: number): void {
  setWidth(fittingWidth(width, window.innerWidth))
  applyMonitorLayout()
  placeMonitor()
}

/** The slide booth takes the room of an open drawer; the drawer comes back after it. */
export function syncBoothLayout(visible: boolean, previousCollapsed = consoleState.monitorSettings.collapsed): void {
  if (!isBuilt) return
  const begins = visible && !narrowConsole.matches
  if (begins === wideBooth) return
  wideBooth = begins
  const { liveAssistant } = consoleState
  if (begins) {
    workbenchCollapsedBeforeBooth = previousCollapsed
    placeBeforeBooth = liveAssistant.place()
  }
  setMonitorCollapsed(begins || workbenchCollapsedBeforeBooth, { remember: false })
  // Its pages have been sent.
  if (!begins && liveAssistant.place() !== placeBeforeBooth) liveAssistant.revealPlace()
}

export const syncBoothWithPage = () => syncBoothLayout(boothShown())

function wireHeader(): void {
  const toggleDrawer = () => {
    setMonitorCollapsed(!consoleState.monitorSettings.collapsed)
    showPlace()
  }
  $('#workbench-toggle').addEventListener('click', toggleDrawer)
  // The head closes the drawer, never its own disclosure.
  drawer.summary.addEventListener('click', event => event.preventDefault())
  drawer.summary.addEventListener('keydown', event => {
    if (event.key !== 'Enter' && event.key !== ' ') return
    event.preventDefault()
    if (!event.repeat) toggleDrawer()
  })
  drawer.close.addEventListener('click', () => setMonitorCollapsed(true))
}

function wireDismissal(): void {
  drawer.boundary.addEventListener('click', event => {
    if (event.target === drawer.boundary && isOverlay()) setMonitorCollapsed(true)
  })
  answerKey('drawerClose', ({ event }) => {
    if (event.defaultPrevented || !isOverlay() || document.querySelector(':popover-open')) return 'next row'
    setMonitorCollapsed(true)
  })
  const showContentOfEntry = (event: MouseEvent) => {
    const entry = event.target instanceof Element && event.target.closest('button')
    if (!entry || entry.disabled || !(narrowConsole.matches || isOverlay())) return
    if (!consoleState.monitorSettings.collapsed || isPreviewView()) setMonitorCollapsed(true)
    if (!singleColumn.matches) return
    narrowContentScroll = 0
    window.scrollTo({ top: 0, behavior: 'instant' })
  }
  // Captured: a console page that the entry opens then finds the content free and holds it inert for itself.
  $('#console-navigation-items').addEventListener('click', showContentOfEntry, { capture: true })
}

/** Follows the window across the two breakpoints. */
function wireWindowSizes(): void {
  narrowConsole.addEventListener('change', () => {
    // Each width has its own way to the workbench, and hides the other one.
    const ways = [$('#workbench-toggle'), $('#console-view')]
    if (ways.some(way => way.contains(document.activeElement))) {
      focusQuietly(narrowConsole.matches ? viewButton('workbench') : $('#workbench-toggle'))
    }
    let state = consoleState.monitorSettings.collapsed
    if (narrowConsole.matches) state = narrowWorkbenchCollapsed
    else if (canDockWorkbench()) state = wideWorkbenchCollapsed
    syncBoothLayout(boothShown(), state)
    if (!wideBooth) setMonitorCollapsed(state, { remember: false })
  })
  singleColumn.addEventListener('change', () => {
    if (singleColumn.matches || !isPreviewView()) return
    if (document.activeElement === viewButton('preview')) {
      focusQuietly(
        narrowConsole.matches
          ? viewButton('content')
          : document.querySelector<HTMLElement>('#console-navigation-items [aria-pressed="true"]'),
      )
    }
    setMonitorCollapsed(true, { remember: false })
  })
}

/** The drawer's panels, from the top; until now they waited in the page. */
function drawerPanels(): HTMLElement[] {
  const { liveAssistant } = consoleState
  return [
    liveAssistant.returnPanel,
    liveAssistant.audioDock,
    $('#live-assistant'),
    $('#recent-panel'),
    $('#sermon-shortcuts'),
  ]
}

/** Builds the drawer with its panels; how it behaves follows with `startWorkbench`. */
export function buildWorkbench(): void {
  const saved = readDrawerLayout()
  wideWorkbenchCollapsed = saved.collapsed
  // Its width has to be measured before it may open: open, it would cover the content and take the focus out of it.
  consoleState.monitorSettings = { ...saved, collapsed: true }
  drawer = buildDrawer(drawerPanels())
  drawer.aside.dataset.collapsed = 'true'
  $('#console-content').after(drawer.boundary)
  showView = mountViewSwitch($('#console-view'), view => {
    setMonitorCollapsed(view !== 'workbench', { preview: view === 'preview' })
    showPlace()
  })
  $<HTMLButtonElement>('#workbench-toggle').disabled = false
  isBuilt = true
  applyMonitorLayout()
}

export function startWorkbench(): void {
  wireHeader()
  wireDismissal()
  wireResizing(drawer, {
    resize(width) {
      if (!narrowConsole.matches) resizeMonitor(width)
    },
    reset() {
      setWidth()
      focusQuietly(drawer.close)
      applyMonitorLayout()
      placeMonitor()
    },
    save: saveMonitorSettings,
  })
  wireWindowSizes()
  new ResizeObserver(placeMonitor).observe($('#console-header'))
  window.addEventListener('resize', placeMonitor)
  window.addEventListener('scroll', placeMonitor)
  $('#recent-panel').addEventListener('toggle', () => requestAnimationFrame(placeMonitor))
  placeMonitor()
  const opens = !narrowConsole.matches && !wideWorkbenchCollapsed && canDockWorkbench()
  setMonitorCollapsed(!opens, { remember: false })
  // The page begins with the drawer in its place.
  for (const slide of drawer.aside.getAnimations()) slide.finish()
}

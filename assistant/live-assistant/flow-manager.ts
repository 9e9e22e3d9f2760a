// The room of the saved flows: it lies over the console, below the top bar. List and details are drawn from the
// records each time; nothing of the room is stored.

import { flowIndexKey, lastRunKey, readFlowIndex, readLastRun } from '../../common/flow-records.ts'
import { interfaceErrorMessage } from '../../common/i18n.ts'
import { storage } from '../../common/storage.ts'
import { $, isDialogOpen } from '../../common/ui-actions.ts'
import type { Assistant } from './assistant.ts'
import { createBundles } from './flow-manager/bundles.ts'
import { createFlowDetail } from './flow-manager/flow-detail.ts'
import { createFlowList } from './flow-manager/flow-list.ts'
import { createNameForm } from './flow-manager/name-form.ts'
import type { ManagerOperations } from './operations.ts'

/**
 * Opens, redraws and closes the room in which saved flows are listed, inspected and renamed.
 * `showFlows` reads the stored index into the shared `state`, then `renderFlowWorkspace` draws the
 * list and the selected flow from it. The selection lives in `state.managerSelection`, which both
 * the list callback and `showFlows` set before a redraw. Opening waits for storage, so `request`
 * decides whether a finished read may still show the room.
 */
const openClass = 'flow-workspace-open'
/** Where the focus goes when the opener can't take it. */
const waysBack = ['#assistant-flows', '#workbench-toggle', '#console-view-workbench']

/**
 * `focus()` does nothing on a hidden, disabled or inert control, so each way back is tested first
 * and the next one gets its turn.
 */
function canTakeFocus(control: HTMLElement): boolean {
  const isVisible = control.isConnected && control.checkVisibility({ visibilityProperty: true })
  return isVisible && !control.matches(':disabled') && !control.closest('[inert]')
}

export function createFlowManager(assistant: Assistant): ManagerOperations {
  const { state, operations } = assistant
  const screen = $('#flow-manager-screen')
  const title = $('#flow-manager-title')
  const bundles = createBundles(assistant)
  const detail = createFlowDetail(assistant, bundles)
  const drawList = createFlowList(assistant, id => {
    state.managerSelection = id
    operations.feedback(bundles.progress())
    renderFlowWorkspace({ focus: true })
  })
  const showNameForm = createNameForm(assistant, $('#flow-manager-detail'))
  let managerOpener: HTMLElement | undefined
  let isNaming = false
  /** What was asked for last: to open the room or to close it. */
  let request = {}

  async function readFlows(): Promise<void> {
    const [storedIndex, lastRun] = await Promise.all([
      storage.get('preferences', flowIndexKey),
      storage.get('preferences', lastRunKey),
    ])
    state.lastRunFlow = readLastRun(lastRun)
    const index = readFlowIndex(storedIndex)
    // Without a stored index, or with an empty one, the flows already in `state` are kept.
    if (!index?.flows.length) return
    state.flows = index.flows
    // Only a legacy state whose flow is missing from the index is moved to a stored flow: the
    // active one, or the first if the active id matches none.
    if (!state.isLegacy || index.flows.some(({ id }) => id === state.owner.id)) return
    const flow = index.flows.find(({ id }) => id === index.activeId) ?? index.flows[0]!
    operations.setFlow(flow, await storage.get('preferences', flow.id, { files: false }))
  }

  function renderFlowWorkspace({ focus = false } = {}): void {
    isNaming = false
    const { flows, managerSelection } = state
    // A selection that no longer exists, as after a deletion, falls back to the first flow, and
    // the fallback is written back so that list and details agree.
    const selected = flows.find(({ id }) => id === managerSelection) ?? flows[0]
    state.managerSelection = selected?.id
    detail.closeMenu()
    drawList({ focus })
    if (selected) detail.render(selected)
  }

  async function showFlows(id?: string, opener?: HTMLElement): Promise<void> {
    // Each call has its own object. After the waits only the latest request goes on, and closing
    // replaces the object too, so a slow opening can't bring the room back.
    const own = {}
    request = own
    await operations.initialize()
    // What is known of the flows already shows all the same.
    const failure = await readFlows().then(() => '', interfaceErrorMessage)
    if (request !== own) return
    if (opener) managerOpener = opener
    $<HTMLDialogElement>('#assistant-dialog').close()
    // Read before the room is shown, since search and selection depend on it: a fresh opening
    // starts at the owner's flow, while a repeated call without an id keeps the selection.
    const wasHidden = screen.hidden
    // An old search could hide the very flow that was asked for.
    if (wasHidden || id !== undefined) $<HTMLInputElement>('#flow-manager-search').value = ''
    if (id !== undefined) state.managerSelection = id
    else if (wasHidden) state.managerSelection = state.owner.id
    screen.hidden = false
    document.body.classList.add(openClass)
    operations.feedback(failure || bundles.progress())
    renderFlowWorkspace()
    title.focus({ preventScroll: true })
    document.querySelector('#flow-manager-list [aria-current]')?.scrollIntoView({ block: 'nearest' })
  }

  function closeFlowWorkspace(restoreFocus = true): void {
    // Set even when the room is hidden, to cancel an opening that still waits for its data.
    request = {}
    if (screen.hidden) return
    detail.closeMenu()
    screen.hidden = true
    document.body.classList.remove(openClass)
    operations.render()
    // Looked up after `render`, so that the controls are judged as they stand now. The opener
    // comes first, then the fixed ways in their order.
    const ways = [managerOpener, ...waysBack.map(way => document.querySelector<HTMLElement>(way))]
    managerOpener = undefined
    if (restoreFocus) ways.find(way => way && canTakeFocus(way))?.focus({ preventScroll: true })
  }

  const editFlowName: ManagerOperations['editFlowName'] = (...form) => {
    detail.closeMenu()
    operations.feedback(bundles.progress())
    // Tells Escape that a name form is open; the next redraw of the workspace resets it.
    isNaming = true
    showNameForm(...form)
  }

  $('#flow-manager-back').addEventListener('click', () => closeFlowWorkspace())
  $('#flow-manager-new').addEventListener('click', () => editFlowName('new'))

  // On the document, since a press beside the controls leaves the focus there.
  document.addEventListener('keydown', event => {
    const { key, target, defaultPrevented, isComposing } = event
    if (key !== 'Escape' || defaultPrevented || isComposing || screen.hidden || isDialogOpen()) return
    // Keys from elsewhere in the console are not for this room, but the body counts because a
    // press beside the controls leaves the focus there.
    const isHere = target === document.body || (target instanceof Node && screen.contains(target))
    if (!isHere || screen.inert || !screen.checkVisibility()) return
    event.preventDefault()
    // One press undoes one layer: first the open menu, then the name form, and only then the room.
    if (detail.closeMenu({ focus: true })) return
    if (isNaming) renderFlowWorkspace({ focus: true })
    else closeFlowWorkspace()
  })

  return { showFlows, closeFlowWorkspace, renderFlowWorkspace, editFlowName }
}

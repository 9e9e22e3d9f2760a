// The room of the saved flows: it lies over the console, below the top bar. List and details are drawn from the
// records each time; nothing of the room is stored.

import { drawNow, drawn, whenChanged } from '../../common/signals.ts'
import { $, isDialogOpen } from '../../common/ui-actions.ts'
import { editFlowName, selectedFlow } from '../list/managing.ts'
import { state } from '../state.ts'
import { holdWindow } from './bundles.ts'
import { closeFlowMenu, drawFlowDetail } from './flow-detail.ts'
import { emptySearch, setupFlowList } from './flow-list.ts'
import { closeFlowWorkspace } from './leaving.ts'
import { leaveForm, showNameForm } from './name-form.ts'
import { setupSourceMenu } from './source-menu.ts'

const openClass = 'flow-workspace-open'
const screen = $('#flow-manager-screen')
const title = $('#flow-manager-title')

/** What the details are drawn from. The progress of a service is left out, so that search and scrolling stay. */
function detailBasis(): unknown {
  const { managing, managerForm, owner, version } = state
  if (!managing || managerForm) return managerForm
  const flow = selectedFlow()
  return JSON.stringify([flow, flow?.id === owner.id && version])
}

function drawDetail(): void {
  const { managing, managerForm } = state
  const flow = selectedFlow()
  closeFlowMenu()
  if (managerForm) showNameForm(managerForm)
  else if (managing && flow) drawFlowDetail(flow)
}

function arrive(isReturn: boolean): void {
  if (!isReturn) emptySearch()
  drawNow()
  title.focus({ preventScroll: true })
  document.querySelector('#flow-manager-list [aria-current]')?.scrollIntoView({ block: 'nearest' })
}

export function setupFlowManager(): void {
  setupFlowList()
  setupSourceMenu()
  holdWindow()
  $('#flow-manager-back').addEventListener('click', () => closeFlowWorkspace())
  $('#flow-manager-new').addEventListener('click', () => editFlowName('new'))

  // On the document, since a press beside the controls leaves the focus there.
  document.addEventListener('keydown', event => {
    const { key, target, defaultPrevented, isComposing } = event
    if (key !== 'Escape' || defaultPrevented || isComposing || !state.managing || isDialogOpen()) return
    const isHere = target === document.body || (target instanceof Node && screen.contains(target))
    if (!isHere || screen.inert || !screen.checkVisibility()) return
    event.preventDefault()
    if (closeFlowMenu({ focus: true })) return
    if (state.managerForm) leaveForm()
    else closeFlowWorkspace()
  })

  drawn(() => {
    screen.hidden = !state.managing
    document.body.classList.toggle(openClass, !screen.hidden)
  })
  whenChanged(detailBasis, drawDetail)
  whenChanged(
    () => state.managing,
    managing => {
      if (managing) arrive(managing.isReturn)
    },
  )
}

// One saved flow: its name, what can be done with it, and its cues.

import { type FlowEntry, readListRecord } from '../../common/flow-records.ts'
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { storage } from '../../common/storage.ts'
import { $, actionIcon, anchorCommandPopover, button, element } from '../../common/ui-actions.ts'
import { feedback, guarded, ownerId } from '../busy.ts'
import { closeDialog, openQuestion } from '../dialog.ts'
import { given } from '../given.ts'
import { addDocumentToFlow, documentAddedMessage } from '../list/documents.ts'
import { deleteFlow } from '../list/flows.ts'
import { editFlowName, showFlows } from '../list/managing.ts'
import { showFlowUpdates } from '../panel/flow-updates.ts'
import { showReadiness } from '../readiness/dialog.ts'
import { state } from '../state.ts'
import { exportFlow, importFlow } from './bundles.ts'
import { focusFlow } from './flow-list.ts'
import { renderFlowQueue } from './flow-queue.ts'
import { closeFlowWorkspace, openFlow } from './leaving.ts'

interface MenuEntry {
  label: string
  icon: string
  run(): unknown
  /** Whether the entry is disabled, asked each time when the menu opens. */
  rests?(): boolean
}

const detail = $('#flow-manager-detail')
/**
 * Export, import and the check before a service are offered only where the host provides this
 * bridge.
 */
const hasBundles = 'flowBackupControl' in window
/** Labels of the entries whose work is still running. */
const running = new Set<string>()

/**
 * `guarded` tells of a failure and doesn't throw it, so the label is taken out again either way.
 * Labels carry no flow: an export that runs for one flow also disables the entry in another's
 * menu.
 */
async function runEntry({ label, run }: MenuEntry): Promise<void> {
  running.add(label)
  await guarded(run)
  running.delete(label)
}

async function appendDocument(): Promise<void> {
  const deck = given.getPresentation()
  // The menu entry rests only when there is no presentation at all. One without a `deckId`, or
  // made for quick use, gets this far, and `runEntry` shows the message.
  if (!deck?.deckId || deck.quickUse) throw new Error(t('请先打开要加入流程的文档。'))
  // `ownerId()` is read before the wait, so the pages belong to the flow that was open when the
  // entry was chosen.
  const cues = await addDocumentToFlow(deck, ownerId())
  closeFlowWorkspace()
  feedback(state.isLegacy ? t('已追加当前文档的 {0} 页。', [cues.length]) : documentAddedMessage(deck, cues))
}

const updateFlow = () =>
  showFlowUpdates(showFlows, {
    afterApply() {
      closeDialog()
      focusFlow()
    },
  })

async function removeFlow(flow: FlowEntry): Promise<void> {
  // If this fails, the dialog stays open and `guarded` writes the reason into it.
  const wasCurrent = await deleteFlow(flow)
  // Closed before `feedback`, which would otherwise also write into the dialog that is about to
  // go. `state.owner` is read after the deletion, so the message names the flow that is current
  // now.
  closeDialog()
  focusFlow()
  const { name } = flow
  feedback(
    wasCurrent ? t('已删除「{0}」。当前流程为「{1}」。', [name, state.owner.name]) : t('已删除「{0}」。', [name]),
  )
}

function confirmFlowDeletion(flow: FlowEntry): void {
  // The class 'danger' does more than colour: `openQuestion` looks for it and then focuses the
  // cancel button, so a stray Enter deletes nothing.
  const remove = button(t('删除流程'), () => void guarded(() => removeFlow(flow)), 'danger')
  const text = t('删除后无法恢复。文档和素材仍保留在资料库中。')
  openQuestion(t('删除「{0}」？', [flow.name]), text, actionIcon(remove, 'trash'))
}

/** The one that was played last, whatever the index knows of it. */
function previousFlow(): FlowEntry | undefined {
  const { lastRunFlow, flows, owner, items } = state
  // Nothing is known of a last run, so the open flow serves as the source, but only if it has cues
  // to copy.
  if (lastRunFlow === undefined) return items.length ? owner : undefined
  // A flow that the index doesn't list still gets an entry, with a general name, because its id is
  // enough to refer to it.
  return flows.find(({ id }) => id === lastRunFlow) ?? { id: lastRunFlow, name: t('上次流程') }
}

function menuEntries(flow: FlowEntry): MenuEntry[] {
  const previous = previousFlow()
  const isCarrying = () => state.carrying !== ''
  const entries: (MenuEntry | false | undefined)[] = [
    { label: t('重命名'), icon: 'edit', run: () => editFlowName('rename', flow) },
    previous && { label: t('从上次复制'), icon: 'history', run: () => editFlowName('last', previous) },
    ...(flow.id === state.owner.id
      ? [
          {
            label: t('追加当前文档'),
            icon: 'slides',
            run: appendDocument,
            // Asked when the menu opens, since a document may have been opened or closed after
            // this detail was drawn.
            rests: () => !given.getPresentation(),
          },
          { label: t('更新本场流程'), icon: 'reset', run: updateFlow },
        ]
      : []),
    hasBundles && {
      label: t('导出整场'),
      icon: 'upload',
      run: () => exportFlow(flow.id),
      rests: isCarrying,
    },
    hasBundles && { label: t('导入整场'), icon: 'download', run: importFlow, rests: isCarrying },
  ]
  // Entries that don't apply are `false` or `undefined` up to here. This drops them and keeps the
  // order.
  return entries.filter(entry => typeof entry === 'object')
}

function moreActions(flow: FlowEntry): HTMLElement[] {
  const more = actionIcon(
    button(t('更多操作'), () => {}),
    'more',
    { compact: true },
  )
  more.id = 'flow-manager-more-button'
  const menu = element('div')
  menu.id = 'flow-manager-more-menu'
  menu.role = 'menu'
  menu.ariaLabel = t('更多操作')
  const item = (entry: MenuEntry, className?: string) => {
    const action = button(
      entry.label,
      () => {
        // The menu closes and its button takes the focus before the work starts. `openDialog`
        // remembers the focused element as its opener, and a hidden menu item couldn't take the
        // focus back.
        menu.hidePopover()
        more.focus({ preventScroll: true })
        void runEntry(entry)
      },
      className,
    )
    action.role = 'menuitem'
    action.tabIndex = -1
    return actionIcon(action, entry.icon)
  }
  // Each entry is kept with its button, so that the listener below can disable it. The deletion
  // isn't among them and can always be chosen.
  const entries = menuEntries(flow).map(entry => ({ ...entry, action: item(entry) }))
  const removal = { label: t('删除流程'), icon: 'trash', run: () => confirmFlowDeletion(flow) }
  menu.append(...entries.map(({ action }) => action), element('hr'), item(removal, 'danger'))
  anchorCommandPopover(more, menu, { align: 'end', menu: true, takesFocus: true })
  // Runs before the menu is visible, so entries never change under the pointer. An entry rests
  // while its own work runs or its `rests` says so.
  menu.addEventListener('beforetoggle', () => {
    for (const { action, label, rests } of entries) action.disabled = running.has(label) || rests?.() === true
  })
  return [more, menu]
}

function mainAction(flow: FlowEntry): HTMLElement | undefined {
  // A flow that isn't open can be opened; the open one gets the readiness check instead, or no
  // main button where the bridge is missing.
  if (flow.id !== state.owner.id) {
    const open = button(t('打开流程'), () => void guarded(() => openFlow(flow.id)), 'primary')
    return actionIcon(open, 'folder')
  }
  if (!hasBundles) return undefined
  return actionIcon(
    button(t('开场检查'), () => void guarded(showReadiness)),
    'list',
  )
}

function head(flow: FlowEntry): HTMLElement {
  const main = mainAction(flow)
  const copy = actionIcon(
    button(t('复制流程'), () => editFlowName('copy', flow)),
    'copy',
  )
  const actions = element('div', 'flow-actions')
  actions.append(...(main ? [main] : []), copy, ...moreActions(flow))
  const heading = element('h3', '', flow.name)
  heading.title = flow.name
  const header = element('header')
  header.append(heading, actions)
  return header
}

/**
 * Reads a flow that isn't open from storage and shows it, or shows the reason and a button to try
 * again. Failures end here, which is why callers may drop the promise.
 */
async function renderStored(content: HTMLElement, flow: FlowEntry): Promise<void> {
  const note = element('p', 'empty-text', t('正在读取…'))
  note.role = 'status'
  content.append(note)
  try {
    const record = readListRecord(await storage.get('preferences', flow.id, { files: false }))
    // Meanwhile another flow may be shown.
    if (!content.isConnected) return
    note.remove()
    renderFlowQueue(content, flow, record, false)
  } catch (error) {
    note.textContent = interfaceErrorMessage(error)
    const retry = button(
      t('重试'),
      () => {
        // Clears the message together with the pressed button. The focus would be lost with it, so
        // `focusFlow` gives it a new place.
        content.replaceChildren()
        void renderStored(content, flow)
        focusFlow()
      },
      'flow-retry',
    )
    content.append(retry)
  }
}

/** The chosen flow, in place of what stood there. */
export function drawFlowDetail(flow: FlowEntry): void {
  // A new element for each draw: a read that is still under way finds its own one detached and
  // stops, instead of filling the details of another flow.
  const content = element('div', 'flow-content')
  detail.replaceChildren(head(flow), content)
  if (flow.id !== state.owner.id) {
    void renderStored(content, flow)
    return
  }
  // The open flow is drawn from `state` at once, because its cues and position are already in
  // memory.
  const { items: liveQueue, lastPlayed: cursor } = state
  renderFlowQueue(content, flow, { liveQueue, cursor }, true)
}

/** Answers whether it was open. */
export function closeFlowMenu({ focus = false } = {}): boolean {
  // Looked up each time, since every draw replaces the menu. No menu, or a closed one, answers
  // false, so the caller can let the key do something else.
  const menu = detail.querySelector<HTMLElement>('#flow-manager-more-menu')
  if (!menu?.matches(':popover-open')) return false
  menu.hidePopover()
  if (focus) $('#flow-manager-more-button').focus({ preventScroll: true })
  return true
}

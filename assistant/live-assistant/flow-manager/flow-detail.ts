// One saved flow: its name, what can be done with it, and its cues.

import { type FlowEntry, readListRecord } from '../../../common/flow-records.ts'
import { interfaceErrorMessage, t } from '../../../common/i18n.ts'
import { storage } from '../../../common/storage.ts'
import { $, actionIcon, anchorCommandPopover, button, element } from '../../../common/ui-actions.ts'
import type { Assistant } from '../assistant.ts'
import type { Bundles } from './bundles.ts'
import { createFlowQueue } from './flow-queue.ts'

/**
 * Draws the details of one saved flow: its heading, its actions with a menu, and its cues.
 * `render` replaces the whole panel each time, taking the cues of the owner's flow from the live
 * `state` and those of another flow from storage. Menu work passes through `runEntry`, whose
 * `running` set outlives these redraws and keeps an entry disabled until its work ends.
 * `closeMenu` finds the menu in the current panel, so it works after any redraw.
 */
interface MenuEntry {
  label: string
  icon: string
  run(): unknown
  /** Asked each time when the menu opens. */
  rests?(): boolean
}

export interface FlowDetail {
  render(flow: FlowEntry): void
  /** Answers whether it was open. */
  closeMenu(options?: { focus?: boolean }): boolean
}

export function createFlowDetail(assistant: Assistant, bundles: Bundles): FlowDetail {
  const { options, state, operations } = assistant
  const detail = $('#flow-manager-detail')
  const renderFlowQueue = createFlowQueue(assistant)
  // Without this host control the bundle entries and the check before the start are left out.
  const hasBundles = 'flowBackupControl' in window
  /** The entries of the menu whose work goes on, by their names. */
  const running = new Set<string>()

  async function runEntry({ label, run }: MenuEntry): Promise<void> {
    running.add(label)
    await operations.guarded(run)
    running.delete(label)
  }

  async function appendDocument(): Promise<void> {
    const deck = options.getPresentation()
    if (!deck?.deckId || deck.quickUse) throw new Error(t('请先打开要加入流程的文档。'))
    // The cues are added before the room closes, so a failure leaves the operator where the entry
    // was chosen.
    const cues = await operations.addDocumentToFlow(deck, operations.ownerId())
    operations.closeFlowWorkspace()
    operations.feedback(
      state.isLegacy ? t('已追加当前文档的 {0} 页。', [cues.length]) : operations.documentAddedMessage(deck, cues),
    )
  }

  // Once the updates are applied, the dialog closes and the room is drawn anew, as its cues would
  // otherwise still show the former state.
  const updateFlow = () =>
    operations.showFlowUpdates(undefined, {
      afterApply() {
        $<HTMLDialogElement>('#assistant-dialog').close()
        operations.renderFlowWorkspace({ focus: true })
      },
    })

  // Only asks; the deletion runs when the button in the question is pressed.
  function confirmFlowDeletion(flow: FlowEntry): void {
    const remove = button(t('删除流程'), () => void operations.guarded(() => operations.deleteFlow(flow)), 'danger')
    const text = t('删除后无法恢复。文档和素材仍保留在资料库中。')
    operations.openQuestion(t('删除「{0}」？', [flow.name]), text, actionIcon(remove, 'trash'))
  }

  /** The one that was played last, whatever the index knows of it. */
  function previousFlow(): FlowEntry | undefined {
    const { lastRunFlow, flows, owner, items } = state
    // With no recorded run, the owner's flow stands in as long as it has items; an empty one gives
    // no entry for copying.
    if (lastRunFlow === undefined) return items.length ? owner : undefined
    // A flow that the index no longer lists still gets an entry under a general name, since its id
    // is enough to refer to it.
    return flows.find(({ id }) => id === lastRunFlow) ?? { id: lastRunFlow, name: t('上次流程') }
  }

  function menuEntries(flow: FlowEntry): MenuEntry[] {
    const previous = previousFlow()
    // A function rather than a value, because the menu may be opened long after it was built.
    const isCarrying = () => bundles.progress() !== ''
    const entries: (MenuEntry | false | undefined)[] = [
      { label: t('重命名'), icon: 'edit', run: () => operations.editFlowName('rename', flow) },
      previous && { label: t('从上次复制'), icon: 'history', run: () => operations.editFlowName('last', previous) },
      ...(flow.id === state.owner.id
        ? [
            {
              label: t('追加当前文档'),
              icon: 'slides',
              run: appendDocument,
              rests: () => !options.getPresentation(),
            },
            { label: t('更新本场流程'), icon: 'reset', run: updateFlow },
          ]
        : []),
      hasBundles && {
        label: t('导出整场'),
        icon: 'upload',
        run: () => bundles.exportFlow(flow.id),
        rests: isCarrying,
      },
      hasBundles && { label: t('导入整场'), icon: 'download', run: bundles.importFlow, rests: isCarrying },
    ]
    // Conditions that don't hold leave `false` or `undefined` in the array, and this drops them.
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
          menu.hidePopover()
          // The menu item is hidden by now. A dialog opened by the entry remembers the focused
          // element as its opener, so the focus has to be on a control that stays.
          more.focus({ preventScroll: true })
          void runEntry(entry)
        },
        className,
      )
      action.role = 'menuitem'
      action.tabIndex = -1
      return actionIcon(action, entry.icon)
    }
    const entries = menuEntries(flow).map(entry => ({ ...entry, action: item(entry) }))
    const removal = { label: t('删除流程'), icon: 'trash', run: () => confirmFlowDeletion(flow) }
    // The removal stands apart from `entries`, so the check on opening never disables it.
    menu.append(...entries.map(({ action }) => action), element('hr'), item(removal, 'danger'))
    anchorCommandPopover(more, menu, { align: 'end', menu: true, takesFocus: true })
    // States are worked out just before the menu shows, so work begun or ended since the last
    // redraw is taken into account.
    menu.addEventListener('beforetoggle', () => {
      for (const { action, label, rests } of entries) action.disabled = running.has(label) || rests?.() === true
    })
    return [more, menu]
  }

  // A flow other than the owner's can be opened; the owner's flow is open already and offers the
  // check instead, if the host supports it.
  function mainAction(flow: FlowEntry): HTMLElement | undefined {
    if (flow.id !== state.owner.id) {
      const open = button(t('打开流程'), () => void operations.guarded(() => operations.chooseFlow(flow.id)), 'primary')
      return actionIcon(open, 'folder')
    }
    if (!hasBundles) return undefined
    return actionIcon(
      button(t('开场检查'), () => void operations.guarded(operations.showReadiness)),
      'list',
    )
  }

  function head(flow: FlowEntry): HTMLElement {
    const main = mainAction(flow)
    const copy = actionIcon(
      button(t('复制流程'), () => operations.editFlowName('copy', flow)),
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

  async function renderStored(content: HTMLElement, flow: FlowEntry): Promise<void> {
    const note = element('p', 'empty-text', t('正在读取…'))
    note.role = 'status'
    content.append(note)
    try {
      // Disconnected content means that a later `render` has replaced the panel, and this answer
      // belongs to a flow no longer shown.
      const record = readListRecord(await storage.get('preferences', flow.id, { files: false }))
      // Meanwhile another flow may be shown.
      if (!content.isConnected) return
      note.remove()
      renderFlowQueue(content, flow, record, false)
    } catch (error) {
      note.textContent = interfaceErrorMessage(error)
      // Trying again redraws the whole workspace, which makes new content and reads the record
      // once more.
      content.append(button(t('重试'), () => operations.renderFlowWorkspace({ focus: true }), 'flow-retry'))
    }
  }

  return {
    render(flow) {
      const content = element('div', 'flow-content')
      detail.replaceChildren(head(flow), content)
      if (flow.id !== state.owner.id) {
        void renderStored(content, flow)
        return
      }
      const { items: liveQueue, version: liveQueueVersion, lastPlayed: cursor } = state
      // `cursor` is left out entirely when nothing has been played, instead of being passed as
      // `undefined`.
      renderFlowQueue(content, flow, { liveQueue, liveQueueVersion, ...(cursor !== undefined && { cursor }) }, true)
    },
    closeMenu({ focus = false } = {}) {
      const menu = detail.querySelector<HTMLElement>('#flow-manager-more-menu')
      // Covers both a panel without a menu and a closed one. The answer lets Escape tell whether
      // this press has been used up.
      if (!menu?.matches(':popover-open')) return false
      menu.hidePopover()
      if (focus) $('#flow-manager-more-button').focus({ preventScroll: true })
      return true
    },
  }
}

// What the list is played from: the button that names it, its menu, and the checks of a whole service.

import { t } from '../../common/i18n.ts'
import {
  $,
  actionIcon,
  anchorCommandPopover,
  button,
  element,
  writeHidden,
  writeName,
  writeText,
  writeTitle,
} from '../../common/ui-actions.ts'
import { controlsBusy, guarded, isWorking } from '../busy.ts'
import { listLocalDocuments } from '../list/documents.ts'
import { editFlowName, showFlows } from '../list/managing.ts'
import { showDocumentSources } from '../panel/document-picker.ts'
import { showFlowUpdates } from '../panel/flow-updates.ts'
import { drawnInPlace } from '../panel/kept-focus.ts'
import { showReadiness } from '../readiness/dialog.ts'
import { state } from '../state.ts'

/**
 * Two buttons can open the saved flows: this one for an ordinary list, and the one in flows for a
 * legacy list. drawSource shows at most one of them.
 */
const source = $<HTMLButtonElement>('#assistant-playback-source')
const label = $('#assistant-source-label')
const menu = $('#assistant-source-menu')
const owner = $('#assistant-owner')
const flows = $<HTMLButtonElement>('#assistant-flows')
const readiness = $<HTMLButtonElement>('#assistant-readiness')
const review = $<HTMLButtonElement>('#assistant-review-flow-updates')

/**
 * The menu closes and the button gets the focus before the action runs, so the focus is not left
 * on an item that has vanished. Failures of the action go to guarded.
 */
function sourceAction(id: string, icon: string, text: string, hint: string, run: () => unknown): HTMLButtonElement {
  const item = button('', () => {
    menu.hidePopover()
    source.focus({ preventScroll: true })
    void guarded(run)
  })
  item.id = id
  item.role = 'menuitem'
  // Items of a menu stay out of the Tab order.
  item.tabIndex = -1
  const words = element('span', 'source-words')
  const details = element('small', '', hint)
  details.id = `${id}-hint`
  item.setAttribute('aria-describedby', details.id)
  // Without a label of its own the item would be named by its whole content, and the hint would be
  // read as name and as description.
  item.ariaLabel = `${text}…`
  words.append(`${text}…`, details)
  item.append(words)
  return actionIcon(item, icon)
}

/**
 * The documents are read first: if that fails, the room of the flows stays closed. The form comes
 * last because it is drawn inside that room. An empty list is passed on, since the form has a note
 * for it.
 */
async function createFlowFromDocument(): Promise<void> {
  const documents = await listLocalDocuments()
  await showFlows(undefined, source)
  editFlowName('document', undefined, { documents })
}

/**
 * A document takes precedence over a saved flow. With neither, the text is the invitation to
 * choose.
 */
function sourceText(): string {
  if (state.owner.deckId !== undefined) return t('文档 · {0}', [state.owner.name])
  return state.usingSavedFlow ? t('流程 · {0}', [state.owner.name]) : t('选择待播来源')
}

/**
 * Draws everything from the state and may run at any time. Two measures of being occupied apply:
 * isWorking locks the sources, controlsBusy the checks.
 */
function drawSource(): void {
  const isBusy = controlsBusy()
  const { isLegacy, tab, owner: flow } = state
  const isFlowView = tab === 'queue'
  const text = sourceText()
  writeName(label, text)
  writeTitle(source, text)
  source.ariaLabel = text
  // The items are included because the menu may be open when work begins.
  for (const item of [source, ...menu.querySelectorAll('button')]) item.disabled = isWorking()
  const hasSource = isFlowView && !isLegacy
  // A popover lies in the top layer and would stay in sight after its button is hidden.
  if (!hasSource && menu.matches(':popover-open')) menu.hidePopover()
  writeHidden(source, !hasSource)

  // The default name tells the operator nothing, so it is not shown. A document that happens to
  // have this name still is.
  const isUnnamed = flow.deckId === undefined && flow.name === t('本场流程')
  writeHidden(owner, !isLegacy || !isFlowView || isUnnamed)
  writeText(owner, flow.name)
  writeTitle(owner, flow.name)
  writeHidden(flows, !isLegacy || !isFlowView)
  flows.disabled = isWorking()
  // A description is read out even when its element is hidden, so the reference has to go as well.
  if (owner.hidden) flows.removeAttribute('aria-describedby')
  else flows.setAttribute('aria-describedby', owner.id)

  writeHidden(readiness, !isFlowView)
  readiness.disabled = isBusy
  // Only a saved flow that has become stale has updates to look through.
  writeHidden(review, !isFlowView || !state.usingSavedFlow || !state.staleSavedFlow)
  review.disabled = isBusy
}

/**
 * To be called once: another call would append the three items again and double the listeners.
 */
export function setupSourceMenu(): void {
  const documentItem = sourceAction(
    'assistant-choose-document-source',
    'slides',
    t('打开已有文档'),
    t('载入待播清单，保留大屏画面'),
    () => showDocumentSources(),
  )
  const flowItem = sourceAction(
    'assistant-manage-flows',
    'folder',
    t('打开已有流程'),
    t('沿用之前排好的播放顺序'),
    () => showFlows(undefined, source),
  )
  const documentFlowItem = sourceAction(
    'assistant-create-flow-from-library',
    'plus',
    t('从已有文档新建流程'),
    t('带入页面和插入项，可独立编排'),
    createFlowFromDocument,
  )

  menu.role = 'menu'
  menu.ariaLabel = t('选择待播来源')
  menu.append(documentItem, flowItem, documentFlowItem)
  anchorCommandPopover(source, menu, { menu: true, takesFocus: true })
  // The button hands itself over as the opener, to which the focus can return when the room
  // closes.
  flows.addEventListener('click', () => showFlows(undefined, flows))
  readiness.addEventListener('click', () => showReadiness())
  review.addEventListener('click', () => {
    void guarded(() => showFlowUpdates())
  })
  // Comes last, so that even the first drawing finds the items of the menu.
  drawnInPlace(drawSource)
}

// Finds pages of older versions in the list, and brings them up to date where they are known again.

import type { Cue } from '../../common/flow-records.ts'
import type { DeckDetails } from '../../common/frames/presentation.ts'
import { joinList, t } from '../../common/i18n.ts'
import { button, element } from '../../common/ui-actions.ts'
import { findNewestPage, type NewestPage, readDetails } from '../../presentations/pages.ts'
import { feedback, guarded, ownerId } from '../busy.ts'
import { openDialog } from '../dialog.ts'
import type { PageCue } from '../list/cues.ts'
import { checkSavedFlowDocuments, presentations, watchList } from '../list/outdated.ts'
import { mutate } from '../list/store.ts'
import { state } from '../state.ts'

/** The documents that have a newer version than some cue, as the library has them. */
type NewerDocuments = ReadonlyMap<string, DeckDetails>

interface Replacement {
  before: PageCue
  after: NewestPage
}

/**
 * What one check found. It holds only as long as neither the list nor the documents change, which
 * is why both are checked again before anything is written.
 */
interface Comparison {
  newer: NewerDocuments
  /** By the ids of their cues. */
  replacements: ReadonlyMap<string, Replacement>
  /**
   * The titles of outdated cues for which no page was found. They are named in the dialog and left
   * as they are in the list.
   */
  unmatched: readonly string[]
}

/**
 * With `only`, the other documents are neither read nor reported. Cues are grouped by document, so
 * that each document's details are read just once.
 */
async function comparePages(only?: string): Promise<Comparison> {
  const newer = new Map<string, DeckDetails>()
  const replacements = new Map<string, Replacement>()
  const unmatched: string[] = []
  for (const [deckId, cues] of Map.groupBy(presentations(), cue => cue.state.deckId)) {
    const details = only === undefined || only === deckId ? await readDetails(deckId) : undefined
    // Any other revision counts as outdated. A document that can't be read has no outdated cues
    // and is skipped, not reported as unmatched.
    const outdated = details ? cues.filter(cue => cue.state.revision !== details.revision) : []
    // Includes documents whose pages all went unmatched. Their titles are still brought up to date
    // if another cue's replacement is applied.
    if (details && outdated.length) newer.set(deckId, details)
    for (const before of outdated) {
      const after = await findNewestPage(before.state, before.pageKey)
      if (after) replacements.set(before.id, { before, after })
      else unmatched.push(before.title)
    }
  }
  return { newer, replacements, unmatched }
}

const changedError = () => new Error(t('本场流程已更改，请重新检查。'))

function replacePages(
  newer: NewerDocuments,
  replacements: ReadonlyMap<string, Replacement>,
  owner: string,
): Promise<true> {
  return mutate(
    list =>
      list.map(cue => {
        const { flowDocument } = cue
        // Independent of the page's replacement: each cue that came with a renamed document gets
        // its new title, also when its own page stays as it was.
        const title = flowDocument && newer.get(flowDocument.deckId)?.title
        const next = title ? { ...cue, flowDocument: { ...flowDocument, title } } : cue
        // Fields of the newest page cover those of the same name, and the rest of the cue is kept.
        // Without a replacement, spreading undefined adds nothing.
        return { ...next, ...replacements.get(cue.id)?.after } as Cue
      }),
    owner,
    async access => {
      // Reads the documents once more with the `access` of this change. If one moved from revision
      // 4 to 5 since the comparison, the pages found then are no longer the newest, and it throws.
      for (const [deckId, { revision }] of newer) {
        const current = await readDetails(deckId, access)
        if (current?.revision !== revision) throw new Error(t('文档又有更新，请重新检查。'))
      }
    },
  )
}

/** `back` leads to where the operator came from, if anywhere. */
export async function showFlowUpdates(
  back?: () => unknown,
  { afterApply, deckId }: { afterApply?: () => void; deckId?: string } = {},
): Promise<void> {
  // Owner and watch are taken before the first wait, so that a change made during the comparison
  // is noticed.
  const owner = ownerId()
  const isUnchanged = watchList()
  const { newer, replacements, unmatched } = await comparePages(deckId)
  if (!isUnchanged()) throw changedError()

  const dialog = openDialog(t('更新本场流程'))
  const count = replacements.size
  const lines = [
    count ? t('可更新 {0} 个待播页，保留流程顺序和插播内容。', [count]) : t('没有可安全更新的待播页。'),
    ...[...replacements.values()].map(({ before, after }) =>
      t('原第 {0} 页「{1}」→ 第 {2} 页「{3}」', [before.state.page, before.title, after.state.page, after.title]),
    ),
  ]
  if (unmatched.length) {
    lines.push(t('以下页面已删除或无法匹配，请在流程中手动替换：{0}', [joinList(unmatched)]))
  }
  const body = element('div', 'dialog-body')
  body.append(...lines.map(line => element('p', '', line)))

  const footer = element('footer')
  const action = (label: string, run: () => unknown, className?: string) => {
    // Disabled while it runs, so that a second press can't start the same action twice. It can be
    // used again afterwards, also when the action failed.
    const control = button(
      label,
      async () => {
        control.disabled = true
        await guarded(run)
        control.disabled = false
      },
      className,
    )
    footer.append(control)
  }
  if (back) action(t('返回流程管理'), back)
  // If every outdated page went unmatched, there is nothing to confirm and only the explanation is
  // shown.
  if (count) {
    const apply = async () => {
      // The dialog may have stood open for a while, so the list is compared again at the moment of
      // the press.
      if (!isUnchanged()) throw changedError()
      await replacePages(newer, replacements, owner)
      // A caller that passes `afterApply` decides what follows, and the dialog isn't closed here.
      if (afterApply) afterApply()
      else dialog.close()
      if (state.usingSavedFlow && !state.isLegacy) void checkSavedFlowDocuments()
      feedback(t('已更新本场流程中的 {0} 页。', [count]))
    }
    action(t('确认更新'), apply, 'primary')
  }
  dialog.append(body, footer)
}

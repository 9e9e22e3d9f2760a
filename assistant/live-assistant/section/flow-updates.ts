// Finds pages of older versions in the list, and brings them up to date where they are known again.

import { type Cue, pageKeyOf } from '../../../common/flow-records.ts'
import type { DeckDetails } from '../../../common/frames/presentation.ts'
import { t } from '../../../common/i18n.ts'
import { storage } from '../../../common/storage.ts'
import { button, element } from '../../../common/ui-actions.ts'
import { readDetails } from '../../../presentations/presentations.ts'
import { feedback, guarded, ownerId } from '../busy.ts'
import { openDialog } from '../dialog.ts'
import { type PageCue, pageKey } from '../list/cues.ts'
import { checkSavedFlowDocuments, presentations, watchList } from '../list/outdated.ts'
import { pagesFromDocument, type StoredDocument } from '../list/play-order.ts'
import { mutate } from '../list/store.ts'
import { state } from '../state.ts'

/** A document that has a newer version than some cue, with its pages by their keys. */
interface NewerDocument {
  details: DeckDetails
  /** The version at which its pages got their keys. */
  origin?: string
  /**
   * Empty when the document is stored without slides; its outdated cues then all end up unmatched.
   */
  pages: ReadonlyMap<string, PageCue>
}

/**
 * By deck id. Holds only documents of which at least one cue is outdated.
 */
type NewerDocuments = ReadonlyMap<string, NewerDocument>

async function readNewer(deckId: string, cues: readonly PageCue[]): Promise<NewerDocument | undefined> {
  const details = await readDetails(deckId)
  // One differing cue is enough to go on: with cues at revisions A and B and the document at B,
  // the one at A still needs its page.
  if (!details || cues.every(cue => cue.state.revision === details.revision)) return undefined
  const document = (await storage.get('presentations', deckId, { files: false })) as StoredDocument | undefined
  // Details and document are read one after the other, and a save may fall between. Pages are
  // built only when both have the same revision.
  if (!document || document.revision !== details.revision) return undefined
  const pages = document.slides ? pagesFromDocument(details, document) : []
  return {
    details,
    origin: document.flowPageOriginRevision,
    pages: new Map(pages.map(page => [pageKey(page), page])),
  }
}

/** The page's new version. A cue without a key is known by its number only from before the first edit. */
function findNewPage(cue: PageCue, { origin, pages }: NewerDocument): PageCue | undefined {
  const { revision, page } = cue.state
  // A cue for page 3 without a key gets the key of page 3 if its revision is the origin. At a
  // later revision pages may have moved, so it has no key and counts as unmatched.
  const key = cue.pageKey ?? (revision === origin ? pageKeyOf(page) : undefined)
  return key === undefined ? undefined : pages.get(key)
}

function comparePages(items: readonly Cue[], newer: NewerDocuments) {
  const replacements = new Map<string, { before: PageCue; after: PageCue }>()
  const unmatched: string[] = []
  for (const cue of items) {
    const document = cue.kind === 'presentation' ? newer.get(cue.state.deckId) : undefined
    // Cues that are current already land in neither result. The second look at `kind` is for the
    // type checker, which can't infer it from `document`.
    if (!document || cue.kind !== 'presentation' || cue.state.revision === document.details.revision) continue
    const page = findNewPage(cue, document)
    if (page) replacements.set(cue.id, { before: cue, after: page })
    else unmatched.push(cue.title)
  }
  return { replacements, unmatched }
}

const changedError = () => new Error(t('本场流程已更改，请重新检查。'))

async function findNewer(only?: string): Promise<NewerDocuments> {
  // Grouped so that each document is read once, however many of its pages stand in the list.
  const decks = Map.groupBy(presentations(), cue => cue.state.deckId)
  const newer = new Map<string, NewerDocument>()
  for (const [deckId, cues] of decks) {
    const document = only === undefined || only === deckId ? await readNewer(deckId, cues) : undefined
    if (document) newer.set(deckId, document)
  }
  return newer
}

function replacePages(
  newer: NewerDocuments,
  replacements: ReadonlyMap<string, { after: PageCue }>,
  owner: string,
): Promise<true> {
  return mutate(
    list =>
      list.map(cue => {
        const { flowDocument } = cue
        // The document's title is renewed on every cue that belongs to it, also on those that get
        // no new page.
        const title = flowDocument && newer.get(flowDocument.deckId)?.details.title
        const next = title ? { ...cue, flowDocument: { ...flowDocument, title } } : cue
        const page = replacements.get(cue.id)?.after
        // The cue keeps its id and its other fields, so a position that refers to it by id still
        // finds it.
        return page ? ({ ...next, title: page.title, pageKey: page.pageKey, state: page.state } as Cue) : next
      }),
    owner,
    async access => {
      for (const [deckId, { details }] of newer) {
        // Read again through the access at hand: pages matched against one revision must not be
        // written once the document has another, or is gone.
        const current = await readDetails(deckId, access)
        if (current?.revision !== details.revision) throw new Error(t('文档又有更新，请重新检查。'))
      }
    },
  )
}

/** `back` leads to where the operator came from, if anywhere. */
export async function showFlowUpdates(
  back?: () => unknown,
  { afterApply, deckId }: { afterApply?: () => void; deckId?: string } = {},
): Promise<void> {
  const owner = ownerId()
  // Taken before the first wait, so that a change of the list during the reading is noticed.
  const isUnchanged = watchList()
  const newer = await findNewer(deckId)
  if (!isUnchanged()) throw changedError()
  const { replacements, unmatched } = comparePages(state.items, newer)

  const dialog = openDialog(t('更新本场流程'))
  const count = replacements.size
  const lines = [
    count ? t('可更新 {0} 个待播页，保留流程顺序和插播内容。', [count]) : t('没有可安全更新的待播页。'),
    ...[...replacements.values()].map(({ before, after }) =>
      t('原第 {0} 页「{1}」→ 第 {2} 页「{3}」', [before.state.page, before.title, after.state.page, after.title]),
    ),
  ]
  // These pages are only named here; their cues stay in the list as they were.
  if (unmatched.length) {
    lines.push(t('以下页面已删除或无法匹配，请在流程中手动替换：{0}', [unmatched.join('、')]))
  }
  const body = element('div', 'dialog-body')
  body.append(...lines.map(line => element('p', '', line)))

  const footer = element('footer')
  const action = (label: string, run: () => unknown, className?: string) => {
    const control = button(
      label,
      async () => {
        // A second click can't start the same action while the first one runs. Afterwards the
        // button is usable again, for another try.
        control.disabled = true
        await guarded(run)
        control.disabled = false
      },
      className,
    )
    footer.append(control)
  }
  if (back) action(t('返回流程管理'), back)
  // With nothing to replace, the dialog only informs and has no button to confirm.
  if (count) {
    const apply = async () => {
      // Checked once more, because the dialog may have stood open while the list changed, and the
      // replacements were chosen for the list as it was.
      if (!isUnchanged()) throw changedError()
      await replacePages(newer, replacements, owner)
      // A caller that gives `afterApply` takes over what becomes of the dialog.
      if (afterApply) afterApply()
      else dialog.close()
      if (state.usingSavedFlow && !state.isLegacy) void checkSavedFlowDocuments()
      feedback(t('已更新本场流程中的 {0} 页。', [count]))
    }
    action(t('确认更新'), apply, 'primary')
  }
  dialog.append(body, footer)
}

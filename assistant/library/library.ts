// The library of contents, from which a list is filled and items are pinned.

import { type ShortcutKind, shortcutKinds } from '../../common/flow-records.ts'
import { holdLanguageWhile, t } from '../../common/i18n.ts'
import { drawNow, whenChanged } from '../../common/signals.ts'
import {
  $,
  actionIcon,
  button,
  element,
  moveAlong,
  rescueFocus,
  writeHidden,
  writeText,
  writeTitle,
} from '../../common/ui-actions.ts'
import { enhanceFileUpload } from '../../common/widgets/index.ts'
import { acceptedFiles } from '../../media/clips.ts'
import { controlsBusy, ownerId } from '../busy.ts'
import { given } from '../given.ts'
import { insertionNeighbor, insertionPlace, switchTab } from '../list/choice.ts'
import { drawnInPlace } from '../panel/kept-focus.ts'
import { state } from '../state.ts'
import type { LibraryKind, LibraryVisit } from './library-entries.ts'
import { createLibraryList } from './library-list.ts'
import { createLibraryPicks } from './library-picks.ts'
import { newCountdown } from './new-countdown.ts'

const slideFiles = '.ppt,.pptx,.pdf,.hxslides'
const mediaFiles = `${acceptedFiles('audio')},${acceptedFiles('video')}`

type ChooserRules = Partial<Pick<HTMLInputElement, 'id' | 'accept' | 'multiple'>>

interface LibraryPanel {
  showKind(kind: LibraryKind): Promise<void>
  release(): void
}

/** The controls: where slides come from, the kinds of content, and what can be made or imported. */
function fillLibraryPanel(visit: LibraryVisit, panel: HTMLElement): LibraryPanel {
  // Shared by the list, both uploads and the countdown form, so whatever is chosen or made in this
  // panel goes through one object.
  const picks = createLibraryPicks(visit)
  const showList = createLibraryList({
    visit,
    panel,
    pick: (entry, position) => picks.pick(entry, { position }),
  })
  // Read again when a media import ends, so the list drawn then is the one shown at that moment,
  // even if another kind was chosen while the import ran.
  let shownKind: LibraryKind = 'video'

  /** Beginning something new is refused meanwhile, whatever a button still shows. */
  const whenFree = (action: () => void) => () => {
    if (visit.isActive() && !visit.isResting()) action()
  }

  /** The upload button that takes the place of the control opens the chooser. */
  function createUpload(label: string, rules: ChooserRules, take: (files: File[]) => Promise<void>) {
    // Its own click does nothing: enhanceFileUpload gets this button as the trigger for the input.
    const control = button(label, () => {})
    const input = Object.assign(element('input'), { type: 'file', hidden: true, ...rules })
    input.addEventListener('change', async () => {
      // Copied into an array first, because clearing the input's value empties its file list too.
      const files = [...(input.files ?? [])]
      // The same file can be chosen again.
      input.value = ''
      // Checked only after the value was cleared, so a file turned away here can still be chosen
      // again.
      if (!files.length || !visit.isActive() || visit.isResting()) return
      await picks.whileImporting(() => take(files))
      // The panel may have been closed during the import, and the focus then belongs to another
      // view.
      if (visit.isActive()) rescueFocus($('#assistant-browse-title'))
    })
    return { control, input }
  }

  function openQuickPage(): void {
    // The anchor is undefined when the cue last chosen is no longer in the list.
    const flow = { owner: visit.owner, anchor: insertionNeighbor()?.id }
    switchTab('queue')
    given.openQuickPage($('#assistant-add'), flow)
  }

  function findPassage(): void {
    // Coming from the "add" tab sets scriptureOrigin to 'add', which makes addsPassage true: the
    // passage found is meant for the list.
    switchTab('scripture')
    // Draws the new tab at once, so that the search field is there to take the focus.
    drawNow()
    $('#assistant-search').focus()
  }

  // Uses controls that are declared further down, so it may run only once fillLibraryPanel has got
  // past them. Both the buttons and open call it, and shownKind is set before the wait for the
  // list.
  async function showKind(kind: LibraryKind): Promise<void> {
    shownKind = kind
    // This button stands outside the tabs, so it is marked apart from the loop. Choosing slides
    // releases every tab with another kind, and choosing a tab releases this button.
    documents.ariaPressed = String(kind === 'presentation')
    for (const tab of tabs.querySelectorAll('button')) tab.ariaPressed = String(tab.dataset.kind === kind)
    writeHidden(media, kind !== 'video' && kind !== 'audio')
    writeHidden(countdown, kind !== 'countdown')
    await showList(kind)
  }

  const hint = element('p')
  hint.id = 'assistant-insert-hint'

  const slideUpload = createUpload(
    t('导入幻灯片'),
    { id: 'assistant-presentation-file', accept: slideFiles },
    async ([file]) => {
      // Without `multiple` the chooser gives one file at most, so only the first is taken.
      if (file) await picks.importPresentation(file)
    },
  )
  const documents = button(t('从文档库添加'), () => void showKind('presentation'))
  const quickPage = button(t('新建临时幻灯片…'), whenFree(openQuickPage))
  quickPage.id = 'assistant-quick-page'
  quickPage.title = t('编辑后可立即上屏，或加入本场流程。')
  const passage = button(t('经文'), whenFree(findPassage))
  const slides = element('div', 'library-sources')
  slides.role = 'group'
  slides.ariaLabel = t('添加内容')
  slides.setAttribute('aria-describedby', hint.id)
  slides.append(
    slideUpload.control,
    slideUpload.input,
    actionIcon(documents, 'folder'),
    actionIcon(quickPage, 'slides'),
    actionIcon(passage, 'book'),
  )

  const tabs = element('div', 'segmented')
  tabs.role = 'group'
  tabs.ariaLabel = t('素材类型')
  for (const [kind, label] of Object.entries(shortcutKinds)) {
    const tab = button(t(label), () => void showKind(kind as ShortcutKind))
    tab.dataset.kind = kind
    tabs.append(tab)
  }
  moveAlong(tabs, { onlySideways: true })

  const mediaUpload = createUpload(
    t('导入音视频'),
    { id: 'assistant-media-files', accept: mediaFiles, multiple: true },
    files => picks.importMedia(files, () => showKind(shownKind)),
  )
  const media = element('div', 'library-sources')
  media.append(mediaUpload.control, mediaUpload.input)

  const openForm = () =>
    newCountdown({
      visit,
      save: picks.whileImporting,
      pick: picks.pick,
      saved: () => void showKind('countdown'),
    })
  const countdown = actionIcon(button(t('新建倒计时'), whenFree(openForm)), 'timer')

  // Pinning leaves out the slide sources and the passage button. They are built all the same,
  // since showKind and the drawing below refer to them.
  panel.replaceChildren(hint, ...(visit.isPinning ? [] : [slides]), tabs, media, countdown)
  // Only uploads that are in the panel are enhanced. The results are kept, because release has to
  // dispose of each.
  const uploads = [mediaUpload, ...(visit.isPinning ? [] : [slideUpload])].map(({ input, control }) =>
    enhanceFileUpload(input, { trigger: control }),
  )

  // Follows the state it reads: the hint changes with the insertion place, and the buttons are
  // disabled while the visit rests. It goes on until unfollow is called.
  const unfollow = drawnInPlace(() => {
    const text = visit.isPinning ? t('固定后可在「常用」随时调用。') : insertionPlace()
    writeText(hint, text)
    writeTitle(hint, text)
    const isResting = visit.isResting()
    for (const control of [slideUpload.control, documents, quickPage, passage, mediaUpload.control, countdown]) {
      control.disabled = isResting
    }
  })

  return {
    showKind,
    // Stops the drawing and disposes of the uploads before the panel is emptied, so neither is
    // left working on removed controls.
    release() {
      unfollow()
      for (const upload of uploads) upload.dispose()
      panel.replaceChildren()
    },
  }
}

const host = $('#assistant-add-panel')
/**
 * The panel on show, or undefined while the tab is closed. Visits compare themselves with it to
 * learn whether they still count.
 */
let opened: LibraryPanel | undefined

function open(): void {
  const owner = ownerId()
  // Owner and pinning are fixed for the whole visit, while isActive and isResting are asked anew
  // each time.
  const visit: LibraryVisit = {
    owner,
    isPinning: state.libraryOrigin === 'shortcuts',
    // False once the panel is closed, opened again or the owner changes, so late results of an old
    // visit are dropped. It must not be called before fillLibraryPanel has returned, as `panel`
    // has no value until then.
    isActive: () => opened === panel && ownerId() === owner,
    isResting: () => controlsBusy() || state.importingLibrary,
  }
  const panel = fillLibraryPanel(visit, host)
  opened = panel
  drawNow()
  $('#assistant-browse-title').focus({ preventScroll: true })
  void panel.showKind(state.libraryKind)
}

function close(): void {
  opened?.release()
  // Ends the visit for work that is still waiting: its next isActive call answers false.
  opened = undefined
}

export function setupLibrary(): void {
  holdLanguageWhile(() => state.importingLibrary)
  // openLibrary writes the origin and the kind before it switches the tab, so open finds both set.
  whenChanged(
    () => state.tab === 'add',
    isOpening => (isOpening ? open() : close()),
  )
}

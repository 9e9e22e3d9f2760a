// The menus of a group and of a page.

import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import { copySlideGroup, defaultSlideGroupId, removeSlideGroup } from '../../slides/slide-groups.ts'
import type { PresentationDocument, Slide, SlideGroup } from '../../slides/types.ts'
import { session } from '../given.ts'
import { showMenu } from '../object-editor.ts'
import type { MenuEntry, ScreenPoint } from '../types.ts'
import { selectPage } from './choosing.ts'
import { finishGroupChange, movePageToGroup, reorderGroup } from './group-changes.ts'
import { askGroup, type GroupQuestion } from './group-dialog.ts'
import { groupRow } from './group-rows.ts'
import { currentCard } from './list-items.ts'
import { focusGroup } from './navigation.ts'
import { groupOf, pageLabel } from './page-label.ts'

/** The pages go to the default group, or from there to the first other one. */
function dissolveGroup(model: PresentationDocument, group: SlideGroup): void {
  const others = model.groups!.filter(other => other !== group)
  // With groups A, default and B, the pages of A go to default, and those of default go to A.
  const target = group.id === defaultSlideGroupId ? others[0] : others.find(({ id }) => id === defaultSlideGroupId)
  // Without a target they are left without a group, and get a new default one when the change is settled.
  if (target) for (const slide of model.slides) if (slide.groupId === group.id) slide.groupId = target.id
  // Comes after the pages have been given their new group. Here the third argument is left out;
  // removeWithPages passes true to take the pages along.
  removeSlideGroup(model, group.id)
}

/** Nothing when another document is open by then. */
async function ask(question: GroupQuestion): Promise<string | true | null> {
  // Kept from before the wait, because the dialog can stay open while session.model is replaced.
  const { model } = session
  const answer = await askGroup(question)
  return session.model === model ? answer : null
}

export function openGroupMenu(groupId: string, point: ScreenPoint): void {
  const { model } = session
  const groups = model?.groups ?? []
  // The row of ungrouped pages has an empty id that matches no group, so it gets no menu.
  const group = groups.find(({ id }) => id === groupId)
  // In a narrow window only the chosen group shows its menu's button.
  const anchor = ['.slide-group-more', '.slide-group-toggle']
    .map(name => groupRow(groupId)?.querySelector<HTMLElement>(name))
    .find(control => control?.checkVisibility())
  if (!session.isReady() || !group || !anchor) return
  const position = groups.indexOf(group)
  // Taken when the menu opens, and handed to finishGroupChange after whichever entry was chosen.
  const current = session.slide()

  // All changes from this menu run through here. If one throws, its message is reported and
  // neither finishGroupChange nor the focus step follows.
  const change = (run: (model: PresentationDocument) => void) => {
    session.change(() => {
      try {
        run(session.model!)
      } catch (error) {
        session.report(interfaceErrorMessage(error))
        return
      }
      finishGroupChange(current)
      // Looked up again instead of using the anchor, since a row whose content changed is replaced
      // by a new element. After a removal there is no such row, and the selected group takes the
      // focus.
      const more = groupRow(group.id)?.querySelector('.slide-group-more')
      if (more) session.focus(more)
      else focusGroup()
    })
  }

  const rename = async () => {
    const name = await ask({
      title: t('重命名分组'),
      action: t('保存名称'),
      label: t('分组名称'),
      value: group.name,
      anchor,
    })
    // Null means cancelled, or that another document is open. The name comes trimmed, not empty
    // and different from the old one, as askGroup accepts no other.
    if (typeof name !== 'string') return
    change(() => {
      group.name = name
    })
  }

  const removeWithPages = async () => {
    // Counted when the entry is chosen, so the question names the number at that moment. An empty
    // group gets the shorter message.
    const pages = model!.slides.filter(slide => slide.groupId === groupId).length
    const consent = await ask({
      title: t('删除分组及其页面？'),
      action: t('删除分组及页面'),
      message: pages
        ? t('将删除「{0}」分组及其中的 {1} 页。', [group.name, pages])
        : t('将删除「{0}」分组。', [group.name]),
      anchor,
    })
    // Without a label the question has no field, so the answer is true or null.
    if (consent) change(model => removeSlideGroup(model, group.id, true))
  }

  // A target outside the list disables the entry: for the first group up leads to -1, and for the
  // last of three down leads to 3, where no group stands.
  const move = (label: string, icon: string, target: number): MenuEntry => ({
    label,
    icon,
    disabled: !groups[target],
    action: () => change(() => reorderGroup(group, target)),
  })
  showMenu(
    [
      { label: t('重命名分组'), icon: 'edit', action: () => void rename() },
      { label: t('复制整组'), icon: 'copy', action: () => change(model => copySlideGroup(model, group.id)) },
      move(t('分组上移'), 'up', position - 1),
      move(t('分组下移'), 'down', position + 1),
      'separator',
      {
        label: t('删除分组，保留页面'),
        icon: 'trash',
        disabled: groups.length === 1,
        // Disabled for the last group, as its pages would have no other group to go to.
        action: () => change(model => dissolveGroup(model, group)),
      },
      { label: t('删除分组及页面'), icon: 'trash', action: () => void removeWithPages() },
    ],
    point,
    { anchor, name: group.name },
  )
}

/**
 * The page's present group is preselected, and askGroup refuses an unchanged value, so the button
 * stays disabled until another group is chosen.
 */
async function moveToGroup(page: Slide, anchor: HTMLElement): Promise<void> {
  const groups = session.model?.groups ?? []
  const target = await ask({
    title: t('移动到分组'),
    action: t('移动页面'),
    label: t('目标分组'),
    value: groupOf(page),
    options: groups.map(({ id, name }) => [id, name]),
    anchor,
  })
  if (typeof target === 'string') movePageToGroup(page, target)
}

/** Presses the button of the command, and rests when that does. */
function commandEntry(label: string, icon: string, selector: string): MenuEntry {
  // Whether the button is disabled is read once, as the menu is built. Its own state therefore has
  // to be up to date before this call.
  const command = $<HTMLButtonElement>(selector)
  return { label, icon, disabled: command.disabled, action: () => command.click() }
}

/** The page becomes the current one. */
export function openPageMenu(position: number, point: ScreenPoint, opener?: HTMLElement): void {
  if (!session.isReady()) return
  // Must come before the entries are made: they copy the state of buttons that act on the current
  // page.
  if (position !== session.index) selectPage(position)
  const page = session.slide()
  // Without an opener the current card holds the menu. If no card shows either, no menu opens.
  const anchor = opener ?? currentCard()
  if (!page || !anchor) return
  showMenu(
    [
      commandEntry(t('复制页面'), 'copy', '#slide-copy'),
      commandEntry(t('上移页面'), 'up', '#slide-up'),
      commandEntry(t('下移页面'), 'down', '#slide-down'),
      {
        label: t('移动到分组'),
        icon: 'folder',
        disabled: !session.model?.groups?.length,
        // Holds the page itself and not its position, which could change while the dialog waits.
        action: () => void moveToGroup(page, anchor),
      },
      'separator',
      commandEntry(t('删除页面'), 'trash', '#slide-remove'),
    ],
    point,
    { anchor, name: pageLabel(page, position) },
  )
}

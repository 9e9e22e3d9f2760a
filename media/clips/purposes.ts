// What a sound is for: each row names it on a button, and all rows share one menu to change it.
import { t } from '../../common/i18n.ts'
import { button, createRowMenu, element, renderIcon } from '../../common/ui-actions.ts'
import type { MediaItem, MusicPurpose } from '../records.ts'

const purposes: Readonly<Record<MusicPurpose, string>> = {
  uncategorized: '未分类',
  background: '背景音乐',
  accompaniment: '伴奏',
}

const purposeOf = ({ category = 'uncategorized' }: MediaItem): MusicPurpose => category

export const purposeName = (item: MediaItem): string => t(purposes[purposeOf(item)])

export interface PurposeMenu {
  /** The button of the row whose entry `current` answers. */
  createButton(current: () => MediaItem): HTMLButtonElement
}

export function createPurposeMenu(choose: (item: MediaItem, purpose: MusicPurpose) => void): PurposeMenu {
  const menu = createRowMenu()

  function createEntry(item: MediaItem, purpose: MusicPurpose, trigger: HTMLButtonElement): HTMLButtonElement {
    const isChosen = purposeOf(item) === purpose
    const entry = button(t(purposes[purpose]), () => {
      menu.close()
      trigger.focus({ preventScroll: true })
      if (!isChosen) choose(item, purpose)
    })
    entry.role = 'menuitemradio'
    entry.ariaChecked = String(isChosen)
    const tick = element('span')
    renderIcon(tick, 'check')
    tick.style.visibility = isChosen ? '' : 'hidden'
    entry.prepend(tick)
    return entry
  }

  return {
    createButton(current) {
      const made = button(
        '',
        event => {
          // Else the browser would close the menu again.
          event.preventDefault()
          const item = current()
          const entries = (Object.keys(purposes) as MusicPurpose[]).map(purpose => createEntry(item, purpose, made))
          menu.open(entries, made, event.detail === 0)
        },
        'media-purpose text',
      )
      made.dataset.mediaAction = '音乐用途'
      made.ariaHasPopup = 'menu'
      made.ariaExpanded = 'false'
      return made
    },
  }
}

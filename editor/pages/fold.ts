// Folds the rail away and back. Narrow and wide windows, pages and groups each remember what was chosen for them.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import { session } from '../given.ts'

const narrow = matchMedia('(width <= 640px)')
const folded = { narrowPages: true, narrowGroups: false, wide: false }

function flagInUse(): keyof typeof folded {
  if (!narrow.matches) return 'wide'
  return session.model?.groups?.length ? 'narrowGroups' : 'narrowPages'
}

export function updateRail(): void {
  const toggle = $('#slide-group-toggle')
  const isFolded = !session.viewingGroupPages && folded[flagInUse()]
  $('#slide-editor').classList.toggle('group-rail-folded', isFolded)
  toggle.hidden = session.viewingGroupPages
  toggle.title = isFolded ? t('展开目录') : t('收起目录')
  toggle.ariaExpanded = String(!isFolded)
}

export function setupRailFold(): void {
  $('#slide-group-toggle').addEventListener('click', () => {
    const flag = flagInUse()
    folded[flag] = !folded[flag]
    updateRail()
  })
  narrow.addEventListener('change', updateRail)
}

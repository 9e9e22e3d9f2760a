// The one-line label of any frame, for the output status and the lists that name what was shown.

import type { Frame } from '../common/frames/live-state.ts'
import { t } from '../common/i18n.ts'
import { hasScriptureSnapshot, sameScriptureEdition } from './bible-versions.ts'
import { panelState } from './panel-state.ts'
import { reference, references } from './scripture.ts'

/**
 * An absent frame gives an empty string. The kinds in the switch answer from their own fields; a
 * frame that gets past it is a scripture frame.
 */
export function sermonLabel(state: Frame | undefined): string {
  if (!state) return ''
  switch (state.kind) {
    case 'presentation': {
      const page = `${state.title || t('幻灯片')} · ${t('第 {0} 页', [state.page])}`
      // A missing step counts as 1, so the step is named from the second on.
      return (state.step ?? 1) > 1 ? `${page} · ${t('第 {0} 步', [state.step])}` : page
    }
    case 'quick-page':
      return state.label || state.title || t('临时页')
    case 'black':
      return t('黑屏')
    case 'hymn':
      return state.title || t('诗歌')
    case 'video':
      return state.title || t('视频')
    case 'countdown':
      return state.title || t('倒计时')
  }
  // A snapshot brings its own verses and so needs no loaded edition.
  if (hasScriptureSnapshot(state)) return references(state.groups)
  const range = state.ranges?.[0]
  const first = range && panelState.verses[range.from]
  const last = range && panelState.verses[range.to]
  // Ranges are indexes into the flat verse list, so they name the right verses only in the edition
  // they were made in.
  const isActiveEdition = panelState.bibleEdition && sameScriptureEdition(state, panelState.bibleEdition)
  return isActiveEdition && first && last ? reference(first, last) : t('经文')
}

// Songs, as lyrics or as the pages of a score.

import type { HymnContent } from '../../common/flow-records.ts'
import type { HymnFrame, LyricSection, ScorePage } from '../../common/frames/hymn.ts'
import { t } from '../../common/i18n.ts'
import { lyricPages, lyricSections, selectedLyricPage } from '../../hymns/lyrics.ts'
import { renderHymnStage } from '../hymn.ts'
import { loadScore } from '../score-cache.ts'
import type { CueKind, FrameKind, RoleText } from './kind.ts'

/**
 * There are three cases, in this order: the title page gives its credits, a selected lyric page
 * gives its lines with the page after it as `next`, and otherwise the lines of all sections are
 * joined.
 */
function words(frame: HymnFrame): RoleText {
  const { title = '' } = frame
  if (frame.lyricTitlePage) return { title, text: frame.lyricCredits?.text ?? '', next: '', notes: '' }
  const screen = selectedLyricPage(frame)
  if (!screen) {
    const lines = lyricSections(frame).flatMap(section => section.lines)
    return { title, text: lines.join('\n'), next: '', notes: '' }
  }
  // With lyricPage 2 this reads entry 3 of the pages. After the last page there is no such entry,
  // and `next` stays empty.
  const following = lyricPages(frame)[frame.lyricPage! + 1]
  return {
    title,
    text: screen.lines.join('\n'),
    next: following ? [following.label, ...following.lines].join('\n') : '',
    notes: screen.stageNote ?? '',
  }
}

/**
 * Lines of blanks alone don't count as words, and a section without `lines` has none.
 */
const hasWords = (section: Partial<LyricSection>): boolean => section.lines?.some(line => line.trim()) ?? false

/** Pages are loaded one after another, past the picture cache: a long hymnal must not push out what is on the screens. */
export async function checkScorePages(
  { format, sections, title }: Pick<HymnFrame, 'format' | 'sections' | 'title'>,
  signal: AbortSignal,
  { localOnly = false } = {},
): Promise<void> {
  const unusable = () => new Error(t('指定的歌词或谱式已不可用。'))
  if (format === 'lyrics') {
    // One section with words is enough; empty ones beside it do no harm.
    if (!(sections as LyricSection[] | undefined)?.some(hasWords)) throw unusable()
    return
  }
  if (!sections?.length) throw unusable()
  for (const [index, page] of (sections as ScorePage[]).entries()) {
    // Stops between two pages once the check is cancelled, so the rest of a long score isn't
    // loaded.
    signal.throwIfAborted()
    const loaded = await loadScore(page, title, index, { signal, localOnly })
    // A failed page can come back as an element with this class instead of an exception, so the
    // class has to be looked at here.
    if (!loaded.classList.contains('hymn-score-error')) continue
    if (!loaded.dataset.downloadRequired) throw new Error(loaded.textContent ?? '')
    // The cause sets a page that only needs fetching apart from one that is broken, whose own text
    // becomes the message above.
    throw new Error(t('歌谱需要联网下载。'), { cause: 'download-score' })
  }
}

export const hymn: FrameKind<HymnFrame> & CueKind<HymnContent> = {
  // On the screens all begin at the top, whatever stood there.
  draw: (stage, frame) => renderHymnStage(stage, { ...frame, scroll: frame.scroll ?? 0 }),
  scrolls: true,
  label: ({ title }) => title || t('诗歌'),
  words,
  // Unless the caller allows downloads, only local pages count. This is the reverse of the default
  // in checkScorePages, which may fetch when called without options.
  check: ({ state, title }, signal, { download }) =>
    checkScorePages({ ...state, title }, signal, { localOnly: !download }),
  // The key is not compared: a change to any record in these three spaces counts for every song.
  standsOn: (_, space) => space === 'hymnSongs' || space === 'hymnOverrides' || space === 'hymnScores',
}

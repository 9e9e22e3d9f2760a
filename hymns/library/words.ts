// The words of the selected song in the reading pane, and their copy for the clipboard.
import type { HymnFrame, LyricSection } from '../../common/frames/hymn.ts'
import { t } from '../../common/i18n.ts'
import { $, element, writeHidden, writeText } from '../../common/ui-actions.ts'
import { type DisplaySection, lyricSections } from '../lyrics.ts'
import type { Song } from '../records.ts'
import type { Given } from './area.ts'
import { lyricsFor, overrideId } from './songs.ts'
import { lyricsText } from './typed-lyrics.ts'

/** Transcribed from the score and never compared with anything. */
const isUnchecked = ({ lyricsFromScore, lyricsReviewed, lyricsOnlineSource }: Song): boolean =>
  Boolean(lyricsFromScore && !lyricsReviewed && !lyricsOnlineSource)

/**
 * The index also counts sections that render leaves out, so data-section-index stays the position
 * in the song, not among the stanzas on show.
 */
function stanza({ label, lines }: DisplaySection, index: number): HTMLElement {
  const box = element('section', 'hymn-lyric-section')
  box.dataset.sectionIndex = String(index)
  const [previewed, live] = [element('span', 'tag', t('预览')), element('span', 'tag', t('正在上屏'))]
  previewed.dataset.state = 'ready'
  live.dataset.state = 'live'
  const words = element('p', '', lines.join('\n'))
  words.prepend(live, previewed)
  box.append(element('h4', '', label), words)
  return box
}

export interface Words {
  render(song: Song): void
  copy(): Promise<void>
}

export function createWords({ state }: Given<'state'>): Words {
  const region = $('#hymn-lyrics-content')
  const list = $('.hymn-lyrics')
  const copyStatus = $('#hymn-copy-status')
  let shownSong: string | undefined
  // Compared by identity in render: a new array with equal words counts as a change, an array
  // altered in place does not.
  let shownLyrics: HymnFrame['sections']

  // The first match wins: missing words come before all else, and a local edit hides what the
  // score says about its review.
  function noteFor(song: Song, isEmpty: boolean): string {
    if (isEmpty) return t('这首暂无歌词，可手动补录。')
    if (state.restored) return ''
    if (state.overrides.has(overrideId(song.id, 'lyrics'))) return t('歌词已在本机修改。')
    if (song.lyricsFromScore && song.lyricsReviewed) return t('歌词已对照原谱校对。')
    if (!isUnchecked(song)) return ''
    return t(song.lyricsMayBeIncomplete ? '歌词待校对，识别稿可能漏行。' : '歌词待校对，使用前请核对。')
  }

  function render(song: Song): void {
    const isReference = state.format !== 'lyrics'
    const lyrics = isReference ? lyricsFor(song, state.overrides) : (state.sections as LyricSection[])
    writeHidden($('#hymn-lyrics-heading'), !isReference || lyrics.length === 0)
    const note = noteFor(song, lyrics.length === 0)
    writeText($('#hymn-lyrics-note'), note)
    writeHidden($('#hymn-lyrics-note'), !note)
    const copyName = !state.overrides.has(overrideId(song.id, 'lyrics')) && isUnchecked(song)
    $('#hymn-lyrics-copy').title = copyName ? t('复制未校对的识别稿') : ''

    // The same array keeps its stanzas and the copy status too, so a repeated render does not take
    // away the text box that copy may have put there.
    if (shownLyrics !== lyrics) {
      // Replacing the stanzas can shorten the region and move its scroll position, so it is read
      // before and written back after. For another song the reset below then wins.
      const { scrollTop } = region
      copyStatus.replaceChildren()
      const sections = lyricSections({ sections: lyrics })
      list.replaceChildren(
        ...sections.flatMap((section, index) => (section.lines.length ? stanza(section, index) : [])),
      )
      region.scrollTop = scrollTop
    }
    if (shownSong !== song.id) region.scrollTop = 0
    shownSong = song.id
    shownLyrics = lyrics
  }

  async function copy(): Promise<void> {
    // The raw lines are joined, so marker lines go along and section labels do not. With no song
    // selected the text is empty.
    const text = lyricsText(state.selected ? lyricsFor(state.selected, state.overrides) : [])
    try {
      await navigator.clipboard.writeText(text)
      copyStatus.textContent = t('已复制歌词。')
    } catch {
      // Browsers can refuse the clipboard, for want of permission or focus. The words then go into
      // a read-only box, placed in the page before it is selected for copying by hand.
      const box = element('textarea')
      box.readOnly = true
      box.ariaLabel = t('歌词文本')
      box.value = text
      copyStatus.replaceChildren(t('请手动复制以下歌词。'), box)
      box.select()
    }
  }

  return { render, copy }
}

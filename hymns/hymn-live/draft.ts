// The operator's copy of the song being shown: its screens, names, credits and look, until they are pushed.
import type { HymnFrame, LyricCredits, LyricSection, LyricStyle } from '../../common/frames/hymn.ts'
import type { Screens } from '../../common/screens.ts'
import { change, followed, whenChanged } from '../../common/signals.ts'
import { readLocal } from '../../common/storage.ts'
import { alternatesLanguages, lyricStyle, sameLyricPage } from '../lyrics.ts'
import { sameSong } from '../same-song.ts'
import { creditsKey, linesSignature, readSectionNotes } from '../section-notes.ts'
import { defaultKey, songStyleKey } from './presets.ts'

/** A song in the form of its words, with all that the live controls set on it. */
export interface LyricSong extends HymnFrame {
  sections: LyricSection[]
  lyricStyle: LyricStyle
  lyricTitlePage: boolean
  lyricCredits: LyricCredits
}

const sectionsOf = ({ sections, slides }: HymnFrame) => sections ?? slides ?? []

export function isLyricSong(song: HymnFrame | undefined): song is HymnFrame {
  const first = song && sectionsOf(song)[0]
  return first !== undefined && 'lines' in first && Array.isArray(first.lines)
}

const signatureOf = (song: HymnFrame): string => linesSignature(sectionsOf(song) as LyricSection[])

/** Names and notes are left out while the words differ from those that they were written for. */
function withNotes(sections: LyricSection[], songId: string): LyricSection[] {
  const entries = readSectionNotes(songId, linesSignature(sections))
  return sections.map((section, index) => ({ ...structuredClone(section), ...entries?.[index] }))
}

/** What a song starts with. Without a default of the operator's, each line stands with its translation. */
const firstStyle = (sections: LyricSection[]): LyricStyle =>
  lyricStyle(readLocal<unknown>(defaultKey, { bilingual: alternatesLanguages({ sections }) }))

/** The song with its stored look, credits and names. One that is shown as a score is left as it is. */
export function completeSong<T extends HymnFrame>(song: T): T
export function completeSong(song: HymnFrame): HymnFrame | LyricSong {
  if (!isLyricSong(song)) return song
  const { songId } = song
  const sections = sectionsOf(song) as LyricSection[]
  const style = readLocal<unknown>(songStyleKey(songId), undefined) ?? song.lyricStyle
  return {
    ...song,
    sections: withNotes(sections, songId),
    lyricStyle: style === undefined ? firstStyle(sections) : lyricStyle(style),
    lyricTitlePage: Boolean(song.lyricTitlePage),
    lyricCredits: readLocal(creditsKey(songId), song.lyricCredits ?? { text: '', hideCreditLines: false }),
  }
}

export interface Draft {
  /** Nothing until a song's words were shown. */
  readonly song?: Readonly<LyricSong>
  /** Stands for exactly the song and the words that the copy was made of. */
  readonly identity: string
  /** Signature of its lines. */
  readonly source: string
  edit(changes: Partial<LyricSong>): void
  /** The screen that the changes would lead to: the one with the same words. */
  pageAfter(changes: Partial<LyricSong>): number | undefined
  /** To this screen, or without one to the whole song as one text. */
  lead(lyricPage: number | undefined): void
  forget(): void
}

/** Takes up the song that `getBase` answers. `onChange` runs before the copy of another one is replaced. */
export function createDraft(
  screens: Pick<Screens, 'live'>,
  getBase: () => HymnFrame | undefined,
  onChange: () => void,
): Draft {
  const draft = followed<{ song?: LyricSong; identity: string; source: string }>({
    song: undefined,
    identity: '',
    source: '',
  })
  /** The sections that were compared last: the same list needs no second comparison. */
  let known: unknown

  /** What the service is at, if it is this song. */
  function liveFrameOf(song: HymnFrame): HymnFrame | undefined {
    const live = screens.live()
    return live?.kind === 'hymn' && live.format === song.format && sameSong(live, song) ? live : undefined
  }

  function take(base: HymnFrame | undefined): void {
    if (!isLyricSong(base)) return
    const { songId, songRevision } = base
    const sections = sectionsOf(base)
    const { song } = draft
    const wasShown = draft.identity !== ''
    const isSameSong = wasShown && song?.songId === songId && song.songRevision === songRevision
    if (isSameSong && known === sections) return
    const identity = JSON.stringify([songId, songRevision, sections])
    known = sections
    if (identity === draft.identity) return
    onChange()
    const source = signatureOf(base)
    const live = liveFrameOf(base)
    const isLive = live?.songRevision === songRevision && signatureOf(live) === source
    const taken = completeSong(isLive ? live : base) as LyricSong
    // A corrected song goes on at the same words.
    const former = !isLive && wasShown && song && sameSong(song, base) ? song : live
    if (former) {
      taken.lyricPage = sameLyricPage(former, taken)
      taken.lyricTitlePage = Boolean(former.lyricTitlePage)
    }
    change(draft, { song: taken, identity, source })
  }

  function pageAfter(changes: Partial<LyricSong>): number | undefined {
    const song = draft.song!
    const live = liveFrameOf(song)
    // Larger screens that were only tried begin further up than what people read.
    const former = live && sameLyricPage(live, song) === song.lyricPage ? live : song
    return sameLyricPage(former, { ...song, ...changes })
  }

  function edit(changes: Partial<LyricSong>): void {
    if (!draft.song) return
    // Comparing the words would hold each step to the next screen.
    const lyricPage = 'lyricPage' in changes ? changes.lyricPage : pageAfter(changes)
    draft.song = { ...draft.song, ...changes, lyricPage }
  }

  take(getBase())
  whenChanged(getBase, take)
  return {
    get song() {
      return draft.song
    },
    get identity() {
      return draft.identity
    },
    get source() {
      return draft.source
    },
    edit,
    pageAfter,
    lead: lyricPage => edit({ lyricTitlePage: false, lyricPage }),
    forget() {
      draft.identity = ''
    },
  }
}

// The looks of lyrics that ship, and where the operator's own and each song's are kept.
import type { LyricStyle } from '../../common/frames/hymn.ts'
import { lyricStyle } from '../lyrics.ts'

export const presetKey = 'hanxing-lyric-presets-v1'
export const defaultKey = 'hanxing-lyric-default-style-v1'
export const songStyleKey = (songId: string): string => `hanxing-lyric-style-v1:${songId}`

export interface LyricPreset extends LyricStyle {
  id: string
  name: string
}

const preset = (id: string, name: string, style: Partial<LyricStyle>): LyricPreset => ({
  id,
  name,
  ...lyricStyle(style),
})

/** The first one is the look of a song without any style. Names are translated where they are shown. */
export const builtins: readonly LyricPreset[] = [
  preset('clear', '清晰白字', {}),
  preset('warm', '暖色显示', {
    background: '#30251d',
    color: '#fff2d5',
    font: 'serif',
    size: 110,
    lineHeight: 1.7,
    lines: 4,
  }),
  preset('subtitle', '简洁字幕', { background: '#000000', align: 'left', lines: 2, showTitle: false }),
]

const styleFields = Object.keys(lyricStyle()) as (keyof LyricStyle)[]

/** Both must be normalised. */
export const sameStyle = (one: LyricStyle, other: LyricStyle): boolean =>
  styleFields.every(field => one[field] === other[field])

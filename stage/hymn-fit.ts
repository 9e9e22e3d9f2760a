// One font size for all screens of a song, so that turning a page never changes it.
import { element } from '../common/ui-actions.ts'
import { renderNextCue, renderStanza } from '../hymns/lyric-elements.ts'
import { fitLines } from './fit-lines.ts'
import { textZooms } from './limits.ts'
import type { ScrollView } from './scroll-view.ts'
import { cueScale } from './zoom.ts'

/** The largest size at which every screen fits together with the cue of the one after it. */
export function fitHymnPages(view: ScrollView, maximum: number): number {
  const { track, viewport, lyricPages = [], lyricStyle, songFit } = view
  const width = track.clientWidth
  const height = viewport.clientHeight
  if (!lyricStyle) return maximum
  if (songFit?.width === width && songFit.height === height && songFit.maximum === maximum) return songFit.fontSize

  const measure = element('div', `${track.className} hymn-measure`)
  measure.style.width = `${width}px`
  measure.append(
    ...lyricPages.map((page, index) => {
      const screen = element('div')
      const cue = renderNextCue(lyricPages[index + 1], lyricStyle)
      // In em, so that the cue follows the sizes that are tried.
      cue?.style.setProperty('--hymn-next-font-limit', `${(view.lyricScale ?? 1) * cueScale}em`)
      screen.append(renderStanza(page, lyricStyle), ...(cue ? [cue] : []))
      return screen
    }),
  )
  viewport.append(measure)
  const fontSize = fitLines(measure, height, 1, (maximum * textZooms.max) / 100)
  measure.remove()
  view.songFit = { width, height, maximum, fontSize }
  return fontSize
}

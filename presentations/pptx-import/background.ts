// What lies behind a page: a colour, or a picture, gradient or pattern over it.
import { contrastingTextColor } from '../../common/ui-actions.ts'
import type { Slide } from '../../slides/types.ts'
import { resolvePptxColor } from './colors.ts'
import { readPptxGradient, readPptxPattern, themeStyleEntry } from './fills.ts'
import type { Relationships } from './parts.ts'
import { readStretchedPicture } from './picture-fill.ts'
import { type SlideReading, warn } from './reading.ts'
import { warnings } from './warnings.ts'
import { anyChildOf, childOf, firstBelow } from './xml.ts'

/**
 * The base colour is required and the rest optional, so a page has a colour even where a picture,
 * gradient or pattern goes over it.
 */
type Background = Pick<
  Slide,
  'sourceBackground' | 'sourceGradient' | 'sourcePattern' | 'backgroundImage' | 'sourceBackgroundInset'
> & { sourceBackground: string }

/**
 * Any other fill, such as `noFill`, isn't found by this list; the page then stays white without a
 * warning.
 */
const fills = ['solidFill', 'gradFill', 'blipFill', 'pattFill']
const white = '#ffffff'

interface Source {
  fill?: Element
  /**
   * Of the part in which the fill is written; picture ids mean something only there.
   */
  relationships: Relationships
  /** What stands for `phClr` in the theme's fill. */
  placeholder?: string
  /**
   * The base below a picture, gradient or pattern, and the fallback when the fill gives no colour.
   */
  color: string
  /** The file asks for a background, whether or not it can be had. */
  isAskedFor: boolean
}

function findSource(reading: SlideReading): Source | undefined {
  const { slide, layout, master, theme } = reading
  // The nearest part with a `bg` wins as a whole; nothing is mixed in from the parts behind it.
  const owner = [slide, layout, master].find(part => childOf(part?.root, 'cSld', 'bg'))
  if (!owner) return undefined
  const background = childOf(owner.root, 'cSld', 'bg')
  const reference = firstBelow(background, 'bgRef')
  // A reference only names a fill of the theme and brings the colour for it. Pictures in that fill
  // are therefore looked up among the theme's relationships, not the owner's.
  if (reference) {
    const placeholder = resolvePptxColor(reading, reference, white)
    const fill = themeStyleEntry(reading, reference, 'fillStyleLst')
    const relationships = theme?.relationships ?? owner.relationships
    return { fill, relationships, placeholder, color: placeholder, isAskedFor: true }
  }
  const fill = anyChildOf(childOf(background, 'bgPr'), fills)
  return { fill, relationships: owner.relationships, color: white, isAskedFor: !!fill }
}

/**
 * Empty when the picture can't be stretched over the page, as with a tiled one; `readBackground`
 * then still finds the page plain and warns.
 */
async function readPicture(reading: SlideReading, source: Source): Promise<Partial<Background>> {
  const { fill, relationships, placeholder } = source
  const stretched = await readStretchedPicture(reading, fill, relationships, reading.deck.viewport, placeholder)
  if (!stretched) return {}
  const { picture, insets } = stretched
  return { backgroundImage: picture, ...(insets && { sourceBackgroundInset: insets }) }
}

/** Also leaves in the reading what shapes need that show the background through. */
export async function readBackground(reading: SlideReading): Promise<Background> {
  const source = findSource(reading)
  if (!source) return { sourceBackground: white }
  const { fill, placeholder, color, isAskedFor } = source
  const result: Background = { sourceBackground: color }
  const options = { placeholder }
  // Without a fill no case applies and the source's colour stands, which for a reference is its
  // placeholder colour.
  switch (fill?.localName) {
    case 'solidFill':
      result.sourceBackground = resolvePptxColor(reading, fill, color, options)
      break
    case 'blipFill':
      Object.assign(result, await readPicture(reading, source))
      break
    case 'gradFill': {
      const sourceGradient = readPptxGradient(reading, fill, options)
      // A gradient that can't be read shrinks to the colour of its first stop, a pattern below to
      // its `bgClr`. Both leave the page plain, which leads to the warning.
      if (sourceGradient) result.sourceGradient = sourceGradient
      else result.sourceBackground = resolvePptxColor(reading, childOf(fill, 'gsLst', 'gs'), color, options)
      break
    }
    case 'pattFill': {
      const sourcePattern = readPptxPattern(reading, fill, placeholder)
      if (sourcePattern) result.sourcePattern = sourcePattern
      else result.sourceBackground = resolvePptxColor(reading, childOf(fill, 'bgClr'), color, options)
    }
  }
  const isPlain = !result.backgroundImage && !result.sourceGradient && !result.sourcePattern
  // A plain page is what was asked for only with `solidFill`; any other fill that ended plain has
  // lost something.
  if (isAskedFor && isPlain && fill?.localName !== 'solidFill') {
    warn(reading, warnings.background)
  }
  // What lies below a gradient may be as white as the words.
  const colors = result.sourceGradient?.stops.map(({ color }) => color.slice(0, 7)) ?? [result.sourceBackground]
  // A picture or pattern doesn't count as light, since its base colour says little about what is
  // seen. A gradient does only if black text suits every stop.
  const isLight = (isPlain || !!result.sourceGradient) && colors.every(each => contrastingTextColor(each) === '#000000')
  // Shapes that show the background through read this, so it has to be set before they are. Of a
  // gradient they get the first stop without its alpha: `#ff0000ff` gives `#ff0000`.
  reading.background = { color: colors[0]!, isPlain, isLight }
  return result
}

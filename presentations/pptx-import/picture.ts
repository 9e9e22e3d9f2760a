// Pictures on a page: their outline and border, and the films and music that hide behind some of them.
import { customGeometryPath } from './custom-geometry.ts'
import { readPptxShadow } from './fills.ts'
import { findGeometry, findProperty, findStyledProperty, readInheritance } from './inheritance.ts'
import { readPptxLine } from './lines.ts'
import { readSlideMedia } from './media.ts'
import { extensionOf, relationshipOf } from './parts.ts'
import { readPictureFill } from './picture-fill.ts'
import { pptxPlacement } from './placement.ts'
import { readPresetAdjust } from './preset-paths.ts'
import { findPreset } from './presets.ts'
import { type ImportedObject, type ShapeIdentity, type ShapeLayer, type SlideReading, warn } from './reading.ts'
import { crops, warnings } from './warnings.ts'
import { childOf, clamp, numberAttribute, textAttribute } from './xml.ts'

/** Formats of old programs, which no browser draws. */
const legacyTypes = ['emf', 'wmf', 'wdp']

type Outline = Pick<ImportedObject, 'pptxPath' | 'imageMask' | 'cornerRadius'>

/**
 * At most one kind of outline comes back: a path, an ellipse mask or a corner radius. An empty
 * result leaves all three unset; a custom outline whose path can't be filled also warns, while a
 * preset without a filled path stays silent.
 */
function readOutline(
  reading: SlideReading,
  geometry: Element | undefined,
  size: { width: number; height: number },
): Outline {
  if (geometry?.localName === 'custGeom') {
    const path = customGeometryPath(geometry)
    if (path?.fills) return { pptxPath: path.pptxPath }
    warn(reading, warnings.pictureOutline)
    return {}
  }
  const preset = findPreset(textAttribute(geometry, 'prst'))
  if (preset?.shape === 'ellipse') return { imageMask: 'ellipse' }
  if (preset?.shape === 'roundRect') {
    // The adjustment becomes a percentage from 0 to 50: the default 16667 gives 16.667, and 60000
    // is held at 50.
    return { cornerRadius: clamp(readPresetAdjust(geometry, 'adj', 16_667), 0, 0.5) * 100 }
  }
  // A preset's path builder may return nothing, as a ring part without length does, so the
  // preset's fixed mask is the second choice.
  const path = (geometry && preset?.path?.(geometry, size)) ?? preset?.mask
  return path?.fills ? { pptxPath: path.pptxPath } : {}
}

/**
 * Only rectangles keep a soft edge, and a picture without any geometry counts as one. The width is
 * tested first, so that other outlines warn only when the file really asks for a soft edge.
 */
function readSoftEdge(reading: SlideReading, effects: Element | undefined, geometry: Element | undefined): number {
  const width = numberAttribute(childOf(effects, 'softEdge'), 'rad') * reading.deck.scale
  const isRectangle = geometry?.localName !== 'custGeom' && (textAttribute(geometry, 'prst') ?? 'rect') === 'rect'
  if (width <= 0 || isRectangle) return width
  warn(reading, warnings.softEdge)
  return 0
}

export async function readPicture(
  reading: SlideReading,
  element: Element,
  layer: ShapeLayer,
  { id, name, action }: ShapeIdentity,
): Promise<ImportedObject[]> {
  const { relationships, isTemplate } = layer
  const { chain, layoutPlaceholder } = readInheritance(reading, element, layer)
  const placement = pptxPlacement(reading, element, layer, layoutPlaceholder)
  if (!placement) return []
  const geometry = findGeometry(chain)
  const effects = findProperty(chain, ['effectLst'])
  const outline = readOutline(reading, geometry, placement)
  const fill = childOf(element, 'blipFill')
  const source = relationshipOf(relationships, childOf(fill, 'blip'), 'embed')
  // Mirroring from left to right is ruled out here too, because the placement expresses it as half
  // a turn plus `flipV`.
  const isLegacy =
    source?.type === 'image' &&
    legacyTypes.includes(extensionOf(source.path ?? '')) &&
    !placement.rotation &&
    !placement.flipV
  const blob = await readPictureFill(reading, fill, relationships, placement, {
    warns: !isLegacy,
    softEdge: readSoftEdge(reading, effects, geometry),
  })
  // The picture has to be read before this call, which takes it as the poster. Pictures of layout
  // and master skip the media lookup.
  const isHidden = !isTemplate && readSlideMedia(reading, element, relationships, { id, name, placement, poster: blob })
  if (isHidden) return []
  if (blob) {
    const shadow = readPptxShadow(reading, childOf(effects, 'outerShdw'))
    const line = findStyledProperty(chain, ['ln'], 'lnRef')
    return [
      {
        id,
        name,
        kind: 'image',
        ...placement,
        blob,
        ...action,
        ...readPptxLine(reading, line.element, line.reference),
        ...(shadow && { outerShadow: shadow }),
        ...outline,
      },
    ]
  }
  if (!isLegacy) return []
  warn(reading, crops.image.pending)
  // The old picture still gets an object with its id, name and place, and `referenceCrop` marks it
  // for a preview from the page's own image.
  return [{ id, name, kind: 'shape', ...placement, ...action, referenceCrop: crops.image }]
}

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
import { type ImportedObject, type ShapeIdentity, type ShapeLayer, type SlideReading, warnAndFlag } from './reading.ts'
import { childOf, clamp, numberAttribute, textAttribute } from './xml.ts'

/** Formats of old programs, which no browser draws. */
const legacyTypes = ['emf', 'wmf', 'wdp']

type Outline = Pick<ImportedObject, 'pptxPath' | 'imageMask' | 'cornerRadius'>

function readOutline(
  reading: SlideReading,
  geometry: Element | undefined,
  size: { width: number; height: number },
): Outline {
  if (geometry?.localName === 'custGeom') {
    const path = customGeometryPath(geometry)
    if (path?.fills) return { pptxPath: path.pptxPath }
    warnAndFlag(reading, '本页有无法解析的图片裁剪形状，请核对原稿画面。')
    return {}
  }
  const preset = findPreset(textAttribute(geometry, 'prst'))
  if (preset?.shape === 'ellipse') return { imageMask: 'ellipse' }
  if (preset?.shape === 'roundRect') {
    return { cornerRadius: clamp(readPresetAdjust(geometry, 'adj', 16_667), 0, 0.5) * 100 }
  }
  const path = (geometry && preset?.path?.(geometry, size)) ?? preset?.mask
  return path?.fills ? { pptxPath: path.pptxPath } : {}
}

function readSoftEdge(reading: SlideReading, effects: Element | undefined, geometry: Element | undefined): number {
  const width = numberAttribute(childOf(effects, 'softEdge'), 'rad') * reading.deck.scale
  const isRectangle = geometry?.localName !== 'custGeom' && (textAttribute(geometry, 'prst') ?? 'rect') === 'rect'
  if (width <= 0 || isRectangle) return width
  warnAndFlag(reading, '本页有使用柔化边缘的非矩形图片，请核对原稿画面。')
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
  const isLegacy =
    source?.type === 'image' &&
    legacyTypes.includes(extensionOf(source.path ?? '')) &&
    !placement.rotation &&
    !placement.flipV
  const blob = await readPictureFill(reading, fill, relationships, placement, {
    warns: !isLegacy,
    softEdge: readSoftEdge(reading, effects, geometry),
  })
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
  warnAndFlag(reading, '本页的旧式图片格式需要从原稿画面提取预览。')
  return [{ id, name, kind: 'shape', ...placement, ...action, referenceCrop: 'image' }]
}

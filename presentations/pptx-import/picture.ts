// Pictures on a page: their outline and border, and the films and music that hide behind some of them.
import { readPptxShadow } from './fills.ts'
import { readPptxLine } from './lines.ts'
import { readSlideMedia } from './media.ts'
import { extensionOf, relationshipOf } from './parts.ts'
import { readPictureFill } from './picture-fill.ts'
import { layoutPlaceholder } from './placeholders.ts'
import { pptxPlacement } from './placement.ts'
import { customGeometryPath, presetPath, readPresetAdjust } from './preset-paths.ts'
import { type ImportedObject, type ShapeIdentity, type ShapeLayer, type SlideReading, warnAndFlag } from './reading.ts'
import { childOf, clamp, numberAttribute, textAttribute } from './xml.ts'

/** Formats of old programs, which no browser draws. */
const legacyTypes = ['emf', 'wmf', 'wdp']

type Outline = Pick<ImportedObject, 'pptxPath' | 'imageMask' | 'cornerRadius'>

function readOutline(
  reading: SlideReading,
  properties: Element | undefined,
  size: { width: number; height: number },
): Outline {
  const custom = childOf(properties, 'custGeom')
  if (custom) {
    const path = customGeometryPath(custom)
    if (path?.fills) return { pptxPath: path.pptxPath }
    warnAndFlag(reading, '本页有无法解析的图片裁剪形状，请核对原稿画面。')
    return {}
  }
  const geometry = childOf(properties, 'prstGeom')
  switch (textAttribute(geometry, 'prst')) {
    case 'ellipse':
      return { imageMask: 'ellipse' }
    case 'round1Rect':
      return { pptxPath: presetPath(geometry, size)?.pptxPath }
    case 'roundRect':
      return { cornerRadius: clamp(readPresetAdjust(geometry, 'adj', 16_667), 0, 0.5) * 100 }
    default:
      return {}
  }
}

function readSoftEdge(reading: SlideReading, properties: Element | undefined): number {
  const width = numberAttribute(childOf(properties, 'effectLst', 'softEdge'), 'rad') * reading.deck.scale
  const preset = textAttribute(childOf(properties, 'prstGeom'), 'prst') ?? 'rect'
  if (width <= 0 || (preset === 'rect' && !childOf(properties, 'custGeom'))) return width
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
  const placeholder = isTemplate ? undefined : layoutPlaceholder(element, reading.layout?.root)
  const placement = pptxPlacement(reading, element, layer, placeholder)
  if (!placement) return []
  const properties = childOf(element, 'spPr')
  const outline = readOutline(reading, properties, placement)
  const fill = childOf(element, 'blipFill')
  const source = relationshipOf(relationships, childOf(fill, 'blip'), 'embed')
  const isLegacy =
    source?.type === 'image' &&
    legacyTypes.includes(extensionOf(source.path ?? '')) &&
    !placement.rotation &&
    !placement.flipV
  const blob = await readPictureFill(reading, fill, relationships, placement, {
    warns: !isLegacy,
    softEdge: readSoftEdge(reading, properties),
  })
  const isHidden = !isTemplate && readSlideMedia(reading, element, relationships, { id, name, placement, poster: blob })
  if (isHidden) return []
  if (blob) {
    const shadow = readPptxShadow(reading, childOf(properties, 'effectLst', 'outerShdw'))
    return [
      {
        id,
        name,
        kind: 'image',
        ...placement,
        blob,
        ...action,
        ...readPptxLine(reading, childOf(properties, 'ln'), childOf(element, 'style', 'lnRef')),
        ...(shadow && { outerShadow: shadow }),
        ...outline,
      },
    ]
  }
  if (!isLegacy) return []
  warnAndFlag(reading, '本页的旧式图片格式需要从原稿画面提取预览。')
  return [{ id, name, kind: 'shape', ...placement, ...action, referenceCrop: 'image' }]
}

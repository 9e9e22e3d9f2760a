// What stands in a frame of its own: tables, charts, SmartArt and embedded documents.
import type { ImportedChart } from '../../slides/chart-types.ts'
import { readPptxChart } from '../../slides/slide-pptx-chart.ts'
import { pptxColorAlpha, resolvePptxColor, withAlpha } from './colors.ts'
import { readPptxGradient, readPptxPattern } from './fills.ts'
import { readPptxLine } from './lines.ts'
import { type PptxPart, pathOfType, relationshipOf } from './parts.ts'
import { readPictureFill } from './picture-fill.ts'
import { frameMatrix, type PptxPlacement, pptxPlacement, readFrame } from './placement.ts'
import { type ImportedObject, type ShapeIdentity, type ShapeLayer, type SlideReading, warn } from './reading.ts'
import { readPptxTable } from './table.ts'
import { crops, warnings } from './warnings.ts'
import {
  allBelow,
  anyChildOf,
  childOf,
  clamp,
  firstBelow,
  fractionAttribute,
  namespaces,
  numberAttribute,
  textAttribute,
} from './xml.ts'

/**
 * Handed in by the caller, because a SmartArt holds a tree of shapes that has to be read like that
 * of a slide.
 */
type ReadTree = (reading: SlideReading, tree: Element, layer: ShapeLayer) => Promise<ImportedObject[]>

/**
 * A pixel at 96 to the inch: 914,400 / 96.
 */
const emuPerPixel = 9525

/** Parts of charts and SmartArt: a damaged one costs its object and not the whole file. */
function openQuietly(reading: SlideReading, path: string | undefined): PptxPart | undefined {
  // An error ends here and looks like a part that isn't there. Readers that can't go on without
  // the part give their own warning.
  try {
    return reading.deck.parts.openPart(path)
  } catch {
    return undefined
  }
}

/** Whether a tiled picture can be drawn: from the corner, never mirrored. */
function hasPlainTiles(tile: Element | undefined): boolean {
  // Without a `tile` element the defaults meet each condition, so a picture that is stretched
  // instead of tiled passes as well.
  return (
    numberAttribute(tile, 'tx') === 0 &&
    numberAttribute(tile, 'ty') === 0 &&
    (textAttribute(tile, 'flip') ?? 'none') === 'none' &&
    (textAttribute(tile, 'algn') ?? 'tl') === 'tl'
  )
}

async function readChartBackground(
  reading: SlideReading,
  chart: PptxPart,
  placement: PptxPlacement,
): Promise<Partial<ImportedObject>> {
  const properties = childOf(chart.root, 'spPr')
  const picture = childOf(properties, 'blipFill')
  const gradient = childOf(properties, 'gradFill')
  const pattern = childOf(properties, 'pattFill')
  const tile = childOf(picture, 'tile')
  const fillImage =
    picture && hasPlainTiles(tile) ? await readPictureFill(reading, picture, chart.relationships, placement) : undefined
  const fillGradient = readPptxGradient(reading, gradient)
  const fillPattern = readPptxPattern(reading, pattern)
  // Warns only when the file names a fill and none of the three readers could take it. A chart
  // without a fill stays silent.
  if ((picture || gradient || pattern) && !fillImage && !fillGradient && !fillPattern) {
    warn(reading, warnings.chartFill)
  }
  // Turns the tile's stretch into a factor for pictures measured in pixels. At a deck scale of
  // 1/12,700, a stretch of 50% gives 0.5 × 9525 / 12,700 = 0.375. The bounds keep zero, negative
  // and huge values out.
  const stretch = (name: string) =>
    clamp(fractionAttribute(tile, name, 1) * emuPerPixel * reading.deck.scale, 0.01, 100)
  return {
    ...(fillImage && { fillImage }),
    ...(fillImage && tile && { chartImageTile: [stretch('sx'), stretch('sy')] as [number, number] }),
    ...(fillGradient && { fillGradient }),
    ...(fillPattern && { fillPattern }),
  }
}

/** Whether the file's chart says more than ours: in its axis titles, in names of several levels, or in dates. */
function losesWords(part: PptxPart, chart: ImportedChart): boolean {
  const plotArea = childOf(part.root, 'chart', 'plotArea')
  const titles = allBelow(plotArea, 'title').filter(title => title.textContent.trim())
  // For a chart with an `xAxis` no title counts as drawn, so a single axis title with text in the
  // file is already a loss. Otherwise the titles are compared by number: two in the file against
  // one taken over means that one is lost.
  const drawnTitles = chart.xAxis ? [] : [chart.categoryTitle, chart.valueTitle].filter(Boolean)
  if (titles.length > drawnTitles.length) return true
  // From here on only the names of categories matter, and they can't be lost where none are shown.
  if (!chart.categoryAxis || chart.hideCategoryLabels) return false

  const names = allBelow(plotArea, 'cat')
  if (names.some(name => childOf(name, 'multiLvlStrRef'))) return true
  // Names kept as text are shown as they stand. Only numbers depend on a format, which may turn
  // them into dates or percentages.
  if (!names.some(name => anyChildOf(name, ['numRef', 'numLit']))) return false
  const axis = anyChildOf(plotArea, ['dateAx', 'catAx'])
  // Both the axis and the stored numbers can bring a format. `yyyy-mm` keeps its letters and
  // counts as a loss, as does `0%`; `[Red]0.00` shrinks to `0.00` and `General` to nothing, so
  // neither does.
  const formats = names.flatMap(name => allBelow(name, 'formatCode')).map(format => format.textContent)
  // Letters stand for parts of a date, or for themselves. In brackets they are colours and conditions. Programs write the
  // general format in their own language: G/通用格式, G/표준, Standard.
  return [textAttribute(childOf(axis, 'numFmt'), 'formatCode') ?? '', ...formats].some(format =>
    /[\p{Letter}%]/u.test(format.replaceAll(/\[[^[\]]*\]|General|Standard|G\/\p{Letter}+/gu, '')),
  )
}

/**
 * Without its part, its placement or a chart that can be read, the object is dropped with a
 * warning. Anything less costs only a warning, and the chart is still returned.
 */
async function readChart(
  reading: SlideReading,
  frame: Element,
  part: PptxPart | undefined,
  layer: ShapeLayer,
  { id, name, action }: ShapeIdentity,
): Promise<ImportedObject[]> {
  const placement = pptxPlacement(reading, frame, layer)
  const override = openQuietly(reading, pathOfType(part?.relationships, 'themeOverride'))
  // Either may be undefined. `schemeColorValue` then takes the slide's own scheme or map, each by
  // itself.
  const options = { scheme: firstBelow(override?.root, 'clrScheme'), map: childOf(part?.root, 'clrMapOvr') }
  const readColor = <T extends string | null | undefined>(fill: Element | undefined, fallback: T): string | T => {
    const color = resolvePptxColor(reading, fill, fallback, options)
    const alpha = pptxColorAlpha(fill)
    // Only a plain `#rrggbb` gets the opacity added: `#336699` at 0.5 becomes `#33669980`. A
    // fallback that is null or already has eight digits comes back unchanged, since two more
    // digits would spoil it.
    return color && color.length === 7 && alpha < 1 ? withAlpha(color, alpha) : color
  }
  // The order matters: `readPptxChart` runs only once part and placement are there, as it needs
  // the part's document.
  const pptxChart = part && placement && readPptxChart(part.root.ownerDocument, readColor, reading.deck.scale)
  if (!part || !placement || !pptxChart) {
    warn(reading, warnings.chart)
    return []
  }
  if (childOf(part.root, 'chart', 'plotArea', 'dTable')) {
    warn(reading, warnings.chartTable)
    // Marks the whole page reading, not just this chart.
    reading.preferOriginalForEffects = true
  }
  const hasMovedLabels = allBelow(part.root, 'dLbl').some(label => childOf(label, 'layout', 'manualLayout'))
  // One warning covers labels moved by hand, shapes drawn onto the chart and lost words, so a
  // chart with all three gives it once.
  if (hasMovedLabels || childOf(part.root, 'userShapes') || losesWords(part, pptxChart)) {
    warn(reading, warnings.chartLabels)
  }
  // The chart's own title goes before the name of its frame. Line and background come from the
  // `spPr` of the chart part, not from the frame on the slide.
  return [
    {
      id,
      name: pptxChart.title || name,
      kind: 'chart',
      ...placement,
      pptxChart,
      ...action,
      ...readPptxLine(reading, childOf(part.root, 'spPr', 'ln'), undefined),
      ...(await readChartBackground(reading, part, placement)),
    },
  ]
}

/** Programs keep a drawing of what a SmartArt looks like beside its data. */
function findDrawing(reading: SlideReading, ids: Element, layer: ShapeLayer): PptxPart | undefined {
  // Goes from the frame to the data part, whose extension names the drawing by a relationship id.
  // That id is tried in the layer's relationships first and then in those of the data part. An id
  // is unique only within one part, so the type is checked too: the same id may lead to something
  // else in the other.
  const data = openQuietly(reading, relationshipOf(layer.relationships, ids, 'dm')?.path)
  const drawingId = textAttribute(firstBelow(data?.root, 'dataModelExt'), 'relId') ?? ''
  const drawing = [layer.relationships, data?.relationships]
    .map(relationships => relationships?.get(drawingId))
    .find(relationship => relationship?.type === 'diagramDrawing' && relationship.path)
  return openQuietly(reading, drawing?.path)
}

async function readSmartArt(
  reading: SlideReading,
  frame: Element,
  ids: Element,
  layer: ShapeLayer,
  readTree: ReadTree,
): Promise<ImportedObject[]> {
  // Inside a drawing no further drawing is looked up. A SmartArt nested there ends in the warning
  // below, so drawings can't lead into each other without end.
  const drawing = layer.isDrawing ? undefined : findDrawing(reading, ids, layer)
  const tree = firstBelow(drawing?.root, 'spTree')
  const transform = childOf(frame, 'xfrm')
  const place = transform && readFrame(transform)
  // A frame without an area has no room for the shapes, so it is treated like a missing drawing.
  if (!drawing || !tree || !place || !(place.width > 0 && place.height > 0)) {
    warn(reading, warnings.smartArtMissing)
    return []
  }
  // The shapes are read with the relationships of the drawing part, since their ids mean nothing
  // in the slide's. The frame's matrix is moved back by half its size, by 200 and 100 for a frame
  // of 400 by 200. Two flips cancel out, hence the comparison of the flags, and `isDrawing` is
  // what stops nested drawings above.
  const objects = await readTree(reading, tree, {
    relationships: drawing.relationships,
    matrix: frameMatrix(layer.matrix, place).translate(-place.width / 2, -place.height / 2),
    isTemplate: true,
    isFlipped: layer.isFlipped !== place.flipH,
    isDrawing: true,
  })
  if (objects.length === 0) warn(reading, warnings.smartArt)
  return objects
}

/** A document shows the picture that its program left of it, or else what the original page shows there. */
async function readEmbeddedDocument(
  reading: SlideReading,
  frame: Element,
  data: Element,
  layer: ShapeLayer,
  { id, name, action }: ShapeIdentity,
): Promise<ImportedObject[]> {
  const placement = pptxPlacement(reading, frame, layer)
  if (!placement) return []
  const fallback = childOf(firstBelow(data, 'AlternateContent'), 'Fallback')
  // The fallback branch is searched first, and only without a picture there does the first one
  // anywhere in the data count.
  const picture = firstBelow(fallback, 'pic') ?? firstBelow(data, 'pic')
  const fill = childOf(picture, 'blipFill')
  const blob = fill && (await readPictureFill(reading, fill, layer.relationships, placement))
  if (blob) return [{ id, name, kind: 'image', ...placement, blob, ...action }]
  // The warning comes before the check for rotation, so a document that is then left out has been
  // reported as well.
  warn(reading, crops.document.pending)
  // The original page already shows the document turned or flipped, and the placement would turn
  // the cut-out once more.
  if (placement.rotation || placement.flipV) return []
  return [{ id, name, kind: 'shape', ...placement, ...action, referenceCrop: crops.document }]
}

/** `readTree` reads the drawing inside a SmartArt. */
export async function readGraphicFrame(
  reading: SlideReading,
  frame: Element,
  layer: ShapeLayer,
  identity: ShapeIdentity,
  readTree: ReadTree,
): Promise<ImportedObject[]> {
  // The kind is told by the child element: table, chart, then SmartArt. An embedded document is
  // known by the `uri` alone and comes last. Whatever remains gives a warning and no object, so
  // the rest of the slide still loads.
  const data = childOf(frame, 'graphic', 'graphicData')
  const table = childOf(data, 'tbl')
  if (table) return readPptxTable(reading, table, frame, layer, identity)
  const chart = childOf(data, 'chart')
  if (chart) {
    // A part that can't be opened is passed on as undefined, and `readChart` gives the warning for
    // it.
    const part = openQuietly(reading, relationshipOf(layer.relationships, chart, 'id')?.path)
    return readChart(reading, frame, part, layer, identity)
  }
  const diagram = childOf(data, 'relIds')
  if (diagram) return readSmartArt(reading, frame, diagram, layer, readTree)
  if (data?.getAttribute('uri') === namespaces.ole) return readEmbeddedDocument(reading, frame, data, layer, identity)
  warn(reading, warnings.object)
  return []
}

// How each kind of object is drawn and checked.
import type { Unchecked } from '../../common/unchecked.ts'
import { validImportedGradient } from '../slide-background-gradient.ts'
import { tableDrawing, validChartData, validTableData } from '../slide-data-objects.ts'
import { kindOf } from '../slide-geometry.ts'
import { validPptxChart } from '../slide-pptx-chart.ts'
import { slideShape } from '../slide-shapes.ts'
import type { ObjectKind, SlideObject } from '../types.ts'
import { drawChart } from './chart.ts'
import type { DrawingContext } from './context.ts'
import { complexFill } from './fill.ts'
import { drawPicture } from './picture.ts'
import { drawShape } from './shape.ts'
import { fillTableCells } from './table.ts'
import { isFile, isMissing, isOptional } from './value-checks.ts'

/**
 * Answers, for the kind of an object, which picture its drawing takes, how it is drawn once the
 * bitmap of that picture is there, and whether a stored object has the data for it. Text and
 * shapes share one entry, and an image without a blob falls back to it. Tables become cell objects
 * that go back through the `drawObjects` handed in, so drawing can nest.
 */
type DrawObjects = (ctx: DrawingContext, objects: readonly SlideObject[]) => Promise<void>

interface KindDrawing {
  /** The one picture that drawing the object takes. */
  picture(object: SlideObject): Blob | undefined
  /** Draws it with its corner at the origin; what it is made of is drawn like all objects. */
  draw(
    ctx: DrawingContext,
    object: SlideObject,
    bitmap: ImageBitmap | undefined,
    drawObjects: DrawObjects,
  ): void | Promise<void>
  /** Whether a stored one has what the kind needs. */
  isWhole(object: Unchecked<SlideObject>): boolean
}

/**
 * A valid gradient or pattern wins over the picture in `complexFill`, so then there is none to
 * load.
 */
function fillPicture(object: SlideObject): Blob | undefined {
  const fill = object.fillImage && complexFill(object)
  return fill && 'picture' in fill ? fill.picture : undefined
}

const shape: KindDrawing = {
  // A catalog line gets no picture, even if `fillImage` is set.
  picture: object => (slideShape(object.shape)?.line ? undefined : fillPicture(object)),
  draw: drawShape,
  isWhole: () => true,
}

const kinds: Readonly<Record<ObjectKind, KindDrawing>> = {
  text: shape,
  shape,
  image: {
    picture: object => object.blob ?? shape.picture(object),
    draw(ctx, object, bitmap) {
      // With a blob but no bitmap, nothing is drawn.
      if (!object.blob) drawShape(ctx, object, bitmap)
      else if (bitmap) drawPicture(ctx, object, bitmap)
    },
    isWhole: ({ blob }) => isFile(blob),
  },
  table: {
    picture: () => undefined,
    draw: (ctx, table, _, drawObjects) => drawObjects(ctx, fillTableCells(ctx, tableDrawing(table))),
    // The order matters: the cells are read only after the table data has passed its check.
    isWhole: ({ tableData }) =>
      validTableData(tableData) &&
      tableData.cells.flat().every(({ fillGradient }) => isOptional(fillGradient, validImportedGradient)),
  },
  chart: {
    picture: object => (object.pptxChart ? fillPicture(object) : undefined),
    draw: drawChart,
    // An imported chart that fails its check isn't rescued by valid `chartData`.
    isWhole: ({ pptxChart, chartData }) =>
      isMissing(pptxChart) ? validChartData(chartData) : validPptxChart(pptxChart),
  },
}

export const drawingOf = (object: { kind?: unknown }): KindDrawing => kinds[kindOf(object)]

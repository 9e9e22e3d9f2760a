// Walks through a tree of shapes and makes objects of them, the lowest first.
import { t } from '../../common/i18n.ts'
import { readClickAction } from './click-action.ts'
import { readGraphicFrame } from './frames.ts'
import { readPicture } from './picture.ts'
import { placeholderOf } from './placeholders.ts'
import { frameMatrix, readFrame } from './placement.ts'
import { type ImportedObject, type ShapeLayer, type SlideReading, warn } from './reading.ts'
import { readShape } from './shape.ts'
import { warnings } from './warnings.ts'
import { childOf, firstBelow, flagAttribute, numberAttribute, textAttribute } from './xml.ts'

/**
 * These describe the tree itself and are skipped without a warning.
 */
const treeProperties = ['nvGrpSpPr', 'grpSpPr', 'extLst']
const shapeKinds = ['sp', 'cxnSp', 'pic', 'graphicFrame']

/** Nothing when the file doesn't say where the group's own units begin and end. */
function groupLayer(group: Element, layer: ShapeLayer): ShapeLayer | undefined {
  const transform = childOf(group, 'grpSpPr', 'xfrm')
  const childExtent = childOf(transform, 'chExt')
  const childWidth = numberAttribute(childExtent, 'cx')
  const childHeight = numberAttribute(childExtent, 'cy')
  // The extents are divisors in the scale below, so zero can't be used.
  if (!transform || childWidth === 0 || childHeight === 0) return undefined
  const childOffset = childOf(transform, 'chOff')
  const frame = readFrame(transform)
  // The steps work on a point from last to first: take off the child offset, scale to the frame,
  // then measure from its middle. With an offset of 100, a child width of 200 and a frame of 400,
  // x 150 becomes 50, then 100, then -100. A flip inside a flipped group cancels out, so the two
  // flags are compared.
  return {
    ...layer,
    matrix: frameMatrix(layer.matrix, frame)
      .translate(-frame.width / 2, -frame.height / 2)
      .scale(frame.width / childWidth, frame.height / childHeight)
      .translate(-numberAttribute(childOffset, 'x'), -numberAttribute(childOffset, 'y')),
    isFlipped: layer.isFlipped !== frame.flipH,
  }
}

async function readElement(reading: SlideReading, element: Element, layer: ShapeLayer): Promise<ImportedObject[]> {
  const kind = element.localName
  if (treeProperties.includes(kind)) return []
  const fallback = kind === 'AlternateContent' ? childOf(element, 'Fallback') : undefined
  // The fallback is read in the same layer, as if its shapes stood here directly. Without one, or
  // with an empty one, the element ends at the warning for unknown objects.
  if (fallback?.firstElementChild) return readShapeTree(reading, fallback, layer)
  if (kind === 'grpSp') {
    const inner = groupLayer(element, layer)
    // The children get the group's layer, so nested groups add up their matrices. If there is no
    // layer, the whole group is dropped.
    if (inner) return readShapeTree(reading, element, inner)
    warn(reading, warnings.group)
    return []
  }
  if (!shapeKinds.includes(kind)) {
    warn(reading, warnings.object)
    return []
  }
  const properties = firstBelow(element, 'cNvPr')
  // Both cases are left out on purpose, so there is no warning.
  if ((layer.isTemplate && placeholderOf(element)) || flagAttribute(properties, 'hidden')) return []
  const id = crypto.randomUUID()
  const shapeId = textAttribute(properties, 'id')
  // Only the page's own shapes are entered. Those of a master or layout may use the same numbers
  // and would overwrite them.
  if (!layer.isTemplate && shapeId !== undefined) reading.objectIds.set(shapeId, id)
  const identity = {
    id,
    name: textAttribute(properties, 'name') || t('元素'),
    action: readClickAction(reading, childOf(properties, 'hlinkClick'), layer.relationships),
  }
  // The walker goes along as an argument, so the frame reader can walk shapes inside a frame
  // without importing it from here.
  if (kind === 'graphicFrame') return readGraphicFrame(reading, element, layer, identity, readShapeTree)
  return kind === 'pic' ? readPicture(reading, element, layer, identity) : readShape(reading, element, layer, identity)
}

/** What can't become an object is passed over with a warning. */
export async function readShapeTree(
  reading: SlideReading,
  tree: Element,
  layer: ShapeLayer,
): Promise<ImportedObject[]> {
  const objects: ImportedObject[] = []
  for (const element of tree.children) {
    // Nested trees come through here as well, so a large group also gives the main thread its
    // breaks.
    await reading.deck.pause()
    // One element is finished before the next begins. This keeps the stacking order, and also the
    // order in which warnings, media and fonts reach the shared reading.
    objects.push(...(await readElement(reading, element, layer)))
  }
  return objects
}

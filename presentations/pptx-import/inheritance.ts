// What a shape takes from the placeholders below it, and which fill and line win.
import { isUnknownPlaceholder, layoutPlaceholder, masterPlaceholder, placeholderType } from './placeholders.ts'
import type { ShapeLayer, SlideReading } from './reading.ts'
import { anyChildOf, childOf, numberAttribute } from './xml.ts'

export interface Inheritance {
  layoutPlaceholder?: Element
  masterPlaceholder?: Element
  /** Nothing for shapes that are no placeholders. */
  type?: string
  /** A placeholder that its layout doesn't know. */
  isDetached: boolean
  /** The shape, then its placeholders in layout and master. */
  chain: Element[]
}

export function readInheritance(reading: SlideReading, shape: Element, { isTemplate }: ShapeLayer): Inheritance {
  const inLayout = isTemplate ? undefined : layoutPlaceholder(shape, reading.layout?.root)
  const isDetached = !isTemplate && !inLayout && isUnknownPlaceholder(shape)
  const inMaster = isDetached ? undefined : masterPlaceholder(inLayout ?? shape, reading.master?.root)
  return {
    layoutPlaceholder: inLayout,
    masterPlaceholder: inMaster,
    type: placeholderType(inLayout ?? shape),
    isDetached,
    chain: [shape, inLayout, inMaster].filter(element => element !== undefined),
  }
}

/** The first such element in the shapes' own properties. */
export function findProperty(chain: readonly Element[], names: readonly string[]): Element | undefined {
  return chain.map(shape => anyChildOf(childOf(shape, 'spPr'), names)).find(Boolean)
}

/** The outline: one of the presets, or a path of its own. */
export const findGeometry = (chain: readonly Element[]): Element | undefined =>
  findProperty(chain, ['prstGeom', 'custGeom'])

export const findStyle = (chain: readonly Element[], name: string): Element | undefined =>
  childOf(chain.map(shape => childOf(shape, 'style')).find(Boolean), name)

interface StyledProperty {
  /** As a shape's own properties give it. */
  element?: Element
  /** The shape that has it. */
  owner?: Element
  /** What a style refers to in the theme. */
  reference?: Element
}

/** A shape's own properties come before its style, and both before whatever it inherits. */
export function findStyledProperty(
  chain: readonly Element[],
  names: readonly string[],
  referenceName: string,
): StyledProperty {
  for (const [index, owner] of chain.entries()) {
    const element = anyChildOf(childOf(owner, 'spPr'), names)
    const reference = chain
      .slice(index)
      .map(shape => childOf(shape, 'style', referenceName))
      .find(found => numberAttribute(found, 'idx') > 0)
    if (element) return { element, owner, reference }
    if (reference && reference === childOf(owner, 'style', referenceName)) return { reference }
  }
  return {}
}

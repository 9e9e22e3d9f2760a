// What the kinds of objects are called, and what each holds.
import type { ObjectKind } from '../types.ts'

interface KindFacts {
  name: string
  /** Text is written on the canvas; data are edited in a dialog, and bring a look of their own. */
  holds: 'text' | 'picture' | 'data'
}

const objectKinds: Readonly<Record<ObjectKind, KindFacts>> = {
  text: { name: '文字框', holds: 'text' },
  image: { name: '图片', holds: 'picture' },
  shape: { name: '形状', holds: 'text' },
  table: { name: '表格', holds: 'data' },
  chart: { name: '图表', holds: 'data' },
}

/** Stored objects may be of no kind, or of one that nobody knows: both are shapes. */
export const kindOf = ({ kind }: { kind?: unknown }): ObjectKind =>
  Object.hasOwn(objectKinds, String(kind)) ? (kind as ObjectKind) : 'shape'

/** Translated where it is shown. */
export const objectKindName = (object: { kind?: unknown }): string => objectKinds[kindOf(object)].name

export const carriesText = (object: { kind?: unknown }): boolean => objectKinds[kindOf(object)].holds === 'text'

export const carriesData = (object: { kind?: unknown }): boolean => objectKinds[kindOf(object)].holds === 'data'

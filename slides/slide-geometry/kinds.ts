// What the kinds of objects are called, and which carry a text of their own.
import type { ObjectKind } from '../types.ts'

const objectKinds: Readonly<Record<ObjectKind, { name: string; hasText: boolean }>> = {
  text: { name: '文字框', hasText: true },
  image: { name: '图片', hasText: false },
  shape: { name: '形状', hasText: true },
  table: { name: '表格', hasText: false },
  chart: { name: '图表', hasText: false },
}

/** Stored objects may be of no kind, or of one that nobody knows: both are shapes. */
export const kindOf = ({ kind }: { kind?: unknown }): ObjectKind =>
  Object.hasOwn(objectKinds, String(kind)) ? (kind as ObjectKind) : 'shape'

/** Translated where it is shown. */
export const objectKindName = (object: { kind?: unknown }): string => objectKinds[kindOf(object)].name

export const carriesText = (object: { kind?: unknown }): boolean => objectKinds[kindOf(object)].hasText

// Sizes and distances of a record, made larger or smaller together.

/** Changes the fields that are there. */
export function scaleFields<T extends object>(
  record: T | undefined,
  fields: readonly (keyof T)[],
  scale: number,
): void {
  for (const field of fields) {
    const value = record?.[field]
    if (typeof value === 'number') Object.assign(record!, { [field]: value * scale })
  }
}

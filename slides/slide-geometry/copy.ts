// Copies of records. The files in them stay the same objects: they never change, and whoever shows
// them tells by the object whether there is anything new to load.

export function copyRecord<T>(value: T): T {
  if (typeof value !== 'object' || value === null || value instanceof Blob) return value
  if (Array.isArray(value)) return value.map(copyRecord) as T
  return Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, copyRecord(entry)])) as T
}

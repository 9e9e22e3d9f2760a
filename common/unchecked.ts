// Values from outside, before the check of their own kind has looked at them.

/** A record whose fields may hold anything. */
export type Unchecked<T> = { [Key in keyof T]?: unknown }

/** An object with fields of its own, which a list is not. */
export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

/** What a record holds; anything else holds nothing. */
export const fieldsOf = (value: unknown): Record<string, unknown> => (isRecord(value) ? value : {})

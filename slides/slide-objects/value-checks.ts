// Small checks of values that come from outside.

export const isFile = (value: unknown): value is Blob => value instanceof Blob

export const isMissing = (value: unknown): value is undefined | null => value === undefined || value === null

/**
 * Only undefined counts as left out; null still goes to isValid.
 */
export const isOptional = (value: unknown, isValid: (value: unknown) => boolean): boolean =>
  value === undefined || isValid(value)

/**
 * Both ends count as inside. NaN, the infinities and numeric texts such as '5' fail, because
 * Number.isFinite converts nothing.
 */
export const isNumber =
  (least: number, most: number) =>
  (value: unknown): value is number =>
    Number.isFinite(value) && Number(value) >= least && Number(value) <= most

export const isList = (value: unknown, least = 0, most = Infinity): value is unknown[] =>
  Array.isArray(value) && value.length >= least && value.length <= most

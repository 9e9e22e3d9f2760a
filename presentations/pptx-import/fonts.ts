// Names of fonts as records hold them, and characters of symbol fonts as ordinary ones.
import type { SlideReading } from './reading.ts'

/** Remembers on the way which of the file's own fonts the page needs. */
export function pptxFontValue(_reading: SlideReading, typeface: string, _isEastAsian = false): string {
  return `family:${typeface}`
}

export function symbolCharacter(_font: string, _code: number): string | undefined {
  return undefined
}

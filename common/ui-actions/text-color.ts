// The colours that records hold, and black or white text on them.

export const isHexColor = (value: unknown): value is string => typeof value === 'string' && /^#[\da-f]{6}$/i.test(value)

/** Where the contrast of the WCAG definition is the same against black as against white. */
const evenLuminance = Math.sqrt(0.05 * 1.05) - 0.05

function linear(hex: string): number {
  const channel = Number.parseInt(hex, 16) / 255
  return channel <= 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4
}

/** From 0 for black to 1 for white. */
export function luminance(hex: string): number {
  return 0.2126 * linear(hex.slice(1, 3)) + 0.7152 * linear(hex.slice(3, 5)) + 0.0722 * linear(hex.slice(5, 7))
}

export function contrastingTextColor(hex: string): '#000000' | '#ffffff' {
  return luminance(hex) >= evenLuminance ? '#000000' : '#ffffff'
}

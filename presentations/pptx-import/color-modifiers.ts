// What a PPTX does to a colour: lighter, darker, turned along the colour wheel, one channel changed.

/** Red, green and blue from 0 to 255, not rounded. */
export type Rgb = readonly [red: number, green: number, blue: number]

const clampUnit = (value: number) => Math.min(Math.max(value, 0), 1)

/** Between how bright a channel is stored and how bright it shines. */
function toLinear(channel: number): number {
  const stored = clampUnit(channel / 255)
  // The sRGB curve: a straight piece near black, a power above it. `fromLinear` is its inverse.
  return stored <= 0.04045 ? stored / 12.92 : ((stored + 0.055) / 1.055) ** 2.4
}
export function fromLinear(light: number): number {
  // Modifiers may push light below 0 or above 1; cutting it here keeps the result within 0 to 255.
  const shining = clampUnit(light)
  return 255 * (shining <= 0.0031308 ? 12.92 * shining : 1.055 * shining ** (1 / 2.4) - 0.055)
}

interface Hsl {
  /** Degrees. */
  hue: number
  /**
   * From 0 to 1, like the luminance. Modifiers may leave that range for a while; `fromHsl` cuts
   * both.
   */
  saturation: number
  luminance: number
}

function toHsl(rgb: Rgb): Hsl {
  const [red, green, blue] = rgb.map(channel => channel / 255) as unknown as Rgb
  const max = Math.max(red, green, blue)
  const min = Math.min(red, green, blue)
  const delta = max - min
  const luminance = (max + min) / 2
  // Greys have no hue, and the divisions below would be by zero for them.
  if (delta === 0) return { hue: 0, saturation: 0, luminance }
  let sector = (red - green) / delta + 4
  if (max === red) sector = (green - blue) / delta
  else if (max === green) sector = (blue - red) / delta + 2
  // When red leads and blue exceeds green the sector is negative; adding 360 before the remainder
  // brings −30 to 330.
  return { hue: (60 * sector + 360) % 360, saturation: delta / (1 - Math.abs(2 * luminance - 1)), luminance }
}

function fromHsl({ hue, saturation, luminance }: Hsl): Rgb {
  const light = clampUnit(luminance)
  const chroma = clampUnit(saturation) * (1 - Math.abs(2 * light - 1))
  const channel = (offset: number) => {
    // The second remainder is for negative hues, which `hueOff` can produce: `%` keeps the sign in
    // JavaScript.
    const place = (((offset + hue / 30) % 12) + 12) % 12
    return 255 * (light - (chroma / 2) * Math.max(-1, Math.min(place - 3, 9 - place, 1)))
  }
  // The offsets place red, green and blue a third of the wheel apart. Pure red has hue 0,
  // luminance 0.5 and chroma 1: the places 0, 8 and 4 give 255, 0 and 0.
  return [channel(0), channel(8), channel(4)]
}

/** `value` as it stands in the file: thousandths of a percent, angles in 60000ths of a degree. */
export function applyHslModifier(rgb: Rgb, name: string, value: number): Rgb {
  const hsl = toHsl(rgb)
  const fraction = value / 100_000
  const degrees = value / 60_000
  const changes: Record<string, Partial<Hsl>> = {
    hue: { hue: degrees },
    hueMod: { hue: hsl.hue * fraction },
    hueOff: { hue: hsl.hue + degrees },
    sat: { saturation: fraction },
    satMod: { saturation: hsl.saturation * fraction },
    satOff: { saturation: hsl.saturation + fraction },
    lum: { luminance: fraction },
    lumMod: { luminance: hsl.luminance * fraction },
    lumOff: { luminance: hsl.luminance + fraction },
  }
  // All changes are worked out but only the named one is applied. Other names return the colour
  // itself, which spares it the way through HSL and back; `hasOwn` keeps inherited names such as
  // `constructor` out.
  return Object.hasOwn(changes, name) ? fromHsl({ ...hsl, ...changes[name] }) : rgb
}

const each = (rgb: Rgb, change: (channel: number) => number): Rgb => rgb.map(change) as unknown as Rgb

/**
 * In the file's unit, because `applyHslModifier` divides by 60000 itself.
 */
const halfTurn = 180 * 60_000

const wholeModifiers: Record<string, (rgb: Rgb, fraction: number) => Rgb> = {
  // Works on light, not on stored values: white at 50% becomes about 188, not 128.
  shade: (rgb, fraction) => each(rgb, channel => fromLinear(toLinear(channel) * fraction)),
  // The fraction is the share of the colour that stays; the rest is filled up with white light.
  // Black at 40% gets 0.6 of full light, about 203.
  tint: (rgb, fraction) => each(rgb, channel => fromLinear(toLinear(channel) * fraction + 1 - fraction)),
  comp: rgb => applyHslModifier(rgb, 'hueOff', halfTurn),
  inv: rgb => each(rgb, channel => 255 - channel),
  // The weights are applied to the channels as stored, without going through light.
  gray: rgb => {
    const [red, green, blue] = rgb
    const gray = 0.2126 * red + 0.7152 * green + 0.0722 * blue
    return [gray, gray, gray]
  },
  // Takes the stored value for light and encodes it once more, which brightens middle tones;
  // `invGamma` goes the other way.
  gamma: rgb => each(rgb, channel => fromLinear(channel / 255)),
  invGamma: rgb => each(rgb, channel => 255 * toLinear(channel)),
}

/**
 * In the order of `Rgb`, since the index found here picks the channel.
 */
const channelNames = ['red', 'green', 'blue']

/** Such as `redMod`; the channels are meant as light. */
function applyChannelModifier(rgb: Rgb, name: string, fraction: number): Rgb {
  // For any other name the index is −1, so no channel matches and the colour passes unchanged.
  const [, channelName = '', kind] = /^(red|green|blue)(Mod|Off)?$/.exec(name) ?? []
  const changed = channelNames.indexOf(channelName)
  return rgb.map((channel, index) => {
    if (index !== changed) return channel
    if (kind === 'Mod') return fromLinear(toLinear(channel) * fraction)
    // Without a suffix the fraction replaces the channel's light, with `Off` it is added.
    return fromLinear(kind === 'Off' ? toLinear(channel) + fraction : fraction)
  }) as unknown as Rgb
}

/** Names that change no colour, such as `alpha`, leave it as it is. */
export function applyModifier(rgb: Rgb, name: string, value: number): Rgb {
  const fraction = value / 100_000
  if (Object.hasOwn(wholeModifiers, name)) return wholeModifiers[name]!(rgb, fraction)
  // The two sets of names don't overlap, so at most one of these calls changes the colour.
  return applyChannelModifier(applyHslModifier(rgb, name, value), name, fraction)
}

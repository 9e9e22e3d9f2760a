// The built-in backgrounds of a countdown with their names; `pages/styles/countdown-scene.css` draws them.

export const plainBackground = 'navy'

export const backgrounds: ReadonlyMap<string, string> = new Map([
  [plainBackground, '静态 · 深蓝'],
  ['chapel', '静态 · 暖光'],
  ['forest', '静态 · 墨绿'],
  ['aurora', '动态 · 极光'],
  ['sky', '动态 · 云海'],
  ['orbit', '动态 · 星环'],
])

export const movingBackgrounds: ReadonlySet<string> = new Set(['aurora', 'sky', 'orbit'])

// What fonts are called, in files and in the catalog.

/** Fonts that the catalog knows by an id, whatever the computer has. */
export const catalogFonts: ReadonlyMap<string, string> = new Map([
  ['思源黑体', 'source-han-sans'],
  ['等线', 'dengxian'],
  ['DengXian', 'dengxian'],
])

/** Characters of symbol fonts, by font and code: the bullets that office programs offer, and arrows. */
export const symbolFonts: ReadonlyMap<string, ReadonlyMap<number, string>> = new Map([
  [
    'wingdings',
    new Map([
      [108, '●'],
      [110, '■'],
      [113, '❑'],
      [117, '◆'],
      [118, '❖'],
      [167, '▪'],
      [216, '➢'],
      [223, '←'],
      [224, '→'],
      [252, '✓'],
    ]),
  ],
  [
    'wingdings 3',
    new Map([
      [112, '▲'],
      [113, '▼'],
      [114, '△'],
      [115, '▽'],
      [116, '◄'],
      [117, '►'],
      [118, '◁'],
      [119, '▷'],
    ]),
  ],
  [
    'symbol',
    new Map([
      [172, '←'],
      [173, '↑'],
      [174, '→'],
      [175, '↓'],
      [183, '•'],
    ]),
  ],
])

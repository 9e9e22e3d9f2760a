// What fonts are called, in files and in the catalog.

/** Fonts that the catalog knows by an id, whatever the computer has. */
export const catalogFonts: ReadonlyMap<string, string> = new Map([
  ['思源黑体', 'source-han-sans'],
  ['等线', 'dengxian'],
  ['DengXian', 'dengxian'],
])

const symbolLetters = '!∀#∃%&∋()∗+,−./0123456789:;<=>?≅ΑΒΧΔΕΦΓΗΙϑΚΛΜΝΟΠΘΡΣΤΥςΩΞΨΖ[∴]⊥_‾αβχδεφγηιϕκλμνοπθρστυϖωξψζ{|}∼'
const symbolSigns = '€ϒ′≤⁄∞ƒ♣♦♥♠↔←↑→↓°±″≥×∝∂•÷≠≡≈…⏐⎯↵ℵℑℜ℘⊗⊕∅∩∪⊃⊇⊄⊂⊆∈∉∠∇®©™∏√⋅¬∧∨⇔⇐⇑⇒⇓◊〈®©™∑⎛⎜⎝⎡⎢⎣⎧⎨⎩⎪'

/** Characters that follow each other in a font, with their codes. */
const rowFrom = (code: number, characters: string) =>
  [...characters].map((character, index): [number, string] => [code + index, character])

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
      [119, '◆'],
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
  ['symbol', new Map([...rowFrom(0x21, symbolLetters), ...rowFrom(0xa0, symbolSigns)])],
])

// Makes the interface font for computers without a Chinese one: `node scripts/interface-font.ts`. It holds
// the common Chinese characters and all that the interface shows in its four languages. Needs Debian's
// fonts-noto-cjk, fonttools and python3-brotli; the font's licence allows such a part of it.
import { execFileSync } from 'node:child_process'
import { mkdirSync } from 'node:fs'
import { resolve } from 'node:path'
import { messages } from '../common/i18n-messages.ts'

const source = '/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc'
const simplifiedFace = '2'

/** The first level of the national character set: its rows 16 to 55, 94 characters each. */
function commonCharacters(): string {
  const bytes = Array.from({ length: 40 * 94 }, (_, n) => [0xb0 + Math.floor(n / 94), 0xa1 + (n % 94)]).flat()
  return new TextDecoder('gbk').decode(new Uint8Array(bytes)).replaceAll('\ufffd', '')
}

const latin = Array.from({ length: 0x17f - 0x20 }, (_, n) => String.fromCodePoint(0x20 + n)).join('')
const punctuation = '–—‘’“”…•′″←↑→↓−×÷≤≥✓、。〈〉《》「」『』【】（），．：；？！％＋－／～·'
const shown = Object.entries(messages).flat(2).join('')
const characters = [...new Set(latin + punctuation + shown + commonCharacters())].filter(one => one >= ' ').join('')

const folder = resolve(import.meta.dirname, '../assets/fonts')
mkdirSync(folder, { recursive: true })
execFileSync(
  'pyftsubset',
  [
    source,
    `--font-number=${simplifiedFace}`,
    `--text=${characters}`,
    '--flavor=woff2',
    '--layout-features=kern,palt,locl,ccmp',
    '--no-hinting',
    '--desubroutinize',
    `--output-file=${folder}/NotoSansSC.woff2`,
  ],
  { stdio: 'inherit' },
)

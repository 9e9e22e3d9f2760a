// The public-domain sources of the Chinese and the Korean text. Each is kept in `build/texts` under the last part of
// its address, where it can also be put by hand. Plain JavaScript, since the set-up asks on any Node.
import { createHash } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { basename, join } from 'node:path'

export const textSources = {
  cuvs: {
    address:
      'https://raw.githubusercontent.com/seven1m/open-bibles/4e41ce04b87017781bff3108d69bb4db86b30873/chi-cuv-simp.usfx.xml',
    size: 3_951_372,
    sha256: 'bea9f6e4fd35b70a67e3978ce8b9dc0ad853078e67472653cf1b34f357ae3abf',
  },
  cuvt: {
    address:
      'https://raw.githubusercontent.com/seven1m/open-bibles/4e41ce04b87017781bff3108d69bb4db86b30873/chi-cuv.usfx.xml',
    size: 3_951_359,
    sha256: '049e36ec3ee1b5c9bc2c8bfd2ca07f9f1f30398838f692d12ea38a092d41fe4b',
  },
  nkrv: {
    address:
      'https://raw.githubusercontent.com/scrollmapper/bible_databases/a228a19a29099a41c196c2a310cd93e50a390e30/formats/txt/KorRV.txt',
    size: 4_687_607,
    sha256: '0debe7f86e135145468c8645721306d59025101ffebebe9647ebdda49430ad5f',
  },
}

export const sourceFile = ({ address }, folder) => join(folder, basename(address))

export const isWhole = ({ sha256 }, bytes) => createHash('sha256').update(bytes).digest('hex') === sha256

/** What was kept; a damaged file counts as missing. */
export function readSource(source, folder) {
  const file = sourceFile(source, folder)
  const bytes = existsSync(file) ? readFileSync(file) : undefined
  return bytes && isWhole(source, bytes) ? bytes : undefined
}

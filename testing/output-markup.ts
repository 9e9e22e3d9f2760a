// The console's markup of live output, for tests that open only this part.
import { readFileSync } from 'node:fs'
import { join, resolve } from 'node:path'

const pages = resolve(import.meta.dirname, '../pages')
const fragment = (name: string) => readFileSync(join(pages, 'index', name), 'utf8')

/** Style sheets import by layer; a test only needs the rules that give the stage its size. */
export const outputMarkup = `
<p id="search-feedback" hidden></p><span id="selection-count"></span><small id="console-version"></small>
<button id="projection-settings-button" hidden>投屏设置</button>
${fragment('output-status.html')}
<section id="console-projection">${fragment('preview.html')}</section>
${fragment('output-dialogs.html')}`

export const outputStyles = `#preview, #monitor-preview { width: 640px; height: 360px; container-type: size; }
.stage-scroll-viewport { height: 200px; overflow: auto; }`

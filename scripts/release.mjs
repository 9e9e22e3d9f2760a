// `npm run release`: makes what a volunteer unpacks and opens, in `build/release` a file for each system.
import { findNode, prepare, run } from './prepare.mjs'
import { stop } from './say.mjs'
import { missingSources } from './text-state.mjs'

prepare({ isStart: true })
if (missingSources().length) stop('圣经还是示例，不能发布：请联网后重试，或用 SCRIPTURE_TEXTS 指定存放圣经的文件夹。')
// Read when the packer loads.
process.env.ELECTRON_GET_USE_PROXY = '1'
run(findNode(), 'scripts/release/pack.ts')

// What the small account service holds when somebody tries it by hand.
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { basename, resolve } from 'node:path'
import type { AccountService } from '../account-service.ts'
import { closeBrowser, openPart } from '../browser.ts'
import type * as movingPictures from './moving-pictures.ts'

/**
 * Only the types come from that module. Its code runs in the page that `openPart` opens, not in
 * this process.
 */
type MovingPictures = typeof movingPictures
type Recording = movingPictures.Recording

const root = resolve(import.meta.dirname, '../..')
/**
 * That this folder exists is the sign that the recordings are made, so deleting it has them
 * recorded again at the next start.
 */
const recordings = resolve(root, 'build/backgrounds')
const dayMs = 86_400_000

/** By the file whose content they have. */
const names: Record<string, string[]> = {
  'testing/media/film.mp4': [
    '会前风景',
    '洗礼见证 · 上集',
    '洗礼见证 · 下集',
    '宣教短片',
    '暑期圣经学校回顾',
    '圣餐默想',
  ],
  'testing/media/music.mp3': ['安静等候', '奉献音乐', '清晨琴音', '晨光颂 · 伴奏', '圣哉三一歌 · 伴奏', '散会音乐'],
  'testing/scans/fax.pdf': ['青年退修会', '本周报告', '洗礼班第三课', '感恩见证', '主日学教材', '诗班练习'],
}

/** Enough for several pages. */
export function fillFiles({ files, accounts }: AccountService): void {
  const [account] = accounts
  // `source` is the path below the project folder to read from, while `name` is the bare file name
  // that the account shows.
  const pictures = ['assets/backgrounds', 'assets/templates'].flatMap(folder =>
    readdirSync(resolve(root, folder)).map(name => ({ source: `${folder}/${name}`, name })),
  )
  // The title takes the ending of its source, so 会前风景 from `film.mp4` becomes 会前风景.mp4.
  const others = Object.entries(names).flatMap(([source, titles]) =>
    titles.map(title => ({ source, name: `${title}${source.slice(source.lastIndexOf('.'))}` })),
  )
  // The index runs on through both lists and makes each file a day older than the one before: the
  // first picture is from now, the second from yesterday, and the titled files come after all
  // pictures.
  for (const [index, { source, name }] of [...pictures, ...others].entries()) {
    files.add(account!, name, readFileSync(resolve(root, source)), Date.now() - index * dayMs)
  }
}

/** A question with a picture and a new answer, others that are settled, and one that waits for the team. */
export function fillSupport({ support, accounts }: AccountService): void {
  const account = accounts[0]!
  // Fractions work too: 0.1 days is 2.4 hours ago.
  const sentAt = (days: number) => Date.now() - days * dayMs
  const settled = ['导入的幻灯片字体变了', '如何让舞台屏只显示歌词', '更换电脑后找不到文档', '倒计时结束后自动回到经文']
  for (const [index, title] of settled.entries()) {
    // Gives 40, 33, 26 and 19 days for the four questions, each answered one day later.
    const days = 40 - index * 7
    const id = support.add(account, title, { text: `${title}，请问该怎么处理？`, createdAt: sentAt(days) })
    support.reply(id, { text: '已在新版本中处理，请更新后再试。', createdAt: sentAt(days - 1) }, 'resolved')
    // Has to follow the reply, because it marks as read only what has been sent by then.
    support.markRead(id)
  }
  support.add(account, '希望可以批量改歌词字号', { text: '诗歌很多，逐首修改比较慢。', createdAt: sentAt(3) })
  const paragraph = (text: string, bold = false) => ({ text, bold, italic: false })
  // The image block names its file by the position in `files`, so 0 is the screenshot. No block
  // refers to the log, which therefore appears only among the message's attachments.
  const question = support.add(account, '第二块屏幕偶尔没有画面', {
    blocks: [
      { type: 'paragraph', runs: [paragraph('主日早上接上投影机后，'), paragraph('第二块屏幕一直是黑的', true)] },
      { type: 'image', attachment: 0 },
      { type: 'paragraph', runs: [paragraph('重新插线后恢复。日志在附件里。')] },
    ],
    files: [
      { name: 'screenshot.jpg', bytes: readFileSync(resolve(root, 'assets/backgrounds/coast.jpg')) },
      { name: 'projection.log', bytes: Buffer.from('09:12:04 display 2 connected\n') },
    ],
    createdAt: sentAt(2),
  })
  // Isn't marked as read, so this ticket counts as unread. Its status becomes the default,
  // `waiting`.
  support.reply(question, {
    text: '谢谢反馈。请在「显示设置」里点「重试此屏」，并告诉我们投影机的型号。',
    createdAt: sentAt(0.1),
  })
}

async function recordBackgrounds(): Promise<void> {
  const { page, close } = await openPart('testing/account-service/moving-pictures.ts')
  const ids = await page.evaluate(() => (Reflect.get(window, 'part') as MovingPictures).ids)
  const made = new Map<string, Recording>()
  for (const id of ids) {
    // The callback runs in the page and can't see variables of this process, so the id is handed
    // over as an argument.
    made.set(id, await page.evaluate(id => (Reflect.get(window, 'part') as MovingPictures).record(id), id))
  }
  await close()
  await closeBrowser()
  // Comes after all recordings are done. If one of them fails, there is no folder yet, and the
  // next start tries again.
  mkdirSync(recordings, { recursive: true })
  for (const [id, recording] of made) writeFileSync(resolve(recordings, `${id}.json`), JSON.stringify(recording))
}

/** The first time they are recorded, which takes as long as they play. */
export async function fillBackgrounds({ backgrounds }: AccountService): Promise<void> {
  if (!existsSync(recordings)) await recordBackgrounds()
  for (const file of readdirSync(recordings)) {
    // The video lies in the JSON as base64 text and is split off here; the remaining fields
    // describe the entry, and the file name gives its id.
    const { video, ...entry } = JSON.parse(readFileSync(resolve(recordings, file), 'utf8')) as Recording
    backgrounds.add({ id: basename(file, '.json'), ...entry }, Buffer.from(video, 'base64'))
  }
}

// What needs a program outside the pages: converting presentation files, and PowerPoint's own show.
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { extname, join } from 'node:path'
import { removeAfter } from '../temporary.ts'
import { makeOfficeProfile, officeEnvironment, officePrograms, runOffice } from './presentation-host/office-programs.ts'
import { isShowAction, type SaveFormat, savePresentation, steerShow } from './presentation-host/powerpoint.ts'

/** The largest file that is converted, in bytes. */
export const limit = 80 * 1024 * 1024

/** What the programs are started on; the tests name another platform and wait less. */
export interface System {
  platform: NodeJS.Platform
  timeoutMs: number
}

const thisSystem = (): System => ({ platform: process.platform, timeoutMs: 60_000 })

interface Format {
  /** The first bytes of every such file: programs also write error pages, or half a file. */
  signature: string
  officeFilter: string
  powerPoint: SaveFormat
}

const formats: Record<'pdf' | 'pptx', Format> = {
  pdf: {
    signature: '%PDF-',
    officeFilter: 'pdf:impress_pdf_Export:{"ExportHiddenSlides":{"type":"boolean","value":"true"}}',
    powerPoint: 32,
  },
  pptx: { signature: 'PK', officeFilter: 'pptx:Impress MS PowerPoint 2007 XML', powerPoint: 24 },
}

async function readOutput(path: string, { signature }: Format): Promise<Uint8Array | undefined> {
  const bytes = await readFile(path).catch(() => undefined)
  return bytes?.toString('latin1', 0, signature.length) === signature ? bytes : undefined
}

/** Tries one program after another, in the folder of the input. */
async function convertFile(folder: string, input: string, output: 'pdf' | 'pptx', system: System): Promise<Uint8Array> {
  const format = formats[output]
  const path = join(folder, `slides.${output}`)
  if (system.platform === 'win32') {
    const saving = savePresentation(input, path, format.powerPoint, system.timeoutMs)
    const saved = await saving.then(
      () => readOutput(path, format),
      () => undefined,
    )
    if (saved) return saved
    // Half a file of PowerPoint's would pass for the work of the next program.
    await rm(path, { force: true }).catch(() => {})
  }
  const env = await officeEnvironment(folder, system.platform)
  const profile = await makeOfficeProfile(folder)
  let found = false
  for (const program of officePrograms(system.platform)) {
    if (!(await runOffice(program, { folder, profile, input, filter: format.officeFilter, env, ...system }))) continue
    found = true
    const converted = await readOutput(path, format)
    if (converted) return converted
  }
  if (output === 'pptx') throw new Error('无法将旧版 PPT 转为 PPTX。')
  if (found) throw new Error('转换失败，请检查文件，或导出 PDF 后导入。')
  throw new Error('自动转换需要本机安装 LibreOffice（Windows 也可用 PowerPoint）。你也可以直接导入 PDF。')
}

export async function convertPresentation(
  bytes: unknown,
  extension: unknown,
  output: unknown = 'pdf',
  system = thisSystem(),
): Promise<Uint8Array> {
  if (output !== 'pdf' && output !== 'pptx') throw new Error('不支持的转换格式。')
  const isFile = bytes instanceof Uint8Array && bytes.length > 0 && bytes.length <= limit
  if (!isFile || (extension !== '.ppt' && extension !== '.pptx')) {
    throw new Error('请选择不超过 80 MB 的 PPT 或 PPTX 文件。')
  }
  if (extension === '.pptx' && output === 'pptx') return bytes
  const folder = await mkdtemp(join(tmpdir(), 'hanxing-ppt-'))
  // Whoever quits meanwhile leaves no copy of the document behind.
  return removeAfter(folder, async () => {
    const input = join(folder, `slides${extension}`)
    await writeFile(input, bytes)
    return convertFile(folder, input, output, system)
  })
}

/**
 * Answers the number of the slide then shown; 0 when the show has ended.
 * The host may end soon after a `stop`, so its order must be on the way before anything is waited for.
 */
export async function controlPowerPoint(
  file: string,
  action: unknown,
  page: unknown = 1,
  system = thisSystem(),
): Promise<number> {
  if (system.platform !== 'win32') throw new Error('原生放映需要 Windows 桌面版和 Microsoft PowerPoint。')
  if (!['.ppt', '.pptx'].includes(extname(file).toLowerCase())) throw new Error('请选择 PPT 或 PPTX 文件。')
  if (!isShowAction(action) || typeof page !== 'number' || !Number.isSafeInteger(page) || page < 1) {
    throw new Error('无效的放映操作。')
  }
  const slide = await steerShow(file, action, page, system.timeoutMs).catch(() => undefined)
  if (slide !== undefined && Number.isSafeInteger(slide)) return slide
  throw new Error('无法控制 PowerPoint 放映，请检查 PowerPoint 是否已安装、文件是否可打开，并关闭弹出的提示。')
}

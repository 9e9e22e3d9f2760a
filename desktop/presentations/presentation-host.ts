// What needs a program outside the pages: converting presentation files, and PowerPoint's own show.
// No such program is driven yet; a PPTX file that is asked for as PPTX needs none.

export async function convertPresentation(bytes: unknown, extension: unknown, output: unknown): Promise<Uint8Array> {
  if (!(bytes instanceof Uint8Array) || (extension !== '.ppt' && extension !== '.pptx')) {
    throw new Error('请选择不超过 80 MB 的 PPT 或 PPTX 文件。')
  }
  if (output !== 'pdf' && output !== 'pptx') throw new Error('不支持的转换格式。')
  if (extension === '.pptx' && output === 'pptx') return bytes
  throw new Error('转换失败，请检查文件，或导出 PDF 后导入。')
}

/**
 * Answers the number of the slide then shown; `stop` answers 0.
 * The host may end right after a `stop`, so its order must be on the way before anything is waited for.
 */
export async function controlPowerPoint(_file: string, _action: unknown, _page?: unknown): Promise<number> {
  throw new Error('无法控制 PowerPoint 放映，请检查 PowerPoint 是否已安装、文件是否可打开，并关闭弹出的提示。')
}

// Draws pages of the PDF hymnal.

export async function renderPdfPage(_page: number): Promise<HTMLCanvasElement> {
  throw new Error('无法读取歌谱。')
}

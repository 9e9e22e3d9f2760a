// The pages that are made of a sermon's points.
import { t } from '../../common/i18n.ts'
import { copyRecord, newSlide } from '../slide-geometry.ts'
import type { Slide } from '../types.ts'

const pointLimit = 12
const pointLengthLimit = 100
const headingLengthLimit = 80

/** One numbering mark at the start of a line. A full stop directly before a digit belongs to a number, as in "3.16". */
const numbering =
  /^(?:\d{1,2}(?:[.．、]+(?![.．、])(?<![.．](?=\d))|[)）])|[(（]\d{1,2}[)）]|[一二三四五六七八九十]+[、．.]|[-*•](?=\s))\s*/

export interface SermonOutline
  extends Partial<
    Pick<Slide, 'theme' | 'backgroundImage' | 'backgroundName' | 'backgroundGradient' | 'titleStyle' | 'bodyStyle'>
  > {
  title?: string
  /** A point on each line. */
  text?: string
  /** `reveal` shows one point after the other on one page, `detail` gives each a page of its own. */
  mode?: 'reveal' | 'detail'
  /** In front of the pages of `detail`, one with all points. */
  overview?: boolean
}

export function parseSermonPoints(text = ''): string[] {
  const points = text
    .split(/\r\n|[\n\r]/)
    .map(line => line.trim().replace(numbering, '').trim())
    .filter(Boolean)
  if (!points.length) throw new Error(t('请每行输入一个演示要点。'))
  if (points.length > pointLimit) throw new Error(t('每份提纲最多 12 个要点，请拆成多份插入。'))
  if (points.some(point => point.length > pointLengthLimit)) {
    throw new Error(t('每个要点请控制在 100 字以内，详细内容可在分点页补充。'))
  }
  return points
}

export function createSermonPages({
  title = t('演示提纲'),
  text,
  mode = 'reveal',
  overview = true,
  theme,
  backgroundImage,
  backgroundName,
  backgroundGradient,
  titleStyle,
  bodyStyle,
}: SermonOutline): Slide[] {
  const heading = title.trim()
  if (!heading || heading.length > headingLengthLimit) throw new Error(t('请输入 80 字以内的提纲标题。'))
  if (mode !== 'reveal' && mode !== 'detail') throw new Error(t('请选择提纲展示方式。'))
  const lines = parseSermonPoints(text).map((point, index) => `${index + 1}. ${point}`)

  const page = (fields: Partial<Slide>): Slide => ({
    ...newSlide(heading, theme, 'notice'),
    ...(backgroundImage && { backgroundImage, backgroundName }),
    ...(backgroundGradient && { backgroundGradient: copyRecord(backgroundGradient) }),
    titleStyle: { ...titleStyle, align: 'left' },
    bodyStyle: { ...bodyStyle, align: 'left' },
    ...fields,
  })
  const body = lines.join('\n')
  if (mode === 'reveal') return [page({ body, reveal: true })]
  return [...(overview ? [page({ body })] : []), ...lines.map(line => page({ title: line }))]
}

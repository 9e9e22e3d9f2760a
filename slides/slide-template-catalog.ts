// The templates that a new document can start from: five pages each, with a picture.
import { type PageTexts, pageTexts } from './slide-template-catalog/pages.ts'
import type { Slide } from './types.ts'

/**
 * A new category also needs a row in templateCategories, which gives it its name.
 */
export type TemplateCategory = 'traditional' | 'gathering'

/** Theme and further fields are for pages that differ from their template. */
type TemplatePage = [layout: string, title: string, body: string, theme?: string, fields?: Partial<Slide>]

export interface SlideTemplate {
  category: TemplateCategory
  title: string
  /**
   * A key of themes. A key that isn't there would quietly give the night tone.
   */
  theme: string
  /** Path in the folder of shipped pictures. */
  image: string
  label: string
  /**
   * Rows made by template() fill only the first three places, so these pages take the theme of
   * their template.
   */
  pages: TemplatePage[]
}

export const templateCategories: readonly (readonly [id: TemplateCategory, name: string])[] = [
  ['traditional', '传统节日'],
  ['gathering', '聚会性质'],
]

/**
 * Matched to the pages by position, so changing the order here rearranges every template at once.
 */
const layouts = ['cover', 'feature', 'notice', 'notice', 'quote']

/**
 * Joins the texts with what all templates share. The second page, at index 1, becomes ['feature',
 * heading, body]; a page after the fifth would find no layout. The picture is given as a bare
 * name, to which the folder and '.jpg' are added.
 */
function template(
  category: TemplateCategory,
  title: string,
  theme: string,
  picture: string,
  label: string,
  pages: PageTexts,
): SlideTemplate {
  return {
    category,
    title,
    theme,
    image: `templates/${picture}.jpg`,
    label,
    pages: pages.map(([heading, body], index) => [layouts[index]!, heading, body]),
  }
}

/** Also the example document, whose texts are translated. */
export const meetingTemplate = template('gathering', '会议议程', 'night', 'meeting', '议程 / 讨论 / 行动清单', [
  ['把事情谈清楚', '会议议程　｜　【日期与地点】'],
  ['今天的安排', '回顾上次的决定\n讨论三项议题\n确认分工与期限'],
  ['一起讨论', '这件事要解决什么问题？\n有哪些做法，各有什么代价？\n今天可以决定哪一项？'],
  ['行动清单', '要做的事：【事项】\n负责人：【姓名】\n完成日期：【日期】'],
  ['谢谢大家', '谢谢每一位的时间和意见\n愿我们说定的，都能做成'],
])

/**
 * The meeting template stays first, which the test checks. Pictures are no key to a template:
 * 'meeting' and 'autumn' each serve two.
 */
export const publicTemplates: readonly SlideTemplate[] = [
  meetingTemplate,
  template('traditional', '春节联欢', 'warm', 'spring', '迎新 / 互动 / 新年祝福', pageTexts.spring),
  template('traditional', '元宵灯会', 'purple', 'lantern', '赏灯 / 灯谜 / 合影', pageTexts.lantern),
  template('traditional', '端午民俗', 'green', 'dragon-boat', '端午习俗 / 动手活动 / 分享', pageTexts.dragonBoat),
  template('traditional', '中秋团圆', 'night', 'moon', '赏月 / 家庭故事 / 团圆寄语', pageTexts.moon),
  template('traditional', '重阳敬老', 'warm', 'autumn', '敬老 / 口述故事 / 关怀行动', pageTexts.elders),
  template('traditional', '清明纪念', 'green', 'mist', '缅怀 / 故事分享 / 家庭记录', pageTexts.remembrance),
  template('gathering', '社区欢迎会', 'night', 'gathering', '欢迎 / 认识彼此 / 联系方式', pageTexts.welcome),
  template('gathering', '志愿者培训', 'green', 'meeting', '岗位 / 情境演练 / 交接', pageTexts.training),
  template('gathering', '家庭亲子活动', 'warm', 'family', '破冰 / 合作游戏 / 家庭约定', pageTexts.family),
  template('gathering', '青年交流小组', 'purple', 'violet', '破冰 / 讨论 / 下一步', pageTexts.youth),
  template('gathering', '感恩分享会', 'warm', 'autumn', '回顾 / 分享 / 致谢', pageTexts.thanks),
]

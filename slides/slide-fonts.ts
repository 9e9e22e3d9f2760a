// The font stacks that slides and projected text are drawn with, by the id that a record stores.

const sans = '"PingFang SC", "Microsoft YaHei", "Noto Sans CJK SC", sans-serif'
const serif = '"Songti SC", SimSun, "Noto Serif CJK SC", serif'

const families = new Map([
  ['sans', sans],
  ['serif', serif],
  ['kai', 'Kaiti, "Kaiti SC", KaiTi, serif'],
  ['yahei', '"Microsoft YaHei", "PingFang SC", "Noto Sans CJK SC", sans-serif'],
  ['pingfang', sans],
  ['fangsong', `FangSong, STFangsong, ${serif}`],
])

export function slideFontFamily(font: string): string {
  return families.get(font) ?? sans
}

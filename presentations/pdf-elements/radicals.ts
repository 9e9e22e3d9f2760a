// Fonts draw some characters, such as 人 and 见, with the same sign as the radical that looks like them, and programs
// then write the radical into a PDF. Few other fonts have it, and nobody finds it by typing the character.

/** Those for which Unicode itself names no character. */
const radicals = [...'⺠⻁⻄⻅⻆⻉⻋⻑⻓⻔⻘⻙⻚⻛⻜⻝⻢⻣⻤⻥⻦⻧⻨⻩⻪⻬⻮⻰']
const characters = [...'民虎西见角贝车長长门青韦页风飞食马骨鬼鱼鸟卤麦黄黾齐齿龙']
const looks = new Map(radicals.map((radical, index) => [radical, characters[index]!]))

/** The text as it was typed. */
export const withoutRadicals = (text: string): string =>
  text.replace(/[\u2e80-\u2fd5]/g, radical => looks.get(radical) ?? radical.normalize('NFKC'))

// Hymns of praise.
import type { Hymn } from './hymn.ts'

/**
 * Four groups of one line each make four systems, so these long lines don't share a row. Their
 * notes number 12, 13, 13 and 10, and setWords throws when a stanza's line has another count:
 * A>AAA|ddcA|EAB>A|A4 gives 4+4+4+1 = 13, met by 清早晨光初照 (6) and 我们开口同颂扬 (7). The English is paired
 * by stanza and line index, so its breaks must follow the Chinese, but its syllables are not
 * counted.
 */
export const holyHolyHoly: Hymn = {
  title: '圣哉三一神',
  firstLine: 'Holy, holy, holy',
  words: 'Reginald Heber, 1826',
  music: 'NICAEA, John B. Dykes, 1861',
  key: 'D',
  metre: '4/4',
  unit: '1/4',
  melody: [['DDFF|A2A2|B>BBB|A2F2|'], ['A>AAA|ddcA|EAB>A|A4|'], ['DDFF|AAA2|B>BBB|A2A2|'], ['d2AA|B2F2|GEE>D|D4|']],
  stanzas: `
    圣哉，圣哉，圣哉，万有独一君王，
    清早晨光初照，我们开口同颂扬；
    圣哉，圣哉，你圣洁，恩慈大能无量，
    圣父子圣灵，一神永无疆。

    圣哉，圣哉，圣哉，众圣俯伏座前，
    摘下头上金冠，放在玻璃海岸边；
    基路伯与撒拉弗，屈膝拜你圣颜，
    昔在今永在，万代不改变。

    圣哉，圣哉，圣哉，幽暗将你遮盖，
    罪人双眼昏花，不能看见你光彩；
    唯有你是至圣者，除你别无主宰，
    大能与圣洁，全备的慈爱。

    圣哉，圣哉，圣哉，万物一同称颂，
    高天大地海洋，处处彰显你奇功；
    圣哉，圣哉，你圣洁，怜悯权能无穷，
    圣父子圣灵，一神永尊荣。`,
  english: {
    stanzas: `
      Holy, holy, holy! Lord God Almighty!
      Early in the morning our song shall rise to thee;
      Holy, holy, holy, merciful and mighty!
      God in three Persons, blessed Trinity!

      Holy, holy, holy! All the saints adore thee,
      Casting down their golden crowns around the glassy sea;
      Cherubim and seraphim falling down before thee,
      Who wert, and art, and evermore shalt be.

      Holy, holy, holy! Though the darkness hide thee,
      Though the eye of sinful man thy glory may not see,
      Only thou art holy; there is none beside thee,
      Perfect in power, in love, and purity.

      Holy, holy, holy! Lord God Almighty!
      All thy works shall praise thy name in earth and sky and sea;
      Holy, holy, holy, merciful and mighty!
      God in three Persons, blessed Trinity!`,
  },
}

/**
 * Sung lines start on an upbeat, so a bar runs on from one line into the next: GAB has three beats
 * and the B that opens the second line is the fourth. The same happens between the groups, with
 * cBA and then G. That is why just the last line ends in a bar line. A bilingual hymnal needs
 * english, which this hymn lacks.
 */
export const allPeople: Hymn = {
  title: '万民颂主',
  firstLine: 'All people that on earth do dwell',
  words: 'William Kethe, 1561',
  music: 'OLD HUNDREDTH, Louis Bourgeois, 1551',
  key: 'G',
  metre: '4/4',
  unit: '1/4',
  melody: [
    ['G|GFED|GAB', 'B|BBAG|cBA'],
    ['G|ABAG|EFG', 'd|BGAc|BAG|'],
  ],
  stanzas: `
    大地万民，同来歌唱，
    向着主名高声赞扬；
    乐意侍奉，传他恩德，
    欢欢喜喜来到座旁。

    当知主是独一真神，
    我们都是他手所成；
    他养我们，爱护看顾，
    我们归他，作他羊群。

    颂赞声中进入圣门，
    欢欣踊跃来到主庭；
    称谢不停，祝福不住，
    当将荣耀归他圣名。

    因为我主本为良善，
    他的慈爱直到永远；
    他的真理坚立不摇，
    世世代代永不改变。`,
}

/**
 * A slur such as (B/c/) takes one character, so 消散罪恶忧愁乌云 has 8 characters for 9 notes and setWords
 * writes 消 散 罪 恶 忧 愁 * 乌 云，. Taking the brackets away would ask for a ninth character and throw.
 * The eight lines of a stanza, in Chinese and in English, match the four groups of two. The second
 * and fourth groups are the same music; the first differs in its last bar.
 */
export const joyful: Hymn = {
  title: '欢乐颂主',
  firstLine: 'Joyful, joyful, we adore thee',
  words: 'Henry van Dyke, 1907',
  music: 'HYMN TO JOY, Ludwig van Beethoven, 1824',
  key: 'G',
  metre: '4/4',
  unit: '1/4',
  melody: [
    ['BBcd|dcBA|', 'GGAB|B>AA2|'],
    ['BBcd|dcBA|', 'GGAB|A>GG2|'],
    ['AABG|A(B/c/)BG|', 'A(B/c/)BA|GAD2|'],
    ['BBcd|dcBA|', 'GGAB|A>GG2|'],
  ],
  stanzas: `
    欢欢喜喜，我们敬拜，
    荣耀的主，爱的神；
    心如花朵向你展开，
    朝着太阳吐芳芬。
    消散罪恶忧愁乌云，
    驱走疑惑的黑暗；
    永远喜乐由你赐下，
    愿你光明照心田。

    你的作为环绕着你，
    天地映照你荣光；
    群星天使围绕侍立，
    不住歌颂永赞扬。
    田野森林，高山幽谷，
    芳草如茵，海闪耀，
    鸟儿歌唱，清泉流注，
    都唤我们同欢笑。

    你常施与，你常赦免，
    赐福于人永不息；
    生命喜乐，你是源泉，
    安息如海深无底。
    你是我父，基督是兄，
    凡有爱的都属你；
    教导我们彼此相容，
    同享天上的欢喜。

    晨星开始快乐合唱，
    世人都来同唱和；
    天父慈爱统管四方，
    弟兄之爱连你我。
    且歌且行，勇往直前，
    争战之中心坚定；
    欢乐歌声领向高天，
    凯歌高唱庆永生。`,
  english: {
    stanzas: `
      Joyful, joyful, we adore thee,
      God of glory, Lord of love;
      Hearts unfold like flowers before thee,
      Opening to the sun above.
      Melt the clouds of sin and sadness,
      Drive the dark of doubt away;
      Giver of immortal gladness,
      Fill us with the light of day!

      All thy works with joy surround thee,
      Earth and heaven reflect thy rays,
      Stars and angels sing around thee,
      Centre of unbroken praise.
      Field and forest, vale and mountain,
      Flowery meadow, flashing sea,
      Chanting bird and flowing fountain
      Call us to rejoice in thee.

      Thou art giving and forgiving,
      Ever blessing, ever blest,
      Wellspring of the joy of living,
      Ocean depth of happy rest!
      Thou our Father, Christ our Brother,
      All who live in love are thine;
      Teach us how to love each other,
      Lift us to the joy divine.

      Mortals, join the happy chorus
      Which the morning stars began;
      Father love is reigning o'er us,
      Brother love binds man to man.
      Ever singing, march we onward,
      Victors in the midst of strife;
      Joyful music leads us sunward
      In the triumph song of life.`,
  },
}

/**
 * The closing couplet is written out again in each stanza and not kept as a refrain, because its
 * first line changes with the stanza while a refrain has one text for all. The repeat has music of
 * its own, so six lines are needed. In the last one (B>cA) holds three notes on one character: 加 冕
 * 万 有 * * 主 宰, with 8 notes for 6 characters.
 */
export const allHail: Hymn = {
  title: '加冕万有主宰',
  firstLine: "All hail the power of Jesus' name",
  words: 'Edward Perronet, 1779',
  music: 'CORONATION, Oliver Holden, 1793',
  key: 'G',
  metre: '4/4',
  unit: '1/4',
  melody: [
    ['D|GGBB|AGA', 'B|AGBA|G3'],
    ['A|BAGB|(d/c/)(B/A/)B', 'd|d2d2|e2(d^c)|d3'],
    ['B|dBGB|(A/G/)(A/B/)A', 'G|d2c2|(B>cA)A|G3|'],
  ],
  stanzas: `
    耶稣的名满有权能，
    天使俯伏下拜；
    捧出王冠，光彩晶莹，
    加冕万有主宰，
    捧出王冠，光彩晶莹，
    加冕万有主宰。

    蒙拣选的以色列民，
    从罪里被赎来；
    当谢救你恩典之神，
    加冕万有主宰，
    当谢救你恩典之神，
    加冕万有主宰。

    地上各族，各国各方，
    不分山岭江海；
    都将威严归给君王，
    加冕万有主宰，
    都将威严归给君王，
    加冕万有主宰。

    愿与天上圣徒一同，
    在主脚前伏拜；
    永恒新歌齐声称颂，
    加冕万有主宰，
    永恒新歌齐声称颂，
    加冕万有主宰。`,
}

/**
 * Notes follow the key, so a plain B or E is flat here and just the F that is raised carries a
 * sign, ^F. The page's heading turns Bb into 1=♭B. Each line has one slur of two eighths in its
 * second bar, so it has one note more than characters: AGBG|F(E/F/)D2 has 8 notes for the 7 of
 * 喜乐自天临世间.
 */
export const loveDivine: Hymn = {
  title: '神圣大爱',
  firstLine: 'Love divine, all loves excelling',
  words: 'Charles Wesley, 1747',
  music: 'BEECHER, John Zundel, 1870',
  key: 'Bb',
  metre: '4/4',
  unit: '1/4',
  melody: [
    ['FFGF|d(c/d/)cB|', 'AGBG|F(E/F/)D2|'],
    ['FFGF|d(c/d/)cB|', 'GedB|A(G/A/)B2|'],
    ['BBBA|G(A/G/)^FD|', 'dded|c(c/d/)c2|'],
    ['FFGF|d(c/d/)cB|', 'GedB|A(G/A/)B2|'],
  ],
  stanzas: `
    世间诸爱，怎比你爱？
    喜乐自天临世间；
    愿你就以我心为宅，
    一切慈爱得完全。
    耶稣，你心满有怜悯，
    纯洁的爱无边际；
    带着救恩前来亲近，
    进入颤抖的心里。

    求将慈爱圣灵吹入
    每颗忧伤的心间；
    让我在你承受基业，
    得着应许的安恬。
    除去我们爱罪之意，
    你是首先，是末后；
    信心始终都在于你，
    释放我心得自由。

    全能的主，来施拯救，
    使我领受你生命；
    忽然归来，从此居留，
    永不离开你殿庭。
    我们愿意常常称颂，
    如同天军侍奉你；
    祷告赞美永无止终，
    因你大爱心欢喜。

    求你完成新的创造，
    使我洁净无瑕疵；
    让我看见救恩荣耀，
    全然成就在那时。
    荣上加荣，渐渐改变，
    直到天家得居所；
    直到摘冠放你脚前，
    惊叹敬爱唱赞歌。`,
}

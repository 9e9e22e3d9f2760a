// Hymns of Christmas.
import type { Hymn } from './hymn.ts'

/**
 * Holds four hymns as plain data, with melodies in ABC notation and words as indented text. Each
 * melody string carries one line of a stanza, and the strings are grouped in inner lists. Every
 * note takes one syllable, but notes in round brackets share one: the first line here has twelve
 * notes for twelve characters. A changed line of text has to keep that count in all stanzas. Bars
 * may run on from string to string: the stanza ends with three beats, and the G that opens the
 * refrain is the fourth.
 */
export const adesteFideles: Hymn = {
  title: '忠信的人都来',
  firstLine: 'Adeste fideles',
  words: 'John F. Wade, 1743',
  music: 'ADESTE FIDELES, John F. Wade, 1751',
  key: 'G',
  metre: '4/4',
  unit: '1/4',
  melody: [['G|G2DG|A2D2|BABc|B2A'], ['G|G2(FE)|FGAB|(F2E>)D|D4|'], ['d2cB|c2B2|ABGA|(F>E)D']],
  refrainMelody: [['G|GFGA|G2D', 'B|BABc|B2A'], ['B|cBAG|F2(Gc)|(B2A>)G|G3|']],
  stanzas: `
    忠信的人都来，满怀喜乐得胜，
    同来吧，同来吧，到伯利恒；
    来看那婴孩，天使之王降生。

    出于真神之神，出于真光之光，
    他甘愿由童女降生世上；
    受生非被造，与父同享荣光。

    天使歌班同唱，天上宫廷回响，
    齐声唱，高声唱，响彻穹苍；
    在至高之处，荣耀归神无疆。

    今日为我降生，耶稣，我们称颂，
    愿荣耀归于你，永远尊崇；
    永在的圣道，成肉身在世中。`,
  refrain: `
    来啊，我们敬拜他，
    来啊，我们敬拜他，
    来啊，我们敬拜救主基督。`,
}

/**
 * The unit is an eighth here, so d2 is a quarter note and a full bar adds up to 8: d2c>BA3G is 2 +
 * 2 + 3 + 1. The second string ends on a rest, d6z, which makes 7, and the d that opens the third
 * completes the bar. The six strings match the six lines of a stanza, and the lines that repeat in
 * the words are written out because each has its own notes. The English stanzas stand in the same
 * order and number as the Chinese ones.
 */
export const joyToTheWorld: Hymn = {
  title: '世界欢乐',
  firstLine: 'Joy to the world',
  words: 'Isaac Watts, 1719',
  music: 'ANTIOCH, Lowell Mason, 1839',
  key: 'D',
  metre: '4/4',
  unit: '1/8',
  melody: [
    ['d2c>BA3G|F2E2D3', 'A|B3Bc3c|d6z'],
    ['d|(dc)(BA)(A>GF)d|(dc)(BA)(A>GF)'],
    ['F|FFF(F/G/)A3', '(G/F/)|EEE(E/F/)G3'],
    ['(F/E/)|(Dd2)B(A>GF)G|F2E2D4|'],
  ],
  stanzas: `
    世界欢乐，救主已来，
    万国同迎君王；
    人人为他敞开心怀，
    高天大地同唱，
    高天大地同唱，
    高天大地齐声歌唱。

    大地欢乐，救主为王，
    人人开口颂赞；
    田野江河，岩石山冈，
    欢声处处回传，
    欢声处处回传，
    欢声处处不断回传。

    罪与忧伤不再滋长，
    荆棘不再遍地；
    主使恩福涌流四方，
    洗净咒诅痕迹，
    洗净咒诅痕迹，
    洗净一切咒诅痕迹。

    主用真理恩典治理，
    使那列国万邦，
    看见他的荣耀公义，
    他爱奇妙无疆，
    他爱奇妙无疆，
    他的大爱奇妙无疆。`,
  english: {
    stanzas: `
      Joy to the world! the Lord is come;
      Let earth receive her King;
      Let every heart prepare him room,
      And heaven and nature sing,
      And heaven and nature sing,
      And heaven, and heaven and nature sing.

      Joy to the earth! the Saviour reigns;
      Let men their songs employ;
      While fields and floods, rocks, hills, and plains
      Repeat the sounding joy,
      Repeat the sounding joy,
      Repeat, repeat the sounding joy.

      No more let sins and sorrows grow,
      Nor thorns infest the ground;
      He comes to make his blessings flow
      Far as the curse is found,
      Far as the curse is found,
      Far as, far as the curse is found.

      He rules the world with truth and grace,
      And makes the nations prove
      The glories of his righteousness
      And wonders of his love,
      And wonders of his love,
      And wonders, wonders of his love.`,
  },
}

/**
 * Eight strings for eight lines of seven syllables, with a quarter as the unit; in G>F the first
 * note lasts one and a half beats and the second a half. The refrain has its own melody, which
 * differs from the last two lines of the stanza only at the end: GAB2 leads on, GAG2 closes on the
 * keynote. The English part has a refrain of its own as well, with two lines like the Chinese.
 */
export const hark: Hymn = {
  title: '听那报信天使唱',
  firstLine: 'Hark! the herald angels sing',
  words: 'Charles Wesley, 1739',
  music: 'MENDELSSOHN, Felix Mendelssohn, 1840',
  key: 'G',
  metre: '4/4',
  unit: '1/4',
  melody: [
    ['DGG>F|GB(BA)|', 'ddd>c|BAB2|'],
    ['DGG>F|GB(BA)|', 'dAA>F|FED2|'],
    ['dddG|cB(BA)|', 'dddG|cB(BA)|'],
    ['eeed|cBc2|', 'A(B/c/)d>G|GAB2|'],
  ],
  refrainMelody: [['e>eed|cBc2|', 'A(B/c/)d>G|GAG2|']],
  stanzas: `
    听那报信天使唱，
    颂赞新生的君王；
    地上平安恩慈临，
    罪人与神得相亲。
    万国欢欣都兴起，
    同与天军齐欢喜；
    与那天使同宣称，
    基督生在伯利恒。

    高天敬拜主基督，
    他是永恒万有主；
    末后世代他降临，
    童贞女子怀圣婴。
    肉身遮掩神荣形，
    道成人身当欢迎；
    甘愿住在人中间，
    以马内利在眼前。

    和平之君天上来，
    公义日头放光彩；
    光明生命带人间，
    其光医治众伤残。
    柔和撇下天上光，
    他来使人免死亡；
    他来扶起世间人，
    赐人生命全更新。`,
  refrain: `
    听那报信天使唱，
    颂赞新生的君王。`,
  english: {
    stanzas: `
      Hark! the herald angels sing,
      Glory to the newborn King;
      Peace on earth, and mercy mild,
      God and sinners reconciled!
      Joyful, all ye nations, rise,
      Join the triumph of the skies;
      With the angelic host proclaim,
      Christ is born in Bethlehem!

      Christ, by highest heaven adored,
      Christ, the everlasting Lord,
      Late in time behold him come,
      Offspring of a virgin's womb.
      Veiled in flesh the Godhead see;
      Hail the incarnate Deity,
      Pleased as man with man to dwell,
      Jesus, our Emmanuel!

      Hail the heaven-born Prince of Peace!
      Hail the Sun of Righteousness!
      Light and life to all he brings,
      Risen with healing in his wings.
      Mild he lays his glory by,
      Born that man no more may die,
      Born to raise the sons of earth,
      Born to give them second birth.`,
    refrain: `
      Hark! the herald angels sing,
      Glory to the newborn King!`,
  },
}

/**
 * In 6/8 with an eighth as the unit each bar adds up to 6: (G>A)GE3 is 2 + 1 + 3. The bracketed
 * notes share a syllable, so the first string has seven syllables for eight notes. In the fifth,
 * (c3e3) holds one syllable through a whole bar. The lines have 7, 6, 9, 9, 6 and 6 syllables, and
 * a new stanza has to follow that pattern.
 */
export const stilleNacht: Hymn = {
  title: '平安夜',
  firstLine: 'Stille Nacht',
  words: 'Joseph Mohr, 1816',
  music: 'STILLE NACHT, Franz X. Gruber, 1818',
  key: 'C',
  metre: '6/8',
  unit: '1/8',
  melody: [
    ['(G>A)GE3|G>AGE3|', 'd2dB3|c2cG3|'],
    ['A2Ac>BA|G>AGE3|', 'A2Ac>BA|G>AGE3|'],
    ['d2df>dB|(c3e3)|', '(c>G)EG>FD|C6|'],
  ],
  stanzas: `
    静静夜，神圣夜晚，
    万物眠，灯光暖，
    只有那慈亲守在身畔，
    看那可爱的婴孩睡颜，
    睡在天上平安，
    睡在天上平安。

    静静夜，神圣夜晚，
    牧羊人，先听见，
    哈利路亚声响彻云天，
    天使传喜信远近传遍，
    基督来到人间，
    基督来到人间。

    静静夜，神圣夜晚，
    神爱子，展笑颜，
    慈爱的光辉从你显现，
    救恩的钟声响在此间，
    因你降生世间，
    因你降生世间。`,
}

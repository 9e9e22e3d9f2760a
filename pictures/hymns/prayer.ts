// Hymns of prayer and fellowship.
import type { Hymn } from './hymn.ts'

/**
 * All four lines have ten notes and no slurs, for two phrases of five characters, though their
 * rhythms differ: 3+2+4+1 notes by bar in the first, 3+4+2+1 in the last. The key makes A flat, so
 * the natural in =A must be written out.
 */
export const abideWithMe: Hymn = {
  title: '请与我同住',
  firstLine: 'Abide with me',
  words: 'Henry F. Lyte, 1847',
  music: 'EVENTIDE, William H. Monk, 1861',
  key: 'Eb',
  metre: '4/4',
  unit: '1/4',
  melody: [['G2GF|E2B2|cBBA|G4|'], ['G2AB|c2B2|AFG=A|B4|'], ['G2GF|E2B2|BAAG|F4|'], ['F2GA|GFEA|G2F2|E4|']],
  stanzas: `
    请与我同住，天色已近暮；
    黑暗渐加深，求主来看顾；
    旁人不能帮，安慰也全无，
    无助者的主，请与我同住。

    人生如短日，转眼到尽处；
    欢乐渐黯淡，荣华如朝露；
    眼看周围事，改变又朽腐，
    永不变的主，请与我同住。

    时时需要你，伴我每一步；
    唯有你恩典，能把试探除；
    除你谁引导，除你谁扶助？
    或阴或晴天，请与我同住。

    当我眼将闭，十架求显露；
    照亮那幽暗，指我天上路；
    天上晨光现，地上影消除，
    或生或死时，请与我同住。`,
}

/**
 * No slurs here, so each of the eight notes in a line takes a character. Marks inside a line stay
 * with the character before them: 使我与你、与人、与己 still counts as 8. On a screen the same marks become
 * blanks: 使我与你 与人 与己.
 */
export const gloryToThee: Hymn = {
  title: '夜间颂主',
  firstLine: 'Glory to thee, my God, this night',
  words: 'Thomas Ken, 1695',
  music: "TALLIS' CANON, Thomas Tallis, 1567",
  key: 'G',
  metre: '4/4',
  unit: '1/4',
  melody: [
    ['G|GFGG|AAB', 'G|ccBB|AAG'],
    ['d|cABB|AAG', 'D|EFGB|AAG|'],
  ],
  stanzas: `
    今夜荣耀归我父神，
    为这白日所赐诸恩；
    万王之王，护我安康，
    藏在你的全能翅膀。

    求因爱子将我赦免
    今日所犯一切罪愆；
    使我与你、与人、与己，
    睡前和好，没有嫌隙。

    教我活着，不怕坟墓，
    如同每夜安卧床褥；
    教我离世，等那日到，
    从死复活，满有荣耀。

    万福都从真神涌流，
    地上众生颂赞不休；
    天上万军也都欢欣，
    赞美圣父、圣子、圣灵。`,
}

/**
 * Lines alternate between 8 and 6 characters, and swapping two neighbours would make setWords
 * throw. The long G3 leaves one beat of its bar open for the B that begins the next group, so its
 * length must not be filled up to 4.
 */
export const ourHelp: Hymn = {
  title: '世代的帮助',
  firstLine: 'O God, our help in ages past',
  words: 'Isaac Watts, 1719',
  music: 'ST. ANNE, William Croft, 1708',
  key: 'C',
  metre: '4/4',
  unit: '1/4',
  melody: [
    ['G|EAGc|cBc', 'G|cGA^F|G3'],
    ['B|cAdB|cAB', 'G|AcdB|c3|'],
  ],
  stanzas: `
    神啊，你是往日帮助，
    也是前路盼望；
    狂风暴雨，是我遮护，
    永住在你身旁。

    群山未立，大地未成，
    你早已经是神；
    从亘古到无穷年岁，
    永不改变永存。

    千年万代，在你眼前，
    如同一夜已过；
    又像夜里最后一更，
    日出便已隐没。

    光阴如水滚滚流去，
    众生都被带走；
    如梦飞散，无人记起，
    晨光一到便休。`,
}

/**
 * The line lengths are 6, 4, 6, 4, 6, 6, 6 and 4. Lines two and four both take 4 characters, but
 * D2 becomes the slur (DG) in the second: 举 * 我 上 升，. The closing words stay in the stanzas, since
 * the sixth line is not the same in each.
 */
export const nearerMyGod: Hymn = {
  title: '更近我神',
  firstLine: 'Nearer, my God, to thee',
  words: 'Sarah F. Adams, 1841',
  music: 'BETHANY, Lowell Mason, 1856',
  key: 'G',
  metre: '4/4',
  unit: '1/4',
  melody: [
    ['B2A>G|GEE2|', 'D2G>B|A4|'],
    ['B2A>G|GEE2|', '(DG)F>A|G4|'],
    ['d2e>d|dBd2|', 'd2e>d|dBA2|'],
    ['B2A>G|GEE2|', '(DG)F>A|G4|'],
  ],
  stanzas: `
    更近你，我的神，
    更与你亲；
    纵然是十字架
    举我上升，
    我歌声仍不停：
    更近你，我的神，
    更近你，我的神，
    更与你亲。

    像旅人行路远，
    日落西沉；
    四周围尽黑暗，
    枕石安身；
    我在那睡梦里，
    仍要来亲近你，
    更近你，我的神，
    更与你亲。

    愿我见那天梯
    直通天门；
    凡你所赐给我，
    都是怜悯；
    有天使来招手，
    领我朝你行走，
    更近你，我的神，
    更与你亲。

    当我醒，心充满
    颂赞声音；
    从忧伤的石头，
    伯特利成；
    苦难中也向前，
    一步步到你边，
    更近你，我的神，
    更与你亲。`,
  english: {
    stanzas: `
      Nearer, my God, to thee,
      Nearer to thee!
      E'en though it be a cross
      That raiseth me,
      Still all my song shall be,
      Nearer, my God, to thee,
      Nearer, my God, to thee,
      Nearer to thee!

      Though like the wanderer,
      The sun gone down,
      Darkness be over me,
      My rest a stone;
      Yet in my dreams I'd be
      Nearer, my God, to thee,
      Nearer, my God, to thee,
      Nearer to thee!

      There let the way appear
      Steps unto heaven;
      All that thou sendest me
      In mercy given;
      Angels to beckon me
      Nearer, my God, to thee,
      Nearer, my God, to thee,
      Nearer to thee!

      Then, with my waking thoughts
      Bright with thy praise,
      Out of my stony griefs
      Bethel I'll raise;
      So by my woes to be
      Nearer, my God, to thee,
      Nearer, my God, to thee,
      Nearer to thee!`,
  },
}

/**
 * Most bars slur two notes, so characters are far fewer than notes. The third line has 12 notes
 * for 8 characters: 弟 兄 * 姊 妹， * 同 心 * 相 爱， *. It ends inside a bar, where (Ac) has two beats and
 * the next line's d brings the third.
 */
export const blestBeTheTie: Hymn = {
  title: '爱的丝带',
  firstLine: 'Blest be the tie that binds',
  words: 'John Fawcett, 1782',
  music: 'DENNIS, Hans G. Nägeli, 1845',
  key: 'F',
  metre: '3/4',
  unit: '1/4',
  melody: [
    ['A|(AF)A|(GE)G|F2', 'F|(FD)F|(FC)F|E2'],
    ['G|(GE)G|(FA)c|(cG)B|(Ac)', 'd|(cA)B|(AF)G|F2|'],
  ],
  stanzas: `
    主爱好像丝带，
    系住你心我心；
    弟兄姊妹，同心相爱，
    如在天上相亲。

    同在天父座前，
    热切祷告祈求；
    盼望相同，惧怕相连，
    同安慰也同忧。

    苦难彼此分尝，
    重担彼此肩挑；
    常为弟兄热泪盈眶，
    同哭也同欢笑。

    虽然今日别离，
    心中难免忧愁；
    我们的心仍在一起，
    盼望再来聚首。`,
}

// Hymns of faith and trust.
import type { Hymn } from './hymn.ts'

/**
 * Nine lines stand in groups of 2, 2, 2, 2 and 1, so the last one has a system to itself and
 * engrave expects five pictures of music after the styles. The lengths are 8, 7, 8, 7, then four
 * lines of 6 and a 7. In (G/F/E)D the slur covers half, half and one beat on a single character,
 * so the second line reads 是 盾 牌， 又 是 刀 * * 兵；, 9 notes for 7 characters. Its three beats are
 * completed by the next line's upbeat.
 */
export const einFesteBurg: Hymn = {
  title: '坚固堡垒',
  firstLine: 'Ein feste Burg',
  words: 'Martin Luther, 1529',
  music: 'EIN FESTE BURG, Martin Luther, 1529',
  key: 'D',
  metre: '4/4',
  unit: '1/4',
  melody: [
    ['d|dd(A/B/)c|(d/c/)BA', 'd|cBAB|(G/F/E)D'],
    ['d|dd(A/B/)c|(d/c/)BA', 'd|cBAB|(G/F/E)D'],
    ['D|ABA^G|A3', 'D|AABc|d3'],
    ['c|dcBB|A3', 'B|BABG|F3'],
    ['d|cBAB|(G/F/E)D|'],
  ],
  stanzas: `
    我们的神是座坚城，
    是盾牌，又是刀兵；
    患难之中，他来拯救，
    脱离一切的困境。
    那古老的仇敌，
    今日仍施诡计，
    权势狡诈为甲，
    凶狠没有怜惜，
    地上谁能与他比。

    若靠自己，转眼败亡，
    我们本来无力量；
    有一勇士为我争战，
    神所拣选的君王。
    他是谁？你要问，
    耶稣基督我神，
    万军统帅是他，
    此外无人可信，
    战场终归他得胜。

    纵然世上魔鬼遍地，
    要把我们都吞去；
    我们心中并不惧怕，
    得胜终究有凭据。
    这世界的首领，
    任他怒目狰狞，
    不能伤我分毫，
    他的结局已定，
    主一发声他便倾。

    神的话语永远坚立，
    仇敌不能动毫厘；
    主在阵前与我同在，
    赐下圣灵作凭依。
    身体、财物、声名，
    妻儿骨肉亲情，
    任凭他们夺去，
    他们并未得胜，
    天国依旧归我们。`,
}

/**
 * A tie works like a slur: the second d of d3-|d2 takes no character, so the second line is set as
 * 救 我 脱 * 离 死 亡； *, with 8 notes for 6 characters. Dropping the hyphen would ask for a seventh.
 * The third line is the densest, with four slurs and 12 notes for 8 characters. The credits print
 * music as it stands, so a tune without a composer needs nothing in its place. On a bilingual
 * screen the Chinese loses its punctuation, while the English line below keeps its own.
 */
export const amazingGrace: Hymn = {
  title: '奇异恩典',
  firstLine: 'Amazing grace',
  words: 'John Newton, 1779',
  music: 'NEW BRITAIN, 1829',
  key: 'G',
  metre: '3/4',
  unit: '1/4',
  melody: [
    ['D|G2(B/G/)|B2A|G2E|D2', 'D|G2(B/G/)|B2A|d3-|d2'],
    ['B|(d>B)(d/B/)|G2D|(E>G)(G/E/)|D2', 'D|G2(B/G/)|B2A|G3-|G2|'],
  ],
  stanzas: `
    恩典奇妙，听来温暖，
    救我脱离死亡；
    从前迷路，今已回转，
    瞎眼得见晨光。

    恩典教我心存敬畏，
    又除我心惊惶；
    初信那刻，恩典宝贵，
    胜过珍宝满仓。

    多少网罗，多少艰险，
    一路跋涉风沙；
    恩典领我平安到今，
    还要领我回家。

    在那天家万年之后，
    我们明亮如日；
    颂赞神恩依旧不休，
    如同初唱之时。`,
  english: {
    stanzas: `
      Amazing grace! how sweet the sound
      That saved a wretch like me!
      I once was lost, but now am found,
      Was blind, but now I see.

      'Twas grace that taught my heart to fear,
      And grace my fears relieved;
      How precious did that grace appear
      The hour I first believed!

      Through many dangers, toils, and snares,
      I have already come;
      'Tis grace hath brought me safe thus far,
      And grace will lead me home.

      When we've been there ten thousand years,
      Bright shining as the sun,
      We've no less days to sing God's praise
      Than when we'd first begun.`,
  },
}

/**
 * Lines alternate between 7 and 6 characters, one for each note, as there are no slurs or ties.
 * FFGF|F2E after its upbeat F gives 1+4+2 = 7, and the D that opens the next line fills the bar.
 * Where a sentence runs on, as in 直到荣耀的异象 and 满足渴慕眼睛, the break still follows the tune, because
 * lines are matched to the melody by position. 一主、一信、一洗 counts as 6, since marks are not
 * syllables. The English keeps the same eight breaks in each stanza.
 */
export const churchsOneFoundation: Hymn = {
  title: '教会的根基',
  firstLine: "The Church's one foundation",
  words: 'Samuel J. Stone, 1866',
  music: 'AURELIA, Samuel S. Wesley, 1864',
  key: 'D',
  metre: '4/4',
  unit: '1/4',
  melody: [
    ['F|FFGF|F2E', 'D|DBAG|F3'],
    ['G|Addc|c2B', 'A|GAFD|E3'],
    ['E|FGAB|B2A', 'd|d>cBF|G3'],
    ['E|FFGF|F2E', 'D|DEDC|D3|'],
  ],
  stanzas: `
    主基督是那根基，
    教会建立在上；
    借着圣水与圣言，
    由他造成新样。
    离开天庭寻佳偶，
    聘她作他新娘；
    亲自流血付聘酬，
    为她甘愿死亡。

    万国之中蒙拣选，
    普世却成一体；
    救恩凭据同一份，
    一主、一信、一洗。
    同颂一个圣洁名，
    同吃一份圣粮；
    同奔一个大盼望，
    蒙恩喜乐洋洋。

    劳苦患难虽缠绕，
    争战喧嚷不停；
    她仍等候那日到，
    永享和平安宁。
    直到荣耀的异象
    满足渴慕眼睛；
    得胜教会大欢畅，
    从此安息太平。

    她在地上已相连
    与那三一真神；
    又与安息众先贤，
    灵里甜美相亲。
    圣洁有福的人哪！
    主啊，赐恩我们，
    像他们谦卑柔顺，
    天上与你亲近。`,
  english: {
    stanzas: `
      The Church's one foundation
      Is Jesus Christ her Lord;
      She is his new creation
      By water and the word:
      From heaven he came and sought her
      To be his holy bride;
      With his own blood he bought her,
      And for her life he died.

      Elect from every nation,
      Yet one o'er all the earth,
      Her charter of salvation
      One Lord, one faith, one birth;
      One holy name she blesses,
      Partakes one holy food,
      And to one hope she presses,
      With every grace endued.

      'Mid toil and tribulation,
      And tumult of her war,
      She waits the consummation
      Of peace for evermore;
      Till with the vision glorious
      Her longing eyes are blest,
      And the great Church victorious
      Shall be the Church at rest.

      Yet she on earth hath union
      With God the Three in One,
      And mystic sweet communion
      With those whose rest is won:
      O happy ones and holy!
      Lord, give us grace that we,
      Like them, the meek and lowly,
      On high may dwell with thee.`,
  },
}

/**
 * The unit is an eighth, so a 3/4 bar adds up to 6: F2D2B>G is 2+2+2. The long F4 leaves room for
 * the two eighths of the next upbeat, B>c. With a unit of 1/4 the same text would fill twice the
 * metre. Each line has 2+4+1 = 7 notes and 7 characters, so lines could be swapped without an
 * error; their order must be checked by reading. The first and third groups have the same notes,
 * but the third also closes its last bar.
 */
export const rockOfAges: Hymn = {
  title: '万古磐石',
  firstLine: 'Rock of ages, cleft for me',
  words: 'Augustus M. Toplady, 1776',
  music: 'TOPLADY, Thomas Hastings, 1830',
  key: 'Bb',
  metre: '3/4',
  unit: '1/8',
  melody: [
    ['F>G|F2D2B>G|F4', 'B>c|d3cBA|B4'],
    ['A>B|c3cAF|B4', 'A>B|c3cAF|B4'],
    ['F>G|F2D2B>G|F4', 'B>c|d3cBA|B4|'],
  ],
  stanzas: `
    万古磐石裂为我，
    让我在你里面躲；
    愿你肋旁的伤口，
    所流宝血与水流，
    作我罪疾双重药，
    罪债罪权一齐消。

    我手劳碌不停息，
    律法要求仍难及；
    纵有热心永不冷，
    纵流眼泪到终生，
    也不能把罪赎清，
    唯有你能救生命。

    手中无物可奉献，
    只是紧靠十架边；
    赤身，求你赐衣裳，
    无助，仰望你恩光，
    污秽，奔到活泉旁，
    主若不洗我必亡。

    当我气息渐微弱，
    当我双眼要闭合，
    当我飞往未知乡，
    见你坐在宝座上，
    万古磐石裂为我，
    让我在你里面躲。`,
  english: {
    stanzas: `
      Rock of ages, cleft for me,
      Let me hide myself in thee;
      Let the water and the blood,
      From thy riven side which flowed,
      Be of sin the double cure,
      Cleanse me from its guilt and power.

      Not the labours of my hands
      Can fulfil thy law's demands;
      Could my zeal no respite know,
      Could my tears for ever flow,
      All for sin could not atone;
      Thou must save, and thou alone.

      Nothing in my hand I bring,
      Simply to thy cross I cling;
      Naked, come to thee for dress;
      Helpless, look to thee for grace;
      Foul, I to the fountain fly;
      Wash me, Saviour, or I die.

      While I draw this fleeting breath,
      When mine eyes shall close in death,
      When I soar through tracts unknown,
      See thee on thy judgement throne,
      Rock of ages, cleft for me,
      Let me hide myself in thee.`,
  },
}

/**
 * Lengths count in eighths, so a full bar adds up to 8: c3cdcAF is 3+1+1+1+1+1, and G8 is a whole
 * bar on one character. Lines have 8 and 7 characters in turn, without slurs. 祷告之中向主讲 can't be
 * made a refrain: it stands in lines four and eight of the first two stanzas, but in lines four
 * and six of the third. The second and fourth groups are the same music.
 */
export const whatAFriend: Hymn = {
  title: '知心良友',
  firstLine: 'What a friend we have in Jesus',
  words: 'Joseph M. Scriven, 1855',
  music: 'CONVERSE, Charles C. Converse, 1868',
  key: 'F',
  metre: '4/4',
  unit: '1/8',
  melody: [
    ['c3cdcAF|F4D4|', 'C3FAFcA|G8|'],
    ['c3cdcAF|F4D4|', 'C3FAGFE|F8|'],
    ['G3^FGABG|A4c4|', 'd3dcABA|G8|'],
    ['c3cdcAF|F4D4|', 'C3FAGFE|F8|'],
  ],
  stanzas: `
    耶稣是我知心良友，
    罪与忧伤他肩扛；
    凡事都能到神面前，
    祷告之中向主讲。
    多少平安我们失落，
    多少痛苦白白尝；
    只因没有将那万事，
    祷告之中向主讲。

    可曾遇见试炼引诱？
    可有烦恼在路上？
    我们不该灰心丧胆，
    祷告之中向主讲。
    哪里能找这样良友，
    忧愁与我同担当？
    我的软弱主都知道，
    祷告之中向主讲。

    可是软弱，劳苦重担，
    压得心头尽忧伤？
    宝贵救主仍是避所，
    祷告之中向主讲。
    朋友若是轻看离弃，
    祷告之中向主讲；
    他必伸手将你环抱，
    赐你安慰在身旁。`,
  english: {
    stanzas: `
      What a friend we have in Jesus,
      All our sins and griefs to bear!
      What a privilege to carry
      Everything to God in prayer!
      O what peace we often forfeit,
      O what needless pain we bear,
      All because we do not carry
      Everything to God in prayer!

      Have we trials and temptations?
      Is there trouble anywhere?
      We should never be discouraged:
      Take it to the Lord in prayer!
      Can we find a friend so faithful,
      Who will all our sorrows share?
      Jesus knows our every weakness:
      Take it to the Lord in prayer!

      Are we weak and heavy-laden,
      Cumbered with a load of care?
      Precious Saviour, still our refuge:
      Take it to the Lord in prayer!
      Do thy friends despise, forsake thee?
      Take it to the Lord in prayer!
      In his arms he'll take and shield thee;
      Thou wilt find a solace there.`,
  },
}

/**
 * A bar of 9/8 adds up to 9 eighths, as in A3A3GAB. The stanza ends on D6, and the refrain's
 * upbeat AAA fills that bar. The second line has 10 characters, the others 9. The refrain and its
 * melody belong together: words without notes fail the line count, and notes without words are not
 * written although engrave counts their groups. Keep empty lines out of the refrain, as
 * screenLyrics reads just its first block. It repeats that block after each of the three stanzas,
 * giving six in all; the score has it once, labelled 副歌.
 */
export const blessedAssurance: Hymn = {
  title: '我心深知道',
  firstLine: 'Blessed assurance',
  words: 'Fanny J. Crosby, 1873',
  music: 'ASSURANCE, Phoebe P. Knapp, 1873',
  key: 'D',
  metre: '9/8',
  unit: '1/8',
  melody: [
    ['FED|A3A3GAB|A6', 'AFA|d3c2cBA^G|A6'],
    ['FED|A3A3GAB|A6', 'DEF|G3E3DEC|D6'],
  ],
  refrainMelody: [
    ['AAA|d3A3BBB|A6', 'AAA|B3d3ccB|c6'],
    ['cde|d3A3BAB|A6', 'DEF|G3E3D>EC|D6|'],
  ],
  stanzas: `
    我心深知道：耶稣归我，
    天上的荣耀，今已先尝过；
    蒙神所赎买，承受救恩，
    圣灵中重生，宝血洗身。

    全然地顺服，全然欢畅，
    极乐的异象，忽现我心上；
    天使从高天，降下带来
    怜悯的回声，低语的爱。

    全然地顺服，全然安息，
    我在救主里，有福乐无比；
    警醒地等候，举目仰望，
    沉浸他爱中，恩满心房。`,
  refrain: `
    这是我见证，这是我歌，
    终日颂赞主，歌声不辍；
    这是我见证，这是我歌，
    终日颂赞主，歌声不辍。`,
  english: {
    stanzas: `
      Blessed assurance, Jesus is mine!
      O what a foretaste of glory divine!
      Heir of salvation, purchase of God,
      Born of his Spirit, washed in his blood.

      Perfect submission, perfect delight,
      Visions of rapture now burst on my sight;
      Angels descending bring from above
      Echoes of mercy, whispers of love.

      Perfect submission, all is at rest;
      I in my Saviour am happy and blest,
      Watching and waiting, looking above,
      Filled with his goodness, lost in his love.`,
    refrain: `
      This is my story, this is my song,
      Praising my Saviour all the day long;
      This is my story, this is my song,
      Praising my Saviour all the day long.`,
  },
}

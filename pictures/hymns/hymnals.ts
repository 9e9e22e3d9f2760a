// Which hymn stands in which hymnal, and under which number. The numbers are our own.
import { adesteFideles, hark, joyToTheWorld, stilleNacht } from './christmas.ts'
import type { Hymn } from './hymn.ts'
import { allHail, allPeople, holyHolyHoly, joyful, loveDivine } from './praise.ts'
import { abideWithMe, blestBeTheTie, gloryToThee, nearerMyGod, ourHelp } from './prayer.ts'
import { amazingGrace, blessedAssurance, churchsOneFoundation, einFesteBurg, rockOfAges, whatAFriend } from './trust.ts'

export interface Hymnal {
  songs: Record<number, Hymn>
  /** Sets the English lines below the Chinese ones. */
  isBilingual?: boolean
  /** Digits of the number in the names of the page files. */
  digits?: number
  /** Songs whose pages are PNG files, and the stamp that they carry. */
  corrected?: { numbers: number[]; revision: string }
  /** Gives each song a stamp of its own, which begins like this. */
  revisionPrefix?: string
}

export const hymnals: Record<string, Hymnal> = {
  new: {
    revisionPrefix: 'new-parallel-',
    songs: {
      2: holyHolyHoly,
      10: allPeople,
      12: einFesteBurg,
      35: allHail,
      66: stilleNacht,
      71: adesteFideles,
      120: amazingGrace,
      208: abideWithMe,
      314: whatAFriend,
      400: blestBeTheTie,
    },
  },
  supplement: {
    digits: 3,
    songs: {
      1: allPeople,
      7: loveDivine,
      12: joyful,
      24: joyToTheWorld,
      38: einFesteBurg,
      53: churchsOneFoundation,
      69: ourHelp,
      86: gloryToThee,
      102: nearerMyGod,
      141: adesteFideles,
    },
  },
  choruses: {
    songs: {
      1: gloryToThee,
      3: blestBeTheTie,
      5: allPeople,
      8: stilleNacht,
      12: rockOfAges,
      17: ourHelp,
      21: joyToTheWorld,
      26: allHail,
      33: abideWithMe,
      40: blessedAssurance,
    },
  },
  praise1218: {
    songs: {
      4: holyHolyHoly,
      12: hark,
      77: loveDivine,
      156: joyful,
      248: adesteFideles,
      390: einFesteBurg,
      512: churchsOneFoundation,
      733: ourHelp,
      905: gloryToThee,
      1218: blestBeTheTie,
    },
  },
  canaan: {
    corrected: { numbers: [158, 159, 286], revision: 'canaan-score-correction-1' },
    songs: {
      6: loveDivine,
      12: allHail,
      43: hark,
      95: stilleNacht,
      158: amazingGrace,
      159: abideWithMe,
      201: whatAFriend,
      286: rockOfAges,
      333: nearerMyGod,
      471: blessedAssurance,
    },
  },
  yage: {
    isBilingual: true,
    songs: {
      3: joyful,
      12: amazingGrace,
      45: holyHolyHoly,
      88: hark,
      120: whatAFriend,
      199: joyToTheWorld,
      257: churchsOneFoundation,
      364: rockOfAges,
      508: nearerMyGod,
      700: blessedAssurance,
    },
  },
}

// Writes a hymn in ABC notation: the staff, and under it the numbered notation with the words.
import { type Hymn, readStanzas } from './hymn.ts'
import { abcUnit, readMelody, type Sign, writeMelody } from './tune.ts'

const units = { '1/4': 1 / 4, '1/8': 1 / 8 } as const

/** A character with the punctuation behind it. */
const syllablePattern = /\p{Script=Han}[^\p{Script=Han}\s]*/gu

/** What stands side by side on the page: the melody of some sung lines, and their words in each stanza. */
interface System {
  lines: Sign[][]
  stanzas: string[][]
  label?: string
}

/** The words below the notes of one line; further notes of a slur or tie stay empty. */
function setWords(line: Sign[], words: string): string {
  const syllables = words.match(syllablePattern) ?? []
  const notes = line.filter(sign => sign !== '|').filter(note => note.pitch !== 'z')
  const places = notes.filter(note => note.takesSyllable).length
  if (places !== syllables.length) throw new Error(`“${words}” has ${syllables.length} syllables, not ${places}.`)
  return notes.map(note => (note.takesSyllable ? syllables.shift() : '*')).join(' ')
}

function readSystems(melody: string[][], words: string, unit: number, label?: string): System[] {
  const stanzas = readStanzas(words)
  const wrong = stanzas.find(stanza => stanza.length !== melody.flat().length)
  if (wrong) throw new Error(`The stanza “${wrong[0]}” has ${wrong.length} lines, not ${melody.flat().length}.`)
  let next = 0
  return melody.map((group, index) => {
    const first = next
    next += group.length
    return {
      lines: group.map(text => readMelody(text, unit)),
      stanzas: stanzas.map(stanza => stanza.slice(first, next)),
      label: index === 0 ? label : undefined,
    }
  })
}

function writeSystem({ lines, stanzas, label }: System, melody: string): string {
  const isNumbered = stanzas.length > 1
  // The engraver forgets the room that an accidental needs before its number.
  const staff = melody.replace(/[\^_=]+(?=[A-Ga-g])/g, 'y10$&')
  return [
    // The engraver forgets the room that the first character needs beside the stanza's number.
    `[V:1]${label ? `"^${label}"` : ''}${isNumbered ? staff.replace(/\d+/, '$&y10') : staff}`,
    // In the numbered notation only a space sign ends the line under short notes.
    `[V:2]${melody.replaceAll(' ', ' y0 ')}`,
    ...stanzas.map((stanza, index) => {
      const words = lines.map((line, place) => setWords(line, stanza[place]!)).join(' ')
      return `w: ${isNumbered ? `${index + 1}.~` : ''}${words}`
    }),
  ].join('\n')
}

export function writeNotation(hymn: Hymn): string {
  const { melody, stanzas, refrainMelody = [], refrain, metre, key } = hymn
  const unit = units[hymn.unit]
  const systems = [
    ...readSystems(melody, stanzas, unit),
    ...(refrain ? readSystems(refrainMelody, refrain, unit, '副歌') : []),
  ]
  const melodies = writeMelody(
    systems.map(({ lines }) => lines.flat()),
    metre,
  )
  melodies.push(`${melodies.pop()}]`)
  return [
    `X:1\nM:${metre}\nL:${abcUnit}\n%%score 1 2\nK:${key}\nV:1\nV:2\n%%jianpu 1`,
    ...systems.map((system, index) => writeSystem(system, melodies[index]!)),
    '',
  ].join('\n')
}

// Own pages in all layouts and themes, with and without pictures, at the steps of a body, and in four languages.
import { slideAtStep } from '../../slides/sermon-outline.ts'
import { newSlide } from '../../slides/slide-geometry.ts'
import { layoutNames, themes } from '../../slides/slide-style.ts'
import type { Slide } from '../../slides/types.ts'
import { pageTile, picture, type Sheet, testPicture } from './sheet.ts'

/**
 * Makes tiles of the program's own pages from one heading and one body. The first sheet crosses
 * every layout with a fixed set of variants, and the second goes through themes, scripts, text
 * formats and shading, mostly in a single layout each. Both build slides through page, which
 * starts from a full slide and lets an entry replace what it tests.
 */
const heading = '恩典够用的生活'
const body = '清晨的光照亮山岗\n我们在安静中重新得力\n愿平安常在你心里'
/**
 * Taken from the names of the layouts, so a new layout gets its row of tiles without a change
 * here.
 */
const layouts = Object.keys(layoutNames)

/**
 * Fields replace what newSlide set: a title of '' leaves just the body, and theme replaces night.
 * Fields that aren't given keep the shared heading and body.
 */
const page = (layout: string, fields: Partial<Slide> = {}): Slide => ({
  ...newSlide(heading, 'night', layout, body),
  ...fields,
})

export const layoutSheet: Sheet = async () => {
  // Loaded once and shared by the two variants that show it.
  const background = await picture('backgrounds/alpine.jpg')
  // Seven variants, so each layout adds seven tiles. The first changes nothing and serves as the
  // measure for the others.
  const variants: [string, Partial<Slide>][] = [
    ['text', {}],
    ['light, heading only', { theme: 'light', body: '' }],
    ['body only', { theme: 'warm', title: '' }],
    ['background picture', { backgroundImage: background }],
    ['page picture', { theme: 'green', image: await testPicture(600, 400) }],
    ['speaker and chapter', { theme: 'purple', speaker: '陈弟兄', chapter: '诗篇 23:1-6' }],
    ['4:3', { aspectRatio: '4:3', backgroundImage: background }],
  ]
  // Layouts are the outer loop, so all variants of one layout stand together, and the label names
  // both.
  return Promise.all(
    layouts.flatMap(layout => variants.map(([name, fields]) => pageTile(`${layout}: ${name}`, page(layout, fields)))),
  )
}

export const textSheet: Sheet = async () => {
  const background = await picture('backgrounds/coast.jpg')
  // Repeated forty times with line breaks for the long passage, to give far more text than the
  // other pages have.
  const passage = '起初，神创造天地。地是空虚混沌，渊面黑暗；神的灵运行在水面上。'
  // Where bodyRuns are given, their texts joined make exactly the body: 清晨, 的光, 照亮 and 山岗 give
  // 清晨的光照亮山岗. Keep the two in step when changing either. The Korean page in parts has the same
  // words as the one before it, but normalize('NFD') splits each syllable into its letters, so 날
  // is three code points; the two should look alike. The ordered list has an empty line and an
  // item long enough to wrap, for its numbering and indent.
  const slides: [string, Slide][] = [
    ...Object.keys(themes).map((theme): [string, Slide] => [`theme ${theme}`, page('center', { theme })]),
    ['own colour', page('notice', { backgroundColor: '#ffd966' })],
    [
      'English',
      page('center', {
        title: 'Grace for every day',
        body: 'The morning light is on the hills, and we rest in quiet.',
      }),
    ],
    [
      'Korean',
      page('center', { title: '날마다 넉넉한 은혜', body: '아침 빛이 산을 비추고\n우리는 고요히 쉼을 얻습니다' }),
    ],
    [
      'Korean in parts',
      page('center', { title: '날마다 넉넉한 은혜'.normalize('NFD'), body: '아침 빛이 산을 비추고'.normalize('NFD') }),
    ],
    ['Arabic', page('notice', { title: 'نعمة كل يوم', body: 'نور الصباح على التلال، ونحن نستريح في هدوء.' })],
    [
      'Arabic, bold part',
      page('center', {
        title: '',
        body: 'نور الصباح',
        bodyRuns: [{ text: 'نور ' }, { text: 'الصباح', bold: true, color: '#ffd966' }],
      }),
    ],
    [
      'long passage',
      page('center', {
        title: '创世记 1 章',
        body: Array(40).fill(passage).join('\n'),
        scriptureReference: '创世记 1',
      }),
    ],
    [
      'formatted',
      page('center', {
        body: '清晨的光照亮山岗',
        bodyRuns: [
          { text: '清晨', bold: true, color: '#ffd966' },
          { text: '的光' },
          { text: '照亮', highlight: '#7a3030' },
          { text: '山岗', underline: true, italic: true, font: 'serif' },
        ],
      }),
    ],
    [
      'ordered list',
      page('notice', {
        bodyStyle: { list: 'ordered' },
        body: '第一件事\n\n第二件事，说得很长很长，直到这一行放不下，要接着写到下一行去，再看看后面的字对不对齐\n第三件事',
      }),
    ],
    ['bullets, indent', page('notice', { bodyStyle: { list: 'unordered', paragraphIndent: 80, align: 'left' } })],
    [
      'block styles',
      page('center', {
        titleStyle: { size: 60, align: 'left', color: '#ff9d7a' },
        bodyStyle: { align: 'right', lineHeight: '1.9', font: 'kai', weight: '700' },
      }),
    ],
    [
      'shading',
      page('cover', {
        backgroundImage: background,
        backgroundGradient: {
          direction: 'left',
          stops: [
            { position: 0, color: '#000000', opacity: 0 },
            { position: 100, color: '#000000', opacity: 85 },
          ],
        },
      }),
    ],
    ['picture without text', { ...newSlide('', 'night'), backgroundImage: background }],
    ['video page', page('center', { media: { type: 'video', blob: new Blob(), name: 'a.mp4' } })],
    ['long cover', page('cover', { title: '愿我们在这新的一年里同心同行彼此扶持', body: '' })],
  ]
  // Two empty lines stand before the three lines of the shared body, so text starts at the third
  // line. There are as many steps below as lines with text.
  const reveal = page('center', { reveal: true, body: `\n\n${body}` })
  // The steps come last, after all the still pages. Each is a slide of its own, derived from the
  // same reveal page.
  return Promise.all([
    ...slides.map(([label, slide]) => pageTile(label, slide)),
    ...[1, 2, 3].map(step => pageTile(`reveal, step ${step}`, slideAtStep(reveal, step))),
  ])
}

// Pages of imported files: their backgrounds, and the picture of the original.
import { newSlide } from '../../slides/slide-geometry.ts'
import type { Slide } from '../../slides/types.ts'
import { pageTile, picture, type Sheet, testPicture } from './sheet.ts'

/**
 * Builds one page for each kind of background or source picture and draws them all as tiles. The
 * inner page function supplies a light slide with one line of large text, so that every background
 * can be judged with writing over it, and each entry adds the fields it wants to show. Pictures
 * are awaited while the list is built, before the first tile is drawn.
 */
export const importedSheet: Sheet = async () => {
  // Fields come last, so an entry can switch sourceMode to original; the text element then stays
  // in the slide's data all the same.
  const page = (fields: Partial<Slide>): Slide => ({
    ...newSlide('', 'light'),
    sourceMode: 'elements',
    elements: [
      {
        kind: 'text',
        pptxText: true,
        x: 200,
        y: 350,
        width: 1200,
        height: 200,
        text: '清晨的光照亮山岗',
        style: { size: 100, align: 'center' },
      },
    ],
    ...fields,
  })
  // Colours have eight digits, the last two for opacity: ff is opaque. Offsets run from 0 to 1.
  const gradient = {
    radial: [0.5, 0.5] as [number, number],
    stops: [
      { offset: 0, color: '#fff7d6ff' },
      { offset: 1, color: '#f0a35eff' },
    ],
  }
  // A 16:9 area, used on a 4:3 page so that the two shapes disagree: 1.78 against 1.33.
  const wide = { x: 0, y: 0, width: 1600, height: 900 }
  // The last entry's blob holds a single letter, which no decoder takes for a picture, so that
  // page has to do without one.
  const slides: [string, Slide][] = [
    ['plain', page({})],
    ['colour', page({ sourceBackground: '#dbeafe' })],
    ['gradient', page({ sourceGradient: gradient })],
    ['pattern', page({ sourcePattern: { preset: 'lgGrid', foreground: '#c7d2feff', background: '#ffffffff' } })],
    ['picture', page({ backgroundImage: await picture('backgrounds/silk.jpg') })],
    ['inset picture', page({ backgroundImage: await testPicture(), sourceBackgroundInset: [0.1, 0.1, 0.1, 0.1] })],
    [
      'wide page at 4:3',
      page({ aspectRatio: '4:3', sourceViewport: wide, sourceGradient: gradient, sourceBackground: '#444444' }),
    ],
    ['graphics', page({ sourceGraphics: await testPicture(1600, 900) })],
    [
      'original',
      page({
        sourceMode: 'original',
        referenceImage: await testPicture(1600, 1200),
        speaker: '陈弟兄',
        overlays: [
          {
            kind: 'shape',
            x: 0,
            y: 0,
            width: 400,
            height: 100,
            fill: '#20253b',
            text: '叠加',
            style: { color: '#ffffff' },
          },
        ],
      }),
    ],
    ['original, picture lost', page({ sourceMode: 'original', referenceImage: new Blob(['x']) })],
  ]
  return Promise.all(slides.map(([label, slide]) => pageTile(label, slide)))
}

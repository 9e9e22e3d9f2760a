/*
 * Draws authored slides through a browser page and checks the pixels, the recorded texts and the
 * regions noted on the canvas. One opened page serves the whole run. Most tests build a slide with
 * `page`, hand it to `slides.draw` and compare what comes back. Those that need control over
 * canvases, decoders or the order of draws run their own code in the browser through
 * `slides.page.evaluate`, passing slides as JSON. Expected places are in page units, 1600 wide and
 * 900 high unless the slide is 4:3, whatever the scale of the canvas.
 */
import { beforeAll, expect, test } from 'vitest'
import { openSlides, picture, type SlidesPage } from '../../testing/slides.ts'
import { slideAtStep } from '../sermon-outline.ts'
import { newSlide } from '../slide-geometry.ts'
import type { Slide, SlideObject } from '../types.ts'

/**
 * Shared by the tests below, so they can't run before `beforeAll` has filled it.
 */
let slides: Awaited<ReturnType<typeof openSlides>>
beforeAll(async () => {
  slides = await openSlides()
})

/**
 * Given fields replace those of the new slide one by one, so a test for a body alone has to empty
 * the title itself.
 */
const page = (fields: Partial<Slide> = {}): Slide => ({ ...newSlide('光', 'light', 'center', '清晨'), ...fields })
/**
 * Every line is the same short word, so none wraps and the number of lines alone decides the
 * height.
 */
const repeated = (count: number) => Array(count).fill('清晨').join('\n')

test('arranges title and body by layout', async () => {
  // Line heights are 1.3 times the size, rounded up: 80 gives 104 and 52 gives 68 (67.6). The
  // centred block of title, gap and body therefore starts at (900 - 104 - 68 - 32) / 2 = 348, and
  // the body follows 104 + 32 = 136 lower, at 484.
  const heights = { title: 104, body: 68, gap: 32 }
  const middle = (900 - heights.title - heights.body - heights.gap) / 2
  // A 4:3 page is 1200 high, which moves everything down by 150. The cover block ends at 688, so
  // its title of 154 starts at 688 - 154 - 32 - 60 = 442. `toString` and `constructor` exist on
  // every plain object, so a bare lookup would find an inherited function where the default look
  // is expected. Among the form fields, empty strings and a title size of 10 fall back to the
  // defaults, while the line height '1.6' is read as a number: 80 × 1.6 = 128.
  const cases: [name: string, slide: Slide, title: object, body: object | undefined][] = [
    [
      'center',
      page(),
      { x: 120, y: middle, width: 1360, size: 80, align: 'center' },
      { x: 120, y: middle + 136, size: 52 },
    ],
    ['4:3', page({ aspectRatio: '4:3' }), { x: 120, y: middle + 150 }, { y: middle + 286 }],
    ['cover', page({ layout: 'cover' }), { x: 110, y: 688 - 154 - 32 - 60, size: 118, align: 'left' }, { size: 46 }],
    ['cover, heading only', page({ layout: 'cover', body: '' }), { y: (900 - 154) / 2, size: 118 }, undefined],
    ['columns', page({ layout: 'columns' }), { x: 110, y: 190, width: 620 }, { x: 870, y: 190 }],
    [
      'columns beside a picture',
      page({ layout: 'columns', image: picture('red') }),
      { x: 110, y: 190, width: 650 },
      { x: 110, y: 326 },
    ],
    ['framed beside a picture', page({ layout: 'framed', image: picture('red') }), { x: 110, width: 650 }, { x: 110 }],
    ['quote', page({ layout: 'quote' }), { size: 42, color: '#405684' }, { size: 65, color: '#20253b' }],
    ['unknown layout and theme', page({ layout: 'toString', theme: 'constructor' }), { x: 120, color: '#ffffff' }, {}],
    [
      'form fields',
      page({
        titleStyle: { size: 10, weight: '', lineHeight: '1.6', align: '' },
        bodyStyle: { size: 100, align: 'right', color: '#ABCDEF' },
      }),
      { size: 80, weight: '700', lineHeight: 1.6, align: 'center', height: 128 },
      { size: 100, align: 'right', color: '#abcdef' },
    ],
  ]
  for (const [name, slide, title, body] of cases) {
    const { page } = await slides.draw({ slide })
    // The title comes before the body in the list. An empty body leaves no region, hence the
    // undefined second one for the cover with a heading only.
    const [first, second] = page.editableRegions!
    expect(first, name).toMatchObject({ field: 'title', ...title })
    if (body) expect(second, name).toMatchObject({ field: 'body', ...body })
    else expect(second, name).toBeUndefined()
  }
})

test('draws no cross behind the words of a framed page', async () => {
  const crossOn = async (lines: number) => {
    // Short lines aligned left stay away from the middle of the page, so the pixel at 800, 120
    // shows the ornament or the bare page and not a letter.
    const slide = page({ layout: 'framed', title: '', body: repeated(lines), bodyStyle: { align: 'left' } })
    return (await slides.draw({ slide, at: [[800, 120]] })).pixels[0]
  }
  // Three lines leave room for the cross. Twelve reach up into its place, and it has to give way.
  expect([await crossOn(3), await crossOn(12)]).toEqual(['#b7a58a', '#ffffff'])
})

test('shrinks text until it fits, passages further than other pages', async () => {
  const bodySize = async (fields: Partial<Slide>) => {
    const { page: drawn } = await slides.draw({ slide: page({ title: '', ...fields }) })
    // With an empty title the body is the first and only editable region.
    return drawn.editableRegions![0]!
  }
  // Ten lines of 68 take 680 and fit at the full size of 52.
  expect(await bodySize({ body: repeated(10) })).toMatchObject({ size: 52, height: 680 })
  // Twelve lines would take 816 at size 52. At 42 a line is 55 high (54.6 rounded up), which makes
  // 660.
  expect(await bodySize({ body: repeated(12) })).toMatchObject({ size: 42, height: 660 })
  // Sixty lines of 16 would still need 960, so 12 is where an ordinary body stops shrinking even
  // though it doesn't fit. A page with a scripture reference may go on below that, down to 8 here.
  expect(await bodySize({ body: repeated(60) })).toMatchObject({ size: 12 })
  expect(await bodySize({ body: repeated(60), scriptureReference: '诗篇 119' })).toMatchObject({ size: 8 })
  // The speaker's name takes room from the body, so the same twelve lines end at 38 instead of 42.
  expect(await bodySize({ body: repeated(12), speaker: '陈弟兄' })).toMatchObject({ size: 38 })
})

test('reveals a body line by line, each in its final place', async () => {
  // Each body has three lines that say something. Blank lines must not use up a step, and runs
  // whose text doesn't match the body must not upset the count.
  const bodies: [name: string, fields: Partial<Slide>][] = [
    ['blank lines first', { body: '\n\n一\n二\n三' }],
    ['a list', { body: '一\n\n二\n三', bodyStyle: { list: 'ordered' } }],
    ['formatted', { body: '\n一\n二\n三', bodyRuns: [{ text: '\n一' }, { text: '\n二\n三', bold: true }] }],
    ['runs of an older body', { body: '一\n二\n三', bodyRuns: [{ text: '一二三四' }] }],
  ]
  for (const [name, fields] of bodies) {
    const slide = page({ title: '', reveal: true, ...fields })
    // Without a step the slide is drawn with all its lines, which gives the final places to
    // compare with. Blank texts are filtered out because they would shift the slices below.
    const whole = (await slides.draw({ slide })).texts.filter(({ text }) => text.trim())
    for (const step of [1, 2, 3]) {
      const shown = (await slides.draw({ slide: slideAtStep(slide, step) })).texts.filter(({ text }) => text.trim())
      // A line may be drawn as several texts: each list line has its number and its words, so step
      // 1 shows 2 of 6. Comparing whole entries also catches lines that move when later ones
      // appear.
      expect(shown, `${name}, step ${step}`).toEqual(whole.slice(0, (whole.length / 3) * step))
    }
  }
})

test('keeps the characters of every script whole and joined', async () => {
  // NFD splits each Hangul syllable into separate letters. Drawing these one at a time would tear
  // the syllables apart, so the body has to arrive as one text.
  const syllables = '날마다 은혜'.normalize('NFD')
  const korean = await slides.draw({ slide: page({ title: '', body: syllables, bodyStyle: { italic: true } }) })
  expect(korean.texts.map(({ text }) => text)).toEqual([syllables])

  const runs = [{ text: 'نور ' }, { text: 'الصباح', bold: true }]
  const arabic = await slides.draw({ slide: page({ title: '', body: 'نور الصباح', bodyRuns: runs }) })
  // Texts are noted from left to right. In a line that reads from right to left, the second run
  // therefore comes first and has the smaller x.
  expect(arabic.texts.map(({ text, direction }) => [text, direction])).toEqual([
    ['الصباح', 'rtl'],
    ['نور ', 'rtl'],
  ])
  expect(arabic.texts[0]!.x).toBeLessThan(arabic.texts[1]!.x)
})

test('names the passage of older documents, and numbers only lines that say something', async () => {
  // The old opening is replaced when the page is drawn, together with the spaces around its dot.
  const older = await slides.draw({ slide: page({ title: '', body: '演示信息 · 约翰福音 3' }) })
  expect(older.texts[0]!.text).toBe('经文：约翰福音 3')
  // The blank line in the middle gets no number and doesn't count, so the last line is 2 and not
  // 3.
  const list = await slides.draw({ slide: page({ title: '', body: '一\n\n二', bodyStyle: { list: 'ordered' } }) })
  expect(list.texts.map(({ text }) => text)).toEqual(['1.', '一', '2.', '二'])
})

test('darkens a background picture only where text is read on it without shading', async () => {
  // A white picture makes darkening measurable: the darker the veil, the lower the first digit of
  // the colour.
  const background = { backgroundImage: picture('white'), title: '光', body: '' }
  const shading = {
    direction: 'down',
    stops: [0, 100].map(position => ({ position, color: '#00ff00', opacity: 100 })),
  } as const
  const video = { backgroundVideo: picture('white') }
  // Colours are the beginnings of the expected values. '#6' accepts any grey from 60 to 6f, so
  // small changes of rounding don't matter. Shading of the slide's own takes the place of the
  // darkening, unless it has no stops to read. With `motion` the video plays behind the canvas,
  // which must stay transparent there.
  const cases: [name: string, fields: Partial<Slide>, color: string, motion?: boolean][] = [
    ['with text', {}, '#6'],
    ['cover, darker on the left', { layout: 'cover' }, '#1'],
    ['without text', { title: '' }, '#ffffff'],
    ['with shading', { backgroundGradient: shading }, '#00ff00'],
    ['with shading that cannot be read', { backgroundGradient: { direction: 'down', stops: [] } }, '#6'],
    ['beside the text', { layout: 'feature' }, '#f5f1e9'],
    ['unreadable', { backgroundImage: picture('broken') }, '#ffffff'],
    ['behind a video', video, '#00000000', true],
    ['a video under shading', { ...video, backgroundGradient: shading }, '#00ff00', true],
  ]
  for (const [name, fields, color, motion] of cases) {
    const { pixels, openPictures, error } = await slides.draw({
      slide: page({ ...background, ...fields }),
      motion,
      at: [[2, 2]],
    })
    // Each decoded picture has to be released, also when the background can't be read. An
    // unreadable background is no error: the page is drawn without it.
    expect({ openPictures, error }, name).toEqual({ openPictures: 0, error: undefined })
    expect(pixels[0]!.startsWith(color), `${name}: ${pixels[0]}`).toBe(true)
  }
})

test('shows an imported page as its objects or as the picture of its original', async () => {
  // The slide carries both forms of an imported page, its objects and links on the original's
  // picture. The speaker and chapter are there to prove that an imported page doesn't add them to
  // what it shows.
  const imported = page({
    title: '',
    body: '',
    speaker: '陈弟兄',
    chapter: '诗篇 23',
    sourceMode: 'original',
    sourceBackground: '#0000ff',
    referenceWebLinks: [{ webLink: 'https://example.org', x: 0, y: 0, width: 40, height: 20 }],
    elements: [{ kind: 'shape', x: 0, y: 0, width: 100, height: 100, fill: '#ff0000' }],
    overlays: [{ kind: 'shape', x: 0, y: 800, width: 100, height: 100, fill: '#00ff00' }],
  })
  // The three points lie on the red object, on the green overlay and on the bare middle of the
  // page.
  const at: [number, number][] = [
    [50, 50],
    [50, 850],
    [800, 450],
  ]
  const original = await slides.draw({ slide: { ...imported, referenceImage: picture('white') }, at })
  // The picture of the original replaces the objects and the page colour, so the first point, to
  // the left of the picture, stays transparent. Overlays are drawn in either form.
  expect(original.pixels).toEqual(['#00000000', '#00ff00', '#ffffff'])
  expect(original.texts).toEqual([])
  expect(original.page.hasReferenceWebLinks).toBe(true)
  // The picture is 40 pixels wide and fills the height.
  expect(original.page.slideLinkRegions).toEqual([
    { webLink: 'https://example.org', x: 350, y: 0, width: 900, height: 450 },
  ])

  // When the original's picture can't be read, the page falls back to its objects and colour
  // instead of failing, and the links that lay on the picture go with it.
  const lost = await slides.draw({ slide: { ...imported, referenceImage: picture('broken') }, at })
  expect(lost.pixels).toEqual(['#ff0000', '#00ff00', '#0000ff'])
  expect(lost.page.hasReferenceWebLinks).toBe(false)
})

test('leaves no white stripes beside the dark picture of an imported page', async () => {
  // The original covers x 80 to 1520, which leaves a strip of 80 on each side. The outer points
  // below, 20 and 1580, lie in these strips.
  const narrow = { sourceMode: 'elements', sourceViewport: { x: 80, y: 0, width: 1440, height: 900 } } as const
  const cover = narrow.sourceViewport
  // The strips turn black only beside a picture on a white page. A page colour other than white is
  // kept, and neither a white shape nor a picture at opacity 0.2 counts as a picture that fills
  // the page.
  const cases: [name: string, fields: Partial<Slide>, side: string][] = [
    ['a picture', { sourceBackground: '#ffffff', backgroundImage: picture('white') }, '#000000'],
    ['a picture over a colour', { sourceBackground: '#0000ff', backgroundImage: picture('white') }, '#0000ff'],
    ['a picture drawn over the page', { elements: [{ ...cover, kind: 'image', blob: picture('white') }] }, '#000000'],
    ['a white page', { elements: [{ ...cover, kind: 'shape', fill: '#ffffff' }] }, '#ffffff'],
    ['a faint picture', { elements: [{ ...cover, kind: 'image', blob: picture('white'), opacity: 0.2 }] }, '#ffffff'],
  ]
  for (const [name, fields, side] of cases) {
    const at: [number, number][] = [
      [20, 450],
      [1580, 450],
      [800, 450],
    ]
    const { pixels } = await slides.draw({ slide: page({ title: '', body: '', ...narrow, ...fields }), at })
    expect(pixels, name).toEqual([side, side, '#ffffff'])
  }
})

test('tells the editor where a title, a body or a picture could be added', async () => {
  const slots = async (fields: Partial<Slide>) => {
    const { page: drawn } = await slides.draw({ slide: page({ title: '', body: '', ...fields }), editSlots: true })
    return drawn.placeholderRegions!.map(({ field, x, y }) => [field, x, y])
  }
  const overlay = { kind: 'image', x: 900, y: 0, width: 100, height: 100 } as const
  // The body's slot starts 24 below the title's: 320 + 104 + 24 = 448.
  expect(await slots({})).toEqual([
    ['title', 120, 320],
    ['body', 120, 448],
  ])
  expect(await slots({ aspectRatio: '4:3', layout: 'columns' })).toEqual([
    ['title', 110, 340],
    ['body', 870, 340],
  ])
  // A title alone on its page is 143 high and centred at (900 - 143) / 2 = 378.5. The slot for a
  // body follows 24 below it.
  expect(await slots({ title: '光' })).toEqual([['body', 120, 378.5 + 143 + 24]])
  // The speaker's line, 60 high, stays centred at 420. The slots are placed around it, 24 away on
  // either side.
  expect(await slots({ speaker: '陈牧师' })).toEqual([
    ['title', 120, 420 - 24 - 104],
    ['body', 120, 420 + 60 + 24],
  ])
  expect(await slots({ layout: 'feature' })).toEqual([
    ['title', 110, 320],
    ['body', 110, 448],
    ['image', 810, 90],
  ])
  // With title and body filled, only the slot for a picture can be left.
  const feature = { layout: 'feature', title: '光', body: '晨' } as const
  expect(await slots({ ...feature, backgroundImage: picture('white') })).toEqual([])
  // An overlay picture that lies on the picture's place fills it, as does one over the whole page.
  // The one at x 100 ends at 200, short of the slot at 810, so the slot stays.
  expect(await slots({ ...feature, overlays: [overlay] })).toEqual([])
  expect(await slots({ ...feature, overlays: [{ ...overlay, x: 0, width: 1600, height: 900 }] })).toEqual([])
  expect(await slots({ ...feature, overlays: [{ ...overlay, x: 100 }] })).toEqual([['image', 810, 90]])
  // On a page without title and body, an overlay is content enough: no slots are offered for
  // either.
  expect(await slots({ overlays: [overlay] })).toEqual([])
  expect(await slots({ sourceMode: 'elements' })).toEqual([])
})

test('draws the same on the page of a Chinese interface as on the screens', async () => {
  const [card, screen] = await slides.page.evaluate(
    async json => {
      const { part, readRecord } = window as unknown as SlidesPage
      const slide: Slide = await readRecord(JSON.parse(json))
      const place = document.createElement('div')
      // A canvas inside the document can take the language of the elements around it when fonts
      // are chosen, which a detached canvas can't. Without a guard, the same title could look
      // different on a card and on the screen.
      place.lang = 'zh-CN'
      document.body.append(place)
      const canvases = [place.appendChild(document.createElement('canvas')), document.createElement('canvas')]
      for (const canvas of canvases) await part.drawAuthoredSlide(canvas, slide, 0.5)
      place.remove()
      return canvases.map(canvas => canvas.toDataURL())
    },
    JSON.stringify(page({ title: 'Come, you thankful people' })),
  )
  // Comparing to a boolean keeps two long data URLs out of the message of a failed test.
  expect(card === screen).toBe(true)
})

test('leaves the canvas as it was when the page picture cannot be read, and lets the last page asked for stand', async () => {
  const result = await slides.page.evaluate(
    async json => {
      const { part, readRecord, readPixels } = window as unknown as SlidesPage
      const [broken, first, second]: Slide[] = await readRecord(JSON.parse(json))
      const canvas: import('../slide-objects.ts').SlideCanvas = document.createElement('canvas')
      // This draw leaves a known state: 800 pixels wide and red in the middle. The broken page is
      // then asked for at scale 1, so a canvas resized too early would show as 1600.
      await part.drawAuthoredSlide(canvas, first!, 0.5)
      const failure = await part.drawAuthoredSlide(canvas, broken!, 1).then(
        () => 'drawn',
        () => 'failed',
      )
      const kept = [canvas.width, canvas.editableRegions!.length, ...readPixels(canvas, [[400, 225]])]
      // Both draws are started without waiting for the first. They must queue up, also after the
      // failed one, so that the second page decides the width, picture and theme.
      await Promise.all([part.drawAuthoredSlide(canvas, first!, 1), part.drawAuthoredSlide(canvas, second!, 0.5)])
      // A canvas gives the same context each time, so this shows what the draws left behind on it.
      const context: import('../slide-objects.ts').DrawingContext = canvas.getContext('2d')!
      const state = [context.getTransform().isIdentity, context.globalAlpha, context.slideLinkRegions]
      return {
        failure,
        kept,
        last: [
          canvas.width,
          ...readPixels(canvas, [
            [400, 225],
            [20, 20],
          ]),
        ],
        state,
      }
    },
    JSON.stringify([
      page({ image: picture('broken') }),
      page({ title: '', body: '', image: picture('red') }),
      page({ title: '', body: '', image: picture('blue'), theme: 'night' }),
    ]),
  )
  expect(result).toEqual({
    failure: 'failed',
    kept: [800, 0, '#ff0000'],
    last: [800, '#0000ff', '#151d36'],
    state: [true, 1, undefined],
  })
})

test('puts the context back after a failure', async () => {
  const overlay = { kind: 'image', x: 100, y: 100, width: 200, height: 200, blob: picture('red') } as const
  const left = await slides.page.evaluate(
    async json => {
      const { part, readRecord } = window as unknown as SlidesPage
      const slide: Slide = await readRecord(JSON.parse(json))
      const canvas = document.createElement('canvas')
      // Gives a bitmap that is already closed, which can't be drawn. The failure thus comes in the
      // middle of painting, after the context has been scaled and given its fields, and not while
      // the page's pictures are read.
      const bitmap = async (file: Blob) => {
        const released = await createImageBitmap(file)
        released.close()
        return released
      }
      const failure = await part.drawAuthoredSlide(canvas, slide, 0.5, { bitmap }).then(
        () => 'drawn',
        () => 'failed',
      )
      const context: import('../slide-objects.ts').DrawingContext = canvas.getContext('2d')!
      return [failure, context.getTransform().isIdentity, context.animationBitmap]
    },
    JSON.stringify(page({ overlays: [overlay] })),
  )
  expect(left).toEqual(['failed', true, undefined])
})

test('morphs the one object that both pages name, and nothing else', async () => {
  const moved = { name: '!!box', kind: 'shape', x: 0, y: 0, width: 100, height: 100, fill: '#ff0000' } as const
  // `fields` come last, so a case can change the aspect ratio of an imported page.
  const imported = (elements: Slide['elements'], fields: Partial<Slide> = {}) =>
    page({ title: '', body: '', sourceMode: 'elements', elements, ...fields })
  const before = imported([moved])
  const after = imported([
    { ...moved, x: 1500, y: 800 },
    { kind: 'shape', x: 0, y: 0, width: 50, height: 50, fill: '#0000ff' },
  ])
  const morph = (pages: [Slide, Slide]) =>
    slides.page.evaluate(async json => {
      const { part, readPixels } = window as unknown as SlidesPage
      const [before, after]: Slide[] = JSON.parse(json)
      const canvas = document.createElement('canvas')
      // The canvas has to hold the later page before the morph is prepared from it.
      await part.drawAuthoredSlide(canvas, after!)
      const paint = await part.prepareSlideMorph(before!, after!, canvas, 1)
      const buffer = document.createElement('canvas')
      const frames: string[][] = []
      for (const elapsed of [0, 500, 1000]) {
        // A refused morph gives no painter, so `frames` stays empty. The refusals below rely on
        // that.
        await paint?.(buffer, elapsed, 1000)
        if (paint)
          frames.push(
            readPixels(buffer, [
              [10, 10],
              [800, 450],
              [1550, 850],
            ]),
          )
      }
      return frames
    }, JSON.stringify(pages))

  const [red, white, blue] = ['#ff0000', '#ffffff', '#0000ff']
  // Halfway, the box has moved to x 750, y 400 and covers the middle point. The blue shape has no
  // partner and fades in over white, which gives about half of each colour. At the end it is fully
  // blue and the box stands in its new place.
  expect(await morph([before, after])).toEqual([
    [red, white, white],
    [expect.stringMatching(/^#[78].[78].ff$/), red, white],
    [blue, white, red],
  ])
  // A name that stands twice on either page is ambiguous. A different fill, a different aspect
  // ratio and an overlay on a page that isn't imported are refused as well.
  const refused: [Slide, Slide][] = [
    [imported([moved, moved]), after],
    [before, imported([moved, moved])],
    [before, imported([{ ...moved, fill: '#00ff00' }])],
    [before, imported([moved], { aspectRatio: '4:3' })],
    [before, { ...after, sourceMode: undefined, overlays: [moved] }],
  ]
  for (const pages of refused) expect(await morph(pages)).toEqual([])
  // The name is taken together with the kind: an image of the same name doesn't make the shape
  // ambiguous, and all three frames are painted.
  expect(await morph([imported([moved, { ...moved, kind: 'image' }]), after])).toHaveLength(3)
})

test('starts a morph as the earlier page ends', async () => {
  const verse = {
    name: '!!verse',
    kind: 'text',
    ...{ x: 100, y: 100, width: 200, height: 300 },
    text: '光',
    paragraphs: [{ runs: [{ text: '光', style: { color: '#ff0000' } }] }],
    style: { size: 60 },
    ...{ pptxText: true, pptxVertical: true },
  } satisfies SlideObject
  const imported = (object: SlideObject) => page({ title: '', body: '', sourceMode: 'elements', elements: [object] })
  const before = imported(verse)
  const started = await slides.page.evaluate(
    async json => {
      const { part, texts } = window as unknown as SlidesPage
      const [before, after]: Slide[] = JSON.parse(json)
      const canvas = document.createElement('canvas')
      await part.drawAuthoredSlide(canvas, after!)
      const paint = await part.prepareSlideMorph(before!, after!, canvas, 1)
      // Empties the record in place, so that only the texts of the morph's first frame are
      // returned and not those of the draws before it.
      texts.length = 0
      await paint!(canvas, 0, 1000)
      return texts
    },
    JSON.stringify([before, imported({ ...verse, x: 900, rotation: 90 })]),
  )
  // At time 0 the text must stand exactly as on the earlier page, although the later one moves and
  // turns it. Any difference would show as a jump when the morph starts.
  expect(started).toEqual((await slides.draw({ slide: before })).texts)
})

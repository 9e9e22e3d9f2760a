/*
 * Builds small decks from strings of timing and transition markup, has them read by `readPptx`,
 * and compares the animations, transitions and media that come out. The builders nest: effects go
 * into a sequence, the sequence into the page's timing. They share fixed ids that must agree: 2
 * for a sequence, 7 for the media picture and 11 to 13 for the shapes of the animation tests.
 */
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { expect, test } from 'vitest'
import { makePng, place, readPptx, shape, sharePptxReader } from '../../testing/pptx.ts'

sharePptxReader()

/**
 * A time node in its `par`. Without conditions the whole `stCondLst` is left out, rather than
 * written empty.
 */
const node = (attributes: string, content: string, conditions = '') =>
  `<p:par><p:cTn ${attributes}>${conditions && `<p:stCondLst>${conditions}</p:stCondLst>`}<p:childTnLst>${content}</p:childTnLst></p:cTn></p:par>`
const target = (shapeId: number) => `<p:tgtEl><p:spTgt spid="${shapeId}"><p:txEl/></p:spTgt></p:tgtEl>`
const visibility = (shapeId: number, value: string) =>
  `<p:set><p:cBhvr><p:cTn dur="1"/>${target(shapeId)}<p:attrNameLst><p:attrName>style.visibility</p:attrName></p:attrNameLst></p:cBhvr><p:to><p:strVal val="${value}"/></p:to></p:set>`
const filter = (shapeId: number, name: string, duration: number | string) =>
  `<p:animEffect filter="${name}"><p:cBhvr><p:cTn dur="${duration}"/>${target(shapeId)}</p:cBhvr></p:animEffect>`

type Trigger = 'click' | 'with' | 'after'
/**
 * The defaults make a plain entrance with preset 1. A `delay` left undefined writes no start
 * condition, which is not the same markup as a delay of 0.
 */
interface Effect {
  preset?: number
  phase?: 'entr' | 'exit' | 'emph'
  extra?: string
  delay?: number
}
/**
 * Each effect sets the shape's visibility first, to hidden for an exit and visible otherwise;
 * `extra` adds the motion itself.
 */
const effect = (shapeId: number, trigger: Trigger, { preset = 1, phase = 'entr', extra = '', delay }: Effect = {}) =>
  node(
    `presetID="${preset}" presetClass="${phase}" nodeType="${trigger}Effect"`,
    visibility(shapeId, phase === 'exit' ? 'hidden' : 'visible') + extra,
    delay === undefined ? '' : `<p:cond delay="${delay}"/>`,
  )
const fade = (shapeId: number, trigger: Trigger, duration: number | string = 500) =>
  effect(shapeId, trigger, { preset: 10, extra: filter(shapeId, 'fade', duration) })
/**
 * The id is fixed at 2 because the conditions in the media test name the sequence by it.
 */
const sequence = (content: string, type = 'mainSeq', conditions = '') =>
  node(`id="2" nodeType="${type}"`, content, conditions)
const timing = (content: string) => `<p:timing><p:tnLst>${content}</p:tnLst></p:timing>`

const lost = '部分动画或页面切换未能保留。'

/**
 * Shapes are named after their ids, so a step can be compared as `11` whatever id the importer
 * gives the element. Undefined parts drop out, so the last entry appears only for effects started
 * by a click on another object.
 */
async function readAnimations(content: string) {
  const { slides } = await readPptx({
    slides: [{ shapes: [11, 12, 13].map(id => shape(`${id}`, { id })).join(''), after: timing(content) }],
  })
  const { elements, animations = [], conversionWarnings } = slides[0]!
  const nameOf = (id: string | undefined) => elements.find(element => element.id === id)?.name
  return {
    steps: animations.map(({ target, trigger, phase, effect, direction, duration, delay, triggerObject }) =>
      [nameOf(target), trigger, phase, effect, direction, duration, delay, nameOf(triggerObject)].filter(
        part => part !== undefined,
      ),
    ),
    isWhole: !conversionWarnings.includes(lost),
  }
}

// Besides the order, this fixes two conversions: `wipe(left)` comes out as direction `r`, and a
// duration of 9000 is cut to 5000.
test('effects that play alike are taken over', async () => {
  const wipe = effect(12, 'after', { preset: 22, extra: filter(12, 'wipe(left)', 9000), delay: 300 })
  expect(
    await readAnimations(
      sequence(effect(11, 'click') + fade(13, 'with') + wipe + effect(11, 'click', { phase: 'exit' })),
    ),
  ).toEqual({
    steps: [
      ['11', 'click', 'enter', 'appear', 'l', 0, 0],
      ['13', 'with', 'enter', 'fade', 'l', 500, 0],
      ['12', 'after', 'enter', 'wipe', 'r', 5000, 300],
      ['11', 'click', 'exit', 'appear', 'l', 0, 0],
    ],
    isWhole: true,
  })
  const onClick = (shapeId: number, delay = 0) => `<p:cond evt="onClick" delay="${delay}">${target(shapeId)}</p:cond>`
  const triggered = (conditions: string, content: string) => sequence(content, 'interactiveSeq', conditions)
  // Both sequences start by a click on shape 11, but the second waits 200 after it. That one is
  // dropped and the loss reported.
  expect(
    await readAnimations(
      triggered(onClick(11), effect(12, 'click')) + triggered(onClick(11, 200), effect(13, 'click')),
    ),
  ).toEqual({
    steps: [['12', 'click', 'enter', 'appear', 'l', 0, 0, '11']],
    isWhole: false,
  })
})

test('text that comes and goes line by line does so once, and nothing comes early', async () => {
  // Shape 11 enters three times in a row but is kept once. Shape 12 came with the second of these
  // clicks, so it gets a click of its own instead of showing up with the first. After the exit,
  // shape 11 may enter again.
  const lines = fade(11, 'click') + fade(11, 'click') + fade(12, 'with') + fade(11, 'click')
  const exits = effect(11, 'click', { phase: 'exit' }).repeat(2)
  expect(await readAnimations(sequence(lines + exits + fade(11, 'click')))).toEqual({
    steps: [
      ['11', 'click', 'enter', 'fade', 'l', 500, 0],
      ['12', 'click', 'enter', 'fade', 'l', 500, 0],
      ['11', 'click', 'exit', 'appear', 'l', 0, 0],
      ['11', 'click', 'enter', 'fade', 'l', 500, 0],
    ],
    isWhole: false,
  })
  // An effect that can't be played, and one of a shape that isn't there, leave their clicks to the next.
  const unknown = effect(11, 'click', { preset: 2, extra: '<p:anim/>' })
  // Shape 12 takes over the click of the unknown effect, and shape 13 that of the missing shape
  // 99. A duration of `indefinite` falls back to 450.
  const { steps } = await readAnimations(
    sequence(unknown + fade(12, 'after') + fade(99, 'click') + fade(13, 'with', 'indefinite')),
  )
  expect(steps).toEqual([
    ['12', 'click', 'enter', 'fade', 'l', 500, 0],
    ['13', 'click', 'enter', 'fade', 'l', 450, 0],
  ])
})

test('pages follow each other as in the file, as far as they can', async () => {
  const choice = (first: string, second = '') =>
    `<mc:AlternateContent xmlns:mc="mc"><mc:Choice>${first}</mc:Choice><mc:Fallback>${second}</mc:Fallback></mc:AlternateContent>`
  const plain = (content: string, attributes = '') => `<p:transition ${attributes}>${content}</p:transition>`
  const timed = '本页的定时换页暂未导入，可使用播控翻页。'
  // Speeds become times: fast 350, slow 1800, and 600 when none is given, while an exact duration
  // of 9000 is cut to 5000. A choice that can't be played gives way to its fallback, with a
  // warning, and a kind without a counterpart leaves no transition at all.
  const cases: [markup: string, transition: unknown, warnings: string[]][] = [
    ['', undefined, []],
    [plain('<p:push dir="u"/>', 'spd="fast"'), { type: 'push', direction: 'u', milliseconds: 350 }, []],
    [
      plain('<p:wipe/><p:sndAc/>', 'advTm="5000" advClick="0"'),
      { type: 'wipe', direction: 'l', milliseconds: 600 },
      [timed, lost],
    ],
    [choice(plain('<p:morph option="byObject"/>', 'spd="slow"')), { type: 'morph', milliseconds: 1800 }, []],
    [
      choice(plain('<p:vortex/>'), plain('<p:fade/>', 'xmlns:x="x" x:dur="9000"')),
      { type: 'fade', milliseconds: 5000 },
      [lost],
    ],
    [plain('<p:cover/>'), undefined, [lost]],
  ]
  // Each case gets its own page in one deck, so results and cases line up by position.
  const { slides } = await readPptx({ slides: cases.map(([after]) => ({ after })) })
  expect(slides.map(({ transition, conversionWarnings }) => [transition, conversionWarnings])).toEqual(
    cases.map(([, transition, warnings]) => [transition, warnings]),
  )
  // Only the third case carries `advClick="0"`; the others must leave the field unset, not true.
  expect(slides.map(({ advanceOnClick }) => advanceOnClick)).toEqual([
    undefined,
    undefined,
    false,
    ...Array(3).fill(undefined),
  ])
})

test('music and films start with their page or by a click, and what can’t play keeps its cover', async () => {
  const play = (command = 'playFrom(0.0)') => `<p:cmd cmd="${command}"><p:cBhvr>${target(7)}</p:cBhvr></p:cmd>`
  // The step waits without end unless sequence 2 begins, which is the form in which a first step
  // starts by itself.
  const alone = '<p:cond delay="indefinite"/><p:cond evt="onBegin" delay="0"><p:tn val="2"/></p:cond>'
  // The outer node is the step with its conditions, the inner one the effect with its delay.
  // `showWhenStopped="0"` hides the icon, so music that starts alone should leave no picture.
  const start = (nodeType: string, delay = 0, conditions = alone) =>
    timing(
      sequence(node('', node(`nodeType="${nodeType}"`, play(), `<p:cond delay="${delay}"/>`), conditions)) +
        `<p:audio><p:cMediaNode showWhenStopped="0"><p:cTn/>${target(7)}</p:cMediaNode></p:audio>`,
    )
  const media = (kind: string, id: string) =>
    `<p:pic><p:nvPicPr><p:cNvPr id="7" name="${id}"/><p:nvPr><a:${kind}File r:link="${id}"/></p:nvPr></p:nvPicPr><p:blipFill><a:blip r:embed="png"/></p:blipFill><p:spPr>${place(0, 0, 10, 10)}</p:spPr></p:pic>`
  const targets = {
    png: 'image ../media/a.png',
    music: 'audio ../media/music.mp3',
    film: 'video https://example.org/film.mp4',
  }
  const page = (after: string, shapes = media('audio', 'music')) => ({ shapes, after, targets })
  const music = new Uint8Array(readFileSync(resolve(import.meta.dirname, '../../testing/media/music.mp3')))
  const { slides } = await readPptx({
    slides: [
      page(start('afterEffect')),
      page(start('afterEffect', 500)),
      page(start('clickEffect', 0, '<p:cond delay="indefinite"/>')),
      page('', media('video', 'film') + media('video', 'film')),
    ],
    files: { 'ppt/media/a.png': makePng(4, 4, [9, 9, 9]), 'ppt/media/music.mp3': music },
  })
  // A delay of 500 means the music no longer starts with the page, so its picture stays, yet
  // nothing asks for a click either. The click effect does, and the linked films leave two covers
  // and no media.
  expect(slides.map(({ elements, media }) => [elements.length, media?.type, media?.clickToPlay])).toEqual([
    [0, 'audio', false],
    [1, 'audio', false],
    [1, 'audio', true],
    [2, undefined, undefined],
  ])
  expect(slides[2]!.media).toMatchObject({
    name: 'music',
    blob: { type: 'audio/mpeg', size: music.length },
    posterId: slides[2]!.elements[0]!.id,
  })
  // Two films fail on this page, but the warning appears once.
  expect(slides[3]!.conversionWarnings).toEqual(['本页有外链媒体或暂不支持的音视频格式，仅保留封面。'])
})

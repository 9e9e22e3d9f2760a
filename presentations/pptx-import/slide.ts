// Reads one page: what it inherits, its background, the layers of its shapes, notes, movement and fonts.
import { slideFontName } from '../../common/slide-fonts.ts'
import type { TextFields } from '../../slides/types.ts'
import { readPptxAnimations } from './animations.ts'
import { readBackground } from './background.ts'
import type { DeckSlide } from './deck.ts'
import { makeRoomForPosters } from './media.ts'
import { type PptxPart, pathOfType } from './parts.ts'
import { placeholderOf } from './placeholders.ts'
import { type DeckReading, type ImportedObject, type ImportedSlide, type SlideReading, warn } from './reading.ts'
import { readShapeTree } from './shape-tree.ts'
import { readPptxTransition } from './transition.ts'
import { warnings } from './warnings.ts'
import { allOf, childOf, childrenOf, firstBelow, isSwitchedOff, textAttribute } from './xml.ts'

const themePath = /^ppt\/theme\/theme\d+\.xml$/

/** PowerPoint writes `masterClrMapping` on every ordinary page: only a map of its own outdoes the layout's. */
function findColorMap(slide: PptxPart, layout: PptxPart | undefined, master: PptxPart | undefined) {
  const overrides = [slide, layout].map(part => childOf(part?.root, 'clrMapOvr', 'overrideClrMapping'))
  return overrides.find(Boolean) ?? childOf(master?.root, 'clrMap')
}

async function startReading(deck: DeckReading, path: string, position: number): Promise<SlideReading> {
  const { parts, pause } = deck
  // Each part may be long, and its markup is read in one go.
  const slide = parts.requirePart(path)
  await pause()
  const layout = parts.openPart(pathOfType(slide.relationships, 'slideLayout'))
  await pause()
  const master = parts.openPart(pathOfType(layout?.relationships, 'slideMaster'))
  await pause()
  const theme = parts.openPart(
    pathOfType(master?.relationships, 'theme') ?? parts.names.find(name => themePath.test(name)),
  )
  return {
    deck,
    slide,
    layout,
    master,
    theme,
    colorScheme: firstBelow(theme?.root, 'clrScheme'),
    fontScheme: firstBelow(theme?.root, 'fontScheme'),
    formatScheme: firstBelow(theme?.root, 'fmtScheme'),
    colorMap: findColorMap(slide, layout, master),
    slideNumber: `${position + deck.firstSlideNumber}`,
    background: { color: '#ffffff', isPlain: true, isLight: true },
    warnings: new Set(),
    isInTemplate: false,
    needsOriginal: false,
    showsOriginal: false,
    preferOriginalForEffects: false,
    hasWordArt: false,
    media: [],
    objectIds: new Map(),
    usedFonts: new Set(),
    defaultSizeTexts: new Set(),
  }
}

/** From the back to the front: the decoration of master and layout, then the page's own shapes. */
async function readLayers(reading: SlideReading): Promise<ImportedObject[]> {
  const { deck, slide, layout, master } = reading
  const showsDecoration = (part: PptxPart | undefined) => !isSwitchedOff(part?.root, 'showMasterSp')
  const layers = [showsDecoration(slide) && showsDecoration(layout) && master, showsDecoration(slide) && layout, slide]
  const objects: ImportedObject[] = []
  for (const part of layers) {
    const tree = part ? firstBelow(part.root, 'spTree') : undefined
    if (!part || !tree) continue
    const { relationships } = part
    const isTemplate = part !== slide
    reading.isInTemplate = isTemplate
    const layer = { relationships, matrix: deck.matrix, isTemplate, isFlipped: false }
    objects.push(...(await readShapeTree(reading, tree, layer)))
    // Old decks have films and Flash in there.
    if (childOf(part.root, 'cSld', 'controls')?.firstElementChild) warn(reading, warnings.object)
  }
  return objects
}

const paragraphText = (paragraph: Element) =>
  [...paragraph.children]
    .map(child => (child.localName === 'br' ? '\n' : (childOf(child, 't')?.textContent ?? '')))
    .join('')

function readNotes({ deck, slide }: SlideReading): string {
  const path = pathOfType(slide.relationships, 'notesSlide')
  const notes = path === undefined ? undefined : deck.parts.readPptxPart(path)?.documentElement
  return allOf(notes, 'presentation', 'sp')
    .filter(shape => textAttribute(placeholderOf(shape), 'type') === 'body')
    .map(shape => childrenOf(childOf(shape, 'txBody'), 'p').map(paragraphText).join('\n'))
    .join('\n')
    .trim()
}

/** What the page's own words are set in; fonts of the catalog are there on every computer. */
function readFontNames(objects: readonly ImportedObject[]): string[] {
  const texts = objects.flatMap((object): TextFields[] => object.tableData?.cells.flat() ?? [object])
  const fonts = texts
    .flatMap(({ paragraphs = [] }) => paragraphs.flatMap(({ runs }) => runs))
    .filter(({ text }) => text.trim() !== '')
    .map(({ style }) => style?.font)
    .filter(font => font !== undefined && /^(?:family|embedded):/.test(font))
  return [...new Set(fonts.map(font => slideFontName(font!)))]
}

function readMovement(reading: SlideReading, objects: readonly ImportedObject[]) {
  const { root } = reading.slide
  const { transition, isPartial: lostTransition } = readPptxTransition(root)
  const known = new Set(objects.map(({ id }) => id))
  const targets = new Map([...reading.objectIds].filter(([, id]) => known.has(id)))
  const { animations, isPartial: lostAnimations } = readPptxAnimations(childOf(root, 'timing'), targets)
  const advance = childOf(root, 'transition') ?? firstBelow(childOf(root, 'AlternateContent'), 'transition')
  if (advance?.hasAttribute('advTm')) warn(reading, warnings.timedAdvance)
  if (lostTransition || lostAnimations) warn(reading, warnings.movement)
  return { transition, animations, lostAnimations, waitsForTime: isSwitchedOff(advance, 'advClick') }
}

export async function readPptxSlide(deck: DeckReading, entry: DeckSlide, position: number): Promise<ImportedSlide> {
  const reading = await startReading(deck, entry.path, position)
  const { root } = reading.slide
  const background = await readBackground(reading)
  const elements = await readLayers(reading)
  makeRoomForPosters(reading, elements)
  const { transition, animations, lostAnimations, waitsForTime } = readMovement(reading, elements)
  const [media, ...additionalMedia] = reading.media
  const embeddedFonts = [...reading.usedFonts].flatMap(({ faces }) => faces)
  return {
    title: '',
    body: '',
    theme: 'light',
    layout: 'center',
    elements,
    overlays: [],
    sourceMode: 'elements',
    aspectRatio: deck.aspectRatio,
    ...(waitsForTime && { advanceOnClick: false }),
    ...(entry.groupId && { groupId: entry.groupId }),
    ...(isSwitchedOff(root, 'show') && { hiddenInShow: true }),
    flowPageId: entry.flowPageId,
    ...background,
    sourceViewport: { ...deck.viewport },
    notes: readNotes(reading),
    ...(media && { media }),
    ...(additionalMedia.length > 0 && { additionalMedia }),
    ...(transition && { transition }),
    ...(animations.length > 0 && { animations }),
    ...(reading.needsOriginal && { needsOriginal: true }),
    ...(reading.showsOriginal && { showsOriginal: true }),
    ...(reading.preferOriginalForEffects && !lostAnimations && { preferOriginalForEffects: true }),
    ...(reading.hasWordArt && { hasWordArt: true }),
    ...(embeddedFonts.length > 0 && { embeddedFonts }),
    sourcePage: position + 1,
    sourceFonts: readFontNames(elements),
    conversionWarnings: [...reading.warnings],
  }
}

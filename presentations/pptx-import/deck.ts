// Reads what a presentation says of itself: page size, the list of its pages, their groups and shows, its fonts.
import type { EmbeddedFont } from '../../common/embedded-font.ts'
import { t } from '../../common/i18n.ts'
import { cutText, sha256Hex } from '../../common/ui-actions.ts'
import { importedSlideAspectRatio, pageLimit, slidePageSize } from '../../slides/slide-geometry.ts'
import type { CustomShow, SlideGroup } from '../../slides/types.ts'
import { readEmbeddedFont } from './embedded-fonts.ts'
import { giveWay, openPptxParts, type PptxPart, type PptxParts, pathOfType, relationshipOf } from './parts.ts'
import { createPictureDrawer } from './picture-drawer.ts'
import type { DeckFont, DeckReading } from './reading.ts'
import { childOf, childrenOf, firstBelow, numberAttribute, textAttribute } from './xml.ts'

const presentationPath = 'ppt/presentation.xml'
/**
 * Stands in for a missing width or height of the page, in EMU: at 914,400 to the inch this is
 * 13.33 by 7.5 inches, a 16:9 page.
 */
const defaultSize = { width: 12_192_000, height: 6_858_000 }
const sectionLimit = 500
const groupNameLength = 50
const showLimit = 100
const showNameLength = 80
const fontLimit = 100
const fontNameLength = 160
/** Longer work in one go would block the main thread, and with it keys and pushes. */
const stretchMs = 40

/**
 * The names are those of the child elements of an `embeddedFont` entry, so `readFonts` can look
 * each face up by them.
 */
const faces: readonly Readonly<{ name: string } & Pick<EmbeddedFont, 'weight' | 'style'>>[] = [
  { name: 'regular', weight: '400', style: 'normal' },
  { name: 'bold', weight: '700', style: 'normal' },
  { name: 'italic', weight: '400', style: 'italic' },
  { name: 'boldItalic', weight: '700', style: 'italic' },
]

/**
 * `path` is the slide's part within the package. `flowPageId` is made anew at each import, and
 * custom shows refer to the page by it. `groupId` stays undefined for a page that no named section
 * claims.
 */
export interface DeckSlide {
  path: string
  flowPageId: string
  groupId?: string
}

export interface Deck {
  reading: DeckReading
  slides: DeckSlide[]
  groups: SlideGroup[]
  customShows: CustomShow[]
  /** Of a page, in EMU. */
  width: number
  height: number
}

/** The same for every file with the same content. */
const fontPrefix = async (bytes: Uint8Array<ArrayBuffer>): Promise<string> =>
  `embedded:${(await sha256Hex(bytes)).slice(0, 24)}:`

/**
 * Collects the fonts by their lower-case names, since `pptxFontValue` looks them up in lower case.
 * The id keeps the spelling of the file behind a prefix taken from its content, so fonts of the
 * same name from two different files stay apart.
 */
async function readFonts(
  { root, relationships }: PptxPart,
  parts: PptxParts,
  bytes: Uint8Array<ArrayBuffer>,
): Promise<Map<string, DeckFont>> {
  const fonts = new Map<string, DeckFont>()
  const entries = childrenOf(childOf(root, 'embeddedFontLst'), 'embeddedFont').slice(0, fontLimit)
  // Leaving here spares a file without fonts the hash over all its bytes.
  if (entries.length === 0) return fonts
  const prefix = await fontPrefix(bytes)
  for (const entry of entries) {
    const name = textAttribute(childOf(entry, 'font'), 'typeface')?.trim() ?? ''
    const key = name.toLowerCase()
    // Only a font with at least one usable face takes its key, so an entry whose faces all fail
    // doesn't block a later one of the same name.
    if (!name || name.length > fontNameLength || /[\r\n]/.test(name) || fonts.has(key)) continue
    const font: DeckFont = { id: prefix + name, faces: [] }
    for (const { name: faceName, weight, style } of faces) {
      const relationship = relationshipOf(relationships, childOf(entry, faceName), 'id')
      // `readEmbeddedFont` gives nothing for data that is damaged, packed or not allowed to
      // travel. Such a face is passed over, and the others still count.
      const data = relationship?.type === 'font' && relationship.path ? parts.readBytes(relationship.path) : undefined
      const blob = data && readEmbeddedFont(data)
      if (blob) font.faces.push({ font: font.id, weight, style, blob })
    }
    // A font without faces must stay out: `pptxFontValue` would otherwise hand out an id with no
    // font data behind it, where it now falls back to the catalog or the family name.
    if (font.faces.length > 0) fonts.set(key, font)
  }
  return fonts
}

/**
 * Makes ids comparable however they are written: ` {ab-12} ` and `AB-12` both become `AB-12`.
 * Look-ups in `tableStyles` have to go through this too, as its keys do.
 */
export const tableStyleKey = (id: string): string => id.trim().replace(/[{}]/g, '').toUpperCase()

function readTableStyles({ relationships }: PptxPart, parts: PptxParts): Map<string, Element> {
  const path = pathOfType(relationships, 'tableStyles') ?? 'ppt/tableStyles.xml'
  const styles = childrenOf(parts.readPptxPart(path)?.documentElement, 'tblStyle')
  // Of two styles with the same key the later one stays, since a `Map` overwrites.
  return new Map(styles.map(style => [tableStyleKey(textAttribute(style, 'styleId') ?? ''), style]))
}

/** Sections become groups; of two that claim a page, the first has it. */
function readSections(root: Element): { groups: SlideGroup[]; groupsBySlide: Map<string, string> } {
  const groups: SlideGroup[] = []
  const groupsBySlide = new Map<string, string>()
  for (const section of childrenOf(firstBelow(root, 'sectionLst'), 'section').slice(0, sectionLimit)) {
    const name = cutText((textAttribute(section, 'name') ?? '').trim(), groupNameLength)
    // A section without a name claims no pages, so a later section may still have them.
    if (!name) continue
    const id = crypto.randomUUID()
    groups.push({ id, name })
    for (const entry of childrenOf(childOf(section, 'sldIdLst'), 'sldId')) {
      const slideId = textAttribute(entry, 'id')
      if (slideId !== undefined && !groupsBySlide.has(slideId)) groupsBySlide.set(slideId, id)
    }
  }
  return { groups, groupsBySlide }
}

/**
 * Shows name their pages by relationship, so each is followed to a part's path and from there to
 * the new page id. Pages outside the slide list drop out, and a show that loses its name or all
 * its pages this way goes too. A page listed twice in a show stays twice.
 */
function readCustomShows({ root, relationships }: PptxPart, flowPageIds: ReadonlyMap<string, string>): CustomShow[] {
  return childrenOf(childOf(root, 'custShowLst'), 'custShow')
    .slice(0, showLimit)
    .map(show => ({
      id: crypto.randomUUID(),
      name: cutText((textAttribute(show, 'name') ?? '').trim(), showNameLength),
      pageIds: childrenOf(childOf(show, 'sldLst'), 'sld')
        .slice(0, pageLimit)
        .map(page => flowPageIds.get(relationshipOf(relationships, page, 'id')?.path ?? ''))
        .filter(id => id !== undefined),
    }))
    .filter(({ name, pageIds }) => name !== '' && pageIds.length > 0)
}

/** Yields the main thread when the work has held it for too long. */
function createPauses(): () => Promise<void> {
  // The clock runs from the making of the function, not from its first call, and is shared by all
  // who call it. It starts again only after a real wait, so many short steps add up until they
  // reach the limit.
  let start = performance.now()
  return async () => {
    if (performance.now() - start < stretchMs) return
    await giveWay()
    start = performance.now()
  }
}

/**
 * The order of the entries is the order of the pages. Sections refer to a page by the entry's
 * `id`, while its part is found through the relationship, so both are read here.
 */
function readSlideList({ root, relationships }: PptxPart, groupsBySlide: ReadonlyMap<string, string>): DeckSlide[] {
  const entries = childrenOf(childOf(root, 'sldIdLst'), 'sldId')
  const slides = entries.map(entry => ({
    path: relationshipOf(relationships, entry, 'id')?.path ?? '',
    flowPageId: crypto.randomUUID(),
    groupId: groupsBySlide.get(textAttribute(entry, 'id') ?? ''),
  }))
  // One page without a part fails the whole import, because leaving it out silently would shift
  // the pages after it.
  if (slides.length < 1 || slides.length > pageLimit || slides.some(({ path }) => !path)) {
    throw new Error(t('PPTX 页数无效或超过 500 页。'))
  }
  return slides
}

/**
 * The steps build on each other: sections come before the slide list, which takes its group ids
 * from them, and the slide list before the custom shows, which need the new page ids.
 */
export async function openDeck(bytes: Uint8Array<ArrayBuffer>): Promise<Deck> {
  const parts = await openPptxParts(bytes)
  const presentation = parts.requirePart(presentationPath)
  const { root } = presentation
  const embeddedFonts = await readFonts(presentation, parts, bytes)

  const size = firstBelow(root, 'sldSz')
  const width = numberAttribute(size, 'cx', defaultSize.width)
  const height = numberAttribute(size, 'cy', defaultSize.height)
  // Written as a negation so that `NaN` is refused along with zero and negative sizes.
  if (!(width > 0 && height > 0)) throw new Error(t('PPTX 页面尺寸无效。'))
  const aspectRatio = importedSlideAspectRatio(width, height)
  const page = slidePageSize({ aspectRatio })
  // The smaller ratio lets the whole page fit, and the viewport centres it. On a page of 960 by
  // 540, a file of 9,144,000 by 6,858,000 EMU is bound by its height: it becomes 720 wide, with
  // 120 free on either side.
  const scale = Math.min(page.width / width, page.height / height)
  const viewport = {
    x: (page.width - width * scale) / 2,
    y: (page.height - height * scale) / 2,
    width: width * scale,
    height: height * scale,
  }

  const tableStyles = readTableStyles(presentation, parts)
  const { groups, groupsBySlide } = readSections(root)
  const slides = readSlideList(presentation, groupsBySlide)
  const flowPageIds = new Map(slides.map(({ path, flowPageId }) => [path, flowPageId]))
  // `pictures`, `drawer` and `pause` are made once here and belong to the whole deck, so its
  // slides share them. Groups are filtered last, since only the finished slide list shows which of
  // them have a page.
  return {
    reading: {
      parts,
      aspectRatio,
      scale,
      matrix: new DOMMatrix([scale, 0, 0, scale, viewport.x, viewport.y]),
      viewport,
      firstSlideNumber: numberAttribute(root, 'firstSlideNum', 1),
      defaultTextStyle: firstBelow(root, 'defaultTextStyle'),
      flowPageIds,
      embeddedFonts,
      tableStyles,
      pictures: new Map(),
      drawer: createPictureDrawer(),
      pause: createPauses(),
    },
    slides,
    groups: groups.filter(({ id }) => slides.some(({ groupId }) => groupId === id)),
    customShows: readCustomShows(presentation, flowPageIds),
    width,
    height,
  }
}

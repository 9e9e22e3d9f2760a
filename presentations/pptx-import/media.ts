// Music and films behind a picture, and what starts them.
import type { SlideMediaItem } from '../../slides/types.ts'
import { extensionOf, mediaTypes, type Relationships, relationshipOf } from './parts.ts'
import type { PptxPlacement } from './placement.ts'
import { type ImportedObject, type SlideReading, warn } from './reading.ts'
import { warnings } from './warnings.ts'
import { allOf, childOf, childrenOf, firstBelow, isSwitchedOff, numberAttribute, textAttribute } from './xml.ts'

/**
 * What the caller already knows of the picture. The `id` is kept as `posterId`, by which
 * `makeRoomForPosters` finds the picture again among the page's objects.
 */
export interface MediaPicture {
  id: string
  name: string
  placement: PptxPlacement
  poster?: Blob
}

/** Whether the page can play it; a type is told by the file's ending alone. */
const isPlayable = (type: SlideMediaItem['type'], mediaType: string) =>
  document.createElement(type).canPlayType(mediaType) !== ''

/**
 * Tries the embedded file before the linked one and takes the first that has a known ending, can
 * be played and isn't empty. Without one the result is undefined, and `readSlideMedia` warns.
 */
function readMediaFile(
  { deck }: SlideReading,
  picture: Element,
  relationships: Relationships,
): Pick<SlideMediaItem, 'type' | 'blob'> | undefined {
  const video = firstBelow(picture, 'videoFile')
  const audio = firstBelow(picture, 'audioFile')
  const candidates = [
    relationshipOf(relationships, firstBelow(picture, 'media'), 'embed'),
    relationshipOf(relationships, video ?? audio, 'link'),
  ]
  for (const path of candidates.map(candidate => candidate?.path)) {
    const mediaType = path === undefined ? undefined : mediaTypes.get(extensionOf(path))
    if (!mediaType) continue
    const kind = mediaType.startsWith('audio/') ? 'audio' : 'video'
    // The element's name beats the file's ending: an MP4 under `audioFile` is taken as audio. The
    // ending decides only when there is just a `media` element.
    const type = (audio && 'audio') ?? (video && 'video') ?? kind
    const bytes = isPlayable(type, mediaType) && deck.parts.readBytes(path!)
    if (bytes && bytes.length > 0) return { type, blob: new Blob([bytes], { type: mediaType }) }
  }
  return undefined
}

const nodeType = (node: Element) => node.getAttribute('nodeType') ?? ''
const waitsForClick = (node: Element) => ['clickEffect', 'interactiveSeq'].includes(nodeType(node))
const targetOf = (element: Element) => firstBelow(element, 'spTgt')?.getAttribute('spid')

/** The time nodes around an element, the innermost first. */
function timeNodesAround(element: Element): Element[] {
  const nodes: Element[] = []
  for (let parent = element.parentElement; parent; parent = parent.parentElement) {
    if (parent.localName === 'cTn') nodes.push(parent)
  }
  return nodes
}

const startConditions = (node: Element | undefined) => childrenOf(childOf(node, 'stCondLst'), 'cond')

/** Whether a page's first step begins by itself, and plays the command without a wait. */
function startsWithPage(timing: Element | undefined, command: Element): boolean {
  // Takes `play`, `play()`, `playFrom(0)` and `playFrom(0.0)`. `playFrom(5)` is refused, as it
  // doesn't start at the beginning.
  if (!/^play(?:\(\)|From\(0(?:\.0*)?\))?$/.test(command.getAttribute('cmd') ?? '')) return false
  const sequence = allOf(timing, 'presentation', 'cTn').find(node => nodeType(node) === 'mainSeq')
  const firstStep = childOf(childOf(sequence, 'childTnLst')?.firstElementChild ?? undefined, 'cTn')
  const nodes = timeNodesAround(command)
  // The nodes run from the innermost outwards, so `depth` counts those between the command and the
  // first step. It is -1 when the command belongs to a later step or another sequence.
  const depth = firstStep ? nodes.indexOf(firstStep) : -1
  if (depth < 0) return false
  // The step must be tied to the beginning of the main sequence itself, so the condition has to
  // name that sequence's id.
  const beginsWithSequence = startConditions(firstStep).some(
    condition =>
      condition.getAttribute('evt') === 'onBegin' &&
      numberAttribute(condition, 'delay') === 0 &&
      textAttribute(childOf(condition, 'tn'), 'val') === textAttribute(sequence, 'id'),
  )
  // A missing delay counts as none. `indefinite` becomes NaN, which differs from 0 and so counts
  // as a wait.
  const isDelayed = (condition: Element) =>
    condition.hasAttribute('evt') || Number(condition.getAttribute('delay') ?? 0) !== 0
  // The first step is left out of the slice: its own conditions were judged above, and an
  // `indefinite` one beside `onBegin` would otherwise count as a wait.
  return (
    beginsWithSequence &&
    !nodes.slice(0, depth).some(node => waitsForClick(node) || startConditions(node).some(isDelayed))
  )
}

interface MediaStart {
  startsAlone: boolean
  clickToPlay: boolean
  /** Its icon shows only while it plays. */
  isHidden: boolean
}

/**
 * The picture's `cNvPr` id is what ties it to the page's timing, both to its media node and to the
 * commands that play it.
 */
function readStart({ slide }: SlideReading, picture: Element): MediaStart {
  const timing = childOf(slide.root, 'timing')
  const properties = firstBelow(picture, 'cNvPr')
  const shapeId = textAttribute(properties, 'id')
  const mediaNode = allOf(timing, 'presentation', 'cMediaNode').find(
    node => textAttribute(childOf(node, 'tgtEl', 'spTgt'), 'spid') === shapeId,
  )
  // Wider than the pattern in `startsWithPage`: `playFrom(5)` can still show that a click is asked
  // for, though it never makes the media start alone.
  const commands = allOf(timing, 'presentation', 'cmd').filter(
    command => /^play(?:$|\(|From\()/.test(command.getAttribute('cmd') ?? '') && targetOf(command) === shapeId,
  )
  const asksForClick =
    allOf(mediaNode, 'presentation', 'cond').some(condition => condition.getAttribute('evt') === 'onClick') ||
    commands.some(command => timeNodesAround(command).some(waitsForClick)) ||
    textAttribute(childOf(properties, 'hlinkClick'), 'action') === 'ppaction://media'
  const startsAlone = commands.some(command => startsWithPage(timing, command))
  return {
    startsAlone,
    clickToPlay: !startsAlone && asksForClick,
    isHidden: isSwitchedOff(mediaNode, 'showWhenStopped'),
  }
}

/** Whether the picture is the icon of music that stays out of sight. */
export function readSlideMedia(
  reading: SlideReading,
  picture: Element,
  relationships: Relationships,
  { id, name, placement, poster }: MediaPicture,
): boolean {
  if (!['videoFile', 'audioFile', 'media'].some(kind => firstBelow(picture, kind))) return false
  const file = readMediaFile(reading, picture, relationships)
  // The picture stays on the page as a plain cover, hence false.
  if (!file) {
    warn(reading, warnings.media)
    return false
  }
  const { startsAlone, clickToPlay, isHidden } = readStart(reading, picture)
  if (firstBelow(firstBelow(picture, 'media'), 'track')) {
    warn(reading, warnings.subtitles)
  }
  // Added even when the result below is true, so music without a visible icon still plays.
  reading.media.push({ ...file, name, posterId: id, placement, ...(poster && { poster }), clickToPlay })
  return file.type === 'audio' && startsAlone && isHidden
}

/** Room between a title and the poster below it. */
const posterGap = 1
/** A text that begins closer to the poster lies on it. */
const leastRoom = 12

/** A title whose box reaches into a film below it is fitted into the room above, as PowerPoint does. */
export function makeRoomForPosters(reading: SlideReading, objects: readonly ImportedObject[]): void {
  for (const { poster, placement, posterId } of reading.media) {
    if (!poster || !placement || placement.rotation) continue
    const { x, y, width } = placement
    const posterPlace = objects.findIndex(({ id }) => id === posterId)
    // Only objects before the poster in the list are looked at. A poster that isn't there gives
    // -1, which must become 0, or the slice would take all but the last object.
    for (const object of objects.slice(0, Math.max(0, posterPlace))) {
      if (object.kind !== 'text' || object.rotation || object.fill !== 'none') continue
      // With a poster at y 100 and a title of the same width at y 60, 50 high, the room is 40.
      // That is at least 12 and less than 50, so the title becomes 39 high.
      const room = y - object.y
      const overlap = Math.min(x + width, object.x + object.width) - Math.max(x, object.x)
      const isAbove = room >= leastRoom && room < object.height && overlap >= object.width / 2
      if (!isAbove || !reading.defaultSizeTexts.has(object.id)) continue
      object.height = room - posterGap
      object.pptxFitDefaultSize = true
    }
  }
}

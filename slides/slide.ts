// A slide as it is stored: the fields that stepping and the text displays read, and the check of what
// the library answers.

export interface SlideParagraph {
  runs: { text: string }[]
}

export interface SlideObject {
  id: string
  kind: string
  hidden?: boolean
  text?: string
  paragraphs?: SlideParagraph[]
}

export interface SlideAnimation {
  id: string
  /** An object's id, or one of `base:title`, `base:body` and `base:image`. */
  target: string
  phase: 'enter' | 'emphasis' | 'exit'
  effect: string
  trigger: 'click' | 'with' | 'after'
  direction: 'r' | 'l' | 'u' | 'd'
  /** Milliseconds. */
  duration: number
  /** Milliseconds. */
  delay: number
  /** The object whose click plays this entry. */
  triggerObject?: string
}

export interface Slide {
  title: string
  body: string
  /** Speaker notes. */
  notes?: string
  /** The body appears line by line. */
  reveal?: boolean
  /** Only on imported pages. */
  sourceMode?: 'elements' | 'original'
  image?: unknown
  media?: unknown
  elements?: SlideObject[]
  overlays?: SlideObject[]
  bodyRuns?: { text: string }[]
  animations?: SlideAnimation[]
}

/** The copy of a slide that shows it at one step; it is never stored. */
export interface SteppedSlide extends Slide {
  animationStep?: number
  activeAnimationTriggers?: readonly string[]
  visibleBody?: string
  visibleBodyRuns?: { text: string }[]
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

function readObjects(value: unknown): SlideObject[] | undefined {
  return Array.isArray(value) ? value.filter(isRecord).map(object => object as unknown as SlideObject) : undefined
}

/** A stored page, or nothing when there is none. */
export function readSlide(value: unknown): Slide | undefined {
  if (!isRecord(value)) return undefined
  const { title, body, notes, elements, overlays, animations } = value
  return {
    ...value,
    title: typeof title === 'string' ? title : '',
    body: typeof body === 'string' ? body : '',
    notes: typeof notes === 'string' ? notes : undefined,
    elements: readObjects(elements),
    overlays: readObjects(overlays),
    animations: Array.isArray(animations) ? animations : undefined,
  }
}

// The hand-off between two screens of a song. One screen forward, the cue of the next lines grows into
// these lines; otherwise both texts slide.
import { reducedMotion } from '../common/ui-actions.ts'
import { drawnScale, type ScrollView } from './scroll-view.ts'

/**
 * The fill holds the end values after an animation is over, so no text jumps back before finish
 * cancels the whole set.
 */
const timing: KeyframeAnimationOptions = { duration: 390, easing: 'cubic-bezier(.28, .65, .34, 1)', fill: 'both' }
const cueOpacity = 0.72
const slidingOpacity = 0.15

const middle = (box: DOMRect): number => box.top + box.height / 2
const fontSize = (line: HTMLElement): number => Number.parseFloat(getComputedStyle(line).fontSize)
const findAll = (root: HTMLElement, selector: string): HTMLElement[] => [
  ...root.querySelectorAll<HTMLElement>(selector),
]

/** Whether the eye can follow the previous cue into the first lines of the new screen. */
function cueBecomesLines(
  previous: ScrollView,
  next: ScrollView,
  cueLines: HTMLElement[],
  lines: HTMLElement[],
): boolean {
  const [firstCue] = cueLines
  const [firstLine] = lines
  // Without a drawn cue or a first line there is nothing to pair, and the boxes below could not be
  // measured.
  if (next.sectionIndex !== (previous.sectionIndex ?? 0) + 1 || !firstCue || !firstLine) return false
  const cueBox = firstCue.getBoundingClientRect()
  const lineBox = firstLine.getBoundingClientRect()
  const previousBox = previous.viewport.getBoundingClientRect()
  // The cue must lie inside its viewport, give or take a pixel for rounding, and below the line it
  // turns into. A single differing text, or more cue lines than new lines, rules the growth out.
  return (
    cueBox.top >= previousBox.top - 1 &&
    cueBox.bottom <= previousBox.bottom + 1 &&
    lineBox.top >= next.viewport.getBoundingClientRect().top - 1 &&
    middle(cueBox) > middle(lineBox) &&
    cueLines.every((cue, index) => cue.textContent === lines[index]?.textContent)
  )
}

export function animateHymnSection(
  stage: HTMLElement,
  previous: ScrollView,
  next: ScrollView,
  direction: number,
): void {
  const leaving = previous.viewport.parentElement
  // These checks come before anything is touched, so a return here leaves the new frame standing
  // as drawn.
  if (reducedMotion().matches || !stage.clientHeight || !leaving || !stage.animate) return
  leaving.classList.add('hymn-previous-frame')
  leaving.inert = true
  leaving.setAttribute('aria-hidden', 'true')
  stage.append(leaving)
  // A detached element can't keep a scroll offset, so this follows the append and precedes the
  // measuring of the cue.
  previous.viewport.scrollTop = previous.scrollTop

  const cueLines = previous.nextCue ? findAll(previous.nextCue, '.hymn-next-line') : []
  const lines = findAll(next.track, '.hymn-line')
  const carriesCue = direction === 1 && cueBecomesLines(previous, next, cueLines, lines)
  const scale = drawnScale(stage)
  // Boxes are in drawn pixels, translations in the stage's own. At a scale of 0.5, centres 100 px
  // apart on screen need a translation of 200 px.
  const offsetBetween = (cue: HTMLElement, line: HTMLElement): number =>
    (middle(cue.getBoundingClientRect()) - middle(line.getBoundingClientRect())) / scale
  // A slide on a stage 720 px high covers 108 px, negative when going back. Below 80 px of height
  // the minimum of 12 applies.
  const distance = carriesCue
    ? offsetBetween(cueLines[0]!, lines[0]!)
    : Math.max(12, stage.clientHeight * 0.15) * direction

  // Every position is measured before the first animation moves something.
  const carried = carriesCue
    ? cueLines.map((cue, index) => {
        const line = lines[index]!
        // The track already moves by the distance, so a line adds only what differs from the
        // first. Offsets of 300 and 280 leave 0 and -20.
        return { line, offset: offsetBetween(cue, line) - distance, size: fontSize(cue) / fontSize(line) }
      })
    : []

  const arriving = next.track.animate(
    {
      transform: [`translateY(${distance}px)`, 'none'],
      opacity: [carriesCue ? 1 : slidingOpacity, 1],
    },
    timing,
  )
  const animations = [
    arriving,
    previous.track.animate({ transform: ['none', `translateY(${-distance}px)`], opacity: [1, 0] }, timing),
  ]
  if (carriesCue) {
    // The growing lines start where the cue was, and it would show through them.
    previous.nextCue!.style.visibility = 'hidden'
    for (const { line, offset, size } of carried) {
      line.style.transformOrigin = next.lyricStyle?.align === 'left' ? 'left center' : 'center'
      animations.push(
        line.animate(
          { transform: [`translateY(${offset}px) scale(${size})`, 'none'], opacity: [cueOpacity, 1] },
          timing,
        ),
      )
    }
    // What had no counterpart in the cue fades in, up to its own computed opacity.
    const others = [...lines.slice(carried.length), ...findAll(next.track, '.hymn-stanza-label, .hymn-next-cue')]
    for (const other of others) {
      animations.push(other.animate({ opacity: [0, getComputedStyle(other).opacity] }, timing))
    }
  }

  const motionPreference = reducedMotion()
  const finish = (): void => {
    // Cancelling rejects the finished promise, which calls this again; the cleared field makes
    // that second call do nothing.
    if (next.finishSectionMotion !== finish) return
    next.finishSectionMotion = undefined
    motionPreference.removeEventListener('change', finish)
    for (const animation of animations) animation.cancel()
    leaving.remove()
  }
  next.finishSectionMotion = finish
  motionPreference.addEventListener('change', finish)
  arriving.finished.then(finish, finish)
}

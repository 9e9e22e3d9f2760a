// How one page gives way to the next: animations of the two stacked elements that show them.
import { reducedMotion } from '../../common/ui-actions.ts'
import type { PageTransition } from '../animation-types.ts'
import { shifts, validPageTransition } from './vocabulary.ts'

interface PageMovement {
  outgoing?: Keyframe[]
  incoming?: Keyframe[]
  /** The incoming page moves over the outgoing one. */
  raised?: boolean
}

/** Over the outgoing page, which the caller stacks at 4. */
const raisedLayer = '5'

/** The clip that closes along a direction: top, right, bottom, left. */
const closedInsets = { l: '0 100% 0 0', r: '0 0 0 100%', u: '0 0 100% 0', d: '100% 0 0 0' }

function pageMovement({ type, direction = 'l' }: PageTransition): PageMovement {
  const [dx, dy] = shifts[direction]
  const at = (x: number, y: number) => ({ transform: `translate(${x * 100}%, ${y * 100}%)` })
  const leaving = [at(0, 0), at(dx, dy)]
  const arriving = [at(-dx, -dy), at(0, 0)]
  switch (type) {
    case 'wipe':
      return { outgoing: [{ clipPath: 'inset(0 0 0 0)' }, { clipPath: `inset(${closedInsets[direction]})` }] }
    case 'push':
      return { outgoing: leaving, incoming: arriving, raised: true }
    case 'cover':
      return { incoming: arriving, raised: true }
    case 'reveal':
      return { outgoing: leaving }
    case 'zoom':
      return {
        outgoing: [{ transform: 'scale(1)' }, { transform: 'scale(1.08)' }],
        incoming: [
          { transform: 'scale(0.86)', opacity: 0 },
          { transform: 'scale(1)', opacity: 1 },
        ],
        raised: true,
      }
    case 'black':
      return {
        outgoing: [
          { filter: 'brightness(1)', opacity: 1 },
          { filter: 'brightness(0)', opacity: 1, offset: 0.5 },
          { filter: 'brightness(0)', opacity: 0, offset: 0.51 },
          { filter: 'brightness(0)', opacity: 0 },
        ],
        incoming: [{ filter: 'brightness(0)' }, { filter: 'brightness(0)', offset: 0.5 }, { filter: 'brightness(1)' }],
      }
    default:
      return { outgoing: [{ opacity: 1 }, { opacity: 0 }] }
  }
}

/**
 * Starts a page transition and gives its running animations, none when there is nothing to play. The
 * caller cancels them at the end and takes the incoming element's stack order back.
 */
export function animatePageTransition(
  outgoing: HTMLElement,
  incoming: HTMLElement,
  transition: PageTransition | undefined,
): Animation[] {
  if (!validPageTransition(transition) || reducedMotion().matches) return []
  const movement = pageMovement(transition)
  if (movement.raised) incoming.style.zIndex = raisedLayer
  // The curve belongs to the whole animation: on keyframes it would start anew at each of them.
  const options: KeyframeAnimationOptions = { duration: transition.milliseconds, easing: 'ease-in-out', fill: 'both' }
  return [
    ...(movement.outgoing ? [outgoing.animate(movement.outgoing, options)] : []),
    ...(movement.incoming ? [incoming.animate(movement.incoming, options)] : []),
  ]
}

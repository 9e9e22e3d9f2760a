// The digits of a countdown. Only those that have changed are written, and each rolls into its place.
import { element, reducedMotion } from '../../common/ui-actions.ts'
import { clockFace } from './timing.ts'

const roll = {
  frames: [
    { translate: '0 0.35em', opacity: 0.15 },
    { translate: '0 0', opacity: 1 },
  ],
  timing: { duration: 280, easing: 'cubic-bezier(0.2, 0.75, 0.25, 1)' },
}

/** Builds the digits and answers how to write the remaining seconds into them. */
export function createClock(digits: HTMLElement, showHours: boolean): (remaining: number) => void {
  const cells = [...(showHours ? '00:00:00' : '00:00')].map(character => {
    const cell = element('span', character === ':' ? 'countdown-separator' : 'countdown-digit')
    cell.ariaHidden = 'true'
    cell.append(element('span'))
    return cell
  })
  digits.replaceChildren(...cells)

  let painted = ''
  return remaining => {
    const face = clockFace(remaining, showHours)
    if (face === painted) return
    digits.ariaLabel = face
    const rolls = painted !== '' && !reducedMotion().matches
    for (const [position, character] of [...face].entries()) {
      if (character === painted[position]) continue
      const glyph = cells[position]!.firstElementChild!
      glyph.textContent = character
      if (rolls && character !== ':') glyph.animate(roll.frames, roll.timing)
    }
    painted = face
  }
}

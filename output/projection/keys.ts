// What a person at an output window can do with the frame: step slides and scroll text.
import { stepKeys } from '../../common/ui-actions.ts'
import { stageViewport } from '../../stage/stage.ts'

const scrollShare = 0.16
const steps: Readonly<Record<string, 1 | -1>> = { ...stepKeys, ' ': 1, Enter: 1 }

const hasModifier = ({ altKey, ctrlKey, metaKey }: KeyboardEvent | MouseEvent): boolean => altKey || ctrlKey || metaKey

function isInControl(target: EventTarget | null): boolean {
  if (!(target instanceof HTMLElement)) return false
  return target.isContentEditable || target.closest('button, a, input, select, textarea') !== null
}

/** The direction of a step key; nothing for a key that belongs to a control or to text input. */
function stepOf(event: KeyboardEvent): 1 | -1 | undefined {
  if (event.defaultPrevented || event.isComposing || event.repeat || event.shiftKey || hasModifier(event)) return
  return isInControl(event.target) ? undefined : steps[event.key]
}

function scrollText(stage: HTMLElement, event: KeyboardEvent): void {
  if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return
  const viewport = stageViewport(stage)
  if (!viewport || viewport.tabIndex < 0 || event.defaultPrevented || hasModifier(event)) return
  const target = event.target instanceof Element ? event.target : undefined
  if (target && (viewport.contains(target) || target.closest('button'))) return
  event.preventDefault()
  viewport.scrollBy({ top: viewport.clientHeight * scrollShare * (event.key === 'ArrowUp' ? -1 : 1) })
}

/** `movePresentation` answers whether the stage shows a slide that took the step. */
export function listenToKeys(stage: HTMLElement, movePresentation: (direction: 1 | -1) => boolean): void {
  document.addEventListener('keydown', event => {
    const direction = stepOf(event)
    if (direction && movePresentation(direction)) event.preventDefault()
    else scrollText(stage, event)
  })
  stage.addEventListener('click', event => {
    const slide = event.target instanceof Element ? event.target.closest('[data-slide-advance]') : null
    const isPlainClick = event.detail === 1 && !event.shiftKey && !hasModifier(event)
    if (isPlainClick && slide && !slide.classList.contains('presentation-transition-out')) movePresentation(1)
  })
}

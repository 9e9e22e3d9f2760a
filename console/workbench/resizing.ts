// Lets the operator set the drawer's width: by dragging its edge, with the arrows, and back to the default.
import type { DrawerElements } from './build.ts'

const keySteps: Readonly<Record<string, number>> = { ArrowLeft: 10, ArrowRight: -10 }

export interface WidthActions {
  resize(width: number): void
  reset(): void
  save(): void
}

export function wireResizing(
  { handle, shell, resetWidth }: Pick<DrawerElements, 'handle' | 'shell' | 'resetWidth'>,
  { resize, reset, save }: WidthActions,
): void {
  handle.addEventListener('pointerdown', start => {
    if (!start.isPrimary || start.button !== 0) return
    handle.setPointerCapture(start.pointerId)
    const startWidth = shell.offsetWidth
    const move = (event: PointerEvent) => resize(startWidth + start.clientX - event.clientX)
    const end = () => {
      handle.removeEventListener('pointermove', move)
      save()
    }
    handle.addEventListener('pointermove', move)
    // Releasing and cancelling both end in the loss of the capture.
    handle.addEventListener('lostpointercapture', end, { once: true })
  })
  handle.addEventListener('keydown', event => {
    const step = keySteps[event.key]
    if (!step) return
    event.preventDefault()
    event.stopPropagation()
    resize(shell.offsetWidth + step)
    save()
  })
  resetWidth.addEventListener('click', () => {
    reset()
    save()
  })
}

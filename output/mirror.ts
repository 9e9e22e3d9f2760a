// A silent copy of what the screens have confirmed, in an element of the console.

import type { LiveState } from '../common/frames/live-state.ts'
import { t } from '../common/i18n.ts'
import { drawn } from '../common/signals.ts'
import { drawFrame, fitStage, releaseStage } from '../stage/stage.ts'
import { outputState } from './state.ts'

const retryPauseMs = 350

export const black: LiveState = { kind: 'black', frameId: '' }

/** Shows a frame, or nothing any more. */
type Mirror = (frame: LiveState | undefined) => void

interface MirrorNews {
  /** The frame stands there whole. */
  ready(): void
  failed(message: string): void
}

export function createMirror(stage: HTMLElement, { ready, failed }: Partial<MirrorNews> = {}): Mirror {
  let wanted: LiveState | undefined
  /** The frame that was last drawn to its end. */
  let standing: LiveState | undefined
  let isDrawing = false
  /** Counts how often it was emptied, so that a drawing begun before shows nothing after it. */
  let epoch = 0

  function empty(): void {
    epoch += 1
    standing = undefined
    releaseStage(stage)
    stage.replaceChildren()
  }

  async function update(): Promise<void> {
    const frame = wanted
    if (isDrawing || !frame || frame === standing) return
    const begun = epoch
    const isCurrent = () => begun === epoch && wanted === frame
    isDrawing = true
    try {
      await drawFrame(stage, frame, { preview: true, muted: true })
      if (isCurrent()) {
        standing = frame
        fitStage(stage)
        ready?.()
      }
    } catch {
      if (isCurrent()) {
        failed?.(t('画面加载失败，正在重试'))
        setTimeout(() => void update(), retryPauseMs)
      }
    }
    isDrawing = false
    if (isCurrent()) return
    if (!wanted) empty()
    void update()
  }

  return frame => {
    wanted = frame
    if (frame) void update()
    else empty()
  }
}

/** Keeps what the screens show in the stage, black while they show nothing; answers its end. */
export function mirrorScreens(stage: HTMLElement): () => void {
  const show = createMirror(stage)
  const end = drawn(() => show(outputState.shown ?? black))
  const sizes = new ResizeObserver(() => fitStage(stage))
  sizes.observe(stage)
  return () => {
    sizes.disconnect()
    end()
    show(undefined)
  }
}

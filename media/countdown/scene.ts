// A countdown on a stage, over its background. Pause, going on and stop keep the scene of a run; another run, or
// another picture in the editor, builds a new one.
import type { CountdownFrame } from '../../common/frames/media.ts'
import { t } from '../../common/i18n.ts'
import { element, fillStage, reducedMotion } from '../../common/ui-actions.ts'
import { disposeMedia } from '../clips.ts'
import { plainBackground } from './backgrounds.ts'
import { createFace, type Face } from './face.ts'
import { type Attachment, readAttachment, readVersion } from './versions.ts'

type ShownFrame = CountdownFrame & { frameId?: string }
type WithWallpaper = { wallpaper?: Attachment }

interface SceneView {
  /** As long as it stays the same, a newer frame only moves the clock. */
  key: string
  /** Of the preview in the editor, where the file changes before the task does. */
  draftWallpaper: Attachment | undefined
  scene: HTMLElement
  face?: Face
  ready: Promise<boolean>
  /** As long as a window holds its file, others have it from there within moments. */
  wallpaper?: Blob
  releaseWallpaper?(): void
}

const views = new WeakMap<HTMLElement, SceneView>()

function viewKey(state: ShownFrame | undefined, draft: boolean): string {
  if (!state) return ''
  if (draft) return `draft:${state.background}`
  return state.runId ?? state.frameId ?? `${state.revision}:${state.endAt ?? ''}`
}

export function releaseCountdown(stage: HTMLElement): void {
  const view = views.get(stage)
  if (!view) return
  views.delete(stage)
  view.face?.stop()
  view.releaseWallpaper?.()
}

/** Answers whether the countdown stands on the stage. Without a task the version that the frame names is read. */
export function renderCountdown(
  stage: HTMLElement,
  state: ShownFrame | undefined,
  task?: WithWallpaper,
  { draft = false }: { draft?: boolean } = {},
): Promise<boolean> {
  const key = viewKey(state, draft)
  const draftWallpaper = draft ? task?.wallpaper : undefined
  const known = views.get(stage)
  const isKept = known?.key === key && known.draftWallpaper === draftWallpaper
  if (isKept && stage.firstElementChild === known.scene) {
    if (state && (draft || state.runId)) known.face?.update(state)
    return known.ready
  }

  releaseCountdown(stage)
  const scene = element('div', 'countdown-scene')
  const lines = element('div', 'countdown-face')
  scene.dataset.background = state?.background ?? plainBackground
  scene.append(lines)
  fillStage(stage, scene)
  const view: SceneView = { key, draftWallpaper, scene, ready: Promise.resolve(false) }
  views.set(stage, view)
  if (!state) {
    lines.textContent = t('请选择倒计时任务')
    return view.ready
  }
  view.face = createFace(scene, lines)
  view.face.update(state)
  view.ready = state.background === 'file' ? showWallpaper(stage, view, state, task) : Promise.resolve(true)
  return view.ready
}

/** A countdown without its picture still counts. False when something else has taken the stage meanwhile. */
async function showWallpaper(
  stage: HTMLElement,
  view: SceneView,
  state: CountdownFrame,
  task: WithWallpaper | undefined,
): Promise<boolean> {
  const read = async () => readAttachment((task ?? (await readVersion(state)))?.wallpaper)
  const file = await read().catch(() => undefined)
  if (views.get(stage) !== view) return false
  if (file) {
    view.wallpaper = file
    view.releaseWallpaper = setBackground(view.scene, file)
  }
  return true
}

/** Puts the film or picture behind the lines, and answers how to give its file back. */
function setBackground(scene: HTMLElement, file: Blob): () => void {
  const wallpaper = element(file.type.startsWith('video/') ? 'video' : 'img', 'countdown-wallpaper')
  wallpaper.ariaHidden = 'true'
  if (wallpaper instanceof HTMLVideoElement) {
    wallpaper.muted = true
    wallpaper.loop = true
    wallpaper.playsInline = true
    wallpaper.autoplay = !reducedMotion().matches
  } else wallpaper.alt = ''
  wallpaper.addEventListener('error', () => wallpaper.remove())
  const url = URL.createObjectURL(file)
  wallpaper.src = url
  scene.prepend(wallpaper)
  return () => disposeMedia(wallpaper, url)
}

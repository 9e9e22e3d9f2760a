// The operator's own pictures and films, as an object, beside the text, or as the background.

import { t } from '../common/i18n.ts'
import { $ } from '../common/ui-actions.ts'
import { slidePageSize } from '../slides/slide-geometry.ts'
import { readMotionPoster } from '../slides/slide-motion.ts'
import { pagePicturePlace } from '../slides/slide-objects.ts'
import type { Box, Slide, SlideObject } from '../slides/types.ts'
import { supersedeBackground } from './backgrounds/loading.ts'
import { loadMotionList } from './backgrounds/motion.ts'
import { type BackgroundSource, replaceBackground, showBackground } from './backgrounds/source.ts'
import { backgroundTabFor, showBackgroundTab } from './backgrounds/tabs.ts'
import { findCanvas } from './canvas/find-canvas.ts'
import { session } from './given.ts'
import { hideInsertPanel } from './insertion/hide-panels.ts'
import { addObject, loadObjects } from './object-editor.ts'
import { renderPage } from './pages/render-page.ts'
import { pictureFailure, pictureSize, prepareSlideImage } from './pictures/picture-file.ts'
import { syncLayoutCard } from './templates/layout-card.ts'
import type { PictureRole } from './types.ts'

/**
 * `isVideo` lets every `video/` type through to `readVideo`, which then accepts these two. So a
 * QuickTime film is refused with the message for films, not with the one for pictures.
 */
const videoTypes = ['video/mp4', 'video/webm']
/**
 * Inclusive: a file of exactly this size is still read.
 */
const videoLimit = 100 * 1024 * 1024

type Size = Pick<Box, 'width' | 'height'>

/** A new picture leaves room around it, and is never enlarged. */
const largestPicture: Size = { width: 640, height: 680 }

/**
 * Scales first, then halves what is left of the box on each axis. A size larger than the box would
 * get a place that begins before it.
 */
function centred({ width, height }: Size, scale: number, box: Box): Box {
  const size = { width: width * scale, height: height * scale }
  return { x: box.x + (box.width - size.width) / 2, y: box.y + (box.height - size.height) / 2, ...size }
}

const isVideo = ({ type }: File) => type.startsWith('video/')

/** The film as it is, and its first picture for wherever nothing moves. */
async function readVideo(file: File): Promise<BackgroundSource> {
  // Type and size are checked before anything is decoded. An empty file is refused here as well.
  if (!videoTypes.includes(file.type) || !file.size || file.size > videoLimit) {
    throw new Error(t('请选择不超过 100 MB 的 MP4 或 WebM 背景视频。'))
  }
  // Whatever went wrong in reading becomes a plain Error with this text. `pictureFailure` passes
  // such a message on, where a DOMException would be replaced by the words for pictures.
  const backgroundImage = await readMotionPoster(file).catch(() => {
    throw new Error(t('无法读取这段背景视频，请换一个文件。'))
  })
  return { backgroundImage, backgroundVideo: file }
}

/** Each prepares everything before it touches the page. */
const imports: Readonly<Record<PictureRole, (file: File, slide: Slide) => Promise<void>>> = {
  // The size is taken from the prepared blob, not from the file, because preparing may have made
  // it smaller.
  async image(file, slide) {
    const blob = await prepareSlideImage(file)
    const size = await pictureSize(blob)
    // The narrower of the two limits decides, and 1 keeps small pictures as they are. A prepared
    // picture of 800 × 1600 gives min(1, 0.8, 0.425), so it stands 340 × 680.
    const scale = Math.min(1, largestPicture.width / size.width, largestPicture.height / size.height)
    const place = centred(size, scale, { x: 0, y: 0, ...slidePageSize(slide) })
    addObject({ kind: 'image', name: file.name || t('图片'), blob, ...place, rotation: 0 }, true)
    session.report(t('已选中图片：拖动移动，拖动四角调整大小；按住 Shift 保持比例。'))
    hideInsertPanel()
  },
  async layoutImage(file, slide) {
    // When preparing fails, the assignment never happens and the page keeps the picture it had.
    // `renderPage` has to follow it, as everything that shows the page is brought up to date
    // during that call.
    slide.image = await prepareSlideImage(file)
    renderPage()
    session.report(t('已插入页内图片。'))
  },
  async backgroundImage(file, slide) {
    // Film or picture, the source is complete before `replaceBackground` is called, so a failure
    // leaves the old background standing.
    const source = isVideo(file) ? await readVideo(file) : { backgroundImage: await prepareSlideImage(file) }
    replaceBackground(slide, { ...source, backgroundName: file.name })
    showBackgroundTab(backgroundTabFor(slide))
    loadMotionList()
    renderPage()
    session.report(t('已替换当前页背景。'))
  },
}

/**
 * Does nothing, and says nothing, without a file or a page, while the editor is busy or when it is
 * hidden. Otherwise the outcome is reported, and the focus goes to `focusTarget` after success and
 * failure alike.
 */
export async function importSlideAsset(
  file: File | undefined,
  role: PictureRole,
  focusTarget?: HTMLElement,
): Promise<void> {
  const slide = session.slide()
  if (!file || !slide || !session.isReady() || $('#slide-editor').hidden) return
  // An imported page shows neither a layout nor a background of ours.
  if (role !== 'image' && slide.sourceMode) return
  const isBackground = role === 'backgroundImage'
  // Comes before the file is read, and so also for a file that then turns out to be unusable.
  if (isBackground) supersedeBackground()
  // Failures are caught inside the callback, so they reach the status line and do not reject the
  // promise of the import.
  await session.whileBusy(async () => {
    session.report(isBackground && isVideo(file) ? t('正在读取背景视频…') : t('正在读取图片…'))
    try {
      await imports[role](file, slide)
    } catch (error) {
      session.report(pictureFailure(error, t('无法读取图片，请换一张图片。')))
    }
  })
  session.focus(focusTarget)
}

/** The page's own picture becomes an object in the place where the layout showed it. */
async function adjustPicture(slide: Slide, blob: Blob): Promise<void> {
  // Measuring is the step that fails when the picture can't be decoded, so it comes before the
  // first change to the page.
  const { place, isSplit } = pagePicturePlace(slide, await pictureSize(blob))
  slide.image = null
  // The texts stay where they stood beside it.
  if (isSplit) slide.imageLayout = 'split'
  addObject({ kind: 'image', name: t('页内图片'), blob, ...place, rotation: 0 }, true)
  // Needed after `image` was set to null: both commands for the page's own picture have to go.
  syncPagePicture(slide)
  syncLayoutCard(slide)
  session.report(t('已选中图片，可拖动移动和调整四角大小。'))
}

/** The commands for the page's own picture. */
export function syncPagePicture({ image }: Slide): void {
  $('#slide-adjust-image').hidden = $('#slide-remove-image').hidden = !image
}

/** Makes a picture object the page's background. */
export function setBackground(element: SlideObject): void {
  const slide = session.slide()
  const { blob, locked, name } = element
  // An object without a blob has nothing to give, and a locked one stays where it is. On an
  // imported page nothing is changed either.
  if (!slide || slide.sourceMode || !blob || locked) return
  session.change(() => {
    supersedeBackground()
    replaceBackground(slide, { backgroundImage: blob, backgroundName: name || t('图片背景') })
    // Found by identity, so `element` must be the object from this list; an equal copy would
    // become the background and stay on the page too.
    slide.overlays = (slide.overlays ?? []).filter(each => each !== element)
    loadObjects()
    showBackground()
    session.report(t('已替换当前页背景。'))
  })
}

/**
 * Connects the command and the three file fields with the functions above. The fields differ only
 * in their role and in where the focus goes afterwards.
 */
export function setupPictures(): void {
  $('#slide-adjust-image').addEventListener('click', async () => {
    const slide = session.slide()
    if (!slide?.image || !session.isReady()) return
    // Kept in a constant, because the check for a picture above does not hold for `slide.image`
    // inside the callback.
    const { image } = slide
    await session.whileBusy(async () => {
      await adjustPicture(slide, image).catch(() => session.report(t('无法读取图片，请重试。')))
    })
  })

  for (const [id, role] of [
    ['slide-image', 'image'],
    ['slide-layout-image-file', 'layoutImage'],
    ['slide-background-file', 'backgroundImage'],
  ] as const) {
    const input = $<HTMLInputElement>(`#${id}`)
    input.addEventListener('change', () => {
      // Read before the value is cleared, which empties the field's list of files.
      const file = input.files?.[0]
      // The same file can be chosen again.
      input.value = ''
      // After a picture for the layout the focus goes to the canvas, after the other two back to
      // the field.
      void importSlideAsset(file, role, role === 'layoutImage' ? findCanvas() : input)
    })
  }
}

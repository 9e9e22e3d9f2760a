// The file of the selected picture, and another one in its place.

import { t } from '../../../common/i18n.ts'
import { button, element, renderIcon, rescueFocus, setFeedbackState } from '../../../common/ui-actions.ts'
import { activeObjects, imageTypes } from '../../../slides/slide-geometry.ts'
import type { SlideObject } from '../../../slides/types.ts'
import { checkPictureFile, pictureFailure, pictureSize } from '../../pictures/picture-file.ts'
import { selectedObject } from '../canvas-half/selected.ts'
import { objectChanged } from '../canvas-half/selection.ts'
import { options } from '../given.ts'
import { showObjects } from '../inspected.ts'
import type { ObjectFields } from './fields.ts'

/**
 * Shows a thumbnail and the file name of a picture, and puts a newly chosen file in its place. The
 * file is checked and measured first; as that takes time, the slide and the object are looked at
 * again before anything is written. All blocks built here share one preview URL: each new
 * thumbnail revokes the one before, and `release` revokes the last, so only the latest block can
 * count on its preview.
 */
interface Size {
  width: number
  height: number
}

/** What is cut off so that the picture fills the box without distortion. */
function coveringCrop(picture: Size, box: Size): SlideObject['crop'] {
  const ratio = picture.width / picture.height
  const boxRatio = box.width / box.height
  if (ratio > boxRatio) {
    // The picture is wider than the box, so both sides lose the same share. For 1600 × 900 in a
    // square box that is (1 - 0.5625) / 2, about 0.219 each.
    const side = (1 - boxRatio / ratio) / 2
    return { left: side, right: side }
  }
  // Taller pictures lose the same share at top and bottom; with equal ratios it is 0 and nothing
  // is cut.
  const side = (1 - ratio / boxRatio) / 2
  return { top: side, bottom: side }
}

/**
 * The name of the file comes first, then that of the object, then a general word.
 */
const fileName = ({ blob, name }: SlideObject): string => (blob instanceof File && blob.name) || name || t('图片')

export interface PictureSource {
  /** Builds the block for a picture. */
  build(fields: ObjectFields): HTMLElement
  /** Lets go of the last one. */
  release(): void
}

export function createPictureSource(): PictureSource {
  // Kept so that it can be revoked; until then the browser holds on to the picture's data.
  let imagePreviewUrl = ''

  function showThumbnail(place: HTMLElement, { blob }: SlideObject): void {
    URL.revokeObjectURL(imagePreviewUrl)
    imagePreviewUrl = blob ? URL.createObjectURL(blob) : ''
    // Stays when the object has no data of its own to show.
    renderIcon(place, 'image')
    if (!blob) return
    const picture = element('img')
    picture.alt = ''
    // The image takes the icon's place before it has loaded, so a failed load must bring the icon
    // back.
    picture.addEventListener('error', () => renderIcon(place, 'image'))
    picture.src = imagePreviewUrl
    place.replaceChildren(picture)
  }

  return {
    release() {
      URL.revokeObjectURL(imagePreviewUrl)
      imagePreviewUrl = ''
    },
    build({ object, canChange }) {
      const thumbnail = element('span', 'slide-picture-thumbnail')
      const name = element('span', 'slide-picture-name')
      // The upload widget takes its place.
      const trigger = button(t('替换图片'), () => {})
      trigger.id = 'slide-object-replace-button'
      const input = element('input')
      Object.assign(input, { type: 'file', id: 'slide-object-replace', accept: imageTypes.join(), hidden: true })
      input.ariaLabel = t('替换选中图片')
      const status = element('p')
      status.role = 'status'
      const block = element('section', 'slide-inspector-section slide-picture-source')
      block.append(thumbnail, name, trigger, input, status)

      function show(): void {
        showThumbnail(thumbnail, object)
        name.textContent = name.title = fileName(object)
      }

      async function replace(file: File): Promise<void> {
        // Remembered before the wait, to be compared with the slide shown afterwards.
        const slide = options.getSlide()
        // Errors from here or from measuring reach the `catch` of the change handler while the
        // object is still untouched.
        checkPictureFile(file)
        const size = await pictureSize(file)
        // During the wait the operator may have changed the slide or deleted the object. Then the
        // working message is cleared and nothing is written.
        const isThere = slide && slide === options.getSlide() && activeObjects(slide).includes(object)
        if (!isThere || !canChange()) return setFeedbackState(status, '')
        options.beforeChange()
        object.blob = file
        // The box keeps its size; the former crop was made for the former picture and is replaced
        // whole.
        object.crop = coveringCrop(size, object)
        const message = t('已替换为 {0}。', [file.name])
        // A block still in the page is updated in place. If it was rebuilt meanwhile, the
        // inspector is shown again, provided the object is still selected; otherwise the object
        // changes without a message.
        if (block.isConnected) {
          show()
          setFeedbackState(status, message, 'success')
        } else if (selectedObject() === object) {
          showObjects()
          options.report(message)
        }
        objectChanged()
        options.beforeChange()
      }

      input.addEventListener('change', async () => {
        const file = input.files?.[0]
        // Without this, choosing the same file again would fire no `change`. The file has to be
        // taken out before.
        input.value = ''
        if (!file || input.disabled || !canChange()) return
        // Also serves as the lock that the check above asks for, so two replacements can't
        // overlap.
        input.disabled = true
        setFeedbackState(status, t('正在读取新图片…'), 'working')
        try {
          await replace(file)
        } catch (error) {
          setFeedbackState(status, pictureFailure(error, t('无法读取这张图片。')), 'error')
        } finally {
          input.disabled = false
          // Disabled meanwhile, the button could not keep the focus.
          rescueFocus(options.canvas)
        }
      })

      show()
      return block
    },
  }
}

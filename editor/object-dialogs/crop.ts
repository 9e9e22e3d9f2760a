// Cuts the edges of a picture off: the fields with their preview, and where the picture lies afterwards.
import { t } from '../../common/i18n.ts'
import { element, numberField, showFeedback } from '../../common/ui-actions.ts'
import type { Insets, SlideObject } from '../../slides/types.ts'

/** What is left of a side that is cut off completely, so that its full length can still be reckoned. */
const smallestShare = 0.001

type Crop = Readonly<Insets>
type CroppedPicture = Pick<SlideObject, 'x' | 'y' | 'width' | 'height'> & { crop: Insets }

/**
 * Sides that the picture doesn't name count as 0, also when it has no crop at all.
 */
const cropOf = ({ crop }: Pick<SlideObject, 'crop'>): Crop => ({ left: 0, right: 0, top: 0, bottom: 0, ...crop })

/** What stays visible keeps its scale and its place on the page. */
export function cropPicture(picture: SlideObject, crop: Crop): CroppedPicture {
  const { x, y, width, height, rotation = 0, flipH, flipV } = picture
  const old = cropOf(picture)
  // The width covers only the visible part, so dividing by the share that is left gives the whole:
  // 300 wide with 0.1 and 0.15 cut off makes 300 / 0.75 = 400. The lower bound prevents a division
  // by zero.
  const fullWidth = width / Math.max(smallestShare, 1 - old.left - old.right)
  const fullHeight = height / Math.max(smallestShare, 1 - old.top - old.bottom)
  // New shares refer to the whole picture, not to what was visible: 400 with left 0.25 and right
  // 0.15 leaves 240.
  const newWidth = fullWidth * (1 - crop.left - crop.right)
  const newHeight = fullHeight * (1 - crop.top - crop.bottom)
  // How far the centre of the visible part moves along the picture's own axes. With left going
  // from 0.1 to 0.25 and right staying at 0.15, that is 400 * 0.15 / 2 = 30. A flipped picture
  // moves the other way.
  const dx = ((fullWidth * (crop.left - old.left - crop.right + old.right)) / 2) * (flipH ? -1 : 1)
  const dy = ((fullHeight * (crop.top - old.top - crop.bottom + old.bottom)) / 2) * (flipV ? -1 : 1)
  // The shift follows the picture's axes and has to be turned to those of the page: at 90 degrees,
  // a dx of 30 moves the centre 30 along y.
  const angle = (rotation * Math.PI) / 180
  return {
    crop: { ...crop },
    width: newWidth,
    height: newHeight,
    x: x + (width - newWidth) / 2 + dx * Math.cos(angle) - dy * Math.sin(angle),
    y: y + (height - newHeight) / 2 + dx * Math.sin(angle) + dy * Math.cos(angle),
  }
}

const sides = ['left', 'top', 'right', 'bottom'] as const
type Side = (typeof sides)[number]

export interface CropFields {
  element: HTMLElement
  read(): Insets
}

function percentField(share: number) {
  const input = element('input')
  input.required = true
  // Rounding hides the noise of the multiplication, as 0.07 * 100 is slightly more than 7. A third
  // shows as 33.333333.
  const shown = Number((share * 100).toFixed(6))
  numberField(input, { min: 0, max: 99.9, step: 'any' }).show(shown)
  // An untouched side keeps the digits that the field doesn't show.
  return { input, read: () => (input.valueAsNumber === shown ? share : input.valueAsNumber / 100) }
}

/** The whole picture, faint, with what stays of it in front. */
function createPreview(picture: Blob): { preview: HTMLElement; stay: HTMLImageElement } {
  const preview = element('div', 'crop-preview')
  const address = URL.createObjectURL(picture)
  const [whole, stay] = [element('img'), element('img')]
  for (const image of [whole, stay]) {
    image.alt = ''
    image.src = address
  }
  preview.append(whole, stay)
  // The address may go only when both images have been decoded or have failed; allSettled releases
  // it in either case.
  void Promise.allSettled([whole.decode(), stay.decode()]).then(() => URL.revokeObjectURL(address))
  return { preview, stay }
}

export function createCropFields(picture: SlideObject & { blob: Blob }): CropFields {
  const old = cropOf(picture)
  const names: Record<Side, string> = { left: t('左侧'), top: t('顶部'), right: t('右侧'), bottom: t('底部') }
  const percents = {
    left: percentField(old.left),
    top: percentField(old.top),
    right: percentField(old.right),
    bottom: percentField(old.bottom),
  }
  const { preview, stay } = createPreview(picture.blob)
  const fields = element('div', 'crop-fields')
  for (const side of sides) {
    const field = element('label', 'field')
    field.append(element('span', undefined, `${names[side]} (%)`), percents[side].input)
    fields.append(field)
  }
  const message = element('p')
  message.role = 'status'

  const read = (): Insets => ({
    left: percents.left.read(),
    top: percents.top.read(),
    right: percents.right.read(),
    bottom: percents.bottom.read(),
  })

  function check(): void {
    const crop = read()
    const tooMuch = t('同一方向的裁剪总量必须小于 100%。')
    // An empty field reads as NaN, which makes this comparison false. It is then left to the
    // required field to stop the form.
    const isTooWide = crop.left + crop.right >= 1
    const isTooHigh = crop.top + crop.bottom >= 1
    // The error of a pair sits on its second field. An empty text clears it, so it has to be set
    // on each check, or the field would stay invalid.
    percents.right.input.setCustomValidity(isTooWide ? tooMuch : '')
    percents.bottom.input.setCustomValidity(isTooHigh ? tooMuch : '')
    showFeedback(message, isTooWide || isTooHigh ? tooMuch : '')
    // The order that the CSS function inset expects, which differs from that of the fields.
    const insets = [crop.top, crop.right, crop.bottom, crop.left]
    // A left share of 0.25 alone gives inset(0% 0% 0% 25%). While a field is empty, the last clip
    // stays.
    if (insets.every(Number.isFinite)) stay.style.clipPath = `inset(${insets.map(side => `${side * 100}%`).join(' ')})`
  }
  fields.addEventListener('input', check)
  // Shows the crop that the picture already has before anything is typed.
  check()

  const body = element('div', 'crop-dialog')
  body.append(preview, fields, message)
  return { element: body, read }
}

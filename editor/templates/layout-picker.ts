// The dialog in which a layout is chosen, for a new page or for the current one.

import { t } from '../../common/i18n.ts'
import { $, actionIcon, button, element, moveAlong, renderIcon } from '../../common/ui-actions.ts'
import type { AspectRatio, Slide } from '../../slides/types.ts'
import { finishCanvasText } from '../canvas-text/writing.ts'
import { session } from '../given.ts'
import { createBlankPage } from '../page-commands.ts'
import { type Layouts, layoutsFor, showExample } from './layout-examples.ts'

/**
 * Runs the layout dialog for two triggers, one that adds a page and one that changes the current
 * page. Opening notes the trigger and the page, fetches the layouts in that page's look and
 * selects one; the cards and arrow keys then move selectedLayout. The create button closes the
 * dialog and either applies the choice or makes a new page, depending on the noted trigger. Cards
 * and their drawings are kept between openings until the layouts differ.
 */
function fieldsOf(layout: string): string {
  if (layout === 'columns') return t('左栏：标题，右栏：正文')
  if (layout === 'feature') return t('左侧：标题和正文，右侧：图片')
  return t('标题和正文')
}

let layouts: Layouts = new Map()
let cards = new Map<string, HTMLButtonElement>()
let selectedLayout = ''
/** What opened the picker. */
let layoutOrigin: HTMLButtonElement | undefined
/** The page that was current when the picker opened. */
let layoutPage: Slide | undefined

function layoutCard(layout: string, label: string): HTMLButtonElement {
  const card = button('', () => selectLayout(layout))
  card.role = 'radio'
  card.dataset.layout = layout
  const check = element('span', 'slide-layout-check')
  renderIcon(check, 'check')
  const canvas = element('canvas')
  canvas.ariaHidden = 'true'
  card.append(canvas, element('span', '', label), check)
  return card
}

function renderLayoutChoices(wanted: Layouts, ratio: AspectRatio): void {
  // layoutsFor returns the same map while the look is unchanged, so the cards already drawn can
  // stay.
  if (wanted === layouts) return
  layouts = wanted
  $('#slide-layout-picker').style.setProperty('--layout-preview-ratio', ratio === '4:3' ? '4 / 3' : '16 / 9')
  $('#slide-layout-preview-ratio').textContent = ratio
  cards = new Map([...layouts].map(([layout, { label }]) => [layout, layoutCard(layout, label)]))
  $('#slide-layout-choices').replaceChildren(...cards.values())
  // Only after the cards are in the page: showExample stops watching a canvas that is not
  // connected when its size is reported.
  for (const [layout, card] of cards) showExample(card.querySelector('canvas')!, layouts.get(layout)!)
}

function selectLayout(layout: string): void {
  const entry = layouts.get(layout)
  if (!entry) return
  selectedLayout = layout
  for (const [value, card] of cards) {
    card.ariaChecked = String(value === layout)
    // Only the chosen card can be reached with Tab, as is usual in a radio group; the arrow keys
    // lead to the others.
    card.tabIndex = value === layout ? 0 : -1
  }
  $('#slide-layout-preview-label').textContent = entry.label
  $('#slide-layout-preview-fields').textContent = fieldsOf(layout)
  const canvas = element('canvas')
  canvas.ariaHidden = 'true'
  // The new canvas also ends the old drawing's work, since its observer stops once the old one has
  // left the page.
  $('#slide-layout-preview-frame').replaceChildren(canvas)
  showExample(canvas, entry)
}

function setEnlarged(isEnlarged: boolean): void {
  const enlarge = $('#slide-layout-enlarge')
  $('#slide-layout-choices').hidden = isEnlarged
  $('#slide-layout-picker').toggleAttribute('data-enlarged', isEnlarged)
  enlarge.ariaPressed = String(isEnlarged)
  enlarge.textContent = isEnlarged ? t('显示版式列表') : t('放大预览')
}

function openLayoutPicker(trigger: HTMLButtonElement): void {
  const picker = $<HTMLDialogElement>('#slide-layout-picker')
  const create = $<HTMLButtonElement>('#slide-layout-create')
  const slide = session.slide()
  // Nothing to base the examples on without a page, and showModal must not run on a dialog already
  // open.
  if (!slide || session.busy || trigger.disabled || picker.open) return
  finishCanvasText()
  const isEditing = trigger.id === 'slide-layout-change'
  layoutOrigin = trigger
  layoutPage = slide
  // A new page takes the document's shape, a changed one keeps its own. For a 4:3 page in a 16:9
  // document the examples are 4:3 when changing and 16:9 when adding.
  const ratio = (isEditing && slide.aspectRatio) || session.model?.aspectRatio || '16:9'
  renderLayoutChoices(layoutsFor(slide, ratio), ratio)
  // A page whose layout is not in the list starts with the first one.
  selectLayout(layouts.has(slide.layout) ? slide.layout : [...layouts.keys()][0]!)
  create.textContent = isEditing ? t('应用版式') : t('新建幻灯片')
  actionIcon(create, isEditing ? 'check' : 'plus')
  $('#slide-layout-from-content').hidden = isEditing
  setEnlarged(false)
  // What has the focus now gets it back from the dialog.
  trigger.focus()
  picker.showModal()
  trigger.ariaExpanded = 'true'
  cards.get(selectedLayout)?.focus()
}

function applyLayout(): void {
  const layoutControl = $<HTMLSelectElement>('#slide-layout')
  // Does nothing if another page has become current since the opening, or if the layout is already
  // the page's own, which would leave an empty undo step.
  if (session.slide() !== layoutPage || layoutPage?.layout === selectedLayout) return
  session.change(() => {
    layoutControl.value = selectedLayout
    // Setting the value from code fires no event, so the select's listeners have to be told as if
    // the operator had chosen.
    layoutControl.dispatchEvent(new Event('input', { bubbles: true }))
  })
}

export const closeLayoutPicker = (): void => $<HTMLDialogElement>('#slide-layout-picker').close()

export function setupLayoutPicker(): void {
  const picker = $<HTMLDialogElement>('#slide-layout-picker')
  const choices = $('#slide-layout-choices')
  const enlarge = $('#slide-layout-enlarge')
  const create = $<HTMLButtonElement>('#slide-layout-create')
  const fromContent = $('#slide-layout-from-content')
  const createTrigger = $<HTMLButtonElement>('.slide-page-create-layout')
  const changeTrigger = $<HTMLButtonElement>('#slide-layout-change')

  createTrigger.addEventListener('click', () => openLayoutPicker(createTrigger))
  changeTrigger.addEventListener('click', () => openLayoutPicker(changeTrigger))
  picker.addEventListener('close', () => {
    // Listens to close rather than to the buttons, so that Escape resets the state too.
    if (layoutOrigin) layoutOrigin.ariaExpanded = 'false'
  })
  // The list is hidden exactly while the preview is enlarged, so its visibility tells which way to
  // switch.
  enlarge.addEventListener('click', () => setEnlarged(!choices.hidden))
  $('#slide-layout-cancel').addEventListener('click', () => picker.close())
  fromContent.addEventListener('click', () => {
    picker.close()
    $('#slide-deck-add').click()
  })
  create.addEventListener('click', () => {
    // Checked again, as things may have changed since the opening; the dialog then stays open.
    if (!session.isReady() || layoutOrigin?.disabled) return
    picker.close()
    if (layoutOrigin === changeTrigger) applyLayout()
    else createBlankPage(selectedLayout)
  })
  moveAlong(choices)
}

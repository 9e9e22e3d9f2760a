// The shipped pictures: found by name and kind, chosen with a click or from the keyboard.

import { t } from '../../common/i18n.ts'
import { $, moveInGrid } from '../../common/ui-actions.ts'
import { normalizeText } from '../../scripture/scripture.ts'
import { backgroundUrl, imageBackgrounds, type ShippedBackground } from '../../slides/slide-background-catalog.ts'
import type { Slide } from '../../slides/types.ts'
import { session } from '../given.ts'
import { loadArtwork } from '../template-pages.ts'
import { chooseBackground } from './loading.ts'
import { pictureButton } from './picture-button.ts'

/** The shipped picture on the page: pages know it by its title, which is stored in the catalogue's language. */
export function galleryPicture({ backgroundImage, backgroundVideo, backgroundName }: Slide) {
  // An image that accompanies a film isn't a chosen picture, so no button is marked for it.
  if (!backgroundImage || backgroundVideo) return undefined
  return imageBackgrounds.find(({ title }) => title === backgroundName)
}

interface PictureChoice {
  button: HTMLButtonElement
  background: ShippedBackground
}
/**
 * Filled by setupGallery in the order of the catalogue and empty until then. Searching only hides
 * buttons, so the order stays.
 */
let choices: PictureChoice[] = []

function chooseImageBackground({ title, image }: ShippedBackground, button: HTMLButtonElement): void {
  void chooseBackground({
    button,
    line: $('#slide-image-background-status'),
    working: t('正在读取背景图片…'),
    done: t('图片背景已应用。'),
    failed: '无法读取背景图片，请重试。',
    // The title is stored untranslated because galleryPicture compares it with the catalogue; a
    // translated name would leave the button unmarked. Reading starts only when load is called.
    load: async () => ({ backgroundImage: (await loadArtwork(image))!, backgroundName: title }),
  })
}

const shownButtons = () => choices.map(({ button }) => button).filter(({ hidden }) => !hidden)

/** One button is reached with Tab, the others with the arrows. */
function setStop(stop?: HTMLButtonElement): void {
  // Without a stop, no picture can be reached with Tab, which is right when none is shown.
  for (const { button } of choices) button.tabIndex = button === stop ? 0 : -1
}

/**
 * Runs after a change of page as well as of the search. Buttons are hidden and marked first, since
 * the empty notice and the Tab stop depend on the result.
 */
export function syncImageButtons(): void {
  const filter = $<HTMLSelectElement>('#slide-image-filters')
  const slide = session.slide()
  const current = slide && galleryPicture(slide)
  const query = normalizeText($<HTMLInputElement>('#slide-image-search').value)
  for (const { button, background } of choices) {
    const { title, category } = background
    const isWanted = filter.value === 'all' || filter.value === category
    // Both the translated and the stored title are searched, so either language finds a picture.
    // The kind and the text must both fit.
    button.hidden = !isWanted || ![t(title), title].some(name => normalizeText(name).includes(query))
    button.ariaPressed = String(background === current)
  }
  const shown = shownButtons()
  $('#slide-image-search-empty').hidden = shown.length > 0
  const focused = shown.find(button => button === document.activeElement)
  // The focused button keeps the stop, then the picture on the page, then the first one shown. If
  // the filter hides the page's picture, the first match can be reached instead.
  setStop(focused ?? shown.find(({ ariaPressed }) => ariaPressed === 'true') ?? shown[0])
}

function filterImageBackgrounds(): void {
  syncImageButtons()
  $('#slide-background-grid').scrollTop = 0
}

/** All pictures again, from the top. */
export function resetGallery(): void {
  $<HTMLInputElement>('#slide-image-search').value = ''
  $<HTMLSelectElement>('#slide-image-filters').value = 'all'
  // Setting the fields from code fires no events, so the list has to be filtered by hand.
  filterImageBackgrounds()
}

/** Forgets what is searched for; false when nothing is. */
export function clearPictureSearch(): boolean {
  const search = $<HTMLInputElement>('#slide-image-search')
  if (!search.value) return false
  // Only the text goes; unlike in resetGallery, the chosen kind stays.
  search.value = ''
  filterImageBackgrounds()
  return true
}

export function setupGallery(): void {
  const search = $<HTMLInputElement>('#slide-image-search')
  const filter = $<HTMLSelectElement>('#slide-image-filters')
  const grid = $('#slide-background-grid')

  // These values are compared with the category of each picture. The entry for all isn't added
  // here and has to be in the field already.
  filter.append(
    new Option(t('自然风景'), 'nature'),
    new Option(t('节日'), 'festival'),
    new Option(t('通用氛围'), 'general'),
  )

  choices = imageBackgrounds.map(background => {
    // The callback names the button that is still being made; that works because it runs only on a
    // click, after the assignment.
    const button = pictureButton(backgroundUrl(background), t(background.title), () =>
      chooseImageBackground(background, button),
    )
    button.dataset.backgroundId = background.id
    return { button, background }
  })
  grid.append(...choices.map(({ button }) => button))

  search.addEventListener('input', filterImageBackgrounds)
  filter.addEventListener('change', filterImageBackgrounds)
  search.addEventListener('keydown', event => {
    // While text is being composed, Enter confirms it and must not leave the field.
    if (event.key !== 'Enter' || event.isComposing) return
    event.preventDefault()
    // Enter goes to the same picture that Tab would reach, and does nothing further if none is
    // shown.
    shownButtons()
      .find(({ tabIndex }) => tabIndex === 0)
      ?.focus()
  })

  // The list is built anew for each key, so the arrows pass over pictures that the search has
  // hidden.
  grid.addEventListener('keydown', event => moveInGrid(event, shownButtons()))
  // focusin bubbles, unlike focus, so one listener on the grid moves the stop for all its buttons.
  grid.addEventListener('focusin', ({ target }) => setStop(target as HTMLButtonElement))
}

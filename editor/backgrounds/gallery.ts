// The shipped pictures: found by name and kind, chosen with a click or from the keyboard.

import { t } from '../../common/i18n.ts'
import { $, moveInGrid } from '../../common/ui-actions.ts'
import { normalizeText } from '../../scripture/scripture.ts'
import { backgroundUrl, imageBackgrounds, type ShippedBackground } from '../../slides/slide-background-catalog.ts'
import type { Slide } from '../../slides/types.ts'
import { loadArtwork } from '../template-pages.ts'
import type { Editor } from '../types.ts'
import type { BackgroundLoading } from './loading.ts'
import { pictureButton } from './picture-button.ts'

/** The shipped picture on the page: pages know it by its title, which is stored in the catalogue's language. */
export function galleryPicture({ backgroundImage, backgroundVideo, backgroundName }: Slide) {
  if (!backgroundImage || backgroundVideo) return undefined
  return imageBackgrounds.find(({ title }) => title === backgroundName)
}

export interface Gallery {
  syncImageButtons(): void
  /** All pictures again, from the top. */
  reset(): void
  /** Forgets what is searched for; false when nothing is. */
  clearSearch(): boolean
}

export function createGallery(editor: Editor, { chooseBackground }: BackgroundLoading): Gallery {
  const { session } = editor
  const search = $<HTMLInputElement>('#slide-image-search')
  const filter = $<HTMLSelectElement>('#slide-image-filters')
  const grid = $('#slide-background-grid')
  filter.append(
    new Option(t('自然风景'), 'nature'),
    new Option(t('节日'), 'festival'),
    new Option(t('通用氛围'), 'general'),
  )

  function chooseImageBackground({ title, image }: ShippedBackground, button: HTMLButtonElement): void {
    void chooseBackground({
      button,
      line: $('#slide-image-background-status'),
      working: t('正在读取背景图片…'),
      done: t('图片背景已应用。'),
      failed: '无法读取背景图片，请重试。',
      load: async () => ({ backgroundImage: (await loadArtwork(image))!, backgroundName: title }),
    })
  }

  const backgroundButtons = imageBackgrounds.map(background => {
    const button = pictureButton(backgroundUrl(background), t(background.title), () =>
      chooseImageBackground(background, button),
    )
    button.dataset.backgroundId = background.id
    return { button, background }
  })
  grid.append(...backgroundButtons.map(({ button }) => button))

  const shownButtons = () => backgroundButtons.map(({ button }) => button).filter(({ hidden }) => !hidden)

  /** One button is reached with Tab, the others with the arrows. */
  function setStop(stop?: HTMLButtonElement): void {
    for (const { button } of backgroundButtons) button.tabIndex = button === stop ? 0 : -1
  }

  function syncImageButtons(): void {
    const slide = session.slide()
    const current = slide && galleryPicture(slide)
    const query = normalizeText(search.value)
    for (const { button, background } of backgroundButtons) {
      const { title, category } = background
      const isWanted = filter.value === 'all' || filter.value === category
      button.hidden = !isWanted || ![t(title), title].some(name => normalizeText(name).includes(query))
      button.ariaPressed = String(background === current)
    }
    const shown = shownButtons()
    $('#slide-image-search-empty').hidden = shown.length > 0
    const focused = shown.find(button => button === document.activeElement)
    setStop(focused ?? shown.find(({ ariaPressed }) => ariaPressed === 'true') ?? shown[0])
  }

  function filterImageBackgrounds(): void {
    syncImageButtons()
    grid.scrollTop = 0
  }

  search.addEventListener('input', filterImageBackgrounds)
  filter.addEventListener('change', filterImageBackgrounds)
  search.addEventListener('keydown', event => {
    if (event.key !== 'Enter' || event.isComposing) return
    event.preventDefault()
    shownButtons()
      .find(({ tabIndex }) => tabIndex === 0)
      ?.focus()
  })

  grid.addEventListener('keydown', event => moveInGrid(event, shownButtons()))
  grid.addEventListener('focusin', ({ target }) => setStop(target as HTMLButtonElement))

  return {
    syncImageButtons,
    reset() {
      search.value = ''
      filter.value = 'all'
      filterImageBackgrounds()
    },
    clearSearch() {
      if (!search.value) return false
      search.value = ''
      filterImageBackgrounds()
      return true
    },
  }
}

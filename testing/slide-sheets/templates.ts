// Every page of every template, as a new document shows it.
import { newSlide } from '../../slides/slide-geometry.ts'
import { publicTemplates } from '../../slides/slide-template-catalog.ts'
import { pageTile, picture, type Sheet } from './sheet.ts'

export const templateSheet: Sheet = async () => {
  // Each template loads its picture once and shares it among its pages. A page's own fields are
  // spread last, so they win over the picture and the new slide's values; one failed picture
  // rejects the whole sheet.
  const tiles = await Promise.all(
    publicTemplates.map(async ({ title: name, theme, image, pages }) => {
      const backgroundImage = await picture(image)
      return Promise.all(
        pages.map(([layout, title, body, ownTheme = theme, fields]) =>
          pageTile(`${name} · ${layout}`, { ...newSlide(title, ownTheme, layout, body), backgroundImage, ...fields }),
        ),
      )
    }),
  )
  return tiles.flat()
}

// The layouts as the operator sees them beforehand: one example page of each, in the colour and shape of a real page.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import { newSlide } from '../../slides/slide-geometry.ts'
import { drawAuthoredSlide } from '../../slides/slide-objects.ts'
import { readSlideBackgroundColor, themes } from '../../slides/slide-style.ts'
import type { AspectRatio, Slide } from '../../slides/types.ts'
import { displayScale } from '../display-scale.ts'
import { loadArtwork } from '../template-pages.ts'

export interface LayoutEntry {
  label: string
  example: Slide
}

export type Layouts = ReadonlyMap<string, LayoutEntry>

/** Title and body. */
function exampleTexts(layout: string): [title: string, body: string] {
  const agenda = `${t('开场与介绍')}\n${t('讨论与交流')}`
  const texts: Partial<Record<string, [string, string]>> = {
    cover: [t('会议议程'), t('开场与介绍')],
    columns: [t('会议议程'), agenda],
    poster: [t('开场与介绍'), t('会议议程')],
    framed: [t('讨论与交流'), t('记念与感恩')],
    feature: [t('活动公告'), agenda],
    quote: [t('经文'), agenda],
    center: [t('演示信息'), t('开场与介绍')],
    notice: [t('活动公告'), agenda],
  }
  return texts[layout] ?? [t('标题'), t('正文')]
}

/** Stands beside the text, so that the page's colour stays visible. */
async function examplePicture({ layout }: Slide): Promise<Blob | undefined> {
  return layout === 'feature' ? loadArtwork('backgrounds/alpine.jpg').catch(() => undefined) : undefined
}

let previewLook = ''
let layouts: Layouts = new Map()

/** Answers with the same layouts as before until a page with another theme, colour or shape comes. */
export function layoutsFor({ theme, backgroundColor: ownColor }: Slide, aspectRatio: AspectRatio): Layouts {
  const backgroundColor = readSlideBackgroundColor(ownColor)
  const look = JSON.stringify([theme, backgroundColor, aspectRatio])
  if (look === previewLook) return layouts
  previewLook = look
  const knownTheme = Object.hasOwn(themes, theme) ? theme : 'night'
  layouts = new Map(
    [...$<HTMLSelectElement>('#slide-layout').options].map(({ value, text }) => {
      const [title, body] = exampleTexts(value)
      const page = newSlide(title, knownTheme, value, body)
      const example = { ...page, ...(backgroundColor && { backgroundColor }), aspectRatio }
      return [value, { label: text, example }]
    }),
  )
  return layouts
}

const nextFrame = () => new Promise(resolve => requestAnimationFrame(resolve))

async function draw(canvas: HTMLCanvasElement, { example }: LayoutEntry): Promise<void> {
  // What surrounds the canvas is painted first.
  await nextFrame()
  const image = await examplePicture(example)
  if (canvas.isConnected) await drawAuthoredSlide(canvas, { ...example, ...(image && { image }) }, displayScale(canvas))
}

/** Draws the example as soon as the canvas is shown, and again when it is shown in another size. */
export function showExample(canvas: HTMLCanvasElement, entry: LayoutEntry): void {
  const sizes = new ResizeObserver(() => {
    if (!canvas.isConnected) sizes.disconnect()
    else if (canvas.clientWidth) draw(canvas, entry).catch(() => {})
  })
  sizes.observe(canvas)
}

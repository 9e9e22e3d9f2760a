// A contact sheet: many small drawings with their names, for looking at.
import { drawAuthoredSlide, drawObjects } from '../../slides/slide-objects.ts'
import type { SlideObject, SteppedSlide } from '../../slides/types.ts'

export interface Tile {
  label: string
  element: HTMLElement
}

export type Sheet = () => Promise<Tile[]>

export async function pageTile(
  label: string,
  slide: SteppedSlide,
  { scale = 0.3, ...options }: { scale?: number } & Parameters<typeof drawAuthoredSlide>[3] = {},
): Promise<Tile> {
  const element = document.createElement('canvas')
  await drawAuthoredSlide(element, slide, scale, options)
  return { label, element }
}

/** One object, drawn large enough to see its edges, on a ground of its own. */
export async function objectTile(
  label: string,
  object: Partial<SlideObject>,
  { width = 300, height = 200, ground = '#ffffff' } = {},
): Promise<Tile> {
  const element = document.createElement('canvas')
  element.width = width
  element.height = height
  const context = element.getContext('2d')!
  context.fillStyle = ground
  context.fillRect(0, 0, width, height)
  await drawObjects(context, [{ x: 40, y: 35, width: width - 80, height: height - 70, ...object }])
  return { label, element }
}

/** A picture that ships with the program. */
export async function picture(path: string): Promise<Blob> {
  const response = await fetch(`/assets/${path}`)
  if (!response.ok) throw new Error(`There is no picture ${path}`)
  return response.blob()
}

/** A picture whose corners and middle can be told apart. */
export function testPicture(width = 400, height = 300, type = 'image/png'): Promise<Blob> {
  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = height
  const context = canvas.getContext('2d')!
  const colors = ['#d9544f', '#4f8fd9', '#58a55c', '#e2a93b']
  for (const [index, color] of colors.entries()) {
    context.fillStyle = color
    context.fillRect(index % 2 ? width / 2 : 0, index > 1 ? height / 2 : 0, width / 2, height / 2)
  }
  context.fillStyle = '#ffffff'
  context.beginPath()
  context.arc(width / 2, height / 2, Math.min(width, height) / 5, 0, 2 * Math.PI)
  context.fill()
  return new Promise((resolve, reject) =>
    canvas.toBlob(blob => (blob ? resolve(blob) : reject(new Error('No picture'))), type),
  )
}

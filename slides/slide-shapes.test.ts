/*
 * Checks the shape catalog in two passes. The first looks up ids in the test process itself. The
 * second opens the module in a browser page, since measuring a path and asking whether a point
 * lies in it need one. The page hands back plain data, and the expectations run outside it.
 */
import { expect, test } from 'vitest'
import { openPart } from '../testing/browser.ts'
import { iconGroups, shapeGroups, slideShape } from './slide-shapes.ts'

test('shapes and icons are found by their own ids only', () => {
  expect(shapeGroups.map(({ items }) => items.length)).toEqual([19, 8, 9, 6, 6])
  expect(iconGroups.map(({ items }) => items.length)).toEqual([8, 9, 8, 8, 10, 5])
  const all = [...shapeGroups, ...iconGroups].flatMap(({ items }) => items)
  // Compares by identity: of two items with one id the lookup map keeps the later, so the earlier
  // would be listed here.
  expect(all.filter(item => slideShape(item.id) !== item)).toEqual([])
  expect(slideShape('heart')).toMatchObject({ line: false, path: slideShape('icon-heart')?.path })
  expect(slideShape('icon-heart')).toMatchObject({ line: true, icon: true, keywords: '收藏 喜欢' })
  // 'constructor' would be found on a plain object, but not in a Map.
  for (const id of ['search', '', 'constructor', 'flowChartTape', undefined]) expect(slideShape(id)).toBeUndefined()
})

test('every outline is whole, stays in its box, and shows as a symbol', async () => {
  const { page, errors, close } = await openPart('slides/slide-shapes.ts')
  const { outside, dashes, parts, ring } = await page.evaluate(() => {
    // The callback runs inside the page, out of reach of the imports above, so the module comes
    // from the window.
    const { iconGroups, shapeGroups, shapeSymbol, slideShape } = Reflect.get(
      window,
      'part',
    ) as typeof import('./slide-shapes.ts')
    const symbolOf = (id: string) => shapeSymbol(slideShape(id)!)
    const outside: string[] = []
    const argumentCounts: Record<string, number> = { M: 2, L: 2, H: 1, V: 1, Q: 4, C: 6, A: 7, Z: 0 }
    for (const item of [...shapeGroups, ...iconGroups].flatMap(({ items }) => items)) {
      const symbol = shapeSymbol(item)
      document.body.append(symbol)
      const { x, y, width, height } = symbol.querySelector('path')!.getBBox()
      // A browser draws a broken path up to its fault and says nothing.
      const isWhole = item.path.match(/[A-Z][^A-Z]*/g)!.every(part => {
        // Z leaves an empty string, which must be dropped to count as no arguments.
        const numbers = part.slice(1).trim().split(' ').filter(Boolean)
        return numbers.every(text => Number.isFinite(Number(text))) && numbers.length === argumentCounts[part[0]!]
      })
      // Only the longer side needs length: a flat line measures 22 by 0 and passes.
      const fits = x >= 0.5 && y >= 0.5 && x + width <= 23.6 && y + height <= 23.6 && Math.max(width, height) > 11
      if (!fits || !isWhole) outside.push(item.id)
    }
    const context = document.createElement('canvas').getContext('2d')!
    const donut = new Path2D(slideShape('donut')!.path)
    return {
      outside,
      dashes: symbolOf('dashLine').querySelector('path')?.getAttribute('stroke-dasharray'),
      parts: [...symbolOf('solidLineArrow').querySelectorAll('path')].map(path => path.getAttribute('fill')),
      ring: [12, 4].map(y => context.isPointInPath(donut, 12, y, 'evenodd')),
    }
  })
  expect(outside).toEqual([])
  expect(dashes).toBe('3 2')
  expect(parts).toEqual(['none', 'currentColor'])
  // The centre lies in both circles and is therefore a hole; y = 4 lies in the outer one only.
  expect(ring).toEqual([false, true])
  expect(errors).toEqual([])
  await close()
})

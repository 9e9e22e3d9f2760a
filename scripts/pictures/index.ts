// The pictures by their ids, drawn in a page.

import { drawLantern } from './alley.ts'
import { drawCandles } from './candles.ts'
import { drawFamily } from './crafts.ts'
import { drawDragonBoat } from './dragon-boat.ts'
import { drawGathering } from './gathering.ts'
import { drawAlpine, drawTwilight, drawViolet } from './mountains.ts'
import { drawMeeting, drawSilk } from './quiet.ts'
import { drawSpring } from './spring.ts'
import { drawBlueHour, drawCoast, drawMist, drawMoon } from './waters.ts'
import { drawAutumn, drawBamboo } from './woods.ts'

const quality = 0.82

/**
 * The table holds the functions and not their canvases, so a picture is drawn anew at each call,
 * and no other is drawn with it.
 */
const drawings: Record<string, () => OffscreenCanvas> = {
  alpine: drawAlpine,
  twilight: drawTwilight,
  violet: drawViolet,
  coast: drawCoast,
  'blue-hour': drawBlueHour,
  mist: drawMist,
  moon: drawMoon,
  family: drawFamily,
  'dragon-boat': drawDragonBoat,
  autumn: drawAutumn,
  bamboo: drawBamboo,
  spring: drawSpring,
  lantern: drawLantern,
  silk: drawSilk,
  meeting: drawMeeting,
  candles: drawCandles,
  gathering: drawGathering,
}

/** The picture as a JPEG file in base64. */
export async function drawPicture(id: string): Promise<string> {
  // An id that the table doesn't have makes this call throw, which reaches the caller as a
  // rejected promise.
  const file = await drawings[id]!().convertToBlob({ type: 'image/jpeg', quality })
  const reader = new FileReader()
  // The handlers are set before the read begins. A failed read rejects with the reader's event,
  // not with an `Error`.
  await new Promise((resolve, reject) => {
    reader.onload = resolve
    reader.onerror = reject
    reader.readAsDataURL(file)
  })
  // The result reads `data:image/jpeg;base64,…`, and base64 has no comma, so the second part is
  // the whole file.
  return String(reader.result).split(',')[1]!
}

// The pictures by their ids, drawn in a page.
import { drawLantern } from './alley.ts'
import { drawAutumn } from './autumn.ts'
import { drawBamboo } from './bamboo.ts'
import { drawCandles } from './candles.ts'
import { drawFamily } from './crafts.ts'
import { drawDragonBoat } from './dragon-boat.ts'
import { drawGathering } from './gathering.ts'
import { drawHall } from './hall.ts'
import { drawBlueHour, drawMist } from './lakes.ts'
import { drawAlpine, drawTwilight, drawViolet } from './mountains.ts'
import { drawMeeting, drawSilk } from './quiet.ts'
import { drawCoast, drawMoon } from './sea.ts'
import { drawSpring } from './spring.ts'

/**
 * From 0 to 1, as the canvas takes it for lossy types such as JPEG.
 */
const quality = 0.82

/**
 * Holds the functions and not their canvases, so nothing is drawn until an id is asked for.
 */
const drawings: Record<string, () => OffscreenCanvas> = {
  'blue-hour': drawBlueHour,
  alpine: drawAlpine,
  coast: drawCoast,
  bamboo: drawBamboo,
  twilight: drawTwilight,
  mist: drawMist,
  autumn: drawAutumn,
  spring: drawSpring,
  lantern: drawLantern,
  'dragon-boat': drawDragonBoat,
  moon: drawMoon,
  candles: drawCandles,
  silk: drawSilk,
  gathering: drawGathering,
  family: drawFamily,
  meeting: drawMeeting,
  violet: drawViolet,
  hall: drawHall,
}

/** The picture as a JPEG file in base64. */
export async function drawPicture(id: string): Promise<string> {
  // An id without an entry gives undefined here, and calling that rejects the promise.
  const file = await drawings[id]!().convertToBlob({ type: 'image/jpeg', quality })
  const reader = new FileReader()
  // The reader reports by events, so they are wrapped in a promise; a failed read rejects it and
  // no result is taken.
  await new Promise((resolve, reject) => {
    reader.onload = resolve
    reader.onerror = reject
    reader.readAsDataURL(file)
  })
  // A data URL reads `data:image/jpeg;base64,…`, and base64 has no comma, so the second piece is
  // the whole file.
  return String(reader.result).split(',')[1]!
}

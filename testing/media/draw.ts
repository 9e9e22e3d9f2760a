// Draws the sample media anew, with Debian's ffmpeg: `node testing/media/draw.ts`. They are committed, so that
// tests need no encoder.
import { execFileSync } from 'node:child_process'
import { join } from 'node:path'

const picture = (seconds: number) => `-f lavfi -i testsrc=size=320x180:rate=25:duration=${seconds}`
const tone = (seconds: number) => `-f lavfi -i sine=frequency=220:duration=${seconds}`
const film = '-c:v libx264 -preset veryslow -crf 34 -pix_fmt yuv420p -c:a aac -b:a 16k -ac 1'
const phoneFilm =
  '-c:v libx265 -x265-params log-level=error -crf 38 -tag:v hvc1 -pix_fmt yuv420p -c:a aac -b:a 16k -ac 1'

const samples = {
  'film.mp4': `${picture(4)} ${tone(4)} ${film}`,
  'clip.mp4': `${picture(2)} ${tone(2)} ${film}`,
  // As phones record it; the browser reads its length and its sound, but no picture.
  'phone.mp4': `${picture(4)} ${tone(4)} ${phoneFilm}`,
  'music.mp3': `${tone(4)} -c:a libmp3lame -b:a 16k -ac 1`,
}

for (const [name, options] of Object.entries(samples)) {
  const target = join(import.meta.dirname, name)
  const output = ['-movflags', '+faststart', '-map_metadata', '-1', target]
  execFileSync('ffmpeg', ['-v', 'error', '-y', ...options.split(' '), ...output])
}

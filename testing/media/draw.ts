// Draws the sample media anew, with Debian's ffmpeg: `node testing/media/draw.ts`. They are committed, so that
// tests need no encoder.
import { execFileSync } from 'node:child_process'
import { join } from 'node:path'

const picture = ['-f', 'lavfi', '-i', 'testsrc=size=320x180:rate=25:duration=4']
const tone = ['-f', 'lavfi', '-i', 'sine=frequency=220:duration=4']
const sound = ['-c:a', 'aac', '-b:a', '16k', '-ac', '1']

const samples: Record<string, string[]> = {
  'film.mp4': [
    ...picture,
    ...tone,
    '-c:v',
    'libx264',
    '-preset',
    'veryslow',
    '-crf',
    '34',
    '-pix_fmt',
    'yuv420p',
    ...sound,
  ],
  // As phones record it; the browser reads its length and its sound, but no picture.
  'phone.mp4': [
    ...picture,
    ...tone,
    '-c:v',
    'libx265',
    '-x265-params',
    'log-level=error',
    '-crf',
    '38',
    '-tag:v',
    'hvc1',
    '-pix_fmt',
    'yuv420p',
    ...sound,
  ],
  'music.mp3': [...tone, '-c:a', 'libmp3lame', '-b:a', '16k', '-ac', '1'],
}

for (const [name, options] of Object.entries(samples)) {
  const target = join(import.meta.dirname, name)
  execFileSync('ffmpeg', ['-v', 'error', '-y', ...options, '-movflags', '+faststart', '-map_metadata', '-1', target])
}

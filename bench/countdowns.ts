// How soon the countdown tasks are listed when their wallpapers are long films.
import type { Page } from 'playwright-core'
import { countdownTask } from '../testing/media.ts'
import { startProgram } from '../testing/program.ts'
import { type Measure, median } from './measure.ts'

const taskCount = 10
const wallpaperBytes = 20e6
const rounds = 7

/**
 * Both calls write the same keys, from task:0 to task:9, so the tasks with films take the place of
 * those without.
 */
async function storeTasks(page: Page, withFiles: boolean): Promise<void> {
  const tasks = Array.from({ length: taskCount }, (_, index) => ({
    ...countdownTask,
    id: String(index),
    title: `倒计时 ${index}`,
    ...(withFiles && { background: 'file', wallpaperName: `${index}.mp4` }),
  }))
  // The script goes over as text, so the page itself resolves the import, and the tasks and
  // numbers are written into it beforehand. Each film is filled with a number of its own, so no
  // two have the same bytes.
  await page.evaluate(`import('/storage.js').then(async ({ storage }) => {
    for (const [index, task] of ${JSON.stringify(tasks)}.entries()) {
      const bytes = new Uint8Array(${wallpaperBytes}).fill(index + 1)
      const wallpaper = ${withFiles} ? new File([bytes], index + '.mp4', { type: 'video/mp4' }) : undefined
      await storage.write(access => access.put('countdowns', 'task:' + index, { ...task, wallpaper }))
    }
  })`)
}

/** In a page that has just started, from the click to the painted list. */
async function timeOpening(page: Page): Promise<number> {
  // The round before ended in the countdown mode. This leaves it before the page starts anew.
  await page.click('#mode-bible')
  await page.reload()
  await page.waitForSelector('#workbench-toggle:enabled')
  return page.evaluate(async count => {
    const paint = () => new Promise(painted => requestAnimationFrame(() => setTimeout(painted)))
    const start = performance.now()
    document.querySelector<HTMLElement>('#mode-countdown')!.click()
    // Looks right after the click and then after each painted frame, so the time ends with the
    // first look that finds all the entries.
    while (document.querySelectorAll('#countdown-list .imported-file-pick').length < count) await paint()
    return performance.now() - start
  }, taskCount)
}

async function timeOpenings(page: Page, withFiles: boolean): Promise<number> {
  await storeTasks(page, withFiles)
  const times: number[] = []
  for (let round = 0; round < rounds; round += 1) times.push(await timeOpening(page))
  return median(times)
}

export async function measureCountdowns(): Promise<Measure[]> {
  const program = await startProgram()
  try {
    const page = await program.console()
    await page.waitForSelector('#workbench-toggle:enabled')
    // The bare times have to come first: after the second storeTasks the tasks have their films.
    const bareMs = await timeOpenings(page, false)
    const name = 'the first list of ten countdowns with films of 20 MB behind them, against the same without'
    return [{ name, ms: await timeOpenings(page, true), bareMs, limit: 3 }]
  } finally {
    await program.close()
  }
}

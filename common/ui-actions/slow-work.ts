// A word about work that takes its time.

/** Most frames are on the screens sooner, and a word about the way there would only flicker. */
const quickMs = 100

/** Says it when the work has no outcome by then. */
export async function sayIfSlow<T>(work: Promise<T>, say: () => void): Promise<T> {
  const timer = setTimeout(say, quickMs)
  try {
    return await work
  } finally {
    clearTimeout(timer)
  }
}

// What the sign-in screens keep in `localStorage`. Where it can't be used, nothing is kept.

export function recall(key: string): string {
  try {
    return localStorage.getItem(key) ?? ''
  } catch {
    return ''
  }
}

/** An empty text forgets the last one. */
export function remember(key: string, text: string): void {
  try {
    if (text) localStorage.setItem(key, text)
    else localStorage.removeItem(key)
  } catch {
    // Not saved: the choice lasts until the page is closed.
  }
}

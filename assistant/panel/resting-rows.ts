// What would start something else rests while the assistant is busy. Most steps are over before a hand could reach a
// row: a long list is only touched when one takes longer. Whatever is pressed until then is refused where it leads.

const patienceMs = 200

const resting = '[data-acts], [aria-haspopup="menu"]'

export interface RestingRows {
  /** After the assistant may have become busy, or free again. */
  follow(isBusy: boolean): void
  /** Rows are as they were made until they have been here. */
  receive(row: HTMLElement): void
}

export function createRestingRows(list: HTMLElement): RestingRows {
  let isResting = false
  let timer: ReturnType<typeof setTimeout> | undefined

  function receive(row: HTMLElement): void {
    for (const control of row.querySelectorAll<HTMLButtonElement>(resting)) control.disabled = isResting
    const lines = [row, ...row.querySelectorAll<HTMLElement>('[data-drags]')]
    for (const line of lines) if ('drags' in line.dataset) line.draggable = !isResting
  }

  function change(rests: boolean): void {
    clearTimeout(timer)
    timer = undefined
    if (rests === isResting) return
    isResting = rests
    receive(list)
  }

  return {
    follow(isBusy) {
      if (!isBusy) change(false)
      else if (!isResting) timer ??= setTimeout(() => change(true), patienceMs)
    },
    receive,
  }
}

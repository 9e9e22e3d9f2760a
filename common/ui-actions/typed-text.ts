// Follows what is typed into a search field, also through an input method.

/** Korean input methods keep a whole syllable until the next key. Unlike Pinyin, kana or single letters it is text by then. */
const syllables = /^[가-힣]+$/

/** For what is searched while it is typed: `wait` is called as long as an input method still puts the text together. */
export function whenTyped(field: HTMLInputElement, search: () => void, wait: () => void = () => {}): void {
  /** What an input method is putting together. */
  let composed: string | undefined
  /** A click on what was found ends the composition, and must still find it there. */
  let searched: string | undefined

  function follow(): void {
    const isNew = field.value !== searched
    const isText = composed === undefined || syllables.test(composed)
    searched = composed && isText ? field.value : undefined
    if (!isText) wait()
    else if (isNew) search()
  }

  field.addEventListener('compositionstart', () => {
    composed = ''
    follow()
  })
  field.addEventListener('compositionend', () => {
    composed = undefined
    follow()
  })
  field.addEventListener('input', event => {
    const { isComposing, data } = event as InputEvent
    if (isComposing) composed = data ?? ''
    // What the program writes into the field ends a composition without an event.
    else if (composed) composed = searched = undefined
    follow()
  })
}

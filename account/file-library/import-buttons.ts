// The buttons "从资料库导入" beside the console's file inputs. Inputs come and go with their areas, and so do the
// upload buttons that stand for them: the buttons follow.
import { t } from '../../common/i18n.ts'
import { actionIcon, button as createButton, fileButtons } from '../../common/ui-actions.ts'

export interface ImportPlace {
  input: HTMLInputElement
  trigger: HTMLButtonElement
}

export interface ImportButtons {
  /** Whether the library can be used at all. */
  show(isAvailable: boolean): void
}

/**
 * The record behind one import button. The anchor may be the trigger itself, when no upload
 * control stands for the input.
 */
interface Placed extends ImportPlace {
  /** What the operator sees of the input. */
  anchor: HTMLElement
  button: HTMLButtonElement
  watcher: MutationObserver
}

/** Inputs, one with a second button that opens its chooser. */
const places: readonly [inputId: string, triggerId?: string][] = [
  ['presentation-file'],
  ['media-files'],
  ['media-files', 'media-empty-import'],
  ['slide-image'],
  ['slide-background-file'],
  ['slide-insert-picture'],
  ['slide-insert-media'],
  ['slide-insert-audio'],
  ['assistant-media-files'],
]
const uploadHost = '.file-upload-control'
/** Whatever changes a place. The upload buttons hold inputs of their own, which have no such id. */
const concerned = [uploadHost, '#media-empty-import', ...places.map(([inputId]) => `#${inputId}`)].join()

const find = <Kind extends HTMLElement>(id: string) => document.getElementById(id) as Kind | null

/**
 * Tries the id given in `places`, then the one that `fileButtons` holds for the input, and without
 * either takes the first button inside the input's parent. An id that leads to no element gives
 * null; the parent is not searched then.
 */
function findTrigger(inputId: string, triggerId: string | undefined): HTMLButtonElement | null {
  const id = triggerId ?? fileButtons.get(inputId)
  if (id) return find(id)
  return find(inputId)?.parentElement?.querySelector('button') ?? null
}

/**
 * The second entry of 'media-files' has to stay beside its own button: looked up by the input's
 * id, it would land at the same upload control as the first.
 */
function findAnchor(inputId: string, trigger: HTMLButtonElement): HTMLElement {
  if (trigger.id === 'media-empty-import') return trigger
  return document.querySelector<HTMLElement>(`${uploadHost}[data-upload-for="${inputId}"]`) ?? trigger
}

/**
 * Looks inside the nodes too, because an area that is put in or taken out as a whole is reported
 * only by its outermost node.
 */
const changesPlaces = ({ addedNodes, removedNodes }: MutationRecord): boolean =>
  [...addedNodes, ...removedNodes].some(
    node => node instanceof Element && (node.matches(concerned) || node.querySelector(concerned) !== null),
  )

export function setupImportButtons(open: (place: ImportPlace, button: HTMLButtonElement) => void): ImportButtons {
  const placed = new Map<string, Placed>()
  // Buttons are placed even while this is false; they just stay hidden until `show(true)`.
  let isAvailable = false

  function update({ input, trigger, anchor, button }: Placed): void {
    button.hidden = !isAvailable || anchor.hidden
    button.disabled = trigger.disabled || input.disabled
  }

  // Does nothing for an unknown key, so `scan` may call it before the first placing as well.
  function remove(key: string): void {
    placed.get(key)?.watcher.disconnect()
    placed.get(key)?.button.remove()
    placed.delete(key)
  }

  function place(key: string, input: HTMLInputElement, trigger: HTMLButtonElement, anchor: HTMLElement): void {
    const isBesideAdd = trigger.id === 'media-add'
    const button = createButton(
      t(isBesideAdd ? '资料库' : '从资料库导入'),
      () => open({ input, trigger }, button),
      `cloud-library-import${isBesideAdd ? ' text' : ''}`,
    )
    if (isBesideAdd) button.ariaLabel = t('从资料库导入')
    actionIcon(button, 'folder', { adaptive: isBesideAdd || trigger.id === 'presentation-import' })
    if (isBesideAdd) anchor.before(button)
    else anchor.after(button)
    const entry: Placed = { input, trigger, anchor, button, watcher: new MutationObserver(() => update(entry)) }
    // The set drops the repeat when trigger and anchor are one element. `update` reads nothing but
    // these two attributes, and it writes only to the new button, which is not watched, so it
    // cannot set itself off.
    for (const element of new Set([input, trigger, anchor])) {
      entry.watcher.observe(element, { attributeFilter: ['hidden', 'disabled'] })
    }
    placed.set(key, entry)
    update(entry)
  }

  function scan(): void {
    for (const [inputId, triggerId] of places) {
      // Keeps the two entries of 'media-files' apart: one is stored under 'media-files', the other
      // under 'media-empty-import'.
      const key = triggerId ?? inputId
      const input = find<HTMLInputElement>(inputId)
      const trigger = findTrigger(inputId, triggerId)
      const known = placed.get(key)
      const anchor = trigger && findAnchor(inputId, trigger)
      // Compares the elements themselves: an input that was replaced by another with the same id
      // fails here, and its button and watcher are made anew.
      const isPlaced = known?.input === input && known?.anchor === anchor && known.button.isConnected
      if (isPlaced) continue
      remove(key)
      if (input && trigger && anchor) place(key, input, trigger, anchor)
    }
  }

  // The observer below reports later changes only, so what already stands on the page needs this
  // first pass.
  scan()
  new MutationObserver(records => {
    if (records.some(changesPlaces)) scan()
  }).observe(document.body, { childList: true, subtree: true })

  return {
    show(next) {
      isAvailable = next
      for (const entry of placed.values()) update(entry)
    },
  }
}

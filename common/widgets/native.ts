// What stands between a native form element and the widget in front of it. The element stays the truth:
// the widget reads it at every render, writes each choice into it and announces it like a native choice.
import { element } from '../ui-actions.ts'

/** Puts a property on this one element; the returned operation gives it back what it had. */
function replaceProperty(target: HTMLElement, name: string, property: PropertyDescriptor): () => void {
  const former = Object.getOwnPropertyDescriptor(target, name)
  Object.defineProperty(target, name, { configurable: true, enumerable: true, ...property })
  return () => {
    if (former) Object.defineProperty(target, name, former)
    else Reflect.deleteProperty(target, name)
  }
}

function inheritedProperty(target: object, name: string): PropertyDescriptor | undefined {
  for (let owner: object | null = target; owner; owner = Object.getPrototypeOf(owner)) {
    const property = Object.getOwnPropertyDescriptor(owner, name)
    if (property) return property
  }
  return undefined
}

/** Page code sets values without any event: it must move the widget as well. */
export function watchProperty(target: HTMLElement, name: 'value' | 'selectedIndex', changed: () => void): () => void {
  const inherited = inheritedProperty(target, name)
  return replaceProperty(target, name, {
    get() {
      return inherited?.get?.call(target)
    },
    set(value: unknown) {
      inherited?.set?.call(target, value)
      changed()
    },
  })
}

export function replaceMethod(target: HTMLElement, name: 'click' | 'focus', method: () => void): () => void {
  return replaceProperty(target, name, { value: method, writable: true })
}

/** Makes the element's focus and a click on its label act on the widget. */
export function leadFocus(target: HTMLInputElement, focus: () => void): void {
  replaceMethod(target, 'focus', focus)
  target.addEventListener('click', event => {
    // The browser would open its own picker.
    event.preventDefault()
    focus()
  })
}

/** Sets an attribute until the returned operation puts the former state back. */
export function replaceAttribute(target: Element, name: string, value: string): () => void {
  const former = target.getAttribute(name)
  target.setAttribute(name, value)
  return () => {
    if (former === null) target.removeAttribute(name)
    else target.setAttribute(name, former)
  }
}

/** Merges all requests of a turn into one call at its end. */
export function mergeRequests(run: () => void): { request(): void; stop(): void } {
  let waiting = false
  let stopped = false
  return {
    request() {
      if (waiting || stopped) return
      waiting = true
      queueMicrotask(() => {
        waiting = false
        if (!stopped) run()
      })
    },
    stop() {
      stopped = true
    },
  }
}

/** Calls once the form has its first values back: the event itself comes before them. */
export function afterReset(form: HTMLFormElement | null, run: () => void, signal?: AbortSignal): void {
  const runLater = () => {
    setTimeout(() => {
      if (!signal?.aborted) run()
    })
  }
  form?.addEventListener('reset', runLater, { signal })
}

export function announceChoice(target: HTMLElement): void {
  target.dispatchEvent(new Event('input', { bubbles: true }))
  target.dispatchEvent(new Event('change', { bubbles: true }))
}

/** The page hears of a choice from the native element alone, and reads it there, not in the kit's own fields. */
export function keepEventsInside(host: HTMLElement): void {
  host.dataset.standIn = ''
  // The kit listens on the same element, so these reach it all the same.
  for (const type of ['input', 'change']) host.addEventListener(type, event => event.stopPropagation())
}

/** Told when the widget's panel opens and closes: Escape then closes the panel, not the dialog around it. */
export function guardEscape(host: HTMLElement): (isOpen: boolean) => void {
  const guard = (event: KeyboardEvent) => {
    if (event.key === 'Escape' && host.checkVisibility()) event.preventDefault()
  }
  return isOpen => {
    if (isOpen) document.addEventListener('keydown', guard, { capture: true })
    else document.removeEventListener('keydown', guard, { capture: true })
  }
}

const popupRoots = '[popover], dialog, [data-control-popup-root]'

/**
 * Where a widget's popup opens: outside a modal dialog it would lie behind it. The place is an element of
 * its own, so that a page which replaces its content cannot take the popup away from the kit.
 */
export function popupContainer(widget: Element): HTMLElement {
  const root = widget.closest<HTMLElement>(popupRoots) ?? document.body
  // A full-window page makes all that lay beside it inert, an older place as well.
  const known = root.querySelector<HTMLElement>(':scope > .kit-popups:not([inert])')
  if (known) return known
  const place = element('div', 'kit-popups')
  keepEventsInside(place)
  root.append(place)
  return place
}

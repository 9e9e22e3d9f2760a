// Puts the select widget in front of every select of the page, also of those added later.
import { widgetRoots } from './roots.tsx'
import { enhanceSelect, selectAdapters, selectHostClass } from './select.tsx'

const watchedAttributes = ['disabled', 'hidden', 'selected', 'label', 'value', 'required', 'aria-label']
const selectParts: ReadonlySet<string> = new Set(['select', 'option', 'optgroup', 'fieldset'])

/** A workspace's selects wait for its first opening: all together they would hold up the console's start. */
const shownSelects = 'select:not([hidden], .slide-workspace[hidden] *)'

function scan(): void {
  for (const select of document.querySelectorAll<HTMLSelectElement>(shownSelects)) {
    if (!selectAdapters.has(select)) enhanceSelect(select)
  }
  for (const { select, update, dispose } of [...selectAdapters.values()]) {
    if (select.isConnected) update()
    else dispose()
  }
  for (const [host, root] of widgetRoots) {
    if (host.isConnected) continue
    root.unmount()
    widgetRoots.delete(host)
  }
}

function holdsSelect(node: Node): boolean {
  return (
    node instanceof Element &&
    !node.classList.contains(selectHostClass) &&
    (node.matches('select') || node.querySelector('select') !== null)
  )
}

/** A widget's own rendering lies inside its host and must never start another scan. */
function concernsSelect({ type, target, addedNodes, removedNodes }: MutationRecord): boolean {
  if (type === 'characterData') return target.parentElement instanceof HTMLOptionElement
  if (!(target instanceof Element)) return false
  const isConcerned =
    selectParts.has(target.localName) ||
    (type === 'attributes'
      ? target.matches('.slide-workspace:not([hidden])')
      : [...addedNodes, ...removedNodes].some(holdsSelect))
  // Asked last: it climbs the whole page, and long lists change hundreds of nodes at once.
  return isConcerned && !target.closest(`.${selectHostClass}`)
}

export function initializeSelects(): void {
  // An open list takes Escape first; a modal dialog around it would otherwise close with it.
  document.addEventListener(
    'keydown',
    event => {
      if (event.key !== 'Escape' || !(event.target instanceof Element)) return
      const combobox = event.target.closest('.ant-select')?.querySelector('[role="combobox"]')
      if (combobox?.ariaExpanded === 'true') event.preventDefault()
    },
    { capture: true },
  )
  scan()
  new MutationObserver(records => {
    const hostLeft = [...widgetRoots.keys()].some(host => !host.isConnected)
    if (hostLeft || records.some(concernsSelect)) scan()
  }).observe(document.body, {
    subtree: true,
    childList: true,
    characterData: true,
    attributes: true,
    attributeFilter: watchedAttributes,
  })
}

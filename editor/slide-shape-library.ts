// The picker of shapes and icons. It opens at whichever button asks for an item, and hands the item to it.
import { t } from '../common/i18n.ts'
import {
  actionIcon,
  button,
  createSharedPopover,
  element,
  iconButton,
  moveInGrid,
  namedGroup,
  searchBox,
  writeHidden,
} from '../common/ui-actions.ts'
import { type CatalogGroup, type CatalogItem, iconGroups, shapeGroups, shapeSymbol } from '../slides/slide-shapes.ts'
import { findItems } from './slide-shape-library/search.ts'
import type { ShapeLibrary } from './types.ts'

/**
 * Builds one panel with two tabs, a list of categories, a search field and a grid of samples,
 * which stays in the page between openings. The request, tab and category in the closure are the
 * shared state; the grid is redrawn from them and from the search text. Opening stores the
 * request, empties the search and goes to the tab and category of the item in use. A click on a
 * sample closes the panel and passes the item to the stored request.
 */
type ShapeRequest = Parameters<ShapeLibrary['open']>[1]

const tabs = {
  shapes: { label: '形状', icon: 'shape', groups: shapeGroups },
  icons: { label: '图标', icon: 'star', groups: iconGroups },
} as const
type Tab = keyof typeof tabs

/**
 * Takes the id first, so that the result fits both find and some. An undefined id matches no item
 * that has one, and callers then fall back to a default.
 */
const holds = (id: string | undefined) => (group: CatalogGroup) => group.items.some(item => item.id === id)

export function createShapeLibrary(parent: HTMLElement): ShapeLibrary {
  let request: ShapeRequest | undefined
  let tab: Tab = 'shapes'
  let category: CatalogGroup = shapeGroups[0]!

  const panel = element('div', 'shape-library')
  panel.id = 'slide-shape-palette'
  panel.ariaLabel = t('图形库')
  const popover = createSharedPopover(panel)

  const tabGroup = namedGroup('segmented', t('图形库'))
  const tabButtons = (Object.keys(tabs) as Tab[]).map(id => {
    const made = actionIcon(
      button(t(tabs[id].label), () => showTab(id)),
      tabs[id].icon,
    )
    tabGroup.append(made)
    return { id, made }
  })
  const header = element('header')
  header.append(tabGroup, iconButton(t('关闭'), 'close', popover.close))

  const { box, field: search } = searchBox(t('搜索形状或图标'))

  const categories = namedGroup('shape-categories', t('分类'))
  const heading = element('h3')
  heading.id = 'slide-shape-samples-heading'
  const grid = element('div', 'shape-grid')
  grid.role = 'group'
  grid.setAttribute('aria-labelledby', heading.id)
  const empty = element('p', 'empty-text', t('没有找到匹配的图形'))
  empty.role = 'status'
  const samples = element('div', 'shape-samples')
  samples.append(heading, grid, empty)
  const body = element('div', 'shape-library-body')
  body.append(categories, samples)
  panel.append(header, box, body)
  parent.append(panel)

  function choose(item: CatalogItem): void {
    const current = request
    // Closing comes before the handing over, so the receiver doesn't run while the picker is still
    // waiting for a choice.
    popover.close()
    current?.choose(item)
  }

  function sample(item: CatalogItem): HTMLButtonElement {
    const made = button('', () => choose(item))
    const name = t(item.name)
    made.ariaLabel = made.title = name
    made.append(shapeSymbol(item), element('span', undefined, name))
    // Samples get a pressed state only if the request names a selected item; otherwise they stay
    // plain buttons.
    if (request?.selected !== undefined) made.ariaPressed = String(item.id === request.selected)
    return made
  }

  function renderSamples(): void {
    const hasQuery = Boolean(search.value.trim())
    // A query looks through all groups of the current tab, not just the chosen category. Spaces
    // alone count as no query.
    const items = hasQuery ? findItems(tabs[tab].groups, search.value) : category.items
    writeHidden(categories, hasQuery)
    heading.textContent = t(hasQuery ? '搜索结果' : category.label)
    writeHidden(empty, items.length > 0)
    grid.replaceChildren(...items.map(sample))
    samples.scrollTop = 0
    popover.place()
  }

  function renderCategories(): void {
    const entries = tabs[tab].groups.map(group => {
      const entry = button(t(group.label), () => {
        category = group
        // The marks change on the existing buttons, so the clicked one keeps its focus. The click
        // comes after the list is complete, so entries can be read here.
        for (const each of entries) each.ariaPressed = String(each === entry)
        renderSamples()
      })
      entry.ariaPressed = String(group === category)
      return entry
    })
    categories.replaceChildren(...entries)
  }

  /** Shows the category that holds the item, else the first one. */
  function showTab(next: Tab, id?: string): void {
    tab = next
    for (const { id: own, made } of tabButtons) made.ariaPressed = String(own === tab)
    const { groups } = tabs[tab]
    // A click on a tab passes no id and so lands on the first group.
    category = groups.find(holds(id)) ?? groups[0]!
    renderCategories()
    renderSamples()
  }

  search.addEventListener('input', renderSamples)
  search.addEventListener('keydown', event => {
    // While an input method composes text, the arrow keys belong to its list of candidates.
    if (event.key !== 'ArrowDown' || event.isComposing) return
    event.preventDefault()
    // Without matches there is no button, and the focus stays in the field.
    grid.querySelector('button')?.focus()
  })
  grid.addEventListener('keydown', event => moveInGrid(event, [...grid.querySelectorAll('button')]))

  return {
    panel,
    open(source, next) {
      // Must be asked before the panel is hidden, as afterwards it is no longer open. A second
      // click on the same button then only closes, while another button gets the panel with its
      // own request.
      const isOwnTrigger = popover.isOpen() && popover.anchor() === source
      panel.hidePopover()
      if (isOwnTrigger) return
      request = next
      search.value = ''
      // Request and search text must be set by now, because showTab draws the samples from both.
      showTab(iconGroups.some(holds(next.selected)) ? 'icons' : 'shapes', next.selected)
      popover.open(source)
      // Only an opening by keyboard moves the focus to the search.
      if (source.matches(':focus-visible')) search.focus({ preventScroll: true })
    },
  }
}

// Widgets of the kit for what stands on the page from its start. The console starts without the kit, which is big; until
// it is there, the native elements serve in its place and look the same.
import { element, keepAction } from '../ui-actions.ts'
import type { RangeSelectField } from './range-selects.tsx'

type Kit = typeof import('./kit.ts')

/** Timeout of the idle callback, for a start that is never idle. */
const longestWaitMs = 2000

let loading: Promise<Kit> | undefined
const waiting: ((kit: Kit) => void)[] = []

async function loadKit(): Promise<Kit> {
  await new Promise(resolve => requestIdleCallback(resolve, { timeout: longestWaitMs }))
  return import('./kit.ts')
}

/**
 * Does it with the kit, which comes in the first idle moment; once it is there, still in this turn. When it can't be
 * loaded, the next one tries again, for all that wait.
 */
function withKit(act: (kit: Kit) => void): void {
  waiting.push(act)
  loading ??= loadKit().catch(error => {
    loading = undefined
    throw error
  })
  void loading.then(kit => {
    while (waiting.length) waiting.shift()!(kit)
  })
}

export const initializeSelects = (): void => withKit(kit => kit.initializeSelects())
export const enhanceSelect = (select: HTMLSelectElement): void => withKit(kit => kit.enhanceSelect(select))
export const showConsoleSuccess = (text: string): void => withKit(kit => kit.showConsoleSuccess(text))

export function enhanceTextColor(input: HTMLInputElement, label: string): void {
  withKit(kit => kit.enhanceTextColor(input, label))
}

export function enhanceTimeInput(input: HTMLInputElement, label: string): void {
  withKit(kit => kit.enhanceTimeInput(input, label))
}

let isKitThere = false

function nativeField({ id, label, options, value, onChange }: RangeSelectField): HTMLElement {
  const field = element('div', 'field')
  const caption = element('label', '', label)
  const select = element('select')
  caption.htmlFor = select.id = id
  select.ariaLabel = label
  select.append(...options.map(([choice, text]) => new Option(text, String(choice), false, choice === value)))
  select.addEventListener('change', () => onChange(options[select.selectedIndex]![0]))
  field.append(caption, select)
  return field
}

export function renderRangeSelects(
  host: HTMLElement,
  fields: readonly RangeSelectField[],
  settings: { compact?: boolean } = {},
): void {
  if (!isKitThere) keepAction(host, () => host.replaceChildren(...fields.map(nativeField)))
  withKit(kit => {
    isKitThere = true
    keepAction(host, () => kit.renderRangeSelects(host, fields, settings))
  })
}

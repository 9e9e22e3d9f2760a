// The keys of the console: which they are, where they hold, and their words in the dialog of shortcuts. What a key
// does is said by whoever does it, so that an area hears its keys without knowing the console around it.

import { isConsoleCovered, isDialogOpen } from './shortcut-keys.ts'

type Modifier = 'Control' | 'Alt' | 'Shift'
type Section = '工作台' | '幻灯片' | '经文' | '诗歌'

interface ConsoleKey {
  /** As the browser names them, letters as capitals. */
  keys: readonly string[]
  /** Control and Command are the same. Shift counts only where it is named. */
  with?: readonly Modifier[]
  /** Whatever other modifier is held, too. */
  withOthers?: true
  /** Else a field keeps the key to itself. */
  inFields?: true
  /** Else it rests behind a dialog and behind a page that covers the console. */
  over?: 'pages' | 'pages and dialogs'
  /** Before any field, menu or input method. */
  first?: true
  /** Asked again and again while it is held. */
  repeats?: true
  words?: Partial<Record<Section, string>>
}

const steps = ['ArrowLeft', 'ArrowRight', 'PageUp', 'PageDown']

/** Where a key stands more than once, the upper row is asked first. */
const table = {
  step: { with: ['Alt', 'Shift'], keys: ['ArrowLeft', 'ArrowRight'], words: { 工作台: '上一项／下一项' } },
  lookupSend: { with: ['Alt'], keys: ['Enter'], withOthers: true, inFields: true },
  boothSend: { with: ['Alt'], keys: ['Enter'], withOthers: true, inFields: true },
  push: { with: ['Alt'], keys: ['Enter'], withOthers: true, inFields: true, words: { 工作台: '上屏预览内容' } },
  black: {
    with: ['Alt'],
    keys: ['B'],
    inFields: true,
    over: 'pages',
    first: true,
    words: { 工作台: '黑屏／恢复画面' },
  },
  notice: { with: ['Shift'], keys: ['F8'], over: 'pages and dialogs', words: { 工作台: '显示／关闭通知' } },
  /** Pages turn once for each press. Where there are none, a held key scrolls on. */
  boothStep: { keys: steps, repeats: true },
  page: { keys: steps, repeats: true, words: { 幻灯片: '上一页／下一页' } },
  search: { with: ['Control'], keys: ['K'], withOthers: true, inFields: true, words: { 经文: '快速查经' } },
  theme: { with: ['Alt'], keys: ['T'], words: { 经文: '上屏主题经文' } },
  /** Held while the verses are clicked. */
  range: { keys: ['Shift'], words: { 经文: '连续选节' } },
  screen: { with: ['Alt'], keys: [...'123456789'], words: { 诗歌: '选择第 1–9 屏' } },
  scroll: { keys: ['ArrowUp', 'ArrowDown'], repeats: true, words: { 经文: '滚动经文', 诗歌: '滚动诗歌' } },
  boothLeave: { keys: ['Escape'], inFields: true, repeats: true },
  drawerClose: { keys: ['Escape'], inFields: true, repeats: true },
} satisfies Record<string, ConsoleKey>

type KeyName = keyof typeof table
export const consoleKeys = Object.entries(table) as [KeyName, ConsoleKey][]

export interface KeyPress {
  event: KeyboardEvent
  target: Element
  /** As it stands in the table. */
  key: string
}

/** Nothing when it has acted; else the next row is asked, or the control that has the focus keeps the key. */
type KeyAnswer = undefined | 'next row' | 'leave it'

const answers = new Map<KeyName, (press: KeyPress) => KeyAnswer>()

/** A check box has no use for the arrows, and keeps the focus after a click. */
const fields = 'input:not([type="checkbox"]), select, textarea, [role="combobox"]'

const isInField = (target: Element): boolean =>
  (target instanceof HTMLElement && target.isContentEditable) || target.closest(fields) !== null

/** Where an input method is at work, which the key itself doesn't always tell. */
let composed: EventTarget | null = null

const isComposing = (event: KeyboardEvent): boolean =>
  event.isComposing || (composed instanceof Node && composed.isConnected)

function keyOf(event: KeyboardEvent, { keys, with: held = [], withOthers }: ConsoleKey): string | undefined {
  const [control, alt] = [event.ctrlKey || event.metaKey, event.altKey]
  const isHeld = { Control: control, Alt: alt, Shift: event.shiftKey }
  if (held.some(each => !isHeld[each])) return undefined
  if (!withOthers && (control !== held.includes('Control') || alt !== held.includes('Alt'))) return undefined
  // Alt and a letter or digit write another character on a Mac.
  const written = event.key.length === 1 ? event.key.toUpperCase() : event.key
  const pressed = alt ? /^(?:Key|Digit)(.)$/.exec(event.code)?.[1] : undefined
  return keys.find(key => key === written || key === pressed)
}

function rests({ inFields, over, first }: ConsoleKey, event: KeyboardEvent, target: Element): boolean {
  if (!first && isComposing(event)) return true
  if (!inFields && isInField(target)) return true
  if (!over && isConsoleCovered()) return true
  return over !== 'pages and dialogs' && isDialogOpen()
}

function hear(event: KeyboardEvent, isFirst: boolean): void {
  const target = event.target instanceof Element ? event.target : document.body
  for (const [name, row] of consoleKeys) {
    const answer = answers.get(name)
    const key = answer && (row.first ?? false) === isFirst ? keyOf(event, row) : undefined
    if (!answer || key === undefined || rests(row, event, target)) continue
    const outcome = event.repeat && !row.repeats ? undefined : answer({ event, target, key })
    if (outcome === 'next row') continue
    if (!outcome) event.preventDefault()
    return
  }
}

function listen(): void {
  window.addEventListener('keydown', event => hear(event, true), { capture: true })
  window.addEventListener('keydown', event => hear(event, false))
  const follow = ({ type, target }: Event) => {
    composed = type === 'compositionstart' ? target : null
  }
  for (const type of ['compositionstart', 'compositionend']) window.addEventListener(type, follow, { capture: true })
}

/** Says what the key does. */
export function answerKey(name: KeyName, answer: (press: KeyPress) => KeyAnswer): void {
  if (!answers.size) listen()
  answers.set(name, answer)
}

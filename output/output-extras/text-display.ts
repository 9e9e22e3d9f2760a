// What the displays have in common that show a frame as text: the speakers' and the captions of the stream.

import type { LiveState } from '../../common/frames/live-state.ts'
import type { DisplayRole } from '../../common/projection-status.ts'
import { element, screenText, writeText } from '../../common/ui-actions.ts'
import { type RoleText, textLanguage, whenWordsChange } from '../../stage/stage.ts'
import { type CurrentText, createCurrentText } from './current-text.ts'

/** How often a display looks for settings that nobody has told it of. */
export const refreshMs = 1000

/** Draws a live state and answers true; fails when its texts cannot be read. */
export type RoleRender = (live: LiveState | null | undefined) => Promise<boolean>

interface Parts {
  section: HTMLElement
  title: HTMLElement
  current: CurrentText
}

export function createParts(role: DisplayRole): Parts {
  document.body.classList.add(`output-${role}`)
  const section = element('section', 'role-output')
  const title = element('h1')
  const current = createCurrentText(role)
  section.append(title, current.element)
  return { section, title, current }
}

/** Puts the text of a frame on the stage; the newest call wins, since slides are read from the library. */
export function createRender(
  stage: HTMLElement,
  { section, title, current }: Parts,
  readText: (live: LiveState | null | undefined) => Promise<RoleText>,
  drawMore: (live: LiveState | null | undefined, text: RoleText) => void = () => {},
): RoleRender {
  new ResizeObserver(current.refit).observe(stage)
  let newest = 0
  let endTime = () => {}
  return async function render(live) {
    newest += 1
    const own = newest
    endTime()
    const text = await readText(live)
    if (own !== newest) return true
    if (section.parentElement !== stage) stage.replaceChildren(section)
    const dark = !live || live.kind === 'black'
    stage.classList.toggle('is-black', dark)
    section.hidden = dark
    writeText(title, screenText(text.title))
    section.lang = textLanguage(text.script || text.text || text.title)
    drawMore(live, text)
    current.show(live, text)
    endTime = whenWordsChange(live, () => void render(live))
    return true
  }
}

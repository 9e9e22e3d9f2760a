// The displays that show a frame as text: the speakers' and the captions of the live stream.

import type { LiveState } from '../../common/frames/live-state.ts'
import { getLanguage, t } from '../../common/i18n.ts'
import type { DisplayRole } from '../../common/projection-status.ts'
import { contrastingTextColor, element, screenText, writeText } from '../../common/ui-actions.ts'
import { frameLabel, outputCopy, type RoleText, textLanguage, whenWordsChange } from '../../stage/stage.ts'
import { type CurrentText, createCurrentText } from './current-text.ts'
import { createPrompter, prompterSource } from './prompter.ts'
import {
  broadcastBackground,
  broadcastBackgroundKey,
  followSetting,
  read,
  readSpeakerMessage,
  speakerMessageKey,
} from './settings.ts'

/** How often a display looks for settings that nobody has told it of. */
const refreshMs = 1000

/** Draws a live state and answers true; fails when its texts cannot be read. */
export type RoleRender = (live: LiveState | null | undefined) => Promise<boolean>

interface Parts {
  section: HTMLElement
  title: HTMLElement
  current: CurrentText
}

function createParts(role: DisplayRole): Parts {
  document.body.classList.add(`output-${role}`)
  const section = element('section', 'role-output')
  const title = element('h1')
  const current = createCurrentText(role)
  section.append(title, current.element)
  return { section, title, current }
}

/** Puts the text of a frame on the stage; the newest call wins, since slides are read from the library. */
function createRender(
  stage: HTMLElement,
  { section, title, current }: Parts,
  readText: (live: LiveState | null | undefined) => Promise<RoleText>,
  drawMore: (live: LiveState | null | undefined, text: RoleText) => void = () => {},
): RoleRender {
  new ResizeObserver(current.refit).observe(stage)
  let newest = 0
  let stopClock = () => {}
  return async function render(live) {
    newest += 1
    const own = newest
    stopClock()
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
    stopClock = whenWordsChange(live, () => void render(live))
    return true
  }
}

/** What a display of the role `broadcast` shows. */
function createCaptionsDisplay(stage: HTMLElement): RoleRender {
  const parts = createParts('broadcast')
  const { section } = parts
  const paint = (setting: unknown) => {
    const color = broadcastBackground(setting)
    for (const surface of [document.documentElement, document.body, stage, section]) surface.style.background = color
    const isTransparent = color === 'transparent'
    section.toggleAttribute('data-transparent', isTransparent)
    section.style.color = isTransparent ? '' : contrastingTextColor(color)
  }
  const paintStored = () => paint(read(broadcastBackgroundKey, {}))
  paintStored()
  setInterval(paintStored, refreshMs)
  followSetting(broadcastBackgroundKey, paint)

  return createRender(stage, parts, live => outputCopy(live, 'broadcast'))
}

/**
 * What a display of the role `stage` shows to those who speak and play. The text, what comes next and the stage note of a
 * song's section, or in their place the speaker notes of a slide; the operator's message and a clock.
 */
function createSpeakerDisplay(stage: HTMLElement): RoleRender {
  const parts = createParts('stage')
  const { section, current } = parts
  const next = element('div', 'role-next')
  const stageNote = element('div', 'role-notes')
  const prompter = createPrompter()
  const cue = element('div', 'role-scripture-cue')
  cue.hidden = true
  const message = element('div', 'role-message')
  const clock = element('time', 'role-clock')
  section.append(next, stageNote, prompter.region, cue, message, clock)
  // It takes its room from the text whenever it comes or goes.
  new ResizeObserver(current.refit).observe(message)

  const showMessage = (value: unknown) => {
    message.textContent = screenText(String(value ?? ''))
    // Beside an English text a Chinese message keeps its own commas.
    message.lang = textLanguage(message.textContent)
  }
  showMessage(readSpeakerMessage())
  followSetting(speakerMessageKey, showMessage)
  setInterval(() => {
    clock.textContent = new Date().toLocaleTimeString(getLanguage())
    showMessage(readSpeakerMessage(message.textContent ?? ''))
  }, refreshMs)

  const readText = async (live: LiveState | null | undefined): Promise<RoleText> => {
    const source = prompterSource(live)
    prompter.prepare(source)
    if (source && source !== live) {
      const interrupted = await outputCopy(source as LiveState, 'stage')
      if (interrupted.script) return interrupted
    }
    return outputCopy(live, 'stage')
  }
  return createRender(stage, parts, readText, (live, text) => {
    const { script = '' } = text
    const source = prompterSource(live)
    const isInterrupted = script !== '' && source !== live
    for (const part of [current.element, next, stageNote]) part.hidden = script !== ''
    next.textContent = text.next ? screenText(`${t('下一页')}\n${text.next}`) : ''
    stageNote.textContent = screenText(text.notes ?? '')
    cue.hidden = !isInterrupted
    cue.textContent = isInterrupted ? frameLabel(live ?? undefined) : ''
    // Behind black the speaker's notes keep their place.
    if (!section.hidden) prompter.render(source, script)
  })
}

/** Nothing for a role that draws scenes. */
export function createRoleDisplay(stage: HTMLElement, role: DisplayRole): RoleRender | undefined {
  if (role === 'stage') return createSpeakerDisplay(stage)
  return role === 'broadcast' ? createCaptionsDisplay(stage) : undefined
}

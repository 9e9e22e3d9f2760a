// The speaker display: what a display of the role `stage` shows to those who speak and play. The text, what comes next
// and the stage note of a song's section, or in their place the speaker notes of a slide; the operator's message and a
// clock.

import type { LiveState } from '../../common/frames/live-state.ts'
import { getLanguage, t } from '../../common/i18n.ts'
import { element, screenText } from '../../common/ui-actions.ts'
import { outputCopy, type RoleText, sermonLabel, textLanguage } from '../../stage/stage.ts'
import { createPrompter, prompterSource } from './prompter.ts'
import { followSetting, readSpeakerMessage, speakerMessageKey } from './settings.ts'
import { createParts, createRender, type RoleRender, refreshMs } from './text-display.ts'

export function createSpeakerDisplay(stage: HTMLElement): RoleRender {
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
    cue.textContent = isInterrupted ? sermonLabel(live ?? undefined) : ''
    // Behind black the speaker's notes keep their place.
    if (!section.hidden) prompter.render(source, script)
  })
}

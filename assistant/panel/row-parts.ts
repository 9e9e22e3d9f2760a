// What the rows of all lists are made of.

import { t } from '../../common/i18n.ts'
import { actionIcon, button, element, oncePerDoubleClick, renderIcon, writeName } from '../../common/ui-actions.ts'
import { isSilent } from '../../media/clips.ts'
import type { BackgroundAudio } from '../../media/records.ts'

/** Shows the icon alone. `name`, for assistive technology, also says which row it belongs to. */
export function rowAction(label: string, icon: string, name: string, action: () => unknown): HTMLButtonElement {
  const control = button(label, oncePerDoubleClick(action), 'text')
  control.title = label
  control.ariaLabel = name
  return actionIcon(control, icon, { compact: true })
}

/** Rests while the assistant is busy: the list finds it by its mark. */
export function restsWhileBusy(control: HTMLButtonElement): HTMLButtonElement {
  control.dataset.acts = ''
  return control
}

export function stateTag(text: string, state?: 'live' | 'next', icon?: string): HTMLElement {
  const tag = element('span', 'tag')
  if (state) tag.dataset.state = state
  if (icon) {
    const mark = element('span')
    renderIcon(mark, icon)
    tag.append(mark)
  }
  tag.append(text)
  return tag
}

/** How the console's sound is doing. */
export function soundTag({ paused, ...sound }: Partial<BackgroundAudio>): HTMLElement {
  const playing = isSilent(sound) ? t('已静音') : t('播放中')
  return stateTag(paused ? t('已暂停') : playing, undefined, 'audio')
}

/** A title may be cut by its row, and shows whole as the tooltip. */
export function titleLine(title: string): HTMLElement {
  const line = element('span', 'row-title')
  writeName(line, title)
  line.title = title
  return line
}

let described = 0

/** Assistive technology reads these parts after the control's name. */
export function describeBy(control: HTMLElement, parts: readonly (HTMLElement | undefined)[]): void {
  const ids = parts.flatMap(part => {
    if (!part) return []
    described += 1
    part.id = `assistant-row-part-${described}`
    return part.id
  })
  if (ids.length) control.setAttribute('aria-describedby', ids.join(' '))
}

/** Details stand on one line, those that are there. */
export const joined = (...details: (string | undefined)[]): string => details.filter(Boolean).join(' · ')

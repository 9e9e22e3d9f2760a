// The console's panel that scrolls the speaker notes on the speaker display.

import type { LiveState } from '../../common/frames/live-state.ts'
import { t } from '../../common/i18n.ts'
import { button, element } from '../../common/ui-actions.ts'
import { readSpeakerNotes } from '../../stage/stage.ts'
import { type PrompterSource, prompterPage, prompterSource } from './prompter.ts'
import {
  extrasChannel,
  type PrompterAction,
  type PrompterControl,
  prompterControlKey,
  prompterRates,
} from './settings.ts'

const actions: readonly [action: PrompterAction, label: string][] = [
  ['play', '开始滚动'],
  ['pause', '暂停滚动'],
  ['up', '向上滚动'],
  ['down', '向下滚动'],
]

/** Places the panel after the host; the returned operation follows the live state and the speaker displays. */
export function mountPrompterControls(
  host: HTMLElement,
): (live: LiveState | null | undefined, speakersSee: boolean) => void {
  const panel = element('section', 'prompter-controls')
  panel.hidden = true
  panel.ariaLabel = t('演讲提词')
  const speed = element('select')
  speed.ariaLabel = t('滚动速度')
  for (const rate of prompterRates) speed.add(new Option(`${rate}×`, String(rate), rate === 1, rate === 1))
  const speedField = element('label', 'field')
  speedField.append(element('span', '', t('滚动速度')), speed)
  const buttons = element('div', 'prompter-buttons')
  buttons.append(...actions.map(([action, label]) => button(t(label), () => post(action))))
  panel.append(element('h3', '', t('演讲提词')), speedField, buttons)
  host.after(panel)

  let page = ''
  let source: PrompterSource | undefined

  const post = (action: PrompterAction) => {
    if (panel.hidden) return
    const message: PrompterControl = {
      key: prompterControlKey,
      page,
      frameId: source?.frameId,
      action,
      rate: Number(speed.value),
    }
    extrasChannel?.postMessage(message)
  }
  speed.addEventListener('change', () => post('speed'))

  return (live, speakersSee) => {
    const next = prompterSource(live)
    const wanted = extrasChannel && speakersSee ? prompterPage(next) : ''
    // The order still names the page and frame that were shown until now.
    if (!wanted) post('pause')
    source = next
    if (wanted === page) return
    page = wanted
    panel.hidden = true
    if (!wanted || next?.kind !== 'presentation') return
    readSpeakerNotes(next).then(
      notes => {
        if (page === wanted) panel.hidden = !notes
      },
      () => {
        // The next call reads again.
        if (page === wanted) page = ''
      },
    )
  }
}

// The picture of a reminder, on the screens and small in its editor. All sizes are shares of the scene, so that
// both break their lines alike; a long text is drawn smaller until it fits.
import { createStagePattern } from '../../common/stage-patterns.ts'
import { contrastingTextColor, element, isHexColor, screenText } from '../../common/ui-actions.ts'
import type { ActiveReminder } from '../records.ts'
import { scaleValue } from '../reminders-schedule.ts'

export const usualBackground = '#152b36'

const fitStep = 0.94
const smallestFit = 0.12
const tolerancePx = 1

const dictionary = new Intl.Segmenter('zh', { granularity: 'word' })
/** Words of a congregation that the dictionary takes apart. */
const ownWords = /(弟兄[姊姐]妹|主日[学學])/

/** The text with its Chinese words whole: by itself a line ends between any two characters. */
function wholeWords(text: string): (string | HTMLElement)[] {
  const words = text
    .split(ownWords)
    .flatMap(part => (ownWords.test(part) ? part : Array.from(dictionary.segment(part), ({ segment }) => segment)))
  return words.map(word => (/^\p{Script=Han}{2,}$/u.test(word) ? element('span', 'reminder-word', word) : word))
}

export type ReminderLook = Pick<ActiveReminder, 'text' | 'background' | 'titleScale' | 'textScale'>

/** Makes the frame a reminder's scene around the two lines, and answers how to paint it. */
export function reminderScene(frame: HTMLElement, title: HTMLElement, text: HTMLElement): (look: ReminderLook) => void {
  const content = element('div', 'reminder-content')
  content.append(title, text)
  frame.classList.add('reminder-scene')
  frame.append(createStagePattern('prism'), content)

  const overflows = () =>
    content.scrollHeight > content.clientHeight + tolerancePx ||
    [title, text].some(line => line.scrollWidth > line.clientWidth + tolerancePx)

  function fitText(): void {
    if (!frame.clientWidth || !frame.clientHeight) return
    const apply = (factor: number) => frame.style.setProperty('--reminder-fit', String(factor))
    let factor = 1
    apply(factor)
    while (factor > smallestFit && overflows()) {
      factor *= fitStep
      apply(factor)
    }
  }

  let waiting = 0
  function fitSoon(): void {
    cancelAnimationFrame(waiting)
    waiting = requestAnimationFrame(fitText)
  }
  new ResizeObserver(fitSoon).observe(frame)

  let painted = ''
  return look => {
    const background = isHexColor(look.background) ? look.background : usualBackground
    const titleScale = scaleValue(look.titleScale)
    const textScale = scaleValue(look.textScale)
    const key = JSON.stringify([background, titleScale, textScale, look.text])
    if (key === painted) return
    painted = key
    const color = contrastingTextColor(background)
    frame.dataset.tone = color === '#000000' ? 'light' : 'dark'
    frame.style.setProperty('--reminder-background', background)
    frame.style.setProperty('--reminder-color', color)
    frame.style.setProperty('--reminder-title-scale', String(titleScale / 100))
    frame.style.setProperty('--reminder-text-scale', String(textScale / 100))
    text.replaceChildren(...wholeWords(screenText(look.text)))
    fitText()
    // Once more when a font that the text needs has come.
    fitSoon()
  }
}

// The live notice: a one-line banner over a screen or over a preview, whose text runs when it is too long.

import { t } from '../../common/i18n.ts'
import type { DisplayRole } from '../../common/projection-status.ts'
import { element, reducedMotion, screenText } from '../../common/ui-actions.ts'
import { fitStage } from '../../stage/stage.ts'
import { followSetting, normalizeNotice, noticeChanges, noticeKey, noticePalettes, read } from './settings.ts'

const rereadMs = 1000
/** Widths of a character: between the end of the text and its repeated start, and per second. */
const gapEm = 3
const speedEm = 2.4
const shortestLoopSeconds = 5

export interface NoticeView {
  banner: HTMLElement
  /** Shows any value as a notice. */
  render(value: unknown): void
  dispose(): void
}

/**
 * The view keeps no copy of the notice: render compares each new value with what the banner
 * already carries, so repeating the same notice is cheap.
 */
export function createNoticeView(role: DisplayRole, host: HTMLElement): NoticeView {
  const banner = element('aside', 'output-notice')
  banner.ariaLabel = t('现场通知')
  banner.hidden = true
  const viewport = element('div', 'output-notice-viewport')
  const line = element('span', 'output-notice-line')
  viewport.append(line)
  banner.append(viewport)
  if (host !== document.body) {
    host.classList.add('notice-preview-host')
    banner.classList.add('output-notice-preview')
  }
  host.append(banner)

  const motionPreference = reducedMotion()
  const fitLine = () => {
    const { width: lineWidth, fontSize } = getComputedStyle(line)
    const width = Number.parseFloat(lineWidth)
    // A viewport without layout has a clientWidth of 0 and does not count as too narrow.
    const overflow = viewport.clientWidth > 0 && width > viewport.clientWidth
    banner.toggleAttribute('data-overflow', overflow)
    // With reduced motion the reader scrolls a long text, so the viewport must be reachable by
    // keyboard. Otherwise a leftover scroll offset would shift the line.
    if (overflow && motionPreference.matches) {
      viewport.tabIndex = 0
    } else {
      viewport.removeAttribute('tabindex')
      viewport.scrollLeft = 0
    }
    if (!overflow) return
    const font = Number.parseFloat(fontSize)
    const distance = width + gapEm * font
    banner.style.setProperty('--notice-distance', `${distance}px`)
    // Distance and speed both grow with the font, so the pace in characters stays the same. 32
    // characters of 32 px give 1024 + 96 = 1120 px at 76.8 px a second, about 14.6 s. Loops
    // shorter than 12 em are slowed to 5 s.
    banner.style.setProperty('--notice-duration', `${Math.max(shortestLoopSeconds, distance / (speedEm * font))}s`)
  }
  const sizes = new ResizeObserver(fitLine)
  sizes.observe(viewport)
  sizes.observe(line)
  motionPreference.addEventListener('change', fitLine)

  return {
    banner,
    render(value) {
      const notice = normalizeNotice(value)
      const wasHidden = banner.hidden
      // The speaker display never shows the notice, and the stream captions need its broadcast
      // flag as well as visible.
      banner.hidden = !notice.visible || role === 'stage' || (role === 'broadcast' && !notice.broadcast)
      banner.dataset.position = notice.position
      const opacity = `${notice.backgroundOpacity}%`
      if (banner.style.getPropertyValue('--notice-background-opacity') !== opacity) {
        banner.style.setProperty('--notice-background-opacity', opacity)
      }
      if (banner.dataset.palette !== notice.palette) {
        const palette = noticePalettes[notice.palette]
        banner.dataset.palette = notice.palette
        banner.style.setProperty('--notice-background', palette.background)
        banner.style.setProperty('--notice-color', palette.color)
      }
      const text = screenText(notice.text)
      const changed = line.textContent !== text
      if (changed) {
        line.textContent = text
        line.dataset.copy = text
        viewport.scrollLeft = 0
        // A hidden banner is not measured below, so the state of the old text must not linger.
        banner.removeAttribute('data-overflow')
      }
      // Must follow the change of hidden, since a banner that is not laid out has no width to
      // compare.
      if (!banner.hidden && (changed || wasHidden)) fitLine()
      // The texts under it make room, or take it back.
      if (banner.hidden !== wasHidden) for (const stage of host.querySelectorAll<HTMLElement>('.stage')) fitStage(stage)
    },
    dispose() {
      sizes.disconnect()
      motionPreference.removeEventListener('change', fitLine)
      banner.remove()
    },
  }
}

/** Keeps the stored notice on a page or a preview; returns its banner. */
export function startNoticeDisplay(role: DisplayRole = 'audience', host: HTMLElement = document.body): HTMLElement {
  // Three ways lead to the same render: the stored value reread every second, changes made in this
  // page, and those that followSetting passes on.
  const view = createNoticeView(role, host)
  const renderStored = () => view.render(read(noticeKey, {}))
  renderStored()
  setInterval(renderStored, rereadMs)
  noticeChanges.addEventListener('change', event => view.render((event as CustomEvent<unknown>).detail))
  // Handed over without its object, so render must not use this.
  followSetting(noticeKey, view.render)
  return view.banner
}

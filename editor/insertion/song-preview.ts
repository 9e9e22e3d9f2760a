// The words or the first score page of the song that is chosen.

import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { button, copyDrawing, element } from '../../common/ui-actions.ts'
import { displayScale } from '../display-scale.ts'
import { options } from '../given.ts'
import type { InsertChoice, SongChoice } from '../types.ts'

/** The one passage or song that the choice means. */
export async function findChoice({ kind, query }: InsertChoice, changed: string) {
  const matches = (await options.findContent?.(kind, query)) ?? []
  const [match] = matches
  if (!match || matches.length > 1) throw new Error(changed)
  return match
}

/** In the size in which it shows: the browser would leave out whole lines of notes when it shrinks a canvas itself. */
function showScore(host: HTMLElement, score: HTMLCanvasElement): void {
  const shown = score.cloneNode() as HTMLCanvasElement
  host.replaceChildren(shown)
  copyDrawing(score, shown, Math.min(score.width, Math.round(1600 * displayScale(shown, 0))))
}

/** Adds the preview to the host. It gives up once it has left the page, so the newest one wins. */
export function renderSongPreview(host: HTMLElement, choice: SongChoice | undefined): void {
  if (!choice) return
  const section = element('section', 'slide-song-preview')
  section.ariaLabel = choice.kind === 'score' ? t('歌谱预览') : t('歌词预览')
  const count = element('small', '', t('将生成 {0} 页', [choice.pages]))
  const body = element('div', 'slide-song-preview-body', t('正在载入预览…'))
  body.ariaLive = 'polite'
  section.append(element('h4', '', choice.title), count, body)
  host.append(section)

  async function load(shown: SongChoice): Promise<void> {
    try {
      const match = await findChoice(shown, t('所选资料已变化，请重新选择。'))
      if (!section.isConnected) return
      const preview = await match.preview?.()
      if (!section.isConnected) return
      if (!preview) body.textContent = t('暂无预览，请重新载入资料。')
      else if ('text' in preview) body.textContent = preview.text || t('暂无歌词正文。')
      else {
        showScore(body, preview.canvas)
        count.append(` · ${preview.caption}`)
      }
    } catch (error) {
      if (!section.isConnected) return
      const retry = button(t('重试预览'), () => {
        section.remove()
        renderSongPreview(host, shown)
      })
      body.replaceChildren(element('p', '', interfaceErrorMessage(error, '预览载入失败，请重试。')), retry)
    }
  }
  void load(choice)
}

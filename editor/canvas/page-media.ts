// The sound and films of the current page: players to listen and look before they go to the screens.

import { t } from '../../common/i18n.ts'
import { $, element } from '../../common/ui-actions.ts'
import type { SlideMediaItem } from '../../slides/types.ts'
import type { CanvasOperations, Editor } from '../types.ts'

function createPlayer({ type, name, blob }: SlideMediaItem): HTMLMediaElement {
  const player = element(type)
  player.controls = true
  player.preload = 'metadata'
  player.ariaLabel = name
  if (player instanceof HTMLVideoElement) player.playsInline = true
  player.src = URL.createObjectURL(blob)
  return player
}

export function createPageMedia({ session }: Editor): Pick<CanvasOperations, 'syncPageMedia' | 'releaseEditorMedia'> {
  const section = $('#slide-page-media')
  const preview = $('#slide-media-preview')
  const name = $('#slide-media-name')
  const ratio = $('#slide-canvas-ratio')
  const host = $('#slide-editor-preview').parentElement!
  const players = () => [...preview.querySelectorAll<HTMLMediaElement>('audio, video')]

  // The events of players don't bubble.
  preview.addEventListener(
    'play',
    ({ target }) => {
      for (const player of players()) if (player !== target) player.pause()
    },
    { capture: true },
  )

  function releaseEditorMedia(): void {
    for (const player of players()) {
      const source = player.src
      player.pause()
      player.removeAttribute('src')
      player.load()
      URL.revokeObjectURL(source)
    }
    preview.replaceChildren()
  }

  return {
    releaseEditorMedia,
    syncPageMedia(slide) {
      slide.aspectRatio ??= session.model?.aspectRatio ?? '16:9'
      ratio.textContent = slide.aspectRatio
      host.style.setProperty('--page-ratio', slide.aspectRatio === '4:3' ? '4 / 3' : '16 / 9')

      const items = [slide.media, ...(slide.additionalMedia ?? [])].filter(item => !!item)
      section.hidden = !slide.media
      name.textContent = slide.media ? `${t('当前媒体')} · ${items.map(item => item.name).join('、')}` : ''
      releaseEditorMedia()
      if (slide.media && !session.viewingGroupPages) preview.append(...items.map(createPlayer))
    },
  }
}

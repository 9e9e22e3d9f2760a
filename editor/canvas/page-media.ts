// The sound and films of the current page: players to listen and look before they go to the screens.

import { joinList, t } from '../../common/i18n.ts'
import { $, element } from '../../common/ui-actions.ts'
import type { Slide, SlideMediaItem } from '../../slides/types.ts'
import { session } from '../given.ts'

function createPlayer({ type, name, blob }: SlideMediaItem): HTMLMediaElement {
  const player = element(type)
  player.controls = true
  player.preload = 'metadata'
  player.ariaLabel = name
  if (player instanceof HTMLVideoElement) player.playsInline = true
  player.src = URL.createObjectURL(blob)
  return player
}

const players = () => [...$('#slide-media-preview').querySelectorAll<HTMLMediaElement>('audio, video')]

/** The players let go of their files. */
export function releaseEditorMedia(): void {
  for (const player of players()) {
    const source = player.src
    player.pause()
    player.removeAttribute('src')
    player.load()
    URL.revokeObjectURL(source)
  }
  $('#slide-media-preview').replaceChildren()
}

/** The page's shape, and the players of its sound and films. */
export function syncPageMedia(slide: Slide): void {
  slide.aspectRatio ??= session.model?.aspectRatio ?? '16:9'
  $('#slide-canvas-ratio').textContent = slide.aspectRatio
  $('#slide-editor-preview').parentElement!.style.setProperty(
    '--page-ratio',
    slide.aspectRatio === '4:3' ? '4 / 3' : '16 / 9',
  )

  const items = [slide.media, ...(slide.additionalMedia ?? [])].filter(item => !!item)
  $('#slide-page-media').hidden = !slide.media
  $('#slide-media-name').textContent = slide.media ? `${t('当前媒体')} · ${joinList(items.map(item => item.name))}` : ''
  releaseEditorMedia()
  if (slide.media && !session.viewingGroupPages) $('#slide-media-preview').append(...items.map(createPlayer))
}

export function setupPageMedia(): void {
  // The events of players don't bubble.
  $('#slide-media-preview').addEventListener(
    'play',
    ({ target }) => {
      for (const player of players()) if (player !== target) player.pause()
    },
    { capture: true },
  )
}

// The film or sound in the frame of a page: which of them it is, where it plays, and whom it follows.

import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { showMediaHotspot } from './hotspots.ts'
import { createPageMedia, type PageMedia, placeImportedVideo } from './media.ts'
import type { PresentationRenderOptions } from './options.ts'
import type { Picture } from './picture.ts'
import { mediaAt } from './records.ts'
import { becomeSpeaker, isAired, leavePreview, mediumOf, soundsElsewhere, takeSpeaker } from './sound.ts'

/** A film that fills the screen is seldom later; then the screen is black until it comes. */
const filmTimeoutMs = 500

export interface MediaPlace {
  /** Keeps the player through all steps of its page. */
  show(picture: Picture, state: PresentationFrame, options: PresentationRenderOptions): void
  follow(state: PresentationFrame, options: PresentationRenderOptions): void
  isEmpty(): boolean
  /** Ends when the caller can play it, and on a screen when it no longer hides the page. */
  ready(options: PresentationRenderOptions): Promise<void>
  rest(): void
  /** With `soundsOn` what sounds for the screens goes on out of sight. */
  release(soundsOn?: boolean): void
}

export function createMediaPlace(frame: HTMLElement): MediaPlace {
  let medium = ''
  let media: PageMedia | undefined
  let shown: Picture | undefined

  function release(soundsOn = false): void {
    if (media && !leavePreview(media, soundsOn)) media.release()
    media = undefined
  }

  /** Preview and sound out of sight exchange the player; the page stays. */
  function renew(state: PresentationFrame, options: PresentationRenderOptions): void {
    medium = ''
    if (shown) place.show(shown, state, options)
  }

  const place: MediaPlace = {
    show(picture, state, { preview = false, onAir }) {
      shown = picture
      const { canvas, slide } = picture
      const item = mediaAt(slide, state.mediaIndex)
      const next = item ? mediumOf(state) : ''
      if (next === medium) return
      release()
      frame.querySelector(':scope > .presentation-video-layer')?.remove()
      medium = next
      if (!item) return
      media = (preview && onAir && takeSpeaker(medium)) || createPageMedia(item, { isPreview: preview })
      const { player } = media
      const layer = placeImportedVideo(frame, player, canvas, slide, item)
      // Until it plays, the screens show the object that is drawn in its place.
      if (!preview && item.placement && item.poster) {
        layer.hidden = true
        player.addEventListener('playing', () => Object.assign(layer, { hidden: false }), { once: true })
      }
      // The screens would stay black over the page for a film that can't be played.
      const giveWay = () => {
        if (!preview) layer.hidden = true
      }
      player.addEventListener('error', giveWay)
      // A sound has nothing to show, and the screens are silent.
      if (preview || item.type === 'video') media.load().catch(giveWay)
    },
    follow(state, options) {
      const { preview, onAir, draftSlide, localPlayback, command } = options
      if (!media || localPlayback) return
      if (preview && onAir) {
        if (soundsElsewhere(medium)) renew(state, options)
        becomeSpeaker(medium, media)
        media.follow(state, command && (change => command(state, change)))
      } else if (!preview || draftSlide) media.follow(state)
      else if (leavePreview(media, isAired(medium))) {
        // The live sound goes on out of sight; the preview gets a player of its own.
        media = undefined
        renew(state, options)
      } else media.rest()
      showMediaHotspot(frame, !state.mediaTriggered)
    },
    isEmpty: () => !media,
    async ready({ preview, localPlayback }) {
      const hidesPage = !preview && media?.player.parentElement === frame && media.player.localName === 'video'
      if (localPlayback) await media?.load()
      else if (hidesPage)
        await Promise.race([media?.load().catch(() => {}), new Promise(resolve => setTimeout(resolve, filmTimeoutMs))])
    },
    rest: () => media?.rest(),
    release,
  }
  return place
}

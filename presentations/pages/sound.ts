// The sound of the live page. The screens are silent: one player of the console sounds for them, in the preview
// while that shows the page, else out of sight. It goes from one place to the other without a pause.

import type { PresentationFrame, SlideMediaState } from '../../common/frames/presentation.ts'
import { storage } from '../../common/storage.ts'
import { element } from '../../common/ui-actions.ts'
import { readSlide } from '../../slides/slide-geometry.ts'
import { createPageMedia, movePlayer, type PageMedia } from './media.ts'
import { mediaAt } from './records.ts'

/** Somebody has played, paused or sought the film or sound that the state has on the screens. */
export type MediaCommand = (state: PresentationFrame, media: SlideMediaState) => void

interface Speaker {
  medium: string
  media: PageMedia
  isInPreview: boolean
}

/** What the screens show, and who hears of its end. */
interface Followed {
  state: PresentationFrame
  command?: MediaCommand
}

let speaker: Speaker | undefined
let followed: Followed | undefined
/** The medium that a player out of sight has been looked for; most pages have none. */
let sought = ''
let room: HTMLElement | undefined
/** The medium that a screen has. */
let aired = ''

export const isAired = (medium: string): boolean => medium === aired

/** The screens' sound comes from a player out of sight. */
export const soundsElsewhere = (medium: string): boolean => speaker?.medium === medium && !speaker.isInPreview

/** Names one film or sound of one page. */
export const mediumOf = ({ deckId, revision, page, mediaIndex = 0 }: PresentationFrame): string =>
  JSON.stringify([deckId, revision, page, mediaIndex])

function moveOutOfSight({ player }: PageMedia): void {
  if (!room) {
    room = element('div')
    room.hidden = true
    document.body.append(room)
  }
  movePlayer(player, room)
}

/** The preview of the live page shows the medium, and gets the player that sounds for it already. */
export function takeSpeaker(medium: string): PageMedia | undefined {
  if (speaker?.medium !== medium || speaker.isInPreview) return undefined
  speaker.isInPreview = true
  return speaker.media
}

/** From now on the preview's player sounds for the screens. */
export function becomeSpeaker(medium: string, media: PageMedia): void {
  if (speaker?.media === media) return
  endSound()
  speaker = { medium, media, isInPreview: true }
}

/** The preview turns to something else. Answers whether the player goes on out of sight. */
export function leavePreview(media: PageMedia, soundsOn: boolean): boolean {
  if (speaker?.media !== media) return false
  if (soundsOn) {
    speaker.isInPreview = false
    moveOutOfSight(media)
  } else {
    speaker = undefined
    sought = ''
  }
  return soundsOn
}

function endSound(): void {
  if (!speaker || speaker.isInPreview) return
  speaker.media.release()
  speaker = undefined
}

function followScreens(): void {
  if (!speaker || !followed) return
  const { state, command } = followed
  speaker.media.follow(state, command && (media => command(state, media)))
}

async function startSound({ deckId, revision, page, mediaIndex }: PresentationFrame, medium: string): Promise<void> {
  const stored = await storage.presentationPage(deckId, revision!, page, { files: false })
  const item = mediaAt(readSlide(stored), mediaIndex)
  // The preview may have come first.
  if (!item || sought !== medium || speaker) return
  const media = createPageMedia({ ...item, poster: undefined }, { isPreview: true })
  speaker = { medium, media, isInPreview: false }
  moveOutOfSight(media)
  followScreens()
  await media.load()
}

/** Keeps the sound with the page on the screens while no preview shows it. */
export function syncPresentationAudio(state: PresentationFrame | undefined, command?: MediaCommand): void {
  const medium = state?.revision ? mediumOf(state) : ''
  aired = medium
  if (speaker?.medium !== medium) endSound()
  if (sought !== medium) sought = ''
  if (!state || !medium || speaker?.isInPreview) return
  followed = { state, command }
  if (speaker) followScreens()
  else if (!sought) {
    sought = medium
    // A file that can't be read has no sound; the check before the service tells of it.
    startSound(state, medium).catch(() => {})
  }
}
